#pragma once

#include "engine/object/Behaviour.h"

template <class T> class Class;

// Stands in the login scene, and tells the log when that comes.
class LoginSceneCtrl final : public Behaviour {
public:
    static LoginSceneCtrl* GetInst() { return s_Inst.Get(); }  // none without the scene

    void OnCreated() override;
    void OnStarted() override;

private:
    static const Class<LoginSceneCtrl> s_Class;

    static inline Ref<LoginSceneCtrl> s_Inst;
};
