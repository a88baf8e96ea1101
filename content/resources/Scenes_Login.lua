-- The scene behind the update screen and the login. The game's scripts begin here.
return {
    Object "Login" {LoginSceneCtrl},
    -- Doesn't see the layers UI and UI2: the user interface's own camera draws these, also characters on screens.
    -- Nor does it find colliders nearer than 1 unit, which are for fingers on the user interface.
    Object "Camera" {
        LocalPosition = {0, 0, -10},
        Camera {IsMain = true, Background = "#9fd4e8", Near = 1, CullingMask = 2^32 - 1 - 2^5 - 2^8},
    },
    -- Seen when the game begins anew: then, no logo stands before it.
    Object "Backdrop" {
        Canvas {Mode = "Camera", WorldCamera = "Camera"},
        CanvasScaler {ScaleMode = "ScaleWithScreenSize", ReferenceResolution = {1334, 750}, MatchWidthOrHeight = 1},
        (require "parts/Backdrop") {},
    },
    Object "Sun" {LocalRotation = {50, -30, 0}, Light {Color = "#fff4d6", Intensity = 0.7}},
}
