-- The hint with this clip pops up, stays to be read, and shrinks away.
local way = {{0, 0.2}, {0.14, 1.06}, {0.24, 1}, {2.1, 1}, {2.3, 0}}
return AnimationClip {Nodes = {{Node = "", ScaleX = way, ScaleY = way}}}
