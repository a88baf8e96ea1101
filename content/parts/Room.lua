-- A room without a front wall, around the scene's origin. look: its Width, Depth and Height, the colours of its
-- Walls, Panels and Curtains, and in Windows the x of each window in the back wall.
local Blocks = require "parts/Blocks"

return function(look)
    local shape = Blocks()
    local w, d, high = look.Width / 2, look.Depth / 2, look.Height
    local Planks = {"#d9ae7c", "#d2a571", "#dfb686", "#cfa06b"}

    shape.Box(-w - 0.3, -0.5, -d - 0.15, w + 0.3, -0.02, d + 0.3, "#8f6546")
    local plank = 0
    for x = -w, w - 0.01, 0.6 do
        local from, right = -d, math.min(x + 0.57, w)
        while from < d do
            plank = plank + 1
            local to = math.min(from + 1.5 + plank * 7 % 5 * 0.55, d)
            shape.Face({{x, 0, from}, {x, 0, to - 0.04}, {right, 0, to - 0.04}, {right, 0, from}}, Planks[plank * 5 % 7 % #Planks + 1])
            from = to
        end
    end

    shape.Box(-w - 0.3, 0, d, w + 0.3, high, d + 0.3, look.Walls)
    for _, x in ipairs {-w - 0.3, w} do
        shape.Box(x, 0, -d, x + 0.3, high, d, look.Walls)
        shape.Box(x - 0.05, high, -d, x + 0.35, high + 0.15, d + 0.3, "#9a6b4a")
    end
    shape.Box(-w, 0, d - 0.07, w, 1, d, look.Panels)
    shape.Box(-w, 1, d - 0.12, w, 1.1, d, "#9a6b4a")
    for _, x in ipairs {-w, w - 0.07} do
        shape.Box(x, 0, -d, x + 0.07, 1, d, look.Panels)
        shape.Box(x - 0.05, 1, -d, x + 0.12, 1.1, d, "#9a6b4a")
    end
    shape.Box(-w - 0.3, high, d - 0.1, w + 0.3, high + 0.15, d + 0.35, "#9a6b4a")

    for _, x in ipairs(look.Windows) do
        shape.Box(x - 0.85, 1.5, d - 0.1, x + 0.85, 3.1, d, "#fffaf0")
        for _, column in ipairs {-0.73, 0.05} do
            for _, y in ipairs {1.62, 2.35} do shape.Box(x + column, y, d - 0.12, x + column + 0.68, y + 0.65, d, y < 2 and "#a9dba0" or "#a6dcee") end
        end
        shape.Box(x - 1.25, 3.12, d - 0.24, x + 1.25, 3.2, d - 0.12, "#9a6b4a")
        for _, side in ipairs {-1.18, 0.78} do shape.Box(x + side, 1.35, d - 0.22, x + side + 0.4, 3.12, d - 0.12, look.Curtains) end
    end
    return shape.Mesh()
end
