-- Flat, round ground, with a stage in the middle and the wood outside: each ring has its width and colour.
local Corners = 72

local mesh, inner = {Vertices = {}, Normals = {}, Colors = {}, Triangles = {{}}}, 0
for _, ring in ipairs {{3.4, "#dccd98"}, {8, "#6fb05f"}, {40, "#3f7d55"}} do
    local outer, first = inner + ring[1], #mesh.Vertices
    for corner = 0, Corners do
        local angle = corner / Corners * 2 * math.pi
        for _, radius in ipairs {inner, outer} do
            table.insert(mesh.Vertices, {math.sin(angle) * radius, 0, math.cos(angle) * radius})
            table.insert(mesh.Normals, {0, 1, 0})
            table.insert(mesh.Colors, ring[2])
        end
    end
    for corner = 0, Corners - 1 do
        local at = first + corner * 2
        for _, index in ipairs {at, at + 1, at + 3, at + 3, at + 2, at} do table.insert(mesh.Triangles[1], index) end
    end
    inner = outer
end
return Mesh(mesh)
