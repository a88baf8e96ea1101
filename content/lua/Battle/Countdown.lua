-- How many seconds the player has for his card.
local Countdown = {}

local Urgent = 5
local Ink, Red = Color(0.33, 0.27, 0.23), Color(0.85, 0.25, 0.18)

local clock, label, last

function Countdown.Begin(panel)
    clock = panel.Transform:Find('Countdown/Seconds'):GetComponent(BattleCountDown)
    label = clock:GetComponent(Text)
end

local function show(on) clock.Transform.Parent.SceneObject:SetActive(on) end

-- The second in which it begins or goes on doesn't count.
local function skipSecond() clock.m_currentTime = 2147483647 end

function Countdown.Start(seconds)
    clock:SetStartTime(seconds - 1)  -- it adds one for that second
    skipSecond()
    label.Text, label.Color, last = tostring(seconds), Ink, seconds
    show(true)
end
function Countdown.Stop() show(false) end

-- To be asked in every frame: the last seconds beat.
function Countdown.IsOver()
    local left = clock.m_countNumber
    if left < last and left <= Urgent then
        label.Color = Red
        Motiva.uTweenScale.Begin(clock.SceneObject, Vector3(1.5, 1.5, 1), Vector3.One, 0.4)
    end
    last = left
    return left <= 0
end

-- Game time goes on in a pause.
function Countdown.Pause(on)
    if clock.Enabled ~= on then return end
    clock.Enabled = not on
    if not on then skipSecond() end
end

return Countdown
