-- A flower of three rings of petals.
local shapes = {Bones = {{"Lily", {0, 0, 0}}}}
for ring, color in ipairs {"#ec8fae", "#f5aec4", "#fbd3df"} do
    for petal = 1, 7 do
        local angle = (petal + ring / 2) / 7 * 360
        local away = 0.3 - ring * 0.07
        table.insert(shapes, {
            At = {math.sin(math.rad(angle)) * away, 0.1 + ring * 0.06, math.cos(math.rad(angle)) * away},
            Size = {0.2, 0.34, 0.09}, Turn = {62 - ring * 19, angle, 0}, Color = color, Bones = {"Lily"},
        })
    end
end
return require "parts/Model".Body(shapes)
