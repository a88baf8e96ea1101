#pragma once

#include "client/framework/Manager.h"
#include "engine/frame/Routine.h"

// Takes the player from the update screen into the game, and back.
class LoginManager final : public Manager {
public:
    static LoginManager* Instance() { return s_Instance.Get(); }  // none before the first frame after the start

    // Everything is up to date: the game begins, and takes the screen over.
    void ShowLoginPanel();
    // The player has come in, and the scene of the start is gone.
    bool IsInGame() const;

    // Both end the game and begin with the update again; the first when the player has left the platform's account.
    void Logout();
    void JumpToCheckUpdate();

    void OnStarted() override;

private:
    static const Class<LoginManager> s_Class;

    Routine CloseUpdateScreen();
    void ReturnToLauncher();
    Routine ReturnToLauncherRoutine();

    static inline Ref<LoginManager> s_Instance;

    bool loginShown = false;
    bool resetting = false;  // on the way back
};
