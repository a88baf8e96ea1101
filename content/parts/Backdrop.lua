-- The background picture while the game starts and updates. more: further components for it.
return function(more)
    return {
        -- The picture is as wide as the screen. On high screens, this grass goes on below it, and the camera's
        -- background above it, as the sky.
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
