-- The publisher's SDK, and the surface for its pages. There is one for the whole run: scripts copy it when there is none yet.
return Object "PublisherSDK" {
    Object "SDK" {
        OrvelloGames.BriskSDK {
            appKey = "7d1f4c0b9a3e4f528c6b1e0d5a7f9c32", osVersion = "11", appVersion = "1.0.0", appUrl = "com.omni.client", language = "en",
        },
        BriskSDKConector {uiCanvas = "Panels", SignInObj = "SignIn", purchaseObj = "Purchase"},
    },
    -- Over the game's own panels
    Object "Panels" {
        Layer = "UI",
        Canvas {Mode = "Camera", SortingOrder = 30000},
        CanvasScaler {ScaleMode = "ScaleWithScreenSize", ReferenceResolution = {1334, 750}, MatchWidthOrHeight = 1}, CanvasCaster,
    },
}
