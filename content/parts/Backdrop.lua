-- What lies behind the way into the game. More are further components of its picture.
return function(more)
    return {
        -- As wide as the screen, and as high as its shape wants. On high screens, the sky goes on above and the grass below.
        Object "Grass" {
            RectTransform {AnchorMin = {0, 0}, AnchorMax = {1, 0.5}, SizeDelta = {0, 0}},
            Image {Color = "#86c058", RaycastTarget = false}, AutoAdjustAllScreen {Align = "LEFT_AND_RIGHT"},
        },
        Object "Picture" {
            RectTransform {AnchorMin = {0, 0.5}, AnchorMax = {1, 0.5}, SizeDelta = {0, 4000}},
            Image {Sprite = "resources/LoadingImg/Pebblets_3", PreservesAspect = true}, AutoAdjustAllScreen {Align = "LEFT_AND_RIGHT"},
            more,
        },
    }
end
