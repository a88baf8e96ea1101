-- The texts over fighters: how much life they lose, and the names of their skills.
local Texts = require 'Texts'
local Numbers = {}

local Zero = 3000  -- the number of its picture in the table ABFileConfigUI; the other digits follow
local texts
local digits       -- the pictures, which stay loaded during a fight so that numbers appear at once

-- Call this when the scene is loaded, and can't be seen yet.
function Numbers.Begin()
    texts, digits = SceneSchedulerNative.Find('Texts'):GetComponent(TextHPValueCtrl), {}
    texts:SetPoolItemData()
    for i = 0, 9 do UITools.LoadSpriteAsync(UIConfigTypeEnum.UIOther, Zero + i, function(digit) digits[i] = digit end) end
end

-- Call this before each attack, so that its numbers begin directly over the fighters again. Shows the name of the skill,
-- which follows the fighter who uses it.
function Numbers.BeginAttack(actor, skill)
    texts:ResetDamageOffset()
    texts:DisplayTexSkillDescribe(Texts.Skill(skill.number), actor.SceneObject)
end

function Numbers.Show(actor, damage, isCritical)
    if isCritical then texts:DisplayTexCritical(damage, actor.SceneObject) else texts:DisplayTextDamage(damage, actor.SceneObject) end
end

-- In a pause, texts neither rise nor disappear. Numbers are children of `texts`, and the names of skills children of the fighters.
function Numbers.Pause(on)
    for _, root in ipairs {texts.SceneObject, VantorBattleEngine.GetActorRoot()} do
        local shown = root:GetComponentsInChildren(BattleTextPoolCtrl)
        for i = 0, shown.Count - 1 do
            shown[i].Enabled, shown[i]:GetComponent(Animation).Enabled = not on, not on
        end
    end
end

-- Call this before the actors are released.
function Numbers.End()
    texts:OnDestroy()
    digits = nil
end

return Numbers
