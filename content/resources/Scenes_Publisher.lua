-- The SDK of a publisher, and the canvas of its pages: both outlive this scene, which is loaded once in a run. All that belongs to
-- them is built in, since packs close when the game begins anew.
return {
    Object "SDK" {
        OrvelloGames.BriskSDK {
            appKey = "7d1f4c0b9a3e4f528c6b1e0d5a7f9c32", osVersion = "11", appVersion = "1.0.0", appUrl = "com.omni.client", language = "en",
        },
        BriskSDKConector {uiCanvas = "Publisher", SignInObj = "publisher/SignIn", purchaseObj = "publisher/Purchase"},
    },
    -- Over the game's own panels
    Object "Publisher" {
        Layer = "UI", Canvas {Mode = "Camera", SortingOrder = 30000},
        CanvasScaler {ScaleMode = "ScaleWithScreenSize", ReferenceResolution = {1334, 750}, MatchWidthOrHeight = 1}, CanvasCaster,
    },
}
