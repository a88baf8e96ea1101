-- Before a fight, players drag the heads of their monsters to where they are to stand. A monster that stands there
-- already changes places with the dragged one.
local KeyCursor = require 'KeyCursor'
local Neighbors = require 'Neighbors/Neighbors'
local Stage = require 'Battle/Stage'
local Formation = {}

local battle, panels = VantorBattleEngine, VantorFramework.PanelManager
local Needed = {BattlePlace = PoolRootType.OTHER}
local Head, Button = 124, 270  -- their widths in the row below the field

local team
local panel
local places = {}  -- by number: the rings that mark them in the scene

local function go(fighter, number)
    fighter.place = number
    local actor = Stage.ActorOf(fighter)
    actor.FormationID = number
    Motiva.uTweenLocalPosition.Begin(actor.SceneObject, actor.Transform.LocalPosition, Stage.PlaceOf(1, number), 0.3)
end

local function put(fighter, number)
    for _, other in ipairs(team) do
        if other.place == number then go(other, fighter.place) end
    end
    go(fighter, number)
end

-- Highlights a place while a finger holds a monster over it.
local function light(number, isLit)
    if not places[number] then return end
    local ring = places[number]:GetComponentInChildren(SpriteRenderer)
    ring.Color, ring.Transform.LocalScale = Color(1, 1, 1, isLit and 1 or 0.55), Vector3.One * (isLit and 1.25 or 1)
end

-- Shows the head of a monster in the row, to be dragged by a finger. A finger may also drag the monster itself: the
-- area over it is called "Reach". Returns a function that has to be called in each frame, and lets this area
-- and the name follow the monster.
local function showHead(i, fighter, left)
    local head, reach = panel.Transform:Find('Below/Head ' .. i), panel.Transform:Find('Names/Reach ' .. i)
    local home, over = Vector3(left + (i - 0.5) * Head, 0, 0), nil
    local held  -- what a finger drags: head or reach
    Neighbors.ShowHead(head:Find('Face'):GetComponent(Image), fighter.head, fighter.traits)
    head:Find('Name'):GetComponent(Text).Text = fighter.traits.name
    head.LocalPosition = home
    for _, touched in ipairs {head, reach} do
        touched.SceneObject:SetActive(true)
        local drag = touched:GetComponent(UIDragCtrl)
        drag.OnDragBegin = function()
            if held then return end
            held = touched
            head:SetAsLastSibling()
            local way = head:GetComponent(Motiva.uTweenLocalPosition)
            if way then way.Enabled = false end  -- it was still on its way home
            reach:GetComponent(UI_WorldText_Update).Enabled = held ~= reach
        end
        drag.OnSweepObject = function(_, found)
            if held ~= touched then return end
            light(over, false)
            over = nil
            for number, place in ipairs(places) do
                if found and place.Transform == found then over = number end
            end
            light(over, true)
        end
        drag.OnDragEnd = function()
            if held ~= touched then return end
            if over then put(fighter, over) end
            light(over, false)
            held, over = nil, nil
            reach:GetComponent(UI_WorldText_Update).Enabled = true
            Motiva.uTweenLocalPosition.Begin(head.SceneObject, head.LocalPosition, home, 0.25)
        end
    end
    local name, body = panel.Transform:Find('Names/Place ' .. i), panel.Transform:Find('Names/Body ' .. i)
    return function()
        local at = Stage.ActorOf(fighter).Transform.Position
        name.Position, body.Position = at + Vector3.Up * 1.7, at + Vector3.Up * 0.5
        if held == reach then head.Position = reach.Position end
    end
end

-- Call this when the scene is loaded, and can't be seen yet.
function Formation.Prepare() LuaHelper.GetResManager():PreloadPrefabListAsync(Needed, nil) end

-- Returns when the player has pressed the button that begins the fight.
function Formation.Arrange(fighters)
    team = fighters
    local isReady, follow = false, {}
    battle.CameraLookAtPos(5)
    for number = 1, Stage.Places do
        local at = Stage.PlaceOf(1, number)
        places[number] = battle.PlayEffectOnPosition('BattlePlace', at.x, at.y + 0.01, at.z, 0)
        light(number, false)
    end
    panels.CreatePanel('UI_Formation_Panel', function(_, made)
        if not team then return panels.ClosePanelUI(made) end  -- the player has left
        panel = made
        local long = #team * Head + Button
        for i, fighter in ipairs(team) do
            follow[i] = showHead(i, fighter, -long / 2)
            local name = panel.Transform:Find('Names/Name ' .. i)
            name:GetComponent(Text).Text = fighter.traits.name
            name.SceneObject:SetActive(true)
        end
        local start = panel.Transform:Find('Below/Way/Go')
        start.Parent.LocalPosition = Vector3((long - Button) / 2 + 15, 0, 0)
        panel:GetComponent(VantorFramework.LuaBehaviour):AddClick(start.SceneObject, function() isReady = true end)
        KeyCursor.Lead(panel.Transform:Find('Cursor'), start)
    end, nil)
    while not isReady do
        for _, step in ipairs(panel and follow or {}) do step() end
        Yield()
    end
    Formation.End()
    battle.CameraLookAtPos(2)
    Stage.Wait(0.5)  -- until the camera is there: before that, the cards would cover the monsters nearest to it
end

-- Puts a monster at its place if it is still on the way. Otherwise, its body would go on moving there when it next comes out of the pool.
local function stand(fighter)
    local actor = Stage.ActorOf(fighter)
    local way = actor:GetComponent(Motiva.uTweenLocalPosition)
    if not way then return end
    way:DestroyNow()
    actor.Transform.LocalPosition = Stage.PlaceOf(1, fighter.place)
end

-- Also called when the player leaves before the fight has begun.
function Formation.End()
    for _, fighter in ipairs(team or {}) do stand(fighter) end
    for number, place in ipairs(places) do
        place:Release()
        places[number] = nil
    end
    LuaHelper.GetResManager():ClearPoolByList(Needed)
    if panel then panels.ClosePanelUI(panel) end
    panel, team = nil, nil
end

return Formation
