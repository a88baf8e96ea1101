-- An effect for the whole screen: it is white for a moment, and lines shoot out of its middle.
return Object "Flash" {
    Layer = "UI", Animation {Clips = {"effects/FlashClip"}, PlaysAutomatically = true},
    Object "Light" {Layer = "UI", LocalScale = 20, SpriteRenderer {Sprite = "resources/Shapes/Disc", Color = "#ffffff", SortingOrder = 300}},
    Object "Lines" {Layer = "UI", MeshFilter {Mesh = "effects/Lines"}, MeshRenderer {SharedMaterials = {"effects/Glow"}, SortingOrder = 301}},
}
