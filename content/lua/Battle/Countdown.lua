-- How many seconds the player has for a card.
local Countdown = {}

local Urgent = 5
local Ink, Red = Color(0.33, 0.27, 0.23), Color(0.85, 0.25, 0.18)

local clock, label, last

function Countdown.Begin(panel)
    clock = panel.Transform:Find('Countdown/Seconds'):GetComponent(BattleCountDown)
    label = clock:GetComponent(Text)
end

local function show(on) clock.Transform.Parent.SceneObject:SetActive(on) end

-- The clock counts down when the current second is later than m_currentTime, the one that it saw last. After a start or
-- a pause, that is an old one, and the first frame would count a second too many.
local function skipSecond() clock.m_currentTime = 2147483647 end

function Countdown.Start(seconds)
    clock:SetStartTime(seconds - 1)  -- SetStartTime adds one
    skipSecond()
    label.Text, label.Color, last = tostring(seconds), Ink, seconds
    show(true)
end
function Countdown.Stop() show(false) end

-- Returns whether the time is over. Call this in every frame: it also makes the number red and lets it pulse in the last seconds.
function Countdown.IsOver()
    local left = clock.m_countNumber
    if left < last and left <= Urgent then
        label.Color = Red
        Motiva.uTweenScale.Begin(clock.SceneObject, Vector3(1.5, 1.5, 1), Vector3.One, 0.4)
    end
    last = left
    return left <= 0
end

-- A BattleCountDown goes by the game's time, which doesn't stop in a pause of the fight: so it is disabled meanwhile.
function Countdown.Pause(on)
    if clock.Enabled ~= on then return end
    clock.Enabled = not on
    if not on then skipSecond() end
end

return Countdown
