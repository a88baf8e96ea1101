-- The cards that the player holds. Under a finger, a card shows whom it would hit. A click plays it on the weakest enemy,
-- and dragging it onto an enemy plays it there. A hand that is too long for the screen scrolls.
local Fight = require 'Battle/Fight'
local KeyCursor = require 'KeyCursor'
local Neighbors = require 'Neighbors/Neighbors'
local Shape = require 'Shape'
local Stage = require 'Battle/Stage'
local Texts = require 'Texts'
local Hand = {}

local Wide, High, Gap = 150, 190, 16
local Lift = 24                          -- by which a card rises under a finger
local Corner = {wide = 250, high = 135}  -- the buttons beside the hand; on a square screen it lies above them
local Needed = {TargetLight = PoolRootType.OTHER}

local Backs = {Strike = Color(1, 0.87, 0.72), Shot = Color(0.83, 0.92, 0.97), GreatBlow = Color(0.87, 0.82, 0.95)}  -- behind the pictures

local panel, hand, row, air
local fight
local tell            -- while the player may play a card: the callback of Hand.Offer
local cards = {}      -- from left to right: {card = of the rules, object = , face = , click = , drag = , away = the copy under a finger}
local enemies = {}    -- by fighter: the element over them on which a card can be dropped
local aimed           -- while the player aims: {one of `cards`, the enemy on whom it would be played}
local lights = {}
local arrival = 0     -- when the card that was played reaches its target

-- --- Who is hit ---

-- Returns the point of the panel, in world space, at which a fighter is seen on the screen.
local function placeOf(fighter)
    local pixel = Camera.Main:WorldToScreenPoint(Stage.ActorOf(fighter).Transform.Position + Vector3.Up * 0.55)
    local _, place = panel.Transform:ScreenToWorldPoint(Vector2(pixel.x, pixel.y), VantorFramework.Util.GetUICamera())
    return place
end

local function weakest()
    local found
    for _, fighter in ipairs(fight:Standing(2)) do
        if not found or fighter.life < found.life then found = fighter end
    end
    return found
end

local function aimAtNobody()
    aimed = nil
    for _, light in ipairs(lights) do
        light.ring:Release()
        light.skin.MainColor = light.color
    end
    lights = {}
end

local function light(fighter, color, brightness)
    local actor = Stage.ActorOf(fighter)
    local ring, skin = actor:PlayEffect('TargetLight', RootType.SHADOW, false, 0), actor:GetComponentInChildren(SkinnedMeshRenderer).OwnMaterial
    ring:GetComponentInChildren(SpriteRenderer).Color = color
    table.insert(lights, {ring = ring, skin = skin, color = skin.MainColor})
    skin.MainColor = skin.MainColor * brightness
end

-- Highlights the enemies whom a card would hit, and the monster that would act.
local function aim(one, fighter)
    aimAtNobody()
    aimed = {one, fighter}
    light(one.card.by, Color(0.5, 1, 0.5), 1)
    for _, hit in ipairs(Fight.Skills[one.card.skill].hitsAll and fight:Standing(2) or {fighter}) do light(hit, Color.White, 1.2) end
end

-- --- A card leaves the hand ---

local Flight = 0.25  -- seconds

local function fly(object, place, size)
    local rect = object.Transform
    Motiva.uTweenScale.Begin(object, rect.LocalScale, Vector3.One * size, Flight)
    return Motiva.uTweenLocalPosition.Begin(object, rect.LocalPosition, rect.Parent:InverseTransformPoint(place), Flight)
end

local function play(one, fighter)
    if not tell or Stage.isPaused then return end
    local choose = tell
    tell = nil
    aimAtNobody()
    Audio.Play(Audio.Send)
    for i = #cards, 1, -1 do
        if cards[i] == one then table.remove(cards, i) end
    end
    one.goal, arrival = placeOf(fighter), Clock.UnscaledTime + Flight
    if not one.away then  -- it isn't being dragged, so the card itself flies to the target
        one.object.Transform:SetParent(air)
        fly(one.object, one.goal, 0.1):AddOnFinished(function() one.object:Destroy() end)
    end
    choose(one.card.number, fighter.number)
end

local function show(one, isThere) one.face:GetComponent(CanvasGroup).Alpha = isThere and 1 or 0.3 end

local function touchNone()
    for _, one in ipairs(cards) do one.isTouched = false end
    aimAtNobody()
end

