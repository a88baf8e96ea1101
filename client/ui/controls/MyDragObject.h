#pragma once

#include "engine/events/EventHandlers.h"
#include "engine/math/Vector.h"
#include "engine/object/Behaviour.h"
#include "engine/script/Callback.h"
#include "engine/script/ScriptValue.h"

#include <optional>

template <class T> class Class;

// Lets the player drag its object, an element of the user interface, sideways, and tells scripts where to. During the drag, the object
// is held on a line 60 units above its parent's origin. Afterwards, it goes back to its place.
//
// The object follows the finger only while there is a DragUpFunc, and goes back only if there is a DragUpFunc or a DistanceFunc.
class MyDragObject final : public Behaviour, public BeginDragHandler, public DragHandler, public EndDragHandler, public PointerUpHandler {
public:
    Vector3 currPos;              // the object's local position after the last movement, before y was set to 60 again
    float DropGoBackTime = 0.5f;  // has no effect: the object goes back at once. Kept for scripts that set it

    Callback<void(ScriptValue)> StartDragFunc;  // the drag begins
    ScriptValue StartFuncParam1;
    Callback<void(ScriptValue, ScriptValue)> DestroyFunc;  // the drag ends
    ScriptValue DestroyFuncParam1, DestroyFuncParam2;
    Callback<void(Vector3, ScriptValue, ScriptValue)> DistanceFunc;  // the drag ends, after DestroyFunc; with currPos
    ScriptValue DistanceFuncParam1, DistanceFuncParam2;
    Callback<void(ScriptValue)> MouseUpFunc;  // the finger lifts, also without a drag; only if the object has a Button or the like, too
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
    void OnDisabled() override;  // in the middle of a drag, the object goes back, too

private:
    static const Class<MyDragObject> s_Class;

    void MoveBy(const Vector3& way);
    void GoBack();

    Vector3 m_StartPosition;
    std::optional<int> m_Finger;  // the finger that began the drag
};
