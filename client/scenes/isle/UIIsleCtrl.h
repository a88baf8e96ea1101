#pragma once

#include "engine/object/Behaviour.h"
#include "engine/script/Callback.h"

#include <memory>

class GameObjectPool;
class ScrollRect;

// The screen of an isle: pointers to players who are out of view, and a list that calls back when it scrolls. To place
// a pointer and turn its arrow, call SetPointerRot of IsleOfConquestSceneControl.
class UIIsleCtrl final : public Behaviour {
public:
    Callback<void()> CellScrolledAction;

    SceneObject* GetPointer();
    void ReleasePointer(SceneObject* pointer);

    void OnCreated() override;

private:
    static const Class<UIIsleCtrl> s_Class;

    GameObjectPool& Pointers();

    Ref<SceneObject> _pointerParent;
    Use<SceneObject> _pointerPrefab;
    Ref<ScrollRect> _cellScroll;
    std::shared_ptr<GameObjectPool> _pointerPool;
};
