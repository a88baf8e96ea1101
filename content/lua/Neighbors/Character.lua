-- What monsters have in common, wherever they stand. Each is a VantorActorCtrl.
local Character = {}

-- What a player has made of a monster: traits are those of a neighbor. Bodies come out of a pool, where each has its last look.
function Character.Dress(actor, traits, scale)
    actor.Transform.LocalScale = Vector3.One * (0.6 + traits.size / 2) * (scale or 1)
    actor.m_kAnimCtrl:SetAnimSpeed(AnimType.IDLE, 0.5 + traits.mood)
    -- Colours tint the body without making it darker.
    local red, green, blue = unpack(traits.tint)
    actor:GetComponentInChildren(SkinnedMeshRenderer).OwnMaterial.MainColor = Color(red, green, blue) * (3 / (red + green + blue))
end

-- From where it stands.
function Character.Say(actor, voice)
    local source = actor:PlayVoice(voice)
    if source then Audio.Place(source, actor.Transform.Position) end
end

return Character
