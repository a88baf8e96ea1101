-- Both halves of a picture. Each turns on its outer edge.
local mesh = {Vertices = {}, Uv = {}, Triangles = {{}}, BoneIndices = {}, BoneWeights = {}, BindPoses = {}}
for bone, edge in ipairs {-50, 50} do
    for _, number in ipairs {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, -edge, 0, 0, 1} do table.insert(mesh.BindPoses, number) end
    local first, left, right = #mesh.Vertices, math.min(edge, 0), math.max(edge, 0)
    for _, corner in ipairs {{left, -50}, {left, 50}, {right, 50}, {right, -50}} do
        table.insert(mesh.Vertices, {corner[1], corner[2], 0})
        table.insert(mesh.Uv, {corner[1] / 100 + 0.5, corner[2] / 100 + 0.5})
        for i = 1, 4 do
            table.insert(mesh.BoneIndices, i == 1 and bone - 1 or 0)
            table.insert(mesh.BoneWeights, i == 1 and 1 or 0)
        end
    end
    for _, index in ipairs {0, 1, 2, 0, 2, 3} do table.insert(mesh.Triangles[1], first + index) end
end
return Mesh(mesh)
