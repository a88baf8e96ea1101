-- The game's beginning and end.
Game = {}

-- The client calls this when a game begins, once scripts can use the packs. The login screen comes once IsPrivacyOk is
-- set, and leads on to EnterGame.
function Game.OnInitOK()
    Audio.Begin()
    require('Shape').Follow()
    VantorFramework.GameManager.IsPrivacyOk = true  -- this game asks for no consent before the login screen
end

-- The client calls this when it goes back to the start screen. All scripts end then; the next game runs them anew.
function Game.Clear()
    print('Good night!')
    LuaHelper.GetDialogueMgr():OnReset()  -- it outlives the scripts, and would still be in the middle of a story
    LuaHelper.GetDialogueMgr():Clear()
    LuaHelper.GetLuaManager():StopAllRoutines()  -- or they would go on while the scenes are destroyed
    Audio.End()
    require('Places/Places').Close()
end
