-- The sprite and the line of text that lua/Sprites.lua copies.
return {
    Object "Mover" {LocalPosition = {-500, 0, 0}, LocalScale = {48, 48, 1}, SpriteRenderer {Sprite = "resources/Monster"}},
    Object "Interface" {Canvas, CanvasScaler,
        Object "Label" {RectTransform {AnchorMin = {0, 1}, AnchorMax = {0, 1}, Pivot = {0, 1}, SizeDelta = {600, 26}},
            Text {Text = "-", FontSize = 20, Color = "#ffffff", Alignment = "MiddleLeft", RaycastTarget = false}},
    },
}
