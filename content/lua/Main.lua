-- The first script: GameScripts runs it when the player enters.
local json = require 'cjson'
local Meadow = require 'Meadow'

-- What one run stores, the next one reads.
local day = (PlayerPrefsX.Get('Day') or 0) + 1
PlayerPrefsX.Set('Day', day)
print('Good morning! Day ' .. day .. ' begins.')

-- Work that takes more than a frame is a coroutine.
StartCoroutine(function()
    Yield(SampleGame.LoadScene('Meadow'))
    print('The meadow is there, with ' .. SceneObject.FindComponents(Egg).Count .. ' eggs.')
    Meadow.Begin(json.decode(VantorFramework.ResourceManager.LoadConfig('client/monsters')))
end)
