#pragma once

#include "engine/object/Behaviour.h"

template <class T> class Class;

// Part of the login scene. Logs when the scene is loaded.
class LoginSceneCtrl final : public Behaviour {
public:
    static LoginSceneCtrl* GetInst() { return s_Inst.Get(); }  // null while the scene isn't loaded

    void OnCreated() override;
    void OnStarted() override;

private:
    static const Class<LoginSceneCtrl> s_Class;

    static inline Ref<LoginSceneCtrl> s_Inst;
};
