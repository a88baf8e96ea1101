-- Water or ground that a camera at z = -10 looks along: a mesh of Rows and Columns between z = From and z = To, with smaller
-- cells near the camera. Height(x, z) and Color(height) may shape and colour it; without them, it is flat and has no colours.
return function(shape)
    local height, color = shape.Height or function() return 0 end, shape.Color
    local mesh = {Vertices = {}, Normals = {}, Colors = color and {}, Triangles = {{}}}
    for row = 0, shape.Rows do
        local z = shape.From + (shape.To - shape.From) * (row / shape.Rows) ^ 2.2
        for column = 0, shape.Columns do
            local x = (column / shape.Columns - 0.5) * (7 + 1.7 * (z - shape.From))
            local y, step = height(x, z), 0.05
            local along, away = (height(x + step, z) - y) / step, (height(x, z + step) - y) / step
            local length = math.sqrt(along ^ 2 + away ^ 2 + 1)
            table.insert(mesh.Vertices, {x, y, z})
            table.insert(mesh.Normals, {-along / length, 1 / length, -away / length})
            if color then table.insert(mesh.Colors, color(y)) end
        end
    end
    for row = 0, shape.Rows - 1 do
        for column = 0, shape.Columns - 1 do
            local at = row * (shape.Columns + 1) + column
            local beyond = at + shape.Columns + 1
            for _, index in ipairs {at, beyond, beyond + 1, beyond + 1, at + 1, at} do table.insert(mesh.Triangles[1], index) end
        end
    end
    return Mesh(mesh)
end
