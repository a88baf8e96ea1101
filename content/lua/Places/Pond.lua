-- The pond, where the player may dive.
local Places = require 'Places/Places'
local Texts = require 'Texts'

local panels = VantorFramework.PanelManager
local Seconds = 2.4  -- from above the water to the floor
local panel, caption
local air  -- the panel's element that shows how long the player's air will last in this dive
local isDiving, depth = false, 0  -- depth: from 0, above the water, to 1, at the floor

-- Moves the camera to the present depth: first out over the water, then down.
local function place(eye)
    local part = depth * depth * (3 - 2 * depth)
    eye.Pos = Vector3(0, 2.3 - 3.5 * part ^ 2.2, -10 + 7 * math.sin(part * math.pi / 2))
    eye.Rot = Quaternion.Euler(8 + 10 * math.sin(part * math.pi) - 3 * part, 0, 0)
end

local function dive(on)
    isDiving = on
    if on then
        air = SceneObject.Copy(panel.Transform:Find('Air').SceneObject, panel.Transform)
        air:SetActive(true)
    else
        Object.Destroy(air)
    end
    caption.Text = Texts.Interface(on and 'ComeUp' or 'Dive')
end

local function swim()
    local eye, own = LuaHelper.GetGameManager():GetGameModule('CameraModule'), panel
    while panel == own do
        if isDiving and air.Transform:Find('Time'):GetComponent(Text).Text == '00 : 00' then dive(false) end
        local goal = isDiving and 1 or 0
        if depth ~= goal then
            local step = Clock.DeltaTime / Seconds
            depth = isDiving and math.min(depth + step, 1) or math.max(depth - step, 0)
            place(eye)
        end
        Yield()
    end
end

EventManager.Listen('OnPlace', function(to)
    if to == Places.Pond then
        isDiving, depth = false, 0
        panels.CreatePanel('UI_Pond_Panel', function(_, made)
            panel = made
            local button = made.Transform:Find('Dive')
            caption = button:Find('Caption'):GetComponent(Text)
            made:GetComponent(VantorFramework.LuaBehaviour):AddClick(button.SceneObject, function() dive(not isDiving) end)
            StartCoroutine(swim)
        end, nil)
    elseif panel then
        panels.ClosePanelUI(panel)
        panel = nil
    end
end)
