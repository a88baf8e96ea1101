-- The first script: GameScripts in the start scene runs it once all packs are open.
local json = require 'cjson'
local Meadow = require 'Meadow'

-- What one run stores, the next one reads.
local day = SampleGame.GetNumber('Day') + 1
SampleGame.SetNumber('Day', day)
print('Good morning! Day ' .. day .. ' begins.')

local function askForNews()
    local page = SampleGame.Fetch('Android/FileList.json')
    if not page then return print('There is no server to ask for news.') end
    Yield(page)
    if page.Error ~= '' then return print('The server has no news: ' .. page.Error) end
    local count = 0
    for _ in pairs(json.decode(page.Text)) do count = count + 1 end
    print('The server has ' .. count .. ' packs.')
end

-- Work that takes more than a frame is a coroutine.
StartCoroutine(function()
    Yield(SampleGame.LoadScene('Meadow'))
    print('The meadow is there, with ' .. SceneObject.FindComponents(Egg).Count .. ' eggs.')
    Meadow.Begin(json.decode(SampleGame.FindText('monsters.json').Text))
    askForNews()
end)
