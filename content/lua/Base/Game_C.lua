-- The game's beginning and end.
Game = {}

-- All packs are there, but the client's own modules begin only after this: what needs them waits for the first beat.
function Game.OnInitOK()
    Audio.Begin()
    VantorFramework.GameManager.IsPrivacyOk = true  -- this game asks the player for nothing that would need consent
    local first
    first = UpdateBeat:Add(function()
        UpdateBeat:RemoveListener(first)
        require('Meadow').Enter()
    end)
end

-- The client goes back to its launcher. Nothing of this state is left afterwards.
function Game.Clear()
    print('Good night!')
    LuaHelper.GetLuaManager():StopAllRoutines()  -- of those who live in the scenes
    Audio.End()
    SceneSchedulerNative.ClearScene()
end
