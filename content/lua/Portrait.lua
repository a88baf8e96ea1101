-- A monster on a page, where a finger turns it: in a picture, or large among the controls themselves. Controls.Stage makes its place.
local Character = require 'Character'

local show = LuaHelper.GetShowUIModel()
local Face = Vector3(0, 180, 0)  -- towards the player

local Portrait = {}
Portrait.__index = Portrait

function Portrait.On(stage)
    return setmetatable({stage = stage, turner = stage:GetComponent(PelokinRotateController)}, Portrait)
end

-- Each takes the place of the one before. A page that closes has to clear it.

function Portrait:ShowPicture(monster)
    self:Clear()
    RTCameraCtrl.antiAliasing = 4
    local image = self.stage:Find('Picture'):GetComponent(RawImage)
    local size, id = image.Transform.Rect, nil
    id = show:CreateUIModelRT(1, monster.model, false, 100, Vector3(0, -0.8, 2.7), Face, nil, size.width, size.height, image, true, function()
        if self.id == id then self:Begin(1) else show:RemoveModelDoll(id) end  -- another one has been chosen meanwhile
    end)
    self.id, self.monster = id, monster
end

-- So many times as large as in the meadow.
function Portrait:ShowLarge(monster, scale)
    self:Clear()
    self.id, self.monster = show:CreateUIModel(3, monster.model, 100, 0, 0, self.stage, Face), monster
    StartCoroutine(function(id)
        Yield(function() return self.id ~= id or show:GetModelObj(id) ~= nil end)
        if self.id ~= id then return end
        self:Begin(scale)
        show:SetLightOn(1, false)  -- the sun is enough
        self.actor:OrthoGraphicMode('Default', self.stage:GetComponentInParent(Canvas).SortingOrder + 1)
    end, self.id)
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
    if not self.actor then return end
    Character.Say(self.actor, VoiceType.Idle1)
    show:ModelPlayAnimation(self.id, AnimType.DRAWCARD_JUMP1)
end

function Portrait:IsPartOf(collider) return self.actor ~= nil and collider.Transform.Parent == self.actor.Transform end

function Portrait:Clear()
    if self.actor then self.actor:PerspectiveMode() end  -- as the next one needs it
    if self.id then show:RemoveModelDoll(self.id) end
    self.id, self.actor = nil, nil
end

return Portrait
