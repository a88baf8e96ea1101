/*
 * Keeps a count of open waits for each type and shows or hides one shared panel to match. Waits
 * that are opened before the panel has loaded are only counted, and OnWaitingPanelLoaded catches
 * up with them. ShowUI and HideUI change the counts first, then go through ShowAfterDelay and
 * HideWaitingPanel, which switch the panel's parts and record the state. Waits for the servers
 * take precedence, as they decide whether the text is shown.
 */
#include "client/ui/boxes/UI_Waiting_Panel_Manager.h"

#include "client/scripting/Util.h"
#include "client/ui/FloatDelayCtrl.h"
#include "client/ui/panels/PanelManager.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

// --- The panel ---

std::shared_ptr<UI_Waiting_Panel_Manager> UI_Waiting_Panel_Manager::GetInstance() {
    if (_instance)
        return _instance;
    const auto made = std::make_shared<UI_Waiting_Panel_Manager>();  // scripts of the panel may call ClosedUI, which resets _instance
    _instance = made;
    // Has to come after both lines above: weak_from_this needs a shared owner, and the callback
    // keeps the panel only if this object is already _instance.
    made->LoadWaitingPanel();
    return made;
}

void UI_Waiting_Panel_Manager::LoadWaitingPanel() {
    const auto loaded = [asked = weak_from_this()](SceneObject* root) {
        // Closes the panel if ClosedUI was called while it loaded: nobody else would, and no new one could be created.
        if (const auto self = asked.lock(); self && self == _instance)
            self->OnWaitingPanelLoaded(root);
        else
            PanelManager::ClosePanelUI(root);
    };
    PanelManager::CreatePanel("UI_NetConnecting_Panel", {nullptr, loaded}, false);
}

void UI_Waiting_Panel_Manager::OnWaitingPanelLoaded(SceneObject* root) {
    _imageBG = &root->NeedChild("Image_BG");
    _recoverButton = &root->NeedChild("Button_Recover");
    root->Need<FloatDelayCtrl>();
    _panel = root;
    for (const Ref<SceneObject>& part : {_panel, _imageBG, _recoverButton})
        part->SetActive(false);
    _panelReady = true;
    // The delays given for waits that were opened during the load weren't kept, so the default one
    // starts now.
    if (_netConnectingCount <= 0 && _normalWaitCount <= 0)
        return;
    ShowImageBG();
    if (!IsSilent())
        ShowAfterDelay(_defaultDelay, _netConnectingCount <= 0);
}

void UI_Waiting_Panel_Manager::ClosedUI() {
    _netConnectingState = NetConnectingState::HIDE;
    PanelManager::ClosePanelUI(_panel.Get());
    // A closed object may still be held and closed again, and must not drop its successor. This
    // comes last, as it may release the last reference to this object.
    if (_instance.get() == this)
        _instance = nullptr;
}

bool UI_Waiting_Panel_Manager::ShowImageBG() {
    if (!_panelReady || !_panel || !_recoverButton)
        return false;
    _panel->SetActive(true);
    _recoverButton->SetActive(true);
    return true;
}

void UI_Waiting_Panel_Manager::ShowAfterDelay(float delaySeconds, bool hideText) {
    if (!ShowImageBG())
        return;
    _panel->Need<FloatDelayCtrl>().StartTimeCounter(delaySeconds, hideText);
    _netConnectingState = NetConnectingState::SHOW;
}

// Call after the numbers of waits were updated: at its end, this tells the scripts, which may open the next wait.
void UI_Waiting_Panel_Manager::HideWaitingPanel() {
    if (!_panel || !_recoverButton || !_imageBG)
        return;
    _netConnectingState = NetConnectingState::HIDE;
    for (const Ref<SceneObject>& part : {_panel, _recoverButton, _imageBG})
        part->SetActive(false);
    Util::CallMethod("EventManager", "OnGlobalEvent", "OnWaittingPanelVisible", false);
}

// --- Waits ---