-- Lets cards rise under a finger and be played by a click, or prevents both, as while a card is dragged.
local function wake(areAwake)
    touchNone()
    for _, one in ipairs(cards) do one.click.Enabled = areAwake end
end

-- Begins a drag: a smaller copy of the card follows the finger, a little above it.
local function take(one, icon)
    one.away = icon
    wake(false)
    show(one, false)
    local face = icon.Transform:Find('Face')
    face:GetComponent(CanvasGroup).Alpha = 1
    Motiva.uTweenLocalPosition.Begin(face.SceneObject, icon.Transform:InverseTransformPoint(one.face.Position), Vector3(0, 80, 0), 0.15)
    Motiva.uTweenScale.Begin(icon, Vector3.One, Vector3.One * 0.55, 0.15)
end

local function letGo(one)
    local icon = one.away
    one.away, one.drag.m_DraggingIcon = nil, nil  -- or DragHandCard would destroy the copy, which still flies to its target or back
    wake(true)
    if one.goal then one.object:Destroy() end
    local face = icon.Transform:Find('Face').SceneObject
    Motiva.uTweenLocalPosition.Begin(face, face.Transform.LocalPosition, Vector3.Zero, Flight)
    fly(icon, one.goal or one.object.Transform.Position, one.goal and 0.1 or 1):AddOnFinished(function()
        icon:Destroy()
        if not one.away and not one.goal then show(one, true) end
    end)
end

-- --- The hand ---

