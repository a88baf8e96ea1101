-- A monster on a page: in a picture, or large among the controls themselves. A drag turns it, and a tap makes it jump.
local Character = require 'Neighbors/Character'

local show = LuaHelper.GetShowUIModel()
local Face = Vector3(0, 180, 0)  -- towards the player
local GrowSeconds = 0.2          -- as its page fades in and out

local Portrait = {}
Portrait.__index = Portrait

-- stage: what Controls.Stage has made or, only for ShowLarge, any element with a PelokinRotateController. page: a name that no other
-- page uses. The page has to call End when it closes.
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
    -- Fingers touch the collider "Reach". It has to be nearer than the near plane of the scene's camera:
    -- PelokinRotateController only asks the user interface's camera where the scene's camera finds no collider.
    local place, eye = image.Transform.Position, SceneObject.FindWithTag('GuiCamera').Transform.Position
    image.Transform:Find('Reach').Position = Vector3(place.x, place.y, eye.z + 0.5)
    local size, id = image.Transform.Rect, nil
    id = show:CreateUIModelRT(1, monster.model, false, 100, Vector3(0, -0.8, 2.7), Face, nil, size.width, size.height, image, true, function()
        if self.id == id then self:Begin(1) else show:RemoveModelDoll(id) end  -- else: another monster was chosen, or the page was closed
    end)
    self.id, self.monster = id, monster
end

-- At 100 percent, a unit of the model is half as high as the screen, or less on screens narrower than 16:9. The monster appears
-- small, and grows to this size.
function Portrait:ShowLarge(monster, percent)
    self:Clear()
    self.id, self.monster = show:CreateUIModel(3, monster.model, percent, 0, 0, self.stage, Face), monster
    show:SetLightOn(1, false)  -- the light of the scene is enough
    StartCoroutine(function(id)
        while self.id == id and not show:GetModelObj(id) do Yield() end
        if self.id ~= id then return end
        self:Begin(show:GetModelObj(id).Transform.LocalScale.x)
        self.actor:OrthoGraphicMode('Default', self.stage:GetComponentInParent(Canvas).SortingOrder + 1)
        self:Grow(0.05, 1)
    end, self.id)
end

-- Lets the monster grow or shrink. from and to: parts of its present size, such as 0.05 and 1.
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
    show:IsSetCustomCtrlModel(self.id, true)  -- or the client would undo each turn at once
    self.actor, self.scale = show:GetModelObj(self.id):GetComponent(VantorActorCtrl), scale
    self.turner.rotateGameObject = self.actor.SceneObject
    self:Dress()
end

function Portrait:Dress()
    if self.actor then Character.Dress(self.actor, self.monster.traits, self.scale) end
end

function Portrait:Jump()
    if not self.actor or self.actor:IsPlayingAnim(AnimType.DRAWCARD_JUMP1) then return end  -- one jump at a time
    self.actor:PlayVoice(VoiceType.Idle1)
    show:ModelPlayAnimation(self.id, AnimType.DRAWCARD_JUMP1)
end

-- Another page may lie over this one: then fingers mustn't reach the monster.
function Portrait:SetTouchable(on) self.stage:Find('Picture/Reach').SceneObject:SetActive(on) end

function Portrait:Clear()
    if self.actor then self.actor:PerspectiveMode() end  -- undoes OrthoGraphicMode: the pool also gives this body to scenes
    if self.id then show:RemoveModelDoll(self.id) end
    self.id, self.actor = nil, nil
end

return Portrait
