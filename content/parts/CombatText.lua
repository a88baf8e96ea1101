-- A short text over somebody in a battle. Its object takes the place and the rotation of who it is about. So what is to be seen hangs
-- over the head, on "Rise", which the clip moves, and faces the camera below that.
local CombatText = {}

local Overlay = "resources/Material/MatOverlay"  -- nobody stands before it

local function text(name, control, clip, shown)
    return Object(name) {
        Layer = "Bubble3DUI", BattleTextPoolCtrl {DelayReleaseTime = 0.9} (control), Animation {Clips = {"battle/Rising/" .. clip}, PlaysAutomatically = true},
        Object "Head" {LocalPosition = {0, 0.8, 0}, Object "Rise" {
            Object "Face" {
                Layer = "Bubble3DUI", RectTransform {SizeDelta = {0, 0}}, LocalScale = 0.007,
                HpBarFollow3DGameObject, Canvas {Mode = "World", SortingOrder = 10}, CanvasGroup {BlocksRaycasts = false},
                shown,
            },
        }},
    }
end

function CombatText.Number(name, clip, color)
    return text(name, {ImgText = "Shown"}, clip, Object "Shown" {
        RectTransform {SizeDelta = {48, 64}}, UIImageText {RawImg = "Num", _zeroSpriteId = 3000, _spacing = -11},
        Object "Num" {
            RectTransform {AnchorMin = {0, 0.5}, AnchorMax = {0, 0.5}, Pivot = {0, 0.5}, SizeDelta = {48, 64}},
            Image {Sprite = "battle/Digits/Digit 0", Color = color, Material = Overlay, PreservesAspect = true, RaycastTarget = false},
        },
    })
end

function CombatText.Words(name, color)
    return text(name, {textComponent = "Shown"}, "Number", Object "Shown" {
        RectTransform {SizeDelta = {600, 60}},
        Text {FontSize = 40, Style = "Bold", Color = color, Alignment = "MiddleCenter", Sideways = "Overflow", Material = Overlay, RichText = false, RaycastTarget = false},
        Outline {EffectColor = "#3e2418", EffectDistance = {2.5, 2.5}},
    })
end

return CombatText
