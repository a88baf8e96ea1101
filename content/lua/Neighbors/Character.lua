-- What monsters have in common, wherever they stand. Each is a VantorActorCtrl.
local Character = {}

-- Tints without making darker.
function Character.ColorOf(traits)
    local red, green, blue = unpack(traits.tint)
    local whole = (red + green + blue) / 3
    return Color(red / whole, green / whole, blue / whole)
end

-- What a player has made of a monster: traits are those of a neighbor. Bodies come out of a pool, where each has its last look.
function Character.Dress(actor, traits, scale)
    actor.Transform.LocalScale = Vector3.One * (0.6 + traits.size / 2) * (scale or 1)
    actor.m_kAnimCtrl:SetAnimSpeed(AnimType.IDLE, 0.5 + traits.mood)
    actor:GetComponentInChildren(SkinnedMeshRenderer).OwnMaterial.MainColor = Character.ColorOf(traits)
end

-- From where it stands.
function Character.Say(actor, voice)
    local source = actor:PlayVoice(voice)
    if source then Audio.Place(source, actor.Transform.Position) end
end

return Character
