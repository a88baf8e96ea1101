#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Behaviour.h"

class Camera;
template <class T> class Class;

// Keeps a label of the user interface at the place on the screen where the main camera sees the target, an object in the scene.
class UI_WorldText_Update final : public Behaviour {
public:
    void OnStarted() override;
    void OnLateFrame() override;

private:
    static const Class<UI_WorldText_Update> s_Class;

    Ref<SceneObject> target;
    Vector3 offset;
    Ref<Camera> uiCamera;
};
