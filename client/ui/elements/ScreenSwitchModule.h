#pragma once

#include "client/ui/elements/ScreenSwitchBase.h"
#include "engine/object/Behaviour.h"

#include <memory>

template <class T> class Class;

// Only for native code: sets up a ScreenSwitchBase, whose CreateSprite takes a still picture and puts it in front of the user interface.
// The user interface is drawn first, and then the scene: if the scene's camera clears the picture before it draws, the picture only shows
// the scene. What content sets is for tries in a scene editor, and has no effect in the game.
class ScreenSwitchModule final : public Behaviour {
public:
    std::shared_ptr<ScreenSwitchBase> m_ScreenSwitchBase;

    void OnCreated() override { m_ScreenSwitchBase = std::make_shared<ScreenSwitchBase>(); }
    void OnStarted() override;

private:
    static const Class<ScreenSwitchModule> s_Class;

    Rect m_TestRect;  // has no effect
    int m_Width = 0, m_Height = 0;
};
