// Names and words over characters, showing and hiding them, and their release.
#include "client/scenes/hub/PlayerMoveController.h"

#include "client/actors/BubbleInfo.h"
#include "client/actors/dolls/DollControl.h"
#include "client/audio/AudioManager.h"

// Hangs up to two bubbles over a character, one for its name and one for what it says, and takes
// them down again. Both setters create their bubble through AddBubble on first use and afterwards
// just change its text. A timer can end the words, SetShowState hides or shows the model and
// bubbles together, and Release gives up everything the character holds, at the latest in
// OnDestroyed.
BubbleInfo* PlayerMoveController::BubblePlayerName() const { return m_NameBubble.Get(); }
BubbleInfo* PlayerMoveController::BubbleHeadWord() const { return m_HeadWordBubble.Get(); }

BubbleInfo* PlayerMoveController::AddBubble(float lift, bool atHead, float viewLength, float viewBound) {
    auto* const bubble = GetSceneObject().AddComponent<BubbleInfo>();
    // HPOffsetY counts hundredths of a unit before scaling: with lift 0, an offset of 50 and a
    // scale of 2, the bubble hangs 0 + 50 / 100 * 2 = 1 higher.
    if (const DollControl* const doll = PlayerDoll())
        bubble->UIOffset = {0, lift + static_cast<float>(doll->HPOffsetY) / 100 * GetTransform().LocalScale().y, 0};
    if (atHead)
        bubble->SetTransToHeadMarkPos(true);
    bubble->CheckCameraCanViewLength = viewLength;
    bubble->CheckCameraCanViewBound = viewBound;
    bubble->Set3DUIShowState(m_IsShown);
    return bubble;
}

void PlayerMoveController::SetPlayerName(const std::string& name, bool attachHead, float viewLength, float viewBound) {
    if (!m_NameBubble) {
        m_NameBubble = AddBubble(0, attachHead, viewLength, viewBound);
        m_NameBubble->EBubbleType = BubbleInfo::BubbbleTypeEnum::BUBBLE_PLAYERNAME;
        m_NameBubble->RotateSameCamera = true;
    }
    m_NameBubble->SetText(name, "");
}

// The last four parameters matter only when the bubble is created; while one is hanging, a call
// changes just its text and perhaps its timer.
void PlayerMoveController::SetPlayerHeadWord(const std::string& word, float showSeconds, bool faceCamera, bool lowered, float viewLength,
                                             float viewBound) {
    if (!m_HeadWordBubble) {
        m_HeadWordBubble = AddBubble(lowered && !m_NameBubble ? -1 : 0, true, viewLength, viewBound);  // lowered words would cover a name
        m_HeadWordBubble->EBubbleType = BubbleInfo::BubbbleTypeEnum::BUBBLE_WORD;
        m_HeadWordBubble->RotateSameCamera = faceCamera;
    }
    m_HeadWordBubble->SetText(word, "");
    if (!(showSeconds > 0))
        return;
    // An earlier timer would otherwise take the new words away too soon.
    m_TimerManager.Clear(m_HeadWordTimer);
    m_HeadWordTimer = m_TimerManager.Wait(showSeconds, {this, &PlayerMoveController::OnHeadWordTimeout});
}

void PlayerMoveController::OnHeadWordTimeout() {
    DestroyNow(m_HeadWordBubble.Get());
    m_HeadWordTimer = nullptr;
}

void PlayerMoveController::SetShowState(bool show) {
    DollControl* const doll = PlayerDoll();
    if (!doll)
        return;
    // Remembered for bubbles created later, as AddBubble reads it.
    m_IsShown = show;
    doll->SetModelActive(show);
    for (const Ref<BubbleInfo>& bubble : {m_NameBubble, m_HeadWordBubble})
        if (bubble)
            bubble->Set3DUIShowState(show);
}

void PlayerMoveController::Release(bool delayed) {
    StopWalkAni();
    m_TimerManager.Clear();
    m_HeadWordTimer = nullptr;
    m_IsInited = true;  // else PlayerDoll would look for the doll again
    m_PlayerDoll = nullptr;
    m_IsOwnPlayer = false;  // its collider may still exist for a moment, and enter areas
    // The fields are emptied before the bubbles are released, so a second Release, such as the one
    // from OnDestroyed, finds none.
    for (Ref<BubbleInfo>* const bubble : {&m_HeadWordBubble, &m_NameBubble})
        if (const Ref<BubbleInfo> gone = std::exchange(*bubble, nullptr))
            gone->Release3DUI(delayed);
    if (std::exchange(m_HasEars, false))
        AudioManager::CameraModuleMode = true;
}

void PlayerMoveController::OnDestroyed() {
    Release(false);
    ReleaseWalkTimeline();
}
