-- The first script. The client runs it, calls Main, and goes on with PreLoad, Base/Game_C and Base/EventManager.

-- The first picture with smooth edges takes the graphics device as long as several others. It is drawn while the update screen
-- stands still, so that nobody has to wait for it in the meadow.
local function drawOnceWithSmoothEdges()
    local usual = RenderSettings.SampleCount
    RenderSettings.SampleCount = 4
    Yield()
    RenderSettings.SampleCount = usual
end

function Main()
    -- What one run stores, the next one reads.
    local day = (PlayerPrefsX.Get('Day') or 0) + 1
    PlayerPrefsX.Set('Day', day)
    print('Good morning! Day ' .. day .. ' begins.')
    StartCoroutine(drawOnceWithSmoothEdges)
end
