-- The pages of a publisher's accounts. All are of one size, so that one covers another. Their fixed words come from the
-- LauangeChange of each page, in its own language.
local Controls = require "parts/Controls"
local Finger, Ink, Paper, Shade = Controls.Finger, Controls.Ink, Controls.Paper, Controls.Shade

local Account = {Wide = 760, High = 650, Left = 50, Right = 388, Inner = 660, Half = 322}

-- The first look is that of what lies behind the page. The last buttons are the ways out, for a phone's back key, too. A page
-- that nothing lies over may have another height.
function Account.Page(name, behind, inside, out, high)
    return Controls.Whole(name) {
        BackKey {Buttons = out},
        Controls.Whole "Behind" {behind, AutoAdjustAllScreen {Align = "LEFT_AND_RIGHT"}},
        Object "Page" {
            RectTransform {SizeDelta = {Account.Wide, high or Account.High}},
            Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = Paper},
            Shadow {EffectColor = "#1d1a2680", EffectDistance = {0, -8}},
            inside,
        },
    }
end

function Account.Field(name, place, look)
    return Controls.Frame(name, place, Shade) {
        InputField {Colors = Controls.States, TextComponent = "Text", Placeholder = "Nothing", CharacterLimit = 64} (look or {}),
        Controls.Label("Text", {24, 0, place[3] - 48, place[4]}, "", 30, {Style = "Bold"}),
        Controls.Label("Nothing", {24, 0, place[3] - 48, place[4]}, "", 28, {Color = Ink .. "80"}),
    }
end

-- What went wrong, in the words of the service.
function Account.Warning(name)
    return Controls.Frame(name, {100, 20, Account.Wide - 200, 76}, "#f7d9cb") {
        Controls.Label("Words", {16, 0, Account.Wide - 232, 76}, "", 26,
            {Style = "Bold", Color = "#a8391c", Alignment = "MiddleCenter", BestFit = true, BestFitMin = 16, BestFitMax = 26}),
    }
end

-- Within the page, so that the one over it covers it. The place is that of the upper left corner of what it stands in.
function Account.Close(x, y) return Controls.Close(Account.Wide - 48 - (x or 0), 58 - (y or 0)) end

-- Words to touch, on one or two lines.
function Account.Link(name, place, more)
    return Controls.Area(name, place) {BlockingGraphic, Button {Colors = Controls.States, TargetGraphic = "Caption"} (more or {})}
end
function Account.LinkWords(name, place)
    return Controls.Label(name, place, "", 24, {Color = "#2f6fb0", Style = "Bold", Alignment = "MiddleCenter", BestFit = true, BestFitMin = 16, BestFitMax = 24})
end

return Account