local function deal(card)
    local skill = Fight.Skills[card.skill]
    local object = SceneObject.Copy(row:Find('Card').SceneObject, row)
    local click, drag = object:GetComponent(ClickHandCard), object:GetComponent(DragHandCard)
    local one = {card = card, object = object, face = object.Transform:Find('Face'), click = click, drag = drag}
    local function part(path, type) return one.face:Find(path):GetComponent(type) end
    UITools.SetImageSprite(part('Picture', Image), UIConfigTypeEnum.Skill, skill.number)
    part('Back', Image).Color = Backs[card.skill]
    part('Force/Power', Text).Text = tostring(skill.power)
    part('Name', Text).Text = Texts.Skill(skill.number)
    Neighbors.ShowHead(part('By/Head', Image), card.by.head, card.by.traits)

    local function playOnWeakest()
        if tell and click.Enabled then play(one, weakest()) end
    end
    click.OnPointerClickFun = playOnWeakest
    object:GetComponent(Button).OnClick = playOnWeakest  -- so that the Enter key plays the card, too
    click.OnPointerEnterFun = function()
        one.isTouched = true
        if tell and not one.away then aim(one, weakest()) end
    end
    click.OnPointerExitFun = function()
        one.isTouched = false
        if not one.away then aimAtNobody() end
    end
    drag.DragParam = card.number
    drag:SetParent(air)
    drag.DragBeginFun = function(_, _, icon) take(one, icon) end
    drag.DragEndFun = function() letGo(one) end
    object.Transform.AnchoredPosition = Vector2(#cards * Wide, -High)
    object:SetActive(true)
    return one
end

-- Shows the cards that the rules have in the hand now. Those that were played, or whose monster has fallen, disappear.
local function refill()
    local before = {}
    for _, one in ipairs(cards) do before[one.card] = one end
    cards = {}
    for _, card in ipairs(fight.hand) do
        table.insert(cards, before[card] or deal(card))
        before[card] = nil
    end
    for _, one in pairs(before) do one.object:Destroy() end
end

local function makeEnemy(fighter)
    local place = SceneObject.Copy(panel.Transform:Find('Enemies/Enemy').SceneObject, panel.Transform:Find('Enemies'))
    local drop = place:GetComponent(DropHandCard)
    local function withCard(work)
        return function(number)
            for _, one in ipairs(tell and cards or {}) do
                if one.card.number == number then return work(one, fighter) end
            end
        end
    end
    drop.OnPointerEnterFun, drop.OnPointerExitFun, drop.GetDropFun = withCard(aim), aimAtNobody, withCard(play)
    enemies[fighter] = place
    return place
end

-- Moves an element on, a part of its way in each frame. It is equally fast at any frame rate.
local function glide(rect, x, y)
    local way = Vector2(x, y) - rect.AnchoredPosition
    if math.abs(way.x) + math.abs(way.y) > 0.1 then
        rect.AnchoredPosition = rect.AnchoredPosition + way * (1 - math.exp(-14 * Clock.UnscaledDeltaTime))
    end
end

-- Places the hand in the middle of the screen or, if it would cover the buttons there, in the middle of the room beside
-- them. A hand that is longer than this room scrolls.
local function arrange()
    local whole, long = panel.Transform.Rect.width, #cards * (Wide + Gap) + Gap
    local beside = Shape.isSquare and 0 or Corner.wide
    local room = whole - beside
    local isLong = long > room
    local list = hand:GetComponent(ReScrollRect)
    list.Horizontal, hand:Find('View'):GetComponent(RectMask).Enabled = isLong, isLong
    for _, one in ipairs(cards) do
        if one.drag.hasScroll ~= isLong then one.drag.hasScroll, one.drag.isDragX = isLong, not isLong end
    end
    if not isLong then row.AnchoredPosition = Vector2.Zero end
    hand.SizeDelta, row.SizeDelta = Vector2(math.min(long, room), High + 2 * Lift), Vector2(long, High + 2 * Lift)
    local height = Shape.isSquare and Corner.high or 0
    if not tell or Stage.isPaused then height = fight and fight.winner and -2 * High or -0.8 * High end
    glide(hand, long > room - beside and -beside / 2 or 0, height)
end

local function live()
    local group = hand:GetComponent(CanvasGroup)
    while true do
        arrange()
        group.BlocksRaycasts = tell ~= nil and not Stage.isPaused
        for i, one in ipairs(cards) do
            glide(one.object.Transform, (i - (#cards + 1) / 2) * (Wide + Gap), 0)
            glide(one.face, 0, one.isTouched and tell and Lift or 0)
        end
        for fighter, place in pairs(tell and enemies or {}) do
            if place.IsActive then place.Transform.Position = placeOf(fighter) end
        end
        Yield()
    end
end

-- In a hand that scrolls, a finger takes a card out if it sets out upwards, or as soon as it leaves the hand at its upper edge.
local function isAbove(event)
    local _, place = hand:ScreenToLocalPoint(event.Position, VantorFramework.Util.GetUICamera())
    return place.y > hand.Rect.Top
end

local function beginDrag(event)
    local drag, way = event.DraggedObject:GetComponent(DragHandCard), event.Position - event.PressPosition
    touchNone()
    if drag then drag.isDragX = way.y > 0.4 * math.abs(way.x) or isAbove(event) end
end

local function goOnDragging(event)
    local drag = event.DraggedObject:GetComponent(DragHandCard)
    if not drag or drag.isDragX or not isAbove(event) then return end
    drag.isDragX = true
    drag:OnDrag(event)  -- on a slow phone, no further event may follow before the finger is lifted
end

-- --- For the battle ---

function Hand.Begin(screen)
    panel, cards, enemies = screen, {}, {}
    hand, air = panel.Transform:Find('Hand'), panel.Transform:Find('Air')
    row = hand:Find('View/Row')
    LuaHelper.GetResManager():PreloadPrefabListAsync(Needed, nil)
    local list = hand:GetComponent(ReScrollRect)
    list.OnPointerDownWithParam, list.OnPointerDragWithParam = beginDrag, goOnDragging
    panel:GetComponent(VantorFramework.LuaBehaviour):StartRoutine(WrapLuaCoroutine(live))
end

-- Lets the player choose a card. choose(card, target) gets their numbers.
function Hand.Offer(rules, choose)
    fight, tell = rules, choose
    refill()
    KeyCursor.Select(cards[1].object)
    for _, one in ipairs(cards) do one.drag.Enabled = true end
    wake(true)
    for _, fighter in ipairs(fight:Standing(2)) do (enemies[fighter] or makeEnemy(fighter)):SetActive(true) end
end

-- The player has thought for too long: plays the card that is aimed, or the first one.
function Hand.Choose()
    local one, fighter = unpack(aimed or {cards[1], weakest()})
    play(one, fighter)
    if one.goal and one.away then letGo(one) end
end

-- Ends the choice, also in the middle of a drag. Returns when the card that was played has reached its target.
function Hand.Close()
    tell = nil
    wake(true)
    for _, place in pairs(enemies) do place:SetActive(false) end
    for _, one in ipairs(cards) do
        one.drag.Enabled = false
        if one.away then one.away:Destroy() end
        one.away = nil
        show(one, true)
    end
    while Clock.UnscaledTime < arrival do Yield() end
end

function Hand.End()
    fight, tell = nil, nil
    aimAtNobody()
    LuaHelper.GetResManager():ClearPoolByList(Needed)
end

return Hand
