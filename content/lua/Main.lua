-- The first script: GameScripts runs it when the player enters.
local json = require 'cjson'
local Meadow = require 'Meadow'

-- What one run stores, the next one reads.
local day = (PlayerPrefsX.Get('Day') or 0) + 1
PlayerPrefsX.Set('Day', day)
print('Good morning! Day ' .. day .. ' begins.')

UI_Waiting_Panel_Manager.GetInstance()  -- so that it is there when somebody has to wait

-- Work that takes more than a frame is a coroutine. The screen has been dark since the player entered.
StartCoroutine(function()
    Yield(SampleGame.LoadScene('Meadow'))
    print('The meadow is there, with ' .. SceneObject.FindComponents(Egg).Count .. ' eggs.')
    Meadow.Begin(json.decode(VantorFramework.ResourceManager.LoadConfig('client/monsters')))
    local curtain = UI_FadeInOut_Manager.GetInst()
    curtain:FadeOut(0.4, function() curtain:CloseUI() end, nil)
end)
