#pragma once

#include "engine/object/Ref.h"

#include <memory>

class SceneObject;
template <class T> class Class;

// What is being waited for.
enum class FloatType : int {
    NETCONNECTING = 0,   // the game servers; the overlay has a text then
    NORMALWAITTING = 1,  // anything else
};

// The one overlay that players see while they have to wait. Code that makes them wait opens a wait, and closes it when it is over. Until
// the last wait is closed, nothing below the overlay can be touched, unless a silent mode is switched on meanwhile. The overlay only
// appears after half a second, so that short waits go unnoticed.
//
//     UI_Waiting_Panel_Manager.GetInstance():ShowUI(FloatType.NORMALWAITTING)
//     ...
//     UI_Waiting_Panel_Manager.GetInstance():HideUI(FloatType.NORMALWAITTING)
//
// When the overlay appears and when it is hidden, it calls the scripts' EventManager.OnGlobalEvent('OnWaittingPanelVisible', isVisible).
// The same value may come several times: after a wait that was too short for the overlay, for instance, false comes again.
class UI_Waiting_Panel_Manager : public std::enable_shared_from_this<UI_Waiting_Panel_Manager> {
public:
    enum class NetConnectingState : int { NONE = 0, SHOW = 1, HIDE = 2, CLOSED = 3 };

    // The first call begins to load the panel. For waits that are opened meanwhile, the overlay appears half a second after the panel
    // is loaded.
    static std::shared_ptr<UI_Waiting_Panel_Manager> GetInstance();
    static bool IsExist() { return _instance != nullptr; }

    void ShowUI(FloatType type) { ShowUI(type, _defaultDelay); }  // opens a wait: the overlay appears after half a second
    void ShowUI(FloatType type, float delaySeconds);  // opens a wait: the overlay appears after the delay
    void HideUI(FloatType type);                      // closes a wait of this type
    void CheckAndHideFloatUI();                       // closes all waits
    // Keeps touches off what lies below, without showing anything yet. This lasts until a HideUI after which no wait is open. Returns
    // false while there is no panel.
    bool ShowImageBG();

    // While this is on, opening a wait doesn't show the overlay, and only keeps touches off what lies below. If there is a wait for
    // the game servers, switching this on hides the overlay and lets touches through, and switching it off shows the overlay again.
    void SetSilentMode(bool on);
    // Hides the overlay, and opening a wait doesn't show it. Switching this off always shows the overlay, even without a wait.
    void SetForceSilentMode(bool on);

    // Closes the panel. The next GetInstance begins anew.
    void ClosedUI();

    // The latest change of the overlay: 1 when it was to appear, 2 when it disappeared; 0 before. Scripts may write 3.
    NetConnectingState _netConnectingState = NetConnectingState::NONE;

private:
    static const Class<UI_Waiting_Panel_Manager> s_Class;

    void LoadWaitingPanel();
    void OnWaitingPanelLoaded(SceneObject* root);
    void ShowAfterDelay(float delaySeconds, bool hideText);
    void HideWaitingPanel();
    bool IsSilent() const { return _silentMode || _forceSilentMode; }

    static inline std::shared_ptr<UI_Waiting_Panel_Manager> _instance;

    Ref<SceneObject> _panel, _imageBG, _recoverButton;
    int _normalWaitCount = 0, _netConnectingCount = 0;
    bool _panelReady = false;
    bool _silentMode = false, _forceSilentMode = false;
    float _defaultDelay = 0.5f;
};
