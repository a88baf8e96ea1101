-- Models of soft shapes that follow bones. One file makes the body, another the monster that has it:
--
--     monsters/BlobBody.lua    return Model.Body {
--                                  Bones = {{"Body", {0, 0, 0}}, {"Head", {0, 1, 0}, "Body"}},
--                                  {At = {0, 0.5, 0}, Size = {1, 1, 1}, Color = "#a2cf6e", Bones = {"Body", "Head"}},
--                              }
--     monsters/Blob.lua        return Object "Blob" {Model.Skin("monsters/BlobBody", "monsters/Skin")}
--
-- Bones have a name, a place in the model, and the name of the bone that they hang on.
-- Shapes are balls: At, Size and Turn say how they stand, Curl bends their ends up, Bones says what they follow. List
-- several bones in the order in which they lie along the shape: each part of it then follows the nearest ones, so that the shape bends
-- softly. Bright = 0.5 keeps shade off its lower half, such as a chin. Models look along z.
--
-- What comes in crowds needs a plainer body: Detail = 0.3 in it, or Model.Plain "monsters/BlobBody", a plainer copy of that body.
local Model = {}

local bonesOf, describing = {}, {}  -- by body: its bones, and what Model.Body got to make it

local function turned(p, turn)
    local x, y, z = p[1], p[2], p[3]
    local function around(degrees, a, b)
        local cos, sin = math.cos(math.rad(degrees)), math.sin(math.rad(degrees))
        return a * cos - b * sin, a * sin + b * cos
    end
    x, y = around(turn[3], x, y)
    y, z = around(turn[1], y, z)
    z, x = around(turn[2], z, x)
    return {x, y, z}
end

-- Returns the two bones between which a point is, and how much it follows the second one, from 0 to 1.
local function between(p, chain)
    for i = 1, #chain - 1 do
        local a, b = chain[i], chain[i + 1]
        local way, length = 0, 0
        for axis = 1, 3 do
            way = way + (p[axis] - a.At[axis]) * (b.At[axis] - a.At[axis])
            length = length + (b.At[axis] - a.At[axis]) ^ 2
        end
        local part = math.max(way / length, 0)
        if part < 1 then
            return a, b, part * part * (3 - 2 * part)
        end
    end
    return chain[#chain], chain[#chain], 0
end

local function addBall(mesh, shape, chain, detail)
    local size, turn, curl = shape.Size, shape.Turn or {0, 0, 0}, shape.Curl or 0
    local largest = math.max(size[1], size[2], size[3])
    local rings = math.max(detail < 1 and 4 or 6, math.floor(math.min(28, largest * 32) * detail))
    local sectors = rings + 4
    local first = #mesh.Vertices
    for ring = 0, rings do
        for sector = 0, sectors do
            local pitch, yaw = (ring / rings - 0.5) * math.pi, sector / sectors * 2 * math.pi
            local out = {math.cos(pitch) * math.sin(yaw), math.sin(pitch), -math.cos(pitch) * math.cos(yaw)}
            local p, normal = {}, {}
            for axis = 1, 3 do
                p[axis] = out[axis] * size[axis] / 2
                normal[axis] = out[axis] / size[axis]
            end
            p[2] = p[2] + curl * p[1] * p[1]
            normal[1] = normal[1] - 2 * curl * p[1] * normal[2]
            p, normal = turned(p, turn), turned(normal, turn)
            if shape.Bright then normal[2] = normal[2] + shape.Bright * math.sqrt(normal[1] ^ 2 + normal[2] ^ 2 + normal[3] ^ 2) end
            local length = math.sqrt(normal[1] ^ 2 + normal[2] ^ 2 + normal[3] ^ 2)
            for axis = 1, 3 do
                p[axis] = p[axis] + shape.At[axis]
                normal[axis] = normal[axis] / length
            end
            local a, b, part = between(p, chain)
            table.insert(mesh.Vertices, p)
            table.insert(mesh.Normals, normal)
            table.insert(mesh.Colors, shape.Color)
            for _, bone in ipairs {a.Number, b.Number, 0, 0} do table.insert(mesh.BoneIndices, bone) end
            for _, weight in ipairs {1 - part, part, 0, 0} do table.insert(mesh.BoneWeights, weight) end
        end
    end
    for ring = 0, rings - 1 do
        for sector = 0, sectors - 1 do
            local corner = first + ring * (sectors + 1) + sector
            local above = corner + sectors + 1
            for _, index in ipairs {corner, above, above + 1, above + 1, corner + 1, corner} do
                table.insert(mesh.Triangles[1], index)
            end
        end
    end
end

function Model.Body(body)
    local mesh = {Vertices = {}, Normals = {}, Colors = {}, Triangles = {{}}, BoneIndices = {}, BoneWeights = {}, BindPoses = {}}
    local bones = {}
    for i, bone in ipairs(body.Bones) do
        bones[i] = {Name = bone[1], At = bone[2], Below = bones[bone[3]], Number = i - 1}
        bones[bone[1]] = bones[i]
        local x, y, z = unpack(bone[2])
        for _, number in ipairs {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, -x, -y, -z, 1} do table.insert(mesh.BindPoses, number) end
    end
    for _, shape in ipairs(body) do
        local chain = {}
        for i, name in ipairs(shape.Bones) do
            chain[i] = bones[name] or error("there is no bone " .. name)
        end
        addBall(mesh, shape, chain, body.Detail or 1)
    end
    local asset = Mesh(mesh)
    bonesOf[asset], describing[asset] = bones, body
    return asset
end

function Model.Plain(path, detail)
    local plain = {Detail = detail or 0.3}
    for key, value in pairs(describing[require(path)]) do plain[key] = value end
    return Model.Body(plain)
end

-- Shows a body whose bones don't move, or any other mesh. The usual material shows the colours of the mesh's vertices.
function Model.Still(mesh, material) return {MeshFilter {Mesh = mesh}, MeshRenderer {SharedMaterials = {material or "monsters/Skin"}}} end

-- Returns the bones of a body as objects, and what draws the body with a material. layer: of the bones, if it isn't the usual one.
function Model.Skin(body, material, layer)
    local objects, top = {}, {}
    for i, bone in ipairs(bonesOf[require(body)]) do
        local from = bone.Below and bone.Below.At or {0, 0, 0}
        objects[i] = Object(bone.Name) {LocalPosition = {bone.At[1] - from[1], bone.At[2] - from[2], bone.At[3] - from[3]}, Layer = layer}
        table.insert(bone.Below and objects[bone.Below.Number + 1] or top, objects[i])
    end
    return {SkinnedMeshRenderer {Mesh = body, SharedMaterials = {material}, Bones = objects}, top}
end

return Model
