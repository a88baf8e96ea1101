-- They hop.
local Smooth = require "parts/Smooth"

local function hop(seconds, height, lean)
    return {
        {Node = "Root", PositionY = Smooth(seconds, {0, height, 0}), RotationZ = {{0, 0}}, PositionX = {{0, 0}}},
        {Node = "Trunk", RotationX = Smooth(seconds, {lean, -lean / 2, lean}), RotationZ = {{0, 0}}, ScaleY = Smooth(seconds, {0.85, 1.1, 0.85})},
    }
end

return {
    AnimationClip "Ani_Sproutling_Run_01" {Wrap = "Loop", Nodes = hop(0.36, 0.34, 12)},
    AnimationClip "Ani_Pebblet_Run_01" {Wrap = "Loop", Nodes = hop(0.42, 0.22, 8)},
}
