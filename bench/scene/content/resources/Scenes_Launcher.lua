-- What lua/Main.lua makes its scene of.
return {
    Object "Scripts" {GameScripts {Packs = {"Android/lua_64.vantor3d", "Android/lua_bridge_64.vantor3d"}, Start = {"Main"}}},
    Object "Camera" {LocalPosition = {667, 375, -10}, Camera {IsMain = true, Background = "#335577", Orthographic = true, OrthographicSize = 375, Far = 100}},
    Object "Mover" {LocalPosition = {-500, 0, 0}, LocalScale = {48, 48, 1}, SpriteRenderer {Sprite = "resources/Monster"}},
    Object "Interface" {Canvas, CanvasScaler,
        Object "Label" {RectTransform {AnchorMin = {0, 1}, AnchorMax = {0, 1}, Pivot = {0, 1}, SizeDelta = {600, 26}},
            Text {Text = "-", FontSize = 20, Color = "#ffffff", Alignment = "MiddleLeft", RaycastTarget = false}},
    },
}
