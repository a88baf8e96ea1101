#pragma once

#include "client/ui/elements/ScreenSwitchBase.h"
#include "engine/object/Behaviour.h"

#include <memory>

template <class T> class Class;

// Sets up a ScreenSwitchBase, whose CreateSprite takes a still picture of the user interface and the scene and puts it in front of the
// user interface.
class ScreenSwitchModule final : public Behaviour {
public:
    std::shared_ptr<ScreenSwitchBase> m_ScreenSwitchBase;

    void OnCreated() override { m_ScreenSwitchBase = std::make_shared<ScreenSwitchBase>(); }
    void OnStarted() override;

private:
    static const Class<ScreenSwitchModule> s_Class;

    Rect m_TestRect;
    int m_Width = 0, m_Height = 0;
};
