-- Makes one mesh of things with edges, such as houses. Its front faces -z:
--
--     local shape = require "parts/Blocks"()
--     shape.Box(-1, 0, -1, 1, 2, 1, "#b98a5e")                        -- from the left lower front corner to the right upper back one
--     shape.Round(0, 0, {{0.5, 2}, {0.3, 3}, {0, 3.2}}, "#e8743b")   -- around an upright axis: radius and height of each ring, from below
--     shape.Oval(0, 0, 3, 2, 0.01, "#86c058")                        -- flat: half its width and depth, then how high it lies
--     return shape.Mesh()
return function()
    local mesh = {Vertices = {}, Normals = {}, Colors = {}, Triangles = {{}}}
    local place, cos, sin = {0, 0, 0}, 1, 0
    local shape = {}

    local function turned(v) return {v[1] * cos + v[3] * sin, v[2], v[3] * cos - v[1] * sin} end

    local function add(corner, normal, color)
        local at = turned(corner)
        table.insert(mesh.Vertices, {at[1] + place[1], at[2] + place[2], at[3] + place[3]})
        table.insert(mesh.Normals, turned(normal))
        table.insert(mesh.Colors, color)
    end

    local function fill(first, count)
        for i = 1, count - 2 do
            for _, index in ipairs {0, i, i + 1} do table.insert(mesh.Triangles[1], first + index) end
        end
    end

    local function across(a, b, c)
        local u, v = {b[1] - a[1], b[2] - a[2], b[3] - a[3]}, {c[1] - a[1], c[2] - a[2], c[3] - a[3]}
        local n = {u[2] * v[3] - u[3] * v[2], u[3] * v[1] - u[1] * v[3], u[1] * v[2] - u[2] * v[1]}
        local length = math.sqrt(n[1] ^ 2 + n[2] ^ 2 + n[3] ^ 2)
        return {n[1] / length, n[2] / length, n[3] / length}
    end

    -- All that is added from now on stands at this place, turned by so many degrees.
    function shape.Move(x, y, z, yaw)
        local angle = math.rad(yaw or 0)
        place, cos, sin = {x, y, z}, math.cos(angle), math.sin(angle)
    end

    -- The corners go clockwise as seen from the front. normal: for the lighting; if it is missing, that of the face itself.
    function shape.Face(corners, color, normal)
        local first = #mesh.Vertices
        normal = normal or across(corners[1], corners[2], corners[3])
        for _, corner in ipairs(corners) do add(corner, normal, color) end
        fill(first, #corners)
    end

    function shape.Box(x, y, z, X, Y, Z, color)
        shape.Face({{x, y, z}, {x, Y, z}, {X, Y, z}, {X, y, z}}, color)
        shape.Face({{x, Y, z}, {x, Y, Z}, {X, Y, Z}, {X, Y, z}}, color)
        shape.Face({{x, y, Z}, {x, Y, Z}, {x, Y, z}, {x, y, z}}, color)
        shape.Face({{X, y, z}, {X, Y, z}, {X, Y, Z}, {X, y, Z}}, color)
        shape.Face({{X, y, Z}, {X, Y, Z}, {x, Y, Z}, {x, y, Z}}, color)
        shape.Face({{x, y, Z}, {x, y, z}, {X, y, z}, {X, y, Z}}, color)
    end

    -- colors: one colour, or a list of colours that take turns around the axis.
    function shape.Round(x, z, profile, colors, sides)
        sides, colors = sides or 12, type(colors) == "table" and colors or {colors}
        for i = 1, #profile - 1 do
            local low, high = profile[i], profile[i + 1]
            local out, up = high[2] - low[2], low[1] - high[1]
            local length = math.sqrt(out * out + up * up)
            for side = 1, sides do
                local first = #mesh.Vertices
                for _, corner in ipairs {{side, low}, {side, high}, {side - 1, high}, {side - 1, low}} do
                    local angle, radius = corner[1] / sides * 2 * math.pi, corner[2][1]
                    local east, north = math.sin(angle), math.cos(angle)
                    add({x + east * radius, corner[2][2], z + north * radius}, {east * out / length, up / length, north * out / length},
                        colors[(side - 1) % #colors + 1])
                end
                fill(first, 4)
            end
        end
    end

    function shape.Oval(x, z, wide, deep, y, color, corners)
        local edge = {}
        for i = 1, corners or 24 do
            local angle = i / (corners or 24) * 2 * math.pi
            edge[i] = {x + math.sin(angle) * wide, y, z + math.cos(angle) * deep}
        end
        shape.Face(edge, color, {0, 1, 0})
    end

    function shape.Mesh() return Mesh(mesh) end
    return shape
end
