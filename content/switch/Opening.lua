-- First a crack, then both wings swing away, and the frame comes nearer until it is behind the player.
local function swing(side) return {{0, 0}, {0.12, side * 17}, {0.26, side * 27}, {0.72, side * 90}, {1, side * 90}} end
local nearer = {{0, 0.3}, {0.3, 0.42}, {0.55, 0.9}, {1, 5}}

return {
    AnimationClip "Cut_Screen" {Nodes = {{Node = "Left", RotationY = swing(1)}, {Node = "Right", RotationY = swing(-1)}}},
    AnimationClip "Door_201" {Nodes = {{Node = "Frame", ScaleX = nearer, ScaleY = nearer}}},
}
