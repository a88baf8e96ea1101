-- A monster on a page: in a picture, or large among the controls themselves. A drag turns it, and a tap makes it jump. Controls.Stage
-- makes its place.
local Character = require 'Neighbors/Character'

local show = LuaHelper.GetShowUIModel()
local Face = Vector3(0, 180, 0)  -- towards the player
local GrowSeconds = 0.2          -- as its page fades in and out

local Portrait = {}
Portrait.__index = Portrait

-- stage: what Controls.Stage has made. page: a name that no other page uses. The page has to call End when it closes.
function Portrait.On(stage, page)
    local self = setmetatable({stage = stage, page = page, turner = stage:GetComponent(PelokinRotateController)}, Portrait)
    FingridForLua.AddClick(page, function(collider)
        local touched = collider.Transform.Parent
        if self.actor and (touched == self.actor.Transform or touched == stage:Find('Picture')) then self:Jump() end
    end)
    return self
end

function Portrait:End()
    FingridForLua.RemoveClick(self.page)
    self:Clear()
end

-- ShowPicture and ShowLarge take away the monster that was shown before.

function Portrait:ShowPicture(monster)
    self:Clear()
    RTCameraCtrl.antiAliasing = 4
    local image = self.stage:Find('Picture'):GetComponent(RawImage)
    -- The collider that feels fingers lies right in front of the user interface's camera: a finger only turns the
    -- monster if the scene's camera doesn't see that collider.
    local place, eye = image.Transform.Position, SceneObject.FindWithTag('GuiCamera').Transform.Position
    image.Transform:Find('Reach').Position = Vector3(place.x, place.y, eye.z + 0.5)
    local size, id = image.Transform.Rect, nil
    id = show:CreateUIModelRT(1, monster.model, false, 100, Vector3(0, -0.8, 2.7), Face, nil, size.width, size.height, image, true, function()
        if self.id == id then self:Begin(1) else show:RemoveModelDoll(id) end  -- another one has been chosen meanwhile
    end)
    self.id, self.monster = id, monster
end

-- At 100 percent, a unit of the model is half as high as the screen. The monster grows to its size.
function Portrait:ShowLarge(monster, percent)
    self:Clear()
    self.id, self.monster = show:CreateUIModel(3, monster.model, percent, 0, 0, self.stage, Face), monster
    show:SetLightOn(1, false)  -- the sun is enough
    StartCoroutine(function(id)
        while self.id == id and not show:GetModelObj(id) do Yield() end
        if self.id ~= id then return end
        self:Begin(show:GetModelObj(id).Transform.LocalScale.x)
        self.actor:OrthoGraphicMode('Default', self.stage:GetComponentInParent(Canvas).SortingOrder + 1)
        self:Grow(0.05, 1)
    end, self.id)
end

-- Grows or shrinks, from one part of its size to another.
function Portrait:Grow(from, to)
    local actor, scale, start = self.actor, self.scale, Clock.Time
    StartCoroutine(function()
        while self.actor == actor do
            local part = math.min((Clock.Time - start) / GrowSeconds, 1)
            self.scale = scale * (from + (to - from) * part * (2 - part))
            self:Dress()
            if part == 1 then return end
            Yield()
        end
    end)
end

function Portrait:Begin(scale)
    show:IsSetCustomCtrlModel(self.id, true)  -- or it would turn back at once
    self.actor, self.scale = show:GetModelObj(self.id):GetComponent(VantorActorCtrl), scale
    self.turner.rotateGameObject = self.actor.SceneObject
    self:Dress()
end

function Portrait:Dress()
    if self.actor then Character.Dress(self.actor, self.monster.traits, self.scale) end
end

function Portrait:Jump()
    if not self.actor or self.actor:IsPlayingAnim(AnimType.DRAWCARD_JUMP1) then return end  -- as in the meadow
    self.actor:PlayVoice(VoiceType.Idle1)
    show:ModelPlayAnimation(self.id, AnimType.DRAWCARD_JUMP1)
end

-- Another page may lie over this one: then fingers mustn't reach the monster.
function Portrait:SetTouchable(on) self.stage:Find('Picture/Reach').SceneObject:SetActive(on) end

function Portrait:Clear()
    if self.actor then self.actor:PerspectiveMode() end  -- as the next user of this body needs it
    if self.id then show:RemoveModelDoll(self.id) end
    self.id, self.actor = nil, nil
end

return Portrait
