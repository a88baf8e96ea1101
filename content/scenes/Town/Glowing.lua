local dark, up, down = {}, {}, {}
for i = 1, 6 do
    local start = (i - 1) * 0.22
    local lighting, fading = {{0, 0}, {start, 0}, {start + 0.3, 1.15}, {start + 0.5, 1}}, {{0, 1}, {0.5, 0}}
    dark[i] = {Node = "Glow " .. i, ScaleX = {{0, 0}}, ScaleY = {{0, 0}}, ScaleZ = {{0, 0}}}
    up[i] = {Node = "Glow " .. i, ScaleX = lighting, ScaleY = lighting, ScaleZ = lighting}
    down[i] = {Node = "Glow " .. i, ScaleX = fading, ScaleY = fading, ScaleZ = fading}
end
return {AnimationClip "Dark" {Nodes = dark}, AnimationClip "Up" {Nodes = up}, AnimationClip "Down" {Nodes = down}}
