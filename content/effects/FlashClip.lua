return AnimationClip {
    Nodes = {{
        Node = "Lines", ScaleX = {{0, 0.9}, {0.25, 1.1}, {0.5, 3.2}}, ScaleY = {{0, 0.9}, {0.25, 1.1}, {0.5, 3.2}},
        RotationZ = {{0, 0}, {0.06, 9}, {0.12, 2}, {0.18, 13}, {0.24, 5}, {0.3, 10}},
    }},
    Fields = {{Node = "Light", Component = "SpriteRenderer", Field = "Color.a", Values = {{0, 0.8}, {0.07, 0}}}},
}
