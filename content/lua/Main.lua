-- The first script. The client runs it, calls Main, and goes on with PreLoad, Base/Game_C and Base/EventManager.

function Main()
    -- What one run stores, the next one reads.
    local day = (tonumber(PlayerPrefsX.Get('Day')) or 0) + 1
    PlayerPrefsX.Set('Day', day)
    print('Good morning! Day ' .. day .. ' begins.')
end
