-- Today's events, a page for each, side by side. lua/Pages/Today.lua lets the player leaf through them.
local Controls = require "parts/Controls"
local Finger = Controls.Finger
local Width = 1034

-- Words is the number of an event's title in the table StringConfig_Interface. The text has the next number.
local events = {{Picture = "today/Pond", Words = 141}, {Picture = "today/Song", Words = 143}, {Picture = "today/Post", Words = 145}}

return Controls.Page("Today", {
    Controls.Head("ui/meadow/Today", 140, 700),
    Controls.Area("Events", {130, 122, Width, 470}) {
        BlockingGraphic, RectMask,
        ReScrollRect {Content = "Row", HorizontalBar = "Bar", Vertical = false, Inertia = false},
        PageScrollTool {bottomParent = "Dots", bottomPrefab = "today/Dot"},
        Controls.Area("Row", {0, 0, #events * Width, 470}) {
            Repeat(#events, function(i)
                local event = events[i]
                return Controls.Frame("Event " .. i, {(i - 1) * Width + 8, 0, Width - 16, 470}, Controls.Shade) {
                    Controls.Picture("Picture", {35, 35, 560, 400}, event.Picture),
                    Controls.Label("Name", {626, 44, 360, 90}, event.Words, 36, {Style = "Bold", BestFit = true, BestFitMin = 22, BestFitMax = 36}),
                    Controls.Label("Words", {626, 146, 360, 180}, event.Words + 1, 28, {Alignment = "UpperLeft", BestFit = true, BestFitMin = 20, BestFitMax = 28}),
                    Controls.Button("Go", {626, 344, 360, Finger}, 147),
                }
            end),
        },
        -- Pages need a scroll bar; nobody has to see it.
        Controls.Area("Bar", {0, 0, 100, 0}) {Scrollbar {Navigation = {Mode = "None"}}},
    },
    Controls.Arrow("Back", 30, 312, "◀"), Controls.Arrow("On", 1174, 312, "▶"),
    Controls.Area("Dots", {647 - #events * Finger / 2, 602, #events * Finger, Finger}) {GridLayoutGroup {CellSize = {Finger, Finger}}},
})
