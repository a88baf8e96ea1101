#pragma once

#include "engine/object/Behaviour.h"

#include <memory>

class Camera;
class FGAnyTouchRecognizer;
class FGPanRecognizer;
class SceneObject;
template <class T> class Class;

// Turns a monster when a finger touches it and drags sideways. The touch has to hit a collider on a direct child of the monster, or of
// the object that shows its picture. Touches on elements with RaycastTarget don't count.
class PelokinRotateController final : public Behaviour {
public:
    Ref<SceneObject> rotateGameObject;  // the monster
    // The object in a screen that shows the monster's picture, if there is one. It only counts with CanUICamera.
    Ref<SceneObject> RTTextureObj;
    // Where the main camera finds no collider at all under the finger, the user interface's camera looks for one, too.
    bool CanUICamera = false;

    void OnEnabled() override;
    void OnDisabled() override;

private:
    static const Class<PelokinRotateController> s_Class;

    void OnTouchEntered(FGAnyTouchRecognizer* touch);
    void OnTouchExited(FGAnyTouchRecognizer* touch);
    void OnPanRecognized(FGPanRecognizer* pan);

    std::shared_ptr<FGPanRecognizer> panRecognizer;
    std::shared_ptr<FGAnyTouchRecognizer> anyTouchRecognizer;
    bool canRotate = false;
};
