-- A fight as the player sees it: who stands where, and each move as a timeline.
local Bars = require 'Battle/Bars'
local Character = require 'Neighbors/Character'
local Fight = require 'Battle/Fight'
local Numbers = require 'Battle/Numbers'
local Stage = {isPaused = false, isFast = false}

local battle, formation = VantorBattleEngine, VantorBattleFormation
local panels, resources = VantorFramework.PanelManager, VantorFramework.ResourceManager

-- The timeline of each skill, and after how many seconds it hits. A pause doesn't count: see Stage.Wait.
local Skills = {
    Strike = {timeline = 'Strike', hits = 0.85},
    Shot = {timeline = 'Shot', hits = 1.45},
    GreatBlow = {timeline = 'GreatBlow', hits = 1.7},
}
local Needed = {Evolution = PoolRootType.SKILL, Evolved = PoolRootType.SKILL, Delight = PoolRootType.OTHER}
for _, skill in pairs(Skills) do Needed[skill.timeline] = PoolRootType.SKILL end
local Rows, Columns = 3, 2
Stage.Places = Rows * Columns  -- on each side

local fighters                  -- all of them, in the order of the rules: pairs has another order in each run
local actors, falling = {}, {}  -- by fighter
local evolving                  -- the fighter that evolves at this moment
local wasFollowing              -- whether the BattleCamera was enabled before a pause
local isThinking                -- whether the player is choosing a card
local screen                    -- the panel on which skills show effects

function Stage.ActorOf(fighter) return actors[fighter] end

-- Call this when the scene is loaded, and can't be seen yet. The models of monsters stay loaded after the fight, since the meadow needs
-- them, too.
function Stage.Prepare(how)
    fighters = {}
    local models = {}
    for _, side in ipairs {how.mine, how.theirs} do
        for _, fighter in ipairs(side) do
            models[fighter.kind], models[fighter.evolves or fighter.kind] = PoolRootType.ACTOR, PoolRootType.ACTOR
        end
    end
    for _, names in ipairs {Needed, models} do LuaHelper.GetResManager():PreloadPrefabListAsync(names, nil) end
    panels.CreatePanel('UI_Battle_Effects_Panel', function(_, made) screen = made end, nil)
    Numbers.Begin()
    Bars.Begin()
end

-- Returns the position of a place, by its side and number.
function Stage.PlaceOf(force, number)
    local side, row, column = force == 1 and -1 or 1, math.ceil(number / Columns), (number - 1) % Columns
    return Vector3(side * (0.9 + 2.4 * column + 0.55 * row), 0, ((Rows + 1) / 2 - row) * 2.1)
end

local function dress(fighter) Character.Dress(actors[fighter], fighter.traits, 1.15) end

local function bring(fighter)
    local place = Stage.PlaceOf(fighter.force, fighter.place)
    actors[fighter] = resources.LoadPrefabSyncAndCreateActorCtrl(
        fighter.place, fighter.force, place.x, place.y, place.z, fighter.force == 1 and 1 or -1, -0.3, fighter.kind)
    dress(fighter)
end

function Stage.Enter(all)
    fighters = all
    battle.GetBattleCameraRoot()
    battle.ActiveBattleCamera(true)
    battle.CameraLookAtPos(2, true)
    LuaHelper.GetGameManager():GetGameModule('CameraModule'):CreateBlackCamera()  -- for skills that hide the place
    formation.SetFormationSize(Rows, Columns, 1.5)
    formation.SetPlayerForce(1)
    formation.SetSceneCenter(Vector3.Zero)
    for force = 1, 2 do
        for number = 1, Rows * Columns do
            local place = Stage.PlaceOf(force, number)
            formation.SetFormationPos(force, number, place.x, place.y, place.z)
        end
    end
    for _, fighter in ipairs(fighters) do bring(fighter) end
end

-- Calls visit(actor, fighter) for all who stand, and for those who are just falling. There is nobody when skills are
-- played without a fight.
local function eachActor(visit)
    for _, fighter in ipairs(fighters or {}) do
        local actor = actors[fighter] or falling[fighter]
        if actor then visit(actor, fighter) end
    end
end

function Stage.ShowBars()
    for _, fighter in ipairs(fighters) do Bars.Add(fighter, actors[fighter]) end
end

-- Waits for some seconds of the fight. Pauses don't count.
function Stage.Wait(seconds)
    while seconds > 0 do
        Yield()
        if not Stage.isPaused then seconds = seconds - Clock.DeltaTime end
    end
end

-- In a pause, a skill leaves the camera to the BattleCamera, and takes it back afterwards. So the BattleCamera is
-- disabled meanwhile, and the picture stays as it is.
function Stage.Pause(on)
    if on == Stage.isPaused then return end
    Stage.isPaused = on
    if on then
        wasFollowing = battle.GetBattleCameraRoot():GetComponentInChildren(BattleCamera, true).Enabled
    else
        battle.ActiveBattleCamera(wasFollowing)
    end
    battle.Pause(on)
    if on then battle.ActiveBattleCamera(false) end
    eachActor(function(actor) actor:Pause(on) end)
    Numbers.Pause(on)
end

-- Sets the speed by the game manager: skills return to this speed after a slow motion, but not to a Clock.TimeScale.
local function setPace() LuaHelper.GetGameManager():SetTimeScale(Stage.isFast and not isThinking and 2 or 1) end

