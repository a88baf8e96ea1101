-- What all monsters can do, in the meadow, in fights and on pages. actor: their VantorActorCtrl.
local Character = {}

-- Returns the tint of a monster as a colour for its material, so bright that it doesn't make the monster darker.
function Character.ColorOf(traits)
    local red, green, blue = unpack(traits.tint)
    local whole = (red + green + blue) / 3
    return Color(red / whole, green / whole, blue / whole)
end

-- Gives a monster its looks, which the player can change: see Monster:Set for the traits. Bodies come out of a pool,
-- and still have their last looks.
function Character.Dress(actor, traits, scale)
    actor.Transform.LocalScale = Vector3.One * (0.6 + traits.size / 2) * (scale or 1)
    actor.m_kAnimCtrl:SetAnimSpeed(AnimType.IDLE, 0.5 + traits.mood)
    actor:GetComponentInChildren(SkinnedMeshRenderer).OwnMaterial.MainColor = Character.ColorOf(traits)
end

-- Plays a voice, which comes from where the monster stands.
function Character.Say(actor, voice)
    local source = actor:PlayVoice(voice)
    if source then Audio.Place(source, actor.Transform.Position) end
end

return Character
