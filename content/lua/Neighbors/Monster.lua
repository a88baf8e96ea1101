-- One monster of the meadow. It jumps about and calls; whoever pokes it too often sees it fall over, and then it begins
-- anew, as an egg. Its body is a character out of a pool, which it only has while the player is in the meadow.
local Character = require 'Neighbors/Character'
local Neighbors = require 'Neighbors/Neighbors'

local Annoying = 1.2  -- seconds: a poke that comes sooner after the last one hurts
local Enough = 3      -- such pokes, and it falls over

local Monster = {}
Monster.__index = Monster

-- egg: the Transform of the egg in the scene from which this neighbor comes. Its PelokinRotateController lets a finger turn the monster.
function Monster.New(neighbor, egg)
    return setmetatable({
        neighbor = neighbor, traits = neighbor.traits, place = egg.Position - Vector3.Up * 0.4,
        number = tonumber(egg.Name:match('%d+')), turner = egg:GetComponent(PelokinRotateController), lastPoke = -math.huge, isTouchable = true,
    }, Monster)
end

function Monster:Hatch()
    self.isOut = true
    self:Appear(0)
end

-- Call Come when the player enters the meadow, and Go when they leave it. A monster that is still in its egg has no body yet.
function Monster:Come()
    if self.isOut then self:Appear(self.kind.rests * self.number / 4) end  -- not all of them jump together
end

function Monster:Go()
    if self.actor then
        self:SetCollider(true)  -- as the next user of this body needs it
        self:LetGo():Release()
    elseif self.falling then
        self.falling:Release()
        self:BeginAnew()
    end
end

function Monster:Appear(pause)
    local place = self.place
    self.kind, self.model = self.neighbor.kind, self.neighbor.kind.model
    self.actor = VantorFramework.ResourceManager.LoadPrefabSyncAndCreateActorCtrl(0, 1, place.x, place.y, place.z, 0, -1, self.model)
    self.turner.rotateGameObject = self.actor.SceneObject
    self.yaw, self.pokes = self.actor.Transform.LocalEulerAngles.y, 0
    Character.Dress(self.actor, self.traits)
    self:SetTouchable(self.isTouchable)
    self.life = StartCoroutine(self.Live, self, pause)
end

function Monster:LetGo()
    local actor = self.actor
    StopCoroutine(self.life)
    self.turner.rotateGameObject, self.actor, self.jump = nil, nil, nil
    return actor
end

function Monster:Live(pause)
    WaitForSeconds(pause)
    while true do
        if self.traits.jumps then self:Jump() end
        WaitForSeconds(self.kind.rests / (0.5 + self.traits.mood))
    end
end

function Monster:Jump()
    if self.jump then return end
    local jump, actor = {}, self.actor
    self.jump = jump
    Character.Say(actor, VoiceType.Idle1)
    actor:PlayAnim(AnimType.DRAWCARD_JUMP1)
    StartCoroutine(function()
        WaitForSeconds(actor.m_kAnimCtrl:GetAnimLength(AnimType.DRAWCARD_JUMP1))
        if self.jump == jump then self:Land() end
    end)
end

function Monster:Land()
    if not self.jump then return end
    self.jump = nil
    self.actor:StopAnim(AnimType.DRAWCARD_JUMP1)
    self.actor:PlayAnim(AnimType.IDLE)
end

-- --- The player's fingers ---

-- Monsters can't be touched while a page with a stage (see Controls.Stage) lies over the meadow: a finger there would
-- also turn whoever stands behind the page.
function Monster:SetTouchable(on)
    self.isTouchable = on
    if self.actor then self:SetCollider(on) end
end

function Monster:SetCollider(on) self.actor:GetRoot(RootType.COLLIDER):SetActive(on) end

function Monster:IsPartOf(collider) return self.actor ~= nil and collider.Transform.Parent == self.actor.Transform end

function Monster:Poke()
    -- A short drag turns the monster, and is reported as a tap, too. Such a tap doesn't hurt the monster.
    local yaw, sinceLast = self.actor.Transform.LocalEulerAngles.y, Clock.Time - self.lastPoke
    self.pokes = yaw == self.yaw and sinceLast < Annoying and self.pokes + 1 or 0
    self.yaw, self.lastPoke = yaw, Clock.Time
    if self.pokes == 0 then return self:Jump() end
    self:Land()
    if self.pokes == Enough then return self:Fall() end
    self.actor:Hurt()
    self.actor:PlayEffect('Dizzy', RootType.HEAD, true, 1.5)
    Character.Say(self.actor, VoiceType.Idle2)
end

function Monster:Fall()
    print(self.traits.name .. ' has had enough, and begins anew.')
    local actor = self:LetGo()
    self.falling = actor
    Character.Say(actor, VoiceType.Die)
    actor:Die('BCommon_Die_01')  -- and goes back to the pool
    StartCoroutine(function()
        WaitForSeconds(actor.m_kAnimCtrl:GetAnimLength(AnimType.DIE))
        if self.falling == actor then self:BeginAnew() end
    end)
end

function Monster:BeginAnew() self.falling, self.isOut = nil, false end

-- --- What it is like ---

-- Sets a trait that the player can change: name; mood or size, from 0 to 1; tint, a colour as {red, green, blue}, and color, its
-- number in the book; jumps, whether the monster jumps by itself.
function Monster:Set(trait, value)
    if self.traits[trait] == value then return end
    self.traits[trait] = value
    if self.actor then Character.Dress(self.actor, self.traits) end
    Neighbors.Remember(self.neighbor)
end

return Monster