-- Makes the fight twice as fast, or as fast as usual again. While the player chooses a card, time is never faster.
function Stage.Hurry(on)
    Stage.isFast = on
    setPace()
end

function Stage.LetThink(on)
    isThinking = on
    setPace()
end

local function suffer(hit)
    local actor = actors[hit.at]
    Numbers.Show(actor, hit.damage, hit.isCritical)
    Bars.Set(hit.at, hit.at.life)
    if not hit.falls then return actor:Hurt() end
    Bars.Remove(hit.at)
    actors[hit.at], falling[hit.at] = nil, actor
    Character.Say(actor, VoiceType.Die)
    actor:Die('BCommon_Die_01')  -- and goes back to its pool
    StartCoroutine(function()
        Yield(function() return not falling[hit.at] or actor:IsDie() end)
        falling[hit.at] = nil
    end)
end

-- Plays a move of the rules, and returns when it is over.
function Stage.Show(move)
    local skill = Skills[move.skill]
    Numbers.BeginAttack(actors[move.by], Fight.Skills[move.skill])
    local timeline = battle.PlayTimeLine(skill.timeline, actors[move.by].SceneObject, actors[move.at].SceneObject, PlayTimeLineMode.DEFAULT_MODE)
    Stage.Wait(skill.hits)
    for _, hit in ipairs(move.hits) do suffer(hit) end
    while timeline:IsPlaying() do Yield() end
    Stage.Wait(0.3)
end

-- The fight is over: it has its usual speed again, and the bars, which would be in the way, go.
function Stage.Rest()
    Stage.Hurry(false)
    for fighter in pairs(actors) do Bars.Remove(fighter) end
end

-- Plays a timeline in which somebody glows. The skin keeps its tint.
local function glow(name, actor, onEnd)
    local skin = actor:GetComponentInChildren(SkinnedMeshRenderer)
    local color = skin.OwnMaterial.MainColor
    battle.PlayTimeLine(name, actor.SceneObject, actor.SceneObject, PlayTimeLineMode.DEFAULT_MODE).CompleteCallFunc = onEnd
    skin.SharedMaterial.MainColor = color  -- the timeline has given it another material
end

-- Replaces a monster by what it becomes, as soon as its timeline ends: otherwise, the old one would be seen again.
function Stage.Evolve(fighter)
    local before = actors[fighter]
    battle.CameraLookAtActor(before, true)
    Stage.Wait(1.1)  -- until all bars are gone
    evolving = fighter
    glow('Evolution', before, function()
        if not evolving then return end  -- the player has left
        before:Release()
        fighter.kind = fighter.evolves
        bring(fighter)
        glow('Evolved', actors[fighter], function()
            dress(fighter)
            evolving = nil
        end)
    end)
    Yield(function() return not evolving end)
end

-- Lets somebody jump for joy, as long as they are there.
local function cheer(fighter)
    while actors[fighter] do
        actors[fighter]:PlayAnim(AnimType.WIN2)
        Stage.Wait(2.4 + fighter.number % 3 * 0.5)  -- not all in step
    end
end

-- The winners cheer, in the middle of the picture.
function Stage.Cheer(force)
    local middle, count = Vector3.Zero, 0
    eachActor(function(actor, fighter)
        if fighter.force ~= force or fighter.life == 0 then return end
        middle, count = middle + actor.Transform.Position, count + 1
        Character.Say(actor, VoiceType.Idle1)
        actor:PlayEffect('Delight', RootType.BODY, false, 2)
        StartCoroutine(cheer, fighter)
    end)
    local view = battle.GetBattleCameraRoot().Transform:Find(force == 1 and 'Force1/Node4_WinSelfFront' or 'Force1/Node1_EnemyFront')
    view.Position = middle / count + Vector3.Up * 1.3  -- so that the winners are seen below the words
    battle.CameraLookAtPos(force == 1 and 4 or 1)
end

-- The client calls this as Battle.ShowPelokin when a skill hides monsters, and when it shows them again. A skill would also
-- show them in a pause, so this function does nothing then.
function Stage.ShowForce(force, isShown, places)
    if Stage.isPaused then return end
    local isMeant = {}
    for i = 0, places and places.Count - 1 or -1 do isMeant[places[i]] = true end
    eachActor(function(actor)
        if actor:__eq(nil) then return end  -- destroyed, since the game ends
        if actor.ForceID == force and (not places or isMeant[actor.FormationID]) then actor:Show(isShown) end
    end)
end

-- Call this before the player leaves: timelines would go on in the next place, and could move the camera there.
-- If a skill has made the scene dark, the screen stays dark until nobody sees this place any more.
function Stage.Stop()
    if SceneObject.Find('Screen_Black') then screen.Transform:Find('Night').SceneObject:SetActive(true) end
    Stage.Pause(false)
    isThinking, evolving = false, nil
    Stage.Hurry(false)
    battle.StopAllTimeLine()
end

-- Call this when nobody sees the fight any more.
function Stage.Clear()
    if not fighters then return end
    if screen then panels.ClosePanelUI(screen) end
    screen = nil
    Numbers.End()
    Bars.End()
    eachActor(function(actor)
        if actor:IsInitialized() then actor:Release() end  -- who has fallen may have been released in this frame
    end)
    fighters, actors, falling = nil, {}, {}
    LuaHelper.GetResManager():ClearPoolByList(Needed)
end

return Stage
