-- The screen's shape. On nearly square screens, controls would be too small for fingers: there, everything is larger,
-- and pages are narrower and higher. Listeners of 'OnShape' hear when the screen becomes nearly square, and when it no
-- longer is.
local Shape = {isSquare = false}

local Usual = {wide = 1334, high = 750}   -- units of the user interface that are in view at least
local Square = {wide = 1080, high = 1070}

local function fit(wide, high)
    local byWidth, byHeight = wide / Usual.wide, high / Usual.high
    local isSquare = wide < 1.1 * high
    local scale = isSquare and math.min(wide / Square.wide, high / Square.high) or math.min(byWidth, byHeight)
    local canvas = SceneObject.Find('UICanvas')
    canvas:GetComponent(CanvasScaler).MatchWidthOrHeight = byWidth == byHeight and 0 or math.log(scale / byWidth) / math.log(byHeight / byWidth)
    -- Fingers tremble: a drag only begins when one has moved so far.
    EventSystem.Current.DragThreshold = math.ceil(16 * scale)
    if isSquare == Shape.isSquare then return end
    Shape.isSquare = isSquare
    if EventManager then EventManager.OnGlobalEvent('OnShape') end  -- EventManager is nil until its script has run, at the start
end

-- Makes a page smaller on a nearly square screen. For pages without a table `square`: see Pages/Page.lua.
function Shape.Fit(page)
    if not Shape.isSquare then return end
    local part = (Square.wide - 24) / page.SizeDelta.x
    page.LocalScale = Vector3(part, part, 1)
    page.Parent:Find('Shadow').SceneObject:SetActive(false)  -- it has the size of the larger page
end

-- screen: the LuaBehaviour of a panel. For as long as this panel is there, calls onChanged() whenever length() returns something else. By
-- then, all parts of the panel have their new places.
function Shape.Watch(screen, length, onChanged)
    screen:StartRoutine(WrapLuaCoroutine(function()
        while true do
            local before = length()
            Yield(function() return length() ~= before end)
            onChanged()
        end
    end))
end

-- Fits the user interface to the screen, now and whenever that changes.
function Shape.Follow()
    local wide, high
    StartCoroutine(function()
        while true do
            -- While the interface is hidden, EventSystem.Current is nil. The interface is fitted when it appears again.
            if EventSystem.Current and (wide ~= DeviceTool.RealWidth or high ~= DeviceTool.RealHeight) then
                wide, high = DeviceTool.RealWidth, DeviceTool.RealHeight
                fit(wide, high)
            end
            Yield()
        end
    end)
end

return Shape
