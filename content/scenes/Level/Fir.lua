local shape = require "parts/Blocks"()
shape.Round(0, 0, {{0.24, 0}, {0.16, 1.4}}, "#7d5940", 7)
for i, color in ipairs {"#3f8062", "#478b68", "#51976f"} do
    local low, wide = 0.1 + i * 1.05, 1.75 - i * 0.36
    shape.Round(0, 0, {{wide * 0.25, low + 0.12}, {wide, low}, {wide * 0.62, low + 0.75}, {0, low + 1.75}}, color, 11)
end
return shape.Mesh()
