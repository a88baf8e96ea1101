-- The bars over the heads of the fighters: their names, and how much life they have left.
local Shape = require 'Shape'
local Bars = {}

local Colors = {Color(0.49, 0.83, 0.33), Color(0.96, 0.42, 0.36)}  -- of the player's side, and of the other one

local template, rest
local bars = {}  -- by fighter

-- Call this when the scene is loaded, and can't be seen yet.
function Bars.Begin()
    rest = SceneSchedulerNative.Find('Texts').Transform
    VantorFramework.ResourceManager.LoadPrefabAsync('Bar', function(loaded) template = loaded end)
end

local function shrink(part, from, to, seconds, delay)
    Motiva.uTweenScale.Begin(part.SceneObject, Vector3(from, 1, 1), Vector3(to, 1, 1), seconds, delay)
end

-- Hangs a bar over a fighter's head.
function Bars.Add(fighter, actor)
    local place = SceneObject.Copy(template).Transform
    local face = place:Find('Face')
    local name = face:Find('Name')
    name:GetComponent(Text).Text = fighter.traits.name
    if Shape.isSquare then  -- such screens show the field smaller, and names would be hard to read
        name.LocalScale, name.LocalPosition = name.LocalScale * 1.3, name.LocalPosition * 1.15
    end
    face:Find('Life'):GetComponent(Image).Color = Colors[fighter.force]
    place:SetParent(actor.Transform, false)
    face:GetComponent(HpBarFollow3DGameObject):SetTransformOffset(Vector3(0, actor:GetRoot(RootType.HEAD).Transform.Position.y, 0))
    bars[fighter] = {place = place, face = face, shown = 1}
end

-- Shows how much life a fighter has left. What was lost shrinks a little later.
function Bars.Set(fighter, life)
    local bar, part = bars[fighter], life / fighter.mostLife
    shrink(bar.face:Find('Life'), bar.shown, part, 0.12, 0)
    shrink(bar.face:Find('Lost'), bar.shown, part, 0.35, 0.3)
    bar.shown = part
end

-- Lets a fighter's bar fade. Has to be called when the fighter falls: the body would take the bar along to its pool.
function Bars.Remove(fighter)
    local bar = bars[fighter]
    bar.place.Parent = rest
    Motiva.uTweenAlpha.Begin(bar.face.SceneObject, 1, 0, 0.4, 0.7)
end

-- Call this before the actors are released.
function Bars.End()
    for fighter, bar in pairs(bars) do
        Object.Destroy(bar.place.SceneObject)
        bars[fighter] = nil
    end
end

return Bars
