#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Behaviour.h"

#include <array>
#include <memory>
#include <string>
#include <type_traits>
#include <unordered_map>

class BattleTextPoolCtrl;
class GameObjectPool;

// Shows short texts over characters in a battle, such as lost health or the name of a skill. Its object is in the battle's
// scene, and the texts are created below it.
//
//     texts:SetPoolItemData()                              -- once, before the first text: creates the pools
//     texts:ResetDamageOffset()                            -- before each attack: its numbers begin at the character again
//     texts:DisplayTextDamage(250, victim.SceneObject)
//
// A text appears with the position and rotation of its character, and plays its animation clips from their beginning.
class TextHPValueCtrl final : public Behaviour {
public:
    void SetPoolItemData();
    void ResetDamageOffset() { m_damageCount.clear(); }

    void DisplayTextDamage(int value, SceneObject& target);  // each further number over a target is m_damageOffset away from the last one
    void DisplayTextRecover(int value, SceneObject& target);
    void DisplayTexCritical(int value, SceneObject& target);
    void DisplayTexAbsorb(std::string text, SceneObject& target);
    void DisplayImgDefense(int picture, SceneObject& target);
    void DisplayTexSkillDescribe(std::string text, SceneObject& target);  // the text moves along with its target
    void DisplayTexBuffBenefit(int textId, SceneObject& target);
    void DisplayTexBuffHarmful(int textId, SceneObject& target);

    void OnDestroyed() override;

private:
    static const Class<TextHPValueCtrl> s_Class;

    enum Kind { Damage, Recover, Critical, Absorb, Defense, SkillDescribe, BuffBenefit, BuffHarmful, BuffIcon, KindCount };
    static const char* const PoolNames[KindCount];

    // Null, and an error in the log, when the text can't be made.
    BattleTextPoolCtrl* Spawn(Kind kind, const SceneObject& target, const Vector3& offset);
    template <class T>
    void Show(Kind kind, const SceneObject& target, void (BattleTextPoolCtrl::*say)(T), std::type_identity_t<T> what,
              const Vector3& offset = {});

    Use<SceneObject> m_kTextDamage, m_kTextRecover, m_kTextCritical, m_kTextAbsorb, m_kImgDefense, m_kTextSkillDescribe, m_kTextBuffBenefit,
        m_kTextBuffHarmful, m_kImageBuffIcon;
    std::array<std::shared_ptr<GameObjectPool>, KindCount> m_Pools;
    Vector3 m_damageOffset;
    std::unordered_map<int, int> m_damageCount;  // since the last reset, by the target's Id
};
