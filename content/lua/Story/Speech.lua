-- The panel on which somebody speaks: letter by letter, until the player goes on or answers.
--
--     Speech.Show {name = 'Alma', model = 'Elder'}
--     Speech.Say('And did she come?', {'Yes.', 'No.'}, function(answer) ... end)    -- answer: 1 or 2. Without answers, any tap goes on
--     Speech.Close()
local KeyCursor = require 'KeyCursor'
local Lines = require 'Story/Lines'
local Shape = require 'Shape'
local Speech = {}

local Panels, show = VantorFramework.PanelManager, LuaHelper.GetShowUIModel()
local Speeds, Speed = {Chinese = 14, Korean = 20}, 32  -- letters a second for these values of LanguageName, and for all others
local Pause, Thought = 0.25, 0.4                       -- seconds that a whole line, and its answers, stay at least, however fast the fingers are
local MostAnswers = 3
local LongestWait = 10                                 -- seconds until the panel has to be loaded: see Speech.IsOn
local LeastHeight, Margins = 190, 64  -- of the frame around the words
-- The speaker's picture, and how they stand before its camera
local Usual = {size = Vector2(460, 460), place = Vector2(230, 0), scale = 100, from = Vector3(0, -0.92, 1.9), turn = 165, samples = 4}

local panel           -- nil while there is none, or while it loads
local isComing = false
local asked           -- when the panel was asked for
local opener          -- the control that had the keyboard focus before
local said            -- {text, answers, goOn, line = the text in lines, since = when all of it was written}; nil: nobody speaks
local speaker, doll   -- who is to be seen, and the number of the picture

local function find(path) return panel.Transform:Find(path) end
local function switch(path, on) find(path).SceneObject:SetActive(on) end

-- --- What is said ---

-- Returns the button of an answer, or the answer of a button: the first answer is on top, and the first button below.
local function placeOf(answer) return #said.answers + 1 - answer end

-- Is called when a line is written to its end. That may be late: in the middle of the next one.
local function finish()
    if not said or said.since or find('Frame/Line'):GetComponent(TextPic).Text ~= said.line then return end
    said.since = Clock.UnscaledTime
    switch('Frame/More', #said.answers == 0)
    for i = 1, #said.answers do
        local button = find('Frame/' .. placeOf(i)).SceneObject
        button:SetActive(true)
        if i == 1 then KeyCursor.Select(button) end
    end
end

local function write()
    local label, writer = find('Frame/Line'):GetComponent(TextPic), find('Frame/Line'):GetComponent(DramaWordPlay)
    switch('Frame/More', false)
    for place = 1, MostAnswers do
        local button = find('Frame/' .. place)
        button:Find('Caption'):GetComponent(Text).Text = said.answers[placeOf(place)] or ''
        button.SceneObject:SetActive(false)
    end
    KeyCursor.Select(find('Frame').SceneObject)
    said.line, said.since = Lines.Break(label, said.text), nil
    local frame = find('Frame')
    frame.SizeDelta = Vector2(frame.SizeDelta.x, math.max(LeastHeight, label.PreferredHeight + Margins))
    label.Text = ''
    writer.onPlayFinishedLua = finish
    writer:PlayDrama(said.line, Speeds[LanguageMgr.Instance.LanguageName:match('^%a+')] or Speed)
end

-- place: the button of an answer; nil if there are none.
local function goOn(place)
    if not said or not said.since or Clock.UnscaledTime - said.since < (place and Thought or Pause) then return end
    said.goOn(place and placeOf(place))
end

local function tap()
    if not said then return end
    if not said.since then
        find('Frame/Line'):GetComponent(DramaWordPlay):ShowAllText()
        finish()
    elseif #said.answers == 0 then
        goOn()
    end
end

-- Breaks the text into lines once more, when the phone was turned or unfolded.
local function breakAnew()
    if not said then return end
    local wasWhole = said.since
    write()
    if wasWhole then tap() end
end

-- --- Who speaks ---

local function removeFace()
    if doll then show:RemoveModelDoll(doll) end
    doll = nil
    if panel then switch('Frame/Actor', false) end
end

local function showFace()
    removeFace()
    switch('Frame/Name', speaker ~= nil)
    if not speaker then return end
    local name, picture, look = find('Frame/Name/Word'):GetComponent(Text), find('Frame/Actor'), setmetatable(speaker, {__index = Usual})
    name.Text = speaker.name
    picture.SizeDelta, picture.AnchoredPosition = look.size, look.place
    local pixels = look.size * (look.ratio or name.PixelsPerUnit)
    RTCameraCtrl.antiAliasing = look.samples
    local id
    id = show:CreateUIModelRT(1, look.model, false, look.scale, look.from, Vector3(0, look.turn, 0), nil, pixels.x, pixels.y,
        picture:GetComponent(RawImage), true, function()
            -- Somebody else may speak by now, or the game may have ended.
            if doll == id and panel and not panel:__eq(nil) then switch('Frame/Actor', true) else show:RemoveModelDoll(id) end
        end)
    doll = id
end

-- --- The panel ---

local function close()
    local closed = panel
    panel = nil
    removeFace()
    KeyCursor.Select(opener)
    Panels.ClosePanelUI(closed)
end

local function fade(isIn)
    local group, alpha = panel:GetComponent(CanvasGroup), panel:GetComponent(Motiva.uTweenAlpha)
    group.Interactable, group.BlocksRaycasts = isIn, isIn  -- while the panel fades out, the back key still belongs to it, and does nothing
    alpha:SetActionOnFinished(function()
        if panel and not said then close() end
    end)
    alpha:Play(isIn)
end

local function fill()
    local screen = panel:GetComponent(VantorFramework.LuaBehaviour)
    for _, path in ipairs {'Touch', 'Frame'} do screen:AddClick(find(path).SceneObject, tap, false) end
    for i = 1, MostAnswers do
        screen:AddClick(find('Frame/' .. i).SceneObject, function() goOn(i) end)
    end
    local line = find('Frame/Line')
    Shape.Watch(screen, function() return line.Rect.width end, breakAnew)
    KeyCursor.Lead(find('Cursor'), find('Frame'))
    StartCoroutine(showFace)  -- as a routine: even if the speaker can't be shown, the words have to appear
    fade(said ~= nil)
    if said then write() end
end

local function open()
    if isComing then return end
    isComing, asked, opener = true, Clock.UnscaledTime, KeyCursor.Selected()
    Panels.CreatePanel('UI_Dialogue_Panel', function(_, made)
        panel, isComing = made, false
        local isWhole = false
        StartCoroutine(function()
            fill()
            isWhole = true
        end)
        if isWhole then return end
        said = nil  -- fill has failed: the panel would stay open, and the player couldn't get past it
        close()
    end, nil)
end

function Speech.Show(who)
    speaker = who
    if panel then StartCoroutine(showFace) end
end

function Speech.Say(text, answers, whenGoingOn)
    assert(#(answers or {}) <= MostAnswers, 'There is no room for so many answers: ' .. text)
    said = {text = text, answers = answers or {}, goOn = whenGoingOn}
    if not panel then return open() end
    if not speaker then showFace() end  -- removes the last speaker, with whom the panel may still be fading out
    fade(true)
    write()
end

-- Whether somebody speaks. False, too, if the panel hasn't come within LongestWait seconds: it may never come.
function Speech.IsOn() return said ~= nil and (panel ~= nil or Clock.UnscaledTime - asked < LongestWait) end

function Speech.Close()
    said, speaker = nil, nil
    if panel then fade(false) end
end

return Speech
