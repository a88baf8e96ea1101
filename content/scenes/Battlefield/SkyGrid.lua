-- A grid for the shader Sky/Gradient, which takes x and y as positions on the screen, wherever the camera looks. z is only there to give
-- the mesh a volume: the scene makes it so large that the camera is always inside, or the sky would count as out of view.
local Squares = 12
local mesh = {Vertices = {}, Triangles = {{}}}
for row = 0, Squares do
    for column = 0, Squares do table.insert(mesh.Vertices, {column / Squares, row / Squares, column % 2}) end
end
for row = 0, Squares - 1 do
    for column = 0, Squares - 1 do
        local corner = row * (Squares + 1) + column
        local above = corner + Squares + 1
        for _, index in ipairs {corner, above, above + 1, above + 1, corner + 1, corner} do table.insert(mesh.Triangles[1], index) end
    end
end
return Mesh(mesh)
