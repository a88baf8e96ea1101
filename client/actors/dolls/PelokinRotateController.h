#pragma once

#include "engine/object/Behaviour.h"

#include <memory>

class Camera;
class FGAnyTouchRecognizer;
class FGPanRecognizer;
class SceneObject;
template <class T> class Class;

// Turns a shown monster under a finger that lands on it and drags sideways. Both the monster and its picture are hit by the
// colliders of their direct children, no others.
class PelokinRotateController final : public Behaviour {
public:
    Ref<SceneObject> rotateGameObject;
    // What shows its picture, if anything. Only the user interface's camera looks for it.
    Ref<SceneObject> RTTextureObj;
    // That camera looks, too, where the main one finds nothing at all.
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
