-- Lays out controls on a page of the workbench, four in a row. Returns a function that places one, and the element with
-- the text about a control, which comes last on the page.
local Controls = require "parts/Controls"
local Finger = Controls.Finger

return function()
    local count = 0
    -- Frames a control under its name. A touch on the name shows the text about it. There are 302 x 176 units for the control.
    local function show(name, inside)
        local x, y = 24 + count % 4 * 314, 122 + math.floor(count / 4) * 288
        count = count + 1
        return Controls.Frame(name, {x, y, 304, 280}, Controls.Shade) {
            Controls.Area("About", {0, 0, 304, Finger}) {
                BlockingGraphic, Button {Colors = Controls.States, TargetGraphic = "Name"},
                Controls.Label("Name", {8, 0, 288, Finger}, name:match "[%w_]+$", 24, {
                    Style = "Bold", Alignment = "MiddleCenter", BestFit = true, BestFitMin = 14, BestFitMax = 24, RaycastTarget = false,
                }),
            },
            Controls.Area("Inside", {1, 92, 302, 176}) {inside},
        }
    end
    -- The text appears beside its control.
    return show, Controls.Whole "Tips" {
        Object "Tip" {
            Active = false, RectTransform {SizeDelta = {420, 170}}, UIScreenAdapter,
            SortingLayerController {orderOpValue = 2},  -- in front of the controls' particles
            Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = Controls.Ink, RaycastTarget = false},
            Controls.Label("Words", {24, 14, 372, 142}, "", 24, {Color = Controls.Paper, BestFit = true, BestFitMin = 16, BestFitMax = 24}),
        },
    }
end
