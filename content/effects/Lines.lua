-- Lines that point to the middle of the screen, which stays free. A unit here is 100 units of the user interface.
local Count, Wide, High, Far = 96, 6.2, 3.6, 16
local mesh = {Vertices = {}, Colors = {}, Triangles = {{}}}
for i = 1, Count do
    local angle, width = (i + i * 7 % 5 * 0.16) / Count * 2 * math.pi, 0.008 + i * 11 % 7 * 0.0035
    local near = 0.8 + i * 5 % 9 * 0.06
    for _, corner in ipairs {{0, near}, {width, 0}, {-width, 0}} do
        local x, y = math.cos(angle + corner[1]), math.sin(angle + corner[1])
        if corner[2] > 0 then x, y = x * Wide * near, y * High * near else x, y = x * Far, y * Far end
        table.insert(mesh.Vertices, {x, y, 0})
        table.insert(mesh.Colors, "#ffffff")
        table.insert(mesh.Triangles[1], #mesh.Vertices - 1)
    end
end
return Mesh(mesh)
