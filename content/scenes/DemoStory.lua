-- Plays a story. The buttons let one person after the other tell it.
local Demo = require "parts/Demo"

return {
    Object "Eye" {Demo.Eye {Background = "#9fd4e8"}},
    Demo.Sun(40, -30),
    Object "Teller" {DialogueSceneTest {
        DialogueID = 1, TamerMode = true,
        RawImageSize = {460, 460}, RawImageAnchoredPosition = {900, 0}, RenderTextureSizeRatio = 2,
        ModelPosToCamera = {0, -0.92, 1.9}, ModelRotate = 165, antiAliasing = "_4Samples",
    }},
}
