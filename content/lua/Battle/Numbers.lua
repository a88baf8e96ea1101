-- The texts over fighters: how much life they lose, and the names of their skills.
local Texts = require 'Texts'
local Numbers = {}

local Zero = 3000  -- the number of its picture in the table ABFileConfigUI; the other digits follow
local texts
local digits       -- kept during a fight, so that each is there at once

-- Call this while the scene is being loaded.
function Numbers.Begin()
    texts, digits = SceneSchedulerNative.Find('Texts'):GetComponent(TextHPValueCtrl), {}
    texts:SetPoolItemData()
    for i = 0, 9 do UITools.LoadSpriteAsync(UIConfigTypeEnum.UIOther, Zero + i, function(digit) digits[i] = digit end) end
end

-- Shows the name of a skill, which follows the fighter who uses it. The numbers of one attack stand above each other.
function Numbers.BeginAttack(actor, skill)
    texts:ResetDamageOffset()
    texts:DisplayTexSkillDescribe(Texts.Skill(skill.number), actor.SceneObject)
end

function Numbers.Show(actor, damage, isCritical)
    if isCritical then texts:DisplayTexCritical(damage, actor.SceneObject) else texts:DisplayTextDamage(damage, actor.SceneObject) end
end

-- In a pause, texts neither rise nor disappear. The names of skills hang on their fighters.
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
