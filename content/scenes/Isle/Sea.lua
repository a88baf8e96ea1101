-- The surface of the sea round the isle. Its component Water moves it.
local Cell, Wide, Deep = 4, 33, 22
local Horizon = 4  -- rows in the north that get larger and larger, for narrow screens, which show more above and below
local mesh = {Vertices = {}, Normals = {}, Triangles = {{}}}
for row = 0, Deep do
    local away = 2 ^ math.max(row - Deep + Horizon, 0)
    for column = 0, Wide do
        table.insert(mesh.Vertices, {(column - Wide / 2 + row % 2 * 0.5) * Cell * away, 0, (math.min(row, Deep - Horizon) - 8.5 + (away - 1) * 5) * Cell + 4})
        table.insert(mesh.Normals, {0, 1, 0})
        if row < Deep and column < Wide then
            local at = row * (Wide + 1) + column
            local beyond = at + Wide + 1
            local corners = row % 2 == 0 and {at, beyond, at + 1, beyond, beyond + 1, at + 1} or {at, beyond, beyond + 1, at, beyond + 1, at + 1}
            for _, index in ipairs(corners) do table.insert(mesh.Triangles[1], index) end
        end
    end
end
return Mesh(mesh)
