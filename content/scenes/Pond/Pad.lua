-- A floating leaf with a notch. It is darker from below.
local Sectors = 26

local mesh = {Vertices = {}, Normals = {}, Colors = {}, Triangles = {{}}}
local function corner(x, y, z, up, color)
    table.insert(mesh.Vertices, {x, y, z})
    table.insert(mesh.Normals, {0, up, 0})
    table.insert(mesh.Colors, color)
    return #mesh.Vertices - 1
end
for sector = 1, Sectors - 2 do
    local a, b = sector / Sectors * 2 * math.pi, (sector + 1) / Sectors * 2 * math.pi
    for _, side in ipairs {1, -1} do
        local color = side < 0 and "#4f7f52" or sector % 2 == 0 and "#74b356" or "#68a64e"
        local middle = corner(0, 0, 0, side, color)
        local from = corner(math.sin(a), 0.03, math.cos(a), side, color)
        local to = corner(math.sin(b), 0.03, math.cos(b), side, color)
        for _, index in ipairs(side > 0 and {middle, from, to} or {middle, to, from}) do table.insert(mesh.Triangles[1], index) end
    end
end
return Mesh(mesh)
