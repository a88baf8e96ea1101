-- The game's stories. DialogueMgr plays one by its number, step by step. It calls GL_DialogueCtrl.OnStartCallBack for each action of a
-- step, and OnCloseUICallBack when the story ends. What the actions do stands in the column "actions" of the table normal/DialogueBase,
-- in the same order as in the column "step_index":
--
--     {"type": 1, "tamer": 106}                                          somebody appears: a row of normal/Tamer
--     {"type": 3, "text": 101}                                           they say a text of StringConfig_Dialogue
--     {"type": 3, "text": 102, "answers": [{"text": 111, "to": 3},       the player answers, and so chooses the next step. Without "to",
--                                          {"text": 112}]}               the player leaves, and another time, the story begins anew
--
-- During a story, the player can do nothing else: listeners of 'OnStory' hear true when it begins, and false when it
-- ends. Listeners of 'OnStoryTold' get the number of a story that was heard to its end.
local json = require 'cjson'
local Speech = require 'Story/Speech'
local Texts = require 'Texts'
local Dialogue = {}

local Events, Kinds = DialogueMgr.eEventType, eDSActionType
local isTelling = false
local stages, tamers  -- the rows of normal/DialogueBase and normal/Tamer, by their numbers
local speaking        -- the action that speaks
local guest           -- who appears in place of all others: see CustomPlayStage

local function read(name)
    local columns, rows = json.decode(VantorFramework.ResourceManager.LoadConfig('normal/' .. name)), {}
    for i, id in ipairs(columns.id) do
        rows[id] = {}
        for column, cells in pairs(columns) do rows[id][column] = cells[i] end
    end
    return rows
end

-- --- Which ones the player knows ---

local function recall() return Player.Recall('Stories') or {} end

local function remember(stage)
    local told = recall()
    told[tostring(stage)] = true
    Player.Remember('Stories', told)
    print(('Story %d was told.'):format(stage))
    EventManager.OnGlobalEvent('OnStoryTold', stage)
end

function Dialogue.WasTold(stage) return recall()[tostring(stage)] == true end

-- Tells the first of these stories that the player hasn't heard to its end, or else the last one.
function Dialogue.Tell(numbers)
    local told, next = recall(), 1
    while numbers[next + 1] and told[tostring(numbers[next])] do next = next + 1 end
    LuaHelper.GetDialogueMgr():PlayStage(numbers[next])
end

-- --- How one begins and ends ---

local function close()
    guest = nil
    Speech.Close()
    if isTelling then
        isTelling = false
        EventManager.OnGlobalEvent('OnStory', false)
    end
end

local function begin()
    if isTelling then return end
    isTelling = true
    EventManager.OnGlobalEvent('OnStory', true)
    StartCoroutine(function()
        Yield(function() return not isTelling or not Speech.IsOn() or speaking:__eq(nil) end)
        if not isTelling then return end
        LuaHelper.GetDialogueMgr():OnReset()  -- something went wrong: the player mustn't stay behind a panel on which nothing happens
        close()
    end)
end

-- --- What actions do ---

local Acts = {
    [Kinds.AT_ENTRANCE] = function(action, what)
        local who = guest or tamers[what.tamer]
        Speech.Show(who)
        action:DialogueFireEvent(Events.ET_DESTROY)
        assert(who, 'Nobody appears: normal/Tamer has no row ' .. tostring(what.tamer))
    end,
    [Kinds.AT_DIALOGUE] = function(action, what)
        local stage, answers = action.DStageID, {}
        for i, answer in ipairs(what.answers or {}) do answers[i] = Texts.Dialogue(answer.text) end
        local text = Texts.Dialogue(what.text, LuaHelper.GetMe().NickName)
        local function goOn(answer)
            local to = not answer and 0 or tonumber(what.answers[answer].to)  -- nil also for a null in the table
            if to == action.DStepID then return Speech.Say(text, answers, goOn) end  -- a step that follows itself would be over at once
            action:DialogueFireEvent(to and Events.ET_GO_NEXT_STEP or Events.ET_CLOSE_STAGE, to or 0)
            if to and not isTelling then remember(stage) end
        end
        Speech.Say(text, answers, goOn)
        speaking = action
    end,
}

GL_DialogueCtrl = {OnCloseUICallBack = close}

function GL_DialogueCtrl.OnStartCallBack(action)
    begin()
    stages, tamers = stages or read 'DialogueBase', tamers or read 'Tamer'
    local stage, wanted = stages[action.DStageID], action:GetStepInfo().step_index
    for i, index in ipairs(stage.step_index) do
        if index == wanted then return Acts[stage.actions[i].type](action, stage.actions[i]) end
    end
end

-- DialogueSceneTest calls this to play a story in which one person speaks for all: a row of the table normal/Tamer or, if tamer is 0, of
-- normal/Unit. The other parameters are fields of the DialogueSceneTest, and say how this person is shown.
function GL_DialogueCtrl.CustomPlayStage(stage, unit, x, y, scale, tamer, size, place, ratio, from, turn, samples)
    local stories = LuaHelper.GetDialogueMgr()
    stories:OnReset()
    local who = tamer > 0 and read('Tamer')[tamer] or read('Unit')[unit]
    if who then
        guest = {
            name = who.name or Texts.Unit(unit - 100), model = who.model, scale = scale,
            size = size, place = place + Vector2(x, y), ratio = ratio, from = from, turn = turn, samples = samples,
        }
    end
    stories:PlayStage(stage)
end

EventManager.Listen('OnPlace', function() LuaHelper.GetDialogueMgr():OnReset() end)

return Dialogue
