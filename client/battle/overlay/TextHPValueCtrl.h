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

// The short texts over characters in a battle: what they lose and get, and what happens to them. Its object, in the battle's scene, is
// the root of all of them.
//
//     texts:SetPoolItemData()                              -- on arrival
//     texts:ResetDamageOffset()                            -- before each attack, or its numbers stand over those of the last one
//     texts:DisplayTextDamage(250, victim.SceneObject)
//
// A text takes over place and rotation of its character, and starts its clips anew each time.
class TextHPValueCtrl final : public Behaviour {
public:
    void SetPoolItemData();
    void ResetDamageOffset() { m_damageCount.clear(); }

    void DisplayTextDamage(int value, SceneObject& target);  // each further one stands m_damageOffset away from the one before
    void DisplayTextRecover(int value, SceneObject& target);
    void DisplayTexCritical(int value, SceneObject& target);
    void DisplayTexAbsorb(std::string text, SceneObject& target);
    void DisplayImgDefense(int picture, SceneObject& target);
    void DisplayTexSkillDescribe(std::string text, SceneObject& target);  // goes along with its target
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
