-- How numbers and words appear in a fight. Heights are in units of the text, which the client scales with the
-- camera's distance: so they fit at any distance.
local function rise(name, from, to, grow)
    return AnimationClip(name) {
        Nodes = {{
            Node = "Shown", PositionY = {{0, from}, {0.2, to}, {0.9, to + 10}}, ScaleX = grow, ScaleY = grow,
        }},
        Fields = {{Node = "Face", Component = "CanvasGroup", Field = "Alpha", Values = {{0, 1}, {0.7, 1}, {0.9, 0}}}},
    }
end

return {
    rise("Number", -30, 76, {{0, 0.75}, {0.1, 1.25}, {0.2, 1}, {0.9, 1}}),
    rise("Word", -50, -42, {{0, 0.75}, {0.1, 1.15}, {0.2, 1}, {0.9, 1}}),
    rise("Critical", -30, 82, {{0, 0.75}, {0.12, 1.7}, {0.28, 1.3}, {0.9, 1.3}}),
}
