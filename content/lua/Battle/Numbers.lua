-- What somebody loses, and what he does, over his head.
local Texts = require 'Texts'
local Numbers = {}

local Zero = 3000  -- its picture; the other digits follow
local texts
local digits       -- kept during a fight, so that each is there at once

-- While the scene is loaded.
function Numbers.Begin()
    texts, digits = SceneSchedulerNative.Find('Texts'):GetComponent(TextHPValueCtrl), {}
    texts:SetPoolItemData()
    for i = 0, 9 do UITools.LoadSpriteAsync(UIConfigTypeEnum.UIOther, Zero + i, function(digit) digits[i] = digit end) end
end

-- The skill's name goes along with who uses it. Of further hits in one attack, each stands higher.
function Numbers.BeginAttack(actor, skill)
    texts:ResetDamageOffset()
    texts:DisplayTexSkillDescribe(Texts.Skill(skill.number), actor.SceneObject)
end

function Numbers.Show(actor, damage, isCritical)
    if isCritical then texts:DisplayTexCritical(damage, actor.SceneObject) else texts:DisplayTextDamage(damage, actor.SceneObject) end
end

-- They neither rise nor go meanwhile. Those of skills hang on their actors.
function Numbers.Pause(on)
    for _, root in ipairs {texts.SceneObject, VantorBattleEngine.GetActorRoot()} do
        local shown = root:GetComponentsInChildren(BattleTextPoolCtrl)
        for i = 0, shown.Count - 1 do
            shown[i].Enabled, shown[i]:GetComponent(Animation).Enabled = not on, not on
        end
    end
end

-- Before the actors go.
function Numbers.End()
    texts:OnDestroy()
    digits = nil
end

return Numbers
