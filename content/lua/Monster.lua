-- One monster of the meadow: its body, and what the player made of it.
local Monster = {}
Monster.__index = Monster

function Monster.New(kind, name, body)
    local monster = setmetatable({
        kind = kind, name = name, body = body, player = body:GetComponent(Animation),
        mood = 0.5, size = 0.5, color = 1, jumps = true,
    }, Monster)
    body:GetComponent(Turntable).tapped:AddListener(function() monster:Jump() end)
    StartCoroutine(monster.Live, monster)
    return monster
end

function Monster:Live()
    while true do
        if self.jumps then self:Jump() end
        WaitForSeconds(self.kind.rests / (0.5 + self.mood))
    end
end

function Monster:Jump()
    local clips = 'Ani_' .. self.body.name
    self.player:CrossFade(clips .. '_DrawCard_Jump_01', 0.1)
    self.player:CrossFadeQueued(clips .. '_Idle_01', 0.2)
    self.body:GetComponent(AudioSource):Play()
end

function Monster:SetMood(mood)
    self.mood = mood
    self.player:GetState('Ani_' .. self.body.name .. '_Idle_01').speed = 0.5 + mood
end

function Monster:SetSize(size)
    self.size = size
    self.body.localScale = Vector3.one * (0.6 + size / 2)
end

-- The number is its place in the book. Colours tint the body without making it darker.
function Monster:SetColor(number, color)
    self.color = number
    self.body:GetComponentInChildren(SkinnedMeshRenderer).material.color = color * (3 / (color.r + color.g + color.b))
end

return Monster
