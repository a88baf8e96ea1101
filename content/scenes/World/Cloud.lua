local function ball(at, size) return {At = at, Size = size, Color = "#ffffff", Bright = 0.7, Bones = {"Cloud"}} end
return require "parts/Model".Body {
    Bones = {{"Cloud", {0, 0, 0}}}, Detail = 0.5,
    ball({0, 0, 0}, {4.2, 1.5, 2.4}), ball({-1.5, 0.35, 0.1}, {2.4, 1.6, 1.9}), ball({0.6, 0.75, 0}, {2.6, 2, 2.1}), ball({2, 0.1, -0.1}, {2.2, 1.3, 1.7}),
}
