return require "parts/Model".Body {
    Bones = {{"Middle", {0, 0, 0}}}, Detail = 0.6,
    {At = {0, 0, 0}, Size = {1, 1, 1}, Color = "#ffe27a", Bones = {"Middle"}, Bright = 0.8},
}
