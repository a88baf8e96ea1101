-- How much life everybody has left, with his name, over his head.
local Shape = require 'Shape'
local Bars = {}

local Colors = {Color(0.49, 0.83, 0.33), Color(0.96, 0.42, 0.36)}  -- of the player's side, and of the other one

local template, rest
local bars = {}  -- by fighter

-- While the scene is loaded.
function Bars.Begin()
    rest = SceneSchedulerNative.Find('Texts').Transform
    VantorFramework.ResourceManager.LoadPrefabAsync('Bar', function(loaded) template = loaded end)
end

local function shrink(part, from, to, seconds, delay)
    Motiva.uTweenScale.Begin(part.SceneObject, Vector3(from, 1, 1), Vector3(to, 1, 1), seconds, delay)
end

-- When he comes.
function Bars.Add(fighter, actor)
    local place = SceneObject.Copy(template).Transform
    local face = place:Find('Face')
    local name = face:Find('Name')
    name:GetComponent(Text).Text = fighter.traits.name
    if Shape.isSquare then  -- the field is smaller there
        name.LocalScale, name.LocalPosition = name.LocalScale * 1.3, name.LocalPosition * 1.15
    end
    face:Find('Life'):GetComponent(Image).Color = Colors[fighter.force]
    place:SetParent(actor.Transform, false)
    face:GetComponent(HpBarFollow3DGameObject):SetTransformOffset(Vector3(0, actor:GetRoot(RootType.HEAD).Transform.Position.y, 0))
    bars[fighter] = {place = place, face = face, shown = 1}
end

-- What he has lost is seen a little longer.
function Bars.Set(fighter, life)
    local bar, part = bars[fighter], life / fighter.mostLife
    shrink(bar.face:Find('Life'), bar.shown, part, 0.12, 0)
    shrink(bar.face:Find('Lost'), bar.shown, part, 0.35, 0.3)
    bar.shown = part
end

-- When he falls. His body goes back to its pool and would take the bar along.
function Bars.Remove(fighter)
    local bar = bars[fighter]
    bar.place.Parent = rest
    Motiva.uTweenAlpha.Begin(bar.face.SceneObject, 1, 0, 0.4, 0.7)
end

-- Before the actors go.
function Bars.End()
    for fighter, bar in pairs(bars) do
        Object.Destroy(bar.place.SceneObject)
        bars[fighter] = nil
    end
end

return Bars
