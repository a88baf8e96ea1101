#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Behaviour.h"

class FGPanRecognizer;
class UI_Joystick_Ctrl;
template <class T> class Class;

// Steers the player's character with the UI_Joystick_Ctrl on the same object. Up is where the camera looks. Only takes
// fingers that land in the object's rectangle, and not on other parts of the user interface.
class JoystickSteering final : public Behaviour {
public:
    void OnEnabled() override;
    void OnFrame() override;
    void OnDisabled() override { Steer({}); }

private:
    static const Class<JoystickSteering> s_Class;

    void KeepToRectangle(FGPanRecognizer& pan) const;
    void Steer(const Vector3& push);

    Ref<UI_Joystick_Ctrl> m_Joystick;
    bool m_IsSteering = false;
};
