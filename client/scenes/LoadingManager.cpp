#include "client/scenes/LoadingManager.h"

#include "client/actors/BubbleInfo.h"
#include "client/assets/packs/AssetBundleModule.h"
#include "client/login/LoginManager.h"
#include "client/ui/boxes/UI_FadeInOut_Manager.h"
#include "client/ui/boxes/UI_MessageBox_Manager.h"
#include "client/ui/panels/PanelManager.h"
#include "client/ui/panels/UIManager.h"
#include "engine/frame/Clock.h"
#include "engine/log/Log.h"
#include "engine/object/Scenes.h"

#include <utility>

namespace {

constexpr float LongestWait = 10;  // seconds for a screen to come

}  // namespace

Routine LoadingManager::Start() {
    switch (LoadingType) {
    case DisplayLoadingType::Scene: return ShowPanel();
    case DisplayLoadingType::Fade: return FadeIn();
    }
    return {};
}

Routine LoadingManager::Complete() {
    if (LoadingType == DisplayLoadingType::Fade)
        co_await FadeOut();
    if (LoadingType != DisplayLoadingType::Scene)
        co_return;
    Scenes::Unload(LoadingSceneName);
    s_IsPanelWanted = false;
    s_LeavingPanel = std::exchange(LoadingPanel, nullptr);
    PanelManager::Forget(s_LeavingPanel.Get());
    if (UIManager* const root = UIManager::GetInst())
        root->Reset();
    BubbleInfo::SetUICanvas3DObjShow(true);  // scripts of the last scene may have hidden all bubbles
    // The new scene's objects need a frame to take their positions, and the light its colour. Until then, the panel still covers them.
    co_await NextFrame();
    Destroy(s_LeavingPanel.Get());
}

void LoadingManager::Abort() {
    ClosePanel();
    Destroy(s_LeavingPanel.Get());
    if (const auto fade = s_Fade.lock(); IsInUse(fade))
        fade->CloseUI();
}

// --- The panel ---

Routine LoadingManager::ShowPanel() {
    if (!Scenes::IsLoaded(LoadingSceneName))  // a change of scenes that was broken off leaves this scene loaded
        Scenes::Create(LoadingSceneName);
    Scenes::SetActive(LoadingSceneName);
    // When the server is lost, the message box stays: it is the player's only way out of a game that no server answers.
    if (const Ref login = LoginManager::Instance(); !login || !login->IsCutOff())
        UI_MessageBox_Manager::GetInst()->CloseUI();
    s_IsPanelWanted = true;
    if (!LoadingPanel && !IsPanelComing())
        RequestPanel();
    for (const float start = Clock::UnscaledTime(); !LoadingPanel && IsPanelComing() && Clock::UnscaledTime() - start < LongestWait;)
        co_await NextFrame();
    if (!LoadingPanel)
        Log::Error("UI_Loading_Panel doesn't come: the scenes change without it");
}

// No callback comes when the panel can't be loaded. So this asks whether anything is still being loaded.
bool LoadingManager::IsPanelComing() {
    const Ref packs = AssetBundleModule::GetInst();
    return s_IsPanelRequested && packs && packs->IsLoadingAB();
}

void LoadingManager::RequestPanel() {
    s_IsPanelRequested = true;
    const auto created = [](SceneObject* panel) {
        s_IsPanelRequested = false;
        if (s_IsPanelWanted)
            LoadingPanel = panel;
        else
            PanelManager::ClosePanelUI(panel);
    };
    PanelManager::CreatePanel("UI_Loading_Panel", created, false);
}

void LoadingManager::ClosePanel() {
    s_IsPanelWanted = false;
    if (LoadingPanel)
        PanelManager::ClosePanelUI(LoadingPanel.Get());
    LoadingPanel = nullptr;
}

// --- The fade ---

// Whether this fade is still open. Scripts get the same one from UI_FadeInOut_Manager::GetInst: they may close it, and begin another.
bool LoadingManager::IsInUse(const std::shared_ptr<UI_FadeInOut_Manager>& fade) {
    return fade && UI_FadeInOut_Manager::IsExist() && UI_FadeInOut_Manager::GetInst() == fade;
}

Routine LoadingManager::FadeIn() {
    if (UI_FadeInOut_Manager::IsExist())
        UI_FadeInOut_Manager::GetInst()->CloseUI();
    m_Fade = UI_FadeInOut_Manager::GetInst();
    s_Fade = m_Fade;
    auto hasFaded = std::make_shared<bool>(false);
    m_Fade->FadeIn(FadeDuration, {}, {this, [hasFaded] { *hasFaded = true; }});
    co_await WaitForFade(std::move(hasFaded));
}

Routine LoadingManager::FadeOut() {
    if (!IsInUse(m_Fade))
        co_return;
    auto hasFaded = std::make_shared<bool>(false);
    m_Fade->FadeOut(FadeDuration, {}, {this, [hasFaded] { *hasFaded = true; }});
    co_await WaitForFade(std::move(hasFaded));
    if (IsInUse(m_Fade))
        m_Fade->CloseUI();
}

Routine LoadingManager::WaitForFade(std::shared_ptr<const bool> hasFaded) {
    const float start = Clock::UnscaledTime();
    float begun = start;
    // The fade's callback counts game time, so it is only trusted at time scale 1. A script that begins another fade before the panel is
    // there replaces the callback. Without a callback to trust, this function counts real time.
    const auto isSaid = [&hasFaded] { return *hasFaded && Clock::TimeScale() == 1; };
    const auto isReplaced = [&hasFaded] { return hasFaded.use_count() == 1; };  // only the callback shares hasFaded
    while (!isSaid() && IsInUse(m_Fade)) {
        const float now = Clock::UnscaledTime();
        if (!m_Fade->HasPanel())
            begun = now;
        else if ((Clock::TimeScale() != 1 || isReplaced()) && now - begun >= FadeDuration)
            co_return;
        if (now - start >= FadeDuration + LongestWait) {
            Log::Error("The screen doesn't fade: the scenes change without it");
            m_Fade->CloseUI();
        }
        co_await NextFrame();
    }
}
