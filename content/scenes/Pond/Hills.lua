-- Two ridges far away, one behind the other.
local mesh = {Vertices = {}, Colors = {}, Triangles = {{}}}
for _, ridge in ipairs {{90, 11, 0.045, 1, "#8f82ad"}, {62, 4.6, 0.07, 2.6, "#5f7d72"}} do
    local z, top, pace, start, color = unpack(ridge)
    local first = #mesh.Vertices
    for i = 0, 80 do
        local x = (i / 80 - 0.5) * 4 * z
        for _, y in ipairs {-3, top * (0.72 + 0.2 * math.sin(x * pace + start) + 0.08 * math.sin(x * pace * 2.7))} do
            table.insert(mesh.Vertices, {x, y, z})
            table.insert(mesh.Colors, color)
        end
    end
    for i = 0, 79 do
        local at = first + i * 2
        for _, index in ipairs {at, at + 1, at + 3, at + 3, at + 2, at} do table.insert(mesh.Triangles[1], index) end
    end
end
return Mesh(mesh)
