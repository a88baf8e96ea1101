#pragma once

#include "engine/events/EventHandlers.h"
#include "engine/math/Vector.h"
#include "engine/object/Behaviour.h"
#include "engine/script/Callback.h"
#include "engine/script/ScriptValue.h"

#include <optional>

template <class T> class Class;

// Lets the player drag something of the user interface sideways, and tells scripts where to. It is held on a line 60 units
// above its parent's origin, and goes back to its place afterwards.
//
// It follows the finger only while there is a DragUpFunc, and goes back only if there is that or a DistanceFunc.
class MyDragObject final : public Behaviour, public BeginDragHandler, public DragHandler, public EndDragHandler, public PointerUpHandler {
public:
    Vector3 currPos;              // its local position after the last movement, before the line took it back
    float DropGoBackTime = 0.5f;  // has no effect: the object goes back at once. Scripts set it all the same

    Callback<void(ScriptValue)> StartDragFunc;  // the drag begins
    ScriptValue StartFuncParam1;
    Callback<void(ScriptValue, ScriptValue)> DestroyFunc;  // the drag ends
    ScriptValue DestroyFuncParam1, DestroyFuncParam2;
    Callback<void(Vector3, ScriptValue, ScriptValue)> DistanceFunc;  // the drag ends, after DestroyFunc; with currPos
    ScriptValue DistanceFuncParam1, DistanceFuncParam2;
    Callback<void(ScriptValue)> MouseUpFunc;  // the finger lifts, also without a drag; only with a button or the like on the same object
    ScriptValue MouseUpParam;
    // True once DestroyFunc or MouseUpFunc was called. Then neither is called again until the component is disabled and enabled.
    bool isTrigger = false;
    Callback<void(Vector3)> DragUpFunc;  // the drag ends, with currPos; before DistanceFunc

    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;

    void OnEnabled() override {
        isTrigger = false;
        m_Finger.reset();
    }
    void OnDisabled() override;  // in the middle of a drag, it goes back, too

private:
    static const Class<MyDragObject> s_Class;

    void MoveBy(const Vector3& way);
    void GoBack();

    Vector3 m_StartPosition;
    std::optional<int> m_Finger;  // the one that began the drag
};
