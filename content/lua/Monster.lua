-- One monster of the meadow: its body, and what the player made of it.
local json = require 'cjson'
local turn = require 'Turntable'

local Monster = {}
Monster.__index = Monster

-- The key is the one under which it is remembered until the next start.
function Monster.New(kind, name, body, key)
    local monster = setmetatable({
        kind = kind, body = body, player = body:GetComponent(Animation), key = key,
        traits = {name = name, mood = 0.5, size = 0.5, color = 1, tint = {1, 1, 1}, jumps = true},
    }, Monster)
    if PlayerPrefsX.HasKey(key) then monster.traits = json.decode(PlayerPrefsX.Get(key)) end
    monster:ShowTraits()
    turn(body:GetComponent(LongPressEventTrigger), function() return body end, function() monster:Jump() end)
    StartCoroutine(monster.Live, monster)
    return monster
end

function Monster:Live()
    while true do
        if self.traits.jumps then self:Jump() end
        WaitForSeconds(self.kind.rests / (0.5 + self.traits.mood))
    end
end

function Monster:Jump()
    local clips = 'Ani_' .. self.body.Name
    self.player:CrossFade(clips .. '_DrawCard_Jump_01', 0.1)
    self.player:CrossFadeQueued(clips .. '_Idle_01', 0.2)
    Audio.PlayAt(self.body.Position, self.kind.call)
end

-- name; mood and size from 0 to 1; color, its place in the book, and tint, what it looks like; jumps.
function Monster:Set(trait, value)
    if self.traits[trait] == value then return end
    self.traits[trait] = value
    self:ShowTraits()
    PlayerPrefsX.Set(self.key, json.encode(self.traits))
end

function Monster:ShowTraits()
    local traits = self.traits
    self.player:FindState('Ani_' .. self.body.Name .. '_Idle_01').Speed = 0.5 + traits.mood
    self.body.LocalScale = Vector3.One * (0.6 + traits.size / 2)
    -- Colours tint the body without making it darker.
    local red, green, blue = unpack(traits.tint)
    self.body:GetComponentInChildren(SkinnedMeshRenderer).OwnMaterial.MainColor = Color(red, green, blue) * (3 / (red + green + blue))
end

return Monster
