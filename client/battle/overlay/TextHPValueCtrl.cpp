#include "client/battle/overlay/TextHPValueCtrl.h"

#include "client/assets/pools/PoolModule.h"
#include "client/assets/texts/LanguageService.h"
#include "client/battle/overlay/BattleTextPoolCtrl.h"
#include "engine/log/Log.h"
#include "engine/log/ScriptError.h"
#include "engine/model/Animation.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <utility>

const char* const TextHPValueCtrl::PoolNames[] = {
    "Text_Damage",        "Text_Recover",     "Text_Critical",    "Text_Absorb",   "Img_Defense",
    "Text_SkillDescribe", "Text_BuffBenefit", "Text_BuffHarmful", "Image_BuffIcon"};

// --- Pools ---

void TextHPValueCtrl::SetPoolItemData() {
    const Use<SceneObject>* const templates[] = {
        &m_kTextDamage,        &m_kTextRecover,     &m_kTextCritical,    &m_kTextAbsorb,   &m_kImgDefense,
        &m_kTextSkillDescribe, &m_kTextBuffBenefit, &m_kTextBuffHarmful, &m_kImageBuffIcon};
    for (int kind = 0; kind < KindCount; ++kind)
        m_Pools[kind] = PoolModule::Instance().CreatePool(PoolNames[kind], templates[kind]->Get(), 1, false, &GetSceneObject(), nullptr);
}

void TextHPValueCtrl::OnDestroyed() {
    for (const char* const name : PoolNames)
        PoolModule::Instance().Clear(false, name);
    for (const auto& pool : std::exchange(m_Pools, {}))
        if (pool)
            pool->ClearAll(false);  // the PoolModule may have forgotten these pools when the battle was cleared
}

BattleTextPoolCtrl* TextHPValueCtrl::Spawn(Kind kind, const SceneObject& target, const Vector3& offset) {
    const std::shared_ptr<GameObjectPool> pool = m_Pools[kind];  // a copy, as scripts on the text may clear m_Pools
    if (!pool) {
        Log::Error("[TextHPValueCtrl]no pool, SetPoolItemData has to come first:" + std::string(PoolNames[kind]));
        return nullptr;
    }
    const Transform& place = target.GetTransform();
    SceneObject* const object = pool->SpawnAny(place.Position() + offset, place.Rotation()).Get();
    if (!object)
        return nullptr;
    auto* const text = object->GetComponent<BattleTextPoolCtrl>();
    if (!text) {
        Log::Error("[TextHPValueCtrl]no BattleTextPoolCtrl:" + pool->Name());
        pool->UnSpawn(object);
        return nullptr;
    }
    // Not below an inactive character, which may be back in its pool: the text would only appear when the character is used again.
    if (kind == SkillDescribe && target.IsActiveInHierarchy())
        object->GetTransform().SetParent(&target.GetTransform());
    object->GetTransform().SetLocalScale({1, 1, 1});
    text->ComeFrom(*pool);
    text->Initialize(false);
    Animation::BeginAnew(*object);
    return text;
}

// --- Texts ---

template <class T>
void TextHPValueCtrl::Show(Kind kind, const SceneObject& target, void (BattleTextPoolCtrl::*say)(T), std::type_identity_t<T> what,
                           const Vector3& offset) {
    BattleTextPoolCtrl* const text = Spawn(kind, target, offset);
    if (!text)
        return;
    try {
        (text->*say)(std::move(what));
    } catch (const std::exception& error) {
        LogException(error, "in " + text->Name());  // the fight goes on, even if a template lacks a component
    }
}

void TextHPValueCtrl::DisplayTextDamage(int value, SceneObject& target) {
    const auto before = static_cast<float>(m_damageCount[target.Id()]++);
    Show(Damage, target, &BattleTextPoolCtrl::SetImageNum, value, m_damageOffset * before);
}

void TextHPValueCtrl::DisplayTextRecover(int value, SceneObject& target) { Show(Recover, target, &BattleTextPoolCtrl::SetImageNum, value); }
void TextHPValueCtrl::DisplayTexCritical(int value, SceneObject& target) {
    Show(Critical, target, &BattleTextPoolCtrl::SetImageNum, value);
}

void TextHPValueCtrl::DisplayTexAbsorb(std::string text, SceneObject& target) {
    Show(Absorb, target, &BattleTextPoolCtrl::SetValue, std::move(text));
}

void TextHPValueCtrl::DisplayImgDefense(int picture, SceneObject& target) {
    Show(Defense, target, &BattleTextPoolCtrl::SetSprite, picture);
}

void TextHPValueCtrl::DisplayTexSkillDescribe(std::string text, SceneObject& target) {
    Show(SkillDescribe, target, &BattleTextPoolCtrl::SetValue, std::move(text));
}

void TextHPValueCtrl::DisplayTexBuffBenefit(int textId, SceneObject& target) {
    Show(BuffBenefit, target, &BattleTextPoolCtrl::SetValue, LanguageService::Instance()->GetFromFile(TextType::SKILL, textId));
}

void TextHPValueCtrl::DisplayTexBuffHarmful(int textId, SceneObject& target) {
    Show(BuffHarmful, target, &BattleTextPoolCtrl::SetValue, LanguageService::Instance()->GetFromFile(TextType::SKILL, textId));
}

const Class<TextHPValueCtrl> TextHPValueCtrl::s_Class("TextHPValueCtrl", [](Builder<TextHPValueCtrl>& c) {
    using Self = TextHPValueCtrl;
    c.Base<Behaviour>();
    c.Function("SetPoolItemData", &Self::SetPoolItemData);
    c.Function("ResetDamageOffset", &Self::ResetDamageOffset);
    c.Function("DisplayTextDamage", &Self::DisplayTextDamage);
    c.Function("DisplayTextRecover", &Self::DisplayTextRecover);  // shows a number over the target, such as restored health
    // Shows a number over the target, such as the damage of a critical hit.
    c.Function("DisplayTexCritical", &Self::DisplayTexCritical);
    c.Function("DisplayTexAbsorb", &Self::DisplayTexAbsorb);    // shows a text over the target
    c.Function("DisplayImgDefense", &Self::DisplayImgDefense);  // shows the picture with this id over the target
    c.Function("DisplayTexSkillDescribe", &Self::DisplayTexSkillDescribe);
    c.Function("DisplayTexBuffBenefit", &Self::DisplayTexBuffBenefit);  // shows a text of the type SKILL, by its number
    c.Function("DisplayTexBuffHarmful", &Self::DisplayTexBuffHarmful);  // shows a text of the type SKILL, by its number
    c.Function("OnDestroy", &Self::OnDestroyed);                        // destroys texts and pools; SetPoolItemData makes new pools
    // The fields that begin with m_k are the templates of the texts, each with a BattleTextPoolCtrl.
    c.Field("m_kTextDamage", &Self::m_kTextDamage);
    c.Field("m_kTextRecover", &Self::m_kTextRecover);
    c.Field("m_kTextCritical", &Self::m_kTextCritical);
    c.Field("m_kTextAbsorb", &Self::m_kTextAbsorb);
    c.Field("m_kImgDefense", &Self::m_kImgDefense);
    c.Field("m_kTextSkillDescribe", &Self::m_kTextSkillDescribe);
    c.Field("m_kTextBuffBenefit", &Self::m_kTextBuffBenefit);
    c.Field("m_kTextBuffHarmful", &Self::m_kTextBuffHarmful);
    c.Field("m_kImageBuffIcon", &Self::m_kImageBuffIcon);
    c.Saved("m_damageOffset", &Self::m_damageOffset);  // in the world, from one damage number to the next over the same target
});
