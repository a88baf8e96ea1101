-- A short text over somebody in a battle, such as the damage of a hit. Its object takes over the position and rotation
-- of the fighter. So all that is seen hangs on "Face", which turns to the camera, and the clip moves the text within
-- it. Numbers rise over the head; words stand at the feet, since cameras that are close leave no room above.
local CombatText = {}

local Overlay = "resources/Material/MatOverlay"  -- is drawn over everybody

local function text(name, control, height, clip, shown)
    return Object(name) {
        Layer = "Bubble3DUI", BattleTextPoolCtrl {DelayReleaseTime = 0.9} (control), Animation {Clips = {"battle/Rising/" .. clip}, PlaysAutomatically = true},
        Object "Head" {LocalPosition = {0, height, 0}, Object "Face" {
            Layer = "Bubble3DUI", RectTransform {SizeDelta = {0, 0}},
            HpBarFollow3DGameObject, Canvas {Mode = "World", SortingOrder = 10}, CanvasGroup {BlocksRaycasts = false},
            shown,
        }},
    }
end

function CombatText.Number(name, clip, color)
    return text(name, {ImgText = "Shown"}, 1.2, clip, Object "Shown" {
        RectTransform {SizeDelta = {48, 64}}, UIImageText {RawImg = "Num", _zeroSpriteId = 3000, _spacing = -11},
        Object "Num" {
            RectTransform {AnchorMin = {0, 0.5}, AnchorMax = {0, 0.5}, Pivot = {0, 0.5}, SizeDelta = {48, 64}},
            Image {Sprite = "battle/Digits/Digit 0", Color = color, Material = Overlay, PreservesAspect = true, RaycastTarget = false},
        },
    })
end

-- Letters are drawn at twice their size and scaled down, or they would be coarse when the camera is close. So size and
-- fontSize have to be twice as large as they should look.
function CombatText.Sharp(name, height, size, fontSize, look)
    return Object(name) {
        RectTransform {AnchoredPosition = {0, height}, SizeDelta = size}, LocalScale = 0.5,
        Text {FontSize = fontSize, Style = "Bold", Alignment = "MiddleCenter", Material = Overlay, RichText = false, RaycastTarget = false} (look),
        Outline {EffectColor = "#3e2418", EffectDistance = {4, 4}},
    }
end

function CombatText.Words(name, color)
    return text(name, {textComponent = "Words"}, 0, "Word", Object "Shown" {
        RectTransform {SizeDelta = {0, 0}},
        CombatText.Sharp("Words", 0, {1000, 120}, 80, {Color = color}),
    })
end

return CombatText
