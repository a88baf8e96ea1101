-- A find that is about to fly into the bag grows for a moment.
local way = {{0, 1}, {0.2, 1.3}}
return AnimationClip {Nodes = {{Node = "Image_Icon", ScaleX = way, ScaleY = way}}}