void UI_Waiting_Panel_Manager::ShowUI(FloatType type, float delaySeconds) {
    ShowImageBG();
    // Waits count even without a panel: HideUI counts their end in any case, which would otherwise close another wait.
    if (type == FloatType::NETCONNECTING) {
        if (++_netConnectingCount > 0 && !IsSilent())
            ShowAfterDelay(delaySeconds, false);
    } else if (type == FloatType::NORMALWAITTING) {
        // While a wait for the servers is open, one of the other type is only counted: starting
        // the delay again would hide the text.
        if (++_normalWaitCount > 0 && !IsSilent() && _netConnectingCount <= 0)
            ShowAfterDelay(delaySeconds, true);
    }
}

void UI_Waiting_Panel_Manager::HideUI(FloatType type) {
    if (type == FloatType::NORMALWAITTING) {
        if (--_normalWaitCount > 0 || _netConnectingCount > 0)
            return;
        _normalWaitCount = 0;
        HideWaitingPanel();
    } else if (type == FloatType::NETCONNECTING) {
        if (--_netConnectingCount > 0)
            return;
        // A HideUI without a wait takes the count to -1. Left there, the next ShowUI would only
        // reach 0 and show nothing.
        _netConnectingCount = 0;
        // With one wait of each type, the end of the one for the servers starts the delay again,
        // now without the text.
        if (_normalWaitCount > 0)
            ShowAfterDelay(_defaultDelay, true);
        else
            HideWaitingPanel();
    }
}

void UI_Waiting_Panel_Manager::CheckAndHideFloatUI() {
    // Without a wait, scripts get no event, and a panel that ShowImageBG alone has activated
    // stays.
    if (_netConnectingCount <= 0 && _normalWaitCount <= 0)
        return;
    _netConnectingCount = _normalWaitCount = 0;
    HideWaitingPanel();
}

void UI_Waiting_Panel_Manager::SetSilentMode(bool on) {
    if (_silentMode == on)
        return;
    _silentMode = on;
    // An overlay that only waits of the other type have brought up stays as it is.
    if (_netConnectingCount <= 0)
        return;
    if (on)
        HideWaitingPanel();
    else
        ShowAfterDelay(_defaultDelay, false);
}

void UI_Waiting_Panel_Manager::SetForceSilentMode(bool on) {
    // Switching off shows the overlay whatever the counts are, so a repeated false must not get
    // that far.
    if (_forceSilentMode == on)
        return;
    _forceSilentMode = on;
    if (on)
        HideWaitingPanel();
    else
        ShowAfterDelay(_defaultDelay, false);
}

const Class<UI_Waiting_Panel_Manager> UI_Waiting_Panel_Manager::s_Class(
    "UI_Waiting_Panel_Manager", [](Builder<UI_Waiting_Panel_Manager>& c) {
        c.New<>();
        c.Function("GetInstance", &UI_Waiting_Panel_Manager::GetInstance);
        c.Function("ShowUI", Overload<FloatType>(&UI_Waiting_Panel_Manager::ShowUI));
        c.Function("ShowUI", Overload<FloatType, float>(&UI_Waiting_Panel_Manager::ShowUI));
        c.Function("HideUI", &UI_Waiting_Panel_Manager::HideUI);
        c.Function("CheckAndHideFloatUI", &UI_Waiting_Panel_Manager::CheckAndHideFloatUI);
        c.Function("ShowImageBG", &UI_Waiting_Panel_Manager::ShowImageBG);
        c.Function("SetSilentMode", &UI_Waiting_Panel_Manager::SetSilentMode);
        c.Function("SetForceSilentMode", &UI_Waiting_Panel_Manager::SetForceSilentMode);
        c.Function("ClosedUI", &UI_Waiting_Panel_Manager::ClosedUI);
        // This class only writes the state, so a value from a script lasts until the next show,
        // hide or close.
        c.Variable("_netConnectingState", &UI_Waiting_Panel_Manager::_netConnectingState);
    });
static const Class<FloatType> s_FloatTypes("FloatType");
