-- Long blades that stand on the floor.
local shapes = {Bones = {{"Weed", {0, 0, 0}}}}
for i = 1, 6 do
    local angle, length = i * 60, 1 + (i * 5 % 4) * 0.2
    table.insert(shapes, {
        At = {math.sin(math.rad(angle)) * 0.16, length / 2, math.cos(math.rad(angle)) * 0.16}, Size = {0.12, length, 0.05},
        Turn = {9, angle, 0}, Color = i % 2 == 0 and "#3f8f64" or "#57a86a", Bones = {"Weed"},
    })
end
shapes.Detail = 0.3
return require "parts/Model".Body(shapes)
