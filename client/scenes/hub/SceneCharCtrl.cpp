/*
 * Keeps one bubble per character id and lets characters say something in it for a while.
 * GetBubbleInfo finds or creates the bubble, ShowPlayerQuickChat fills it and may set a timer, and
 * that timer removes it through RemoveBubbleInfo. Bubbles and timers are kept in two maps under
 * the same id, and Clear empties both along with the dolls.
 */
#include "client/scenes/hub/SceneCharCtrl.h"

#include "client/actors/BubbleInfo.h"
#include "engine/base/Errors.h"
#include "engine/object/Class.h"

#include <utility>

BubbleInfo* SceneCharCtrl::GetBubbleInfo(const std::string& dollId) {
    const DollControl* const doll = GetSceneDoll(dollId);
    const auto found = m_BubbleDict.find(dollId);
    // The bubble may hang over a former character with this Id, whom another one has replaced.
    if (found != m_BubbleDict.end() && found->second && (!doll || &found->second->GetSceneObject() == &doll->GetSceneObject()))
        return found->second.Get();
    if (!doll)
        return nullptr;
    auto* const bubble = doll->GetSceneObject().AddComponent<BubbleInfo>();
    bubble->UIOffset = BubbleUIOffset;
    bubble->RotateSameCamera = true;
    // Also overwrites the entry of a replaced character, whose bubble sat on another object.
    m_BubbleDict[dollId] = bubble;
    return bubble;
}

void SceneCharCtrl::RemoveBubbleInfo(const std::string& dollId) {
    const auto found = m_BubbleDict.find(dollId);
    if (found == m_BubbleDict.end())
        return;
    // Taken out of the map first, since erasing makes the iterator invalid.
    const Ref<BubbleInfo> bubble = found->second;
    m_BubbleDict.erase(found);
    DestroyNow(bubble.Get());
}

void SceneCharCtrl::ShowPlayerQuickChat(const std::string& dollId, const std::string& text, float showSeconds) {
    BubbleInfo* const bubble = GetBubbleInfo(dollId);
    if (!bubble)
        throw KeyError("There is no character " + dollId + " who could say something.");
    bubble->EBubbleType = BubbleInfo::BubbbleTypeEnum::BUBBLE_WORD;
    bubble->SetText(text, "");
    if (!(showSeconds > 0))
        return;
    // Without this, words shown for 5 seconds at second 0 and new ones at second 3 would vanish
    // together at second 5 instead of 8.
    CancelQuickChatTimer(dollId);
    m_QuickChatTimerDict[dollId] = m_TimerManager.Wait(showSeconds, {this, [this, dollId] { RemoveBubbleInfo(dollId); }});
}

void SceneCharCtrl::CancelQuickChatTimer(const std::string& dollId) {
    if (const auto found = m_QuickChatTimerDict.find(dollId); found != m_QuickChatTimerDict.end())
        m_TimerManager.Clear(found->second);
}

void SceneCharCtrl::Clear() {
    // This also cancels the timers, so the handles dropped next belong to none that still runs.
    ReleaseAll();
    m_QuickChatTimerDict.clear();
    for (const auto& [id, bubble] : std::exchange(m_BubbleDict, {}))
        if (bubble)
            bubble->Release3DUI(false);
}

const Class<SceneCharCtrl> SceneCharCtrl::s_Class("SceneCharCtrl", [](Builder<SceneCharCtrl>& c) {
    c.Base<SceneDollBase>();
    c.Field("BubbleUIOffset", &SceneCharCtrl::BubbleUIOffset);
    c.Function("GetBubbleInfo", &SceneCharCtrl::GetBubbleInfo);
    c.Function("RemoveBubbleInfo", &SceneCharCtrl::RemoveBubbleInfo);
    c.Function("ShowPlayerQuickChat", &SceneCharCtrl::ShowPlayerQuickChat);
    c.Function("Clear", &SceneCharCtrl::Clear);
});
