-- Parts of the pages for a publisher's accounts, resources/publisher/. Pages that open over others have the same size, so that
-- each covers the one below it. Their fixed words come from the LauangeChange component of each page, in the language that is set there.
local Controls = require "parts/Controls"
local Finger, Ink, Paper, Shade = Controls.Finger, Controls.Ink, Controls.Paper, Controls.Shade

local Account = {Wide = 760, High = 650, Left = 50, Right = 388, Inner = 660, Half = 322}

-- behind: what covers the screen behind the page. out: names of buttons; the phone's back key presses the first of them that
-- can be pressed. high: another height, for a page that never lies over or under another account page.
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

-- Shows what went wrong, in the words of the publisher's service.
function Account.Warning(name)
    return Controls.Frame(name, {100, 20, Account.Wide - 200, 76}, "#f7d9cb") {
        Controls.Label("Words", {16, 0, Account.Wide - 232, 76}, "", 26,
            {Style = "Bold", Color = "#a8391c", Alignment = "MiddleCenter", BestFit = true, BestFitMin = 16, BestFitMax = 26}),
    }
end

-- The close button lies within the page, so that another page covers it. x and y: where its parent begins in the page,
-- if it isn't the page itself.
function Account.Close(x, y) return Controls.Close(Account.Wide - 48 - (x or 0), 58 - (y or 0)) end

-- A link: an area to touch. Its words are its children: LinkWords named "Caption", and further labels.
function Account.Link(name, place, more)
    return Controls.Area(name, place) {BlockingGraphic, Button {Colors = Controls.States, TargetGraphic = "Caption"} (more or {})}
end
function Account.LinkWords(name, place)
    return Controls.Label(name, place, "", 24, {Color = "#2f6fb0", Style = "Bold", Alignment = "MiddleCenter", BestFit = true, BestFitMin = 16, BestFitMax = 24})
end

return Account
