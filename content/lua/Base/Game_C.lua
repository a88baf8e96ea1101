-- The game's beginning and end.
Game = {}

-- All packs are there. The login screen has come with them, and leads on to EnterGame.
function Game.OnInitOK()
    Audio.Begin()
    require('Shape').Follow()
    VantorFramework.GameManager.IsPrivacyOk = true  -- this game asks the player for nothing that would need consent
end

-- The client goes back to its launcher. Nothing of this state is left afterwards.
function Game.Clear()
    print('Good night!')
    LuaHelper.GetDialogueMgr():OnReset()  -- or the next player's first story would have to end this one, and its panel
    LuaHelper.GetDialogueMgr():Clear()
    LuaHelper.GetLuaManager():StopAllRoutines()  -- of those who live in the scenes
    Audio.End()
    require('Places/Places').Close()
end
