-- Sand with grass on top.
return require "parts/Model".Body {
    Bones = {{"Island", {0, 0, 0}}},
    {At = {0, -0.4, 0}, Size = {5.2, 3.1, 3.6}, Color = "#dcc79b", Bones = {"Island"}},
    {At = {0, -0.28, 0}, Size = {4.5, 3.1, 3}, Color = "#86bb62", Bones = {"Island"}},
}
