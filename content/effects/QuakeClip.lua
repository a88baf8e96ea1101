return AnimationClip {
    Nodes = {{Node = "Wave", ScaleX = {{0, 0.5, 0, 22}, {0.5, 7, 4, 0}}, ScaleY = {{0, 0.5, 0, 22}, {0.5, 7, 4, 0}}}},
    Fields = {{Node = "Wave", Component = "SpriteRenderer", Field = "Color.a", Values = {{0, 1}, {0.25, 0.8}, {0.5, 0}}}},
}
