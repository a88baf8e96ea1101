-- A fight, from the entry to the way back. Battle.Begin gets who fights, and where the player goes afterwards:
--
--     Battle.Begin {
--         mine = {{
--             kind = 'Sproutling', head = neighbor.kind.head, traits = neighbor.traits, skills = {'Shot', 'Strike'}, level = 1, place = 1,
--         }},
--         theirs = ...,
--         seed = 7,                                            -- of the fight's random numbers
--         cards = 6,                                           -- that the player holds; 4 if this is missing
--         isAlone = true,                                      -- without a server, which otherwise confirms each card
--         back = function(hasWon) Places.Go(Places.Meadow) end,
--         onWin = function() end,                              -- may be missing; comes as soon as the player has won
--         onEvolve = function(fighter) end,                    -- may be missing; this fighter evolves after the victory
--     }
local Countdown = require 'Battle/Countdown'
local Fight = require 'Battle/Fight'
local Formation = require 'Battle/Formation'
local Hand = require 'Battle/Hand'
local KeyCursor = require 'KeyCursor'
local Places = require 'Places/Places'
local Stage = require 'Battle/Stage'
local Texts = require 'Texts'
Battle = {}

local panels = VantorFramework.PanelManager
local LongestThought = 20  -- seconds to choose a card; then one is played by itself
local LongestSilence = 5   -- seconds without an answer; then the server is asked again

local panel, course
local fights = 0  -- the number of the latest fight
local sent        -- the number of a card that the server hasn't sent back yet
local played      -- the numbers of the chosen card and its target, once the server has sent them back; at once without a server

-- The game server sends each card back, and only then it is played: a lost link delays a fight, but changes nothing in
-- it. Only the first answer counts.
function Rpc.functions.PlayCard(number, card, target)
    if number == fights and card == sent then sent, played = nil, {card, target} end
end

-- Sends a card to the server until it comes back. A player who has to wait for more than a second sees why.
local function tellServer(card, target)
    local sign, began = panel.Transform:Find('Waiting').SceneObject, Clock.UnscaledTime
    sent, played = card, nil
    while sent do
        Rpc.Call('PlayCard', fights, card, target)
        local asked = Clock.UnscaledTime
        Yield(function()
            sign:SetActive(sent ~= nil and Clock.UnscaledTime - began > 1)
            return not sent or Clock.UnscaledTime - asked > LongestSilence
        end)
    end
end

local function letPlay(fight, isAlone)
    local card, target
    Stage.LetThink(true)
    Hand.Offer(fight, function(...) card, target = ... end)
    Countdown.Start(LongestThought)
    local pause = panel.Transform:Find('Pause').SceneObject
    Yield(function()
        Countdown.Pause(Stage.isPaused or EventSystem.IsCovered(pause))  -- by a message box, or while the link is lost
        if not card and Countdown.IsOver() then Hand.Choose() end
        return card
    end)
    Countdown.Stop()
    Stage.LetThink(false)
    Hand.Close()
    if isAlone then played = {card, target} else tellServer(card, target) end
    while Stage.isPaused do Yield() end
    return unpack(played)
end

-- Tells listeners of 'OnFight' whether a fight is going on, and not paused. Meanwhile, the buttons that lead to other
-- places are hidden: a stray tap on them would end the fight.
local function tellOthers(isOn) EventManager.OnGlobalEvent('OnFight', isOn) end

local function showButtons(areThere)
    for _, name in ipairs {'Hand', 'Pause', 'Speed'} do panel.Transform:Find(name).SceneObject:SetActive(areThere) end
    tellOthers(areThere)
end

local function tell(move)
    local hits = {}
    for _, hit in ipairs(move.hits) do
        table.insert(hits, ('%s loses %d%s'):format(hit.at.traits.name, hit.damage, hit.falls and ' and falls' or ''))
    end
    print(('%s: %s. %s.'):format(move.by.traits.name, move.skill, table.concat(hits, ', ')))
end

local function run(how)
    local fight, hero = Fight.New(how.seed, how.mine, how.theirs, how.cards), nil
    Stage.Enter(fight.fighters)
    Formation.Arrange(fight.sides[1])
    Stage.ShowBars()
    showButtons(true)
    while not fight.winner do
        for _, move in ipairs(fight:Play(letPlay(fight, how.isAlone))) do
            tell(move)
            Stage.Show(move)
            hero = move.by
        end
    end
    how.hasWon = fight.winner == 1
    print(how.hasWon and 'The player has won.' or 'The others have won.')
    if how.hasWon and how.onWin then how.onWin() end
    showButtons(false)
    Stage.Rest()
    -- The monster that struck the last blow for the player evolves, if it can.
    local news = ''
    if fight.winner == 1 and hero.evolves then
        if how.onEvolve then how.onEvolve(hero) end
        Stage.Evolve(hero)
        news = Texts.Interface('HasEvolved', hero.traits.name)
    end
    if fight.winner == 1 then Audio.Play(Audio.Victory) end
    Stage.Cheer(fight.winner)
    Stage.Wait(1.5)
    local last = panel.Transform:Find('End')
    last:Find('Title'):GetComponent(Text).Text = Texts.Interface(fight.winner == 1 and 'Victory' or 'Defeat')
    last:Find('News'):GetComponent(Text).Text = news
    last.SceneObject:SetActive(true)
    KeyCursor.Select(last:Find('Way/Back').SceneObject)
end

-- --- What the player may do at any time ---

-- Shows one of the two signs on a button.
local function switch(name, isOn, off, on)
    panel.Transform:Find(name .. '/' .. off).SceneObject:SetActive(not isOn)
    panel.Transform:Find(name .. '/' .. on).SceneObject:SetActive(isOn)
end

local function showPanel(how)
    panels.CreatePanel('UI_Battle_Panel', function(_, made)
        panel = made
        local screen = panel:GetComponent(VantorFramework.LuaBehaviour)
        local function press(path, work) screen:AddClick(panel.Transform:Find(path).SceneObject, work) end
        press('Pause', function()
            Stage.Pause(not Stage.isPaused)
            tellOthers(not Stage.isPaused)
            switch('Pause', Stage.isPaused, 'Running', 'Waiting')
        end)
        press('Speed', function()
            Stage.Hurry(not Stage.isFast)
            switch('Speed', Stage.isFast, 'Usual', 'Fast')
        end)
        press('End/Way/Back', function() how.back(how.hasWon) end)
        KeyCursor.Lead(panel.Transform:Find('Cursor'), panel.Transform:Find('Pause'))
        Countdown.Begin(panel)
        Hand.Begin(panel)
    end, nil)
end

-- --- The player comes and goes ---

function Battle.Begin(how)
    fights = fights + 1
    Places.Go(Places.Battlefield, function()
        Stage.Prepare(how)
        Formation.Prepare()
        showPanel(how)
        Audio.PlayMusic(Audio.Contest)
    end, function() course = StartCoroutine(run, how) end)
end

local function stop()
    if not panel then return end
    StopCoroutine(course)
    Formation.End()
    Hand.End()
    Stage.Stop()
    panels.ClosePanelUI(panel)
    panel, course = nil, nil
    tellOthers(false)
    Audio.PlayMusic(Audio.Morning)
end

EventManager.Listen('OnLeave', stop)
EventManager.Listen('OnPlace', function()
    stop()  -- does nothing if 'OnLeave' came before
    Stage.Clear()
end)

-- The client calls this function by its name when a skill hides a side's monsters, or those on some of its places, and
-- when it shows them again.
Battle.ShowPelokin = Stage.ShowForce

return Battle
