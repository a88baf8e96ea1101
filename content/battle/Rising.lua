-- How a number comes over somebody's head, and how a word does.
local function rise(name, height, grow)
    return AnimationClip(name) {
        Nodes = {
            {Node = "Rise", PositionY = {{0, 0, 6, 6}, {0.2, height, 0.5, 0.5}, {0.9, height + 0.15, 0, 0}}},
            {Node = "Shown", ScaleX = grow, ScaleY = grow},
        },
        Fields = {{Node = "Face", Component = "CanvasGroup", Field = "Alpha", Values = {{0, 1}, {0.7, 1}, {0.9, 0}}}},
    }
end

return {
    rise("Number", 1.05, {{0, 0.75}, {0.1, 1.25}, {0.2, 1}, {0.9, 1}}),
    rise("Critical", 1.1, {{0, 0.75}, {0.12, 1.7}, {0.28, 1.3}, {0.9, 1.3}}),
}
