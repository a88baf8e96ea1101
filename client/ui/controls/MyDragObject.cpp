/*
 * Runs a sideways drag through its event handlers. OnBeginDrag notes the finger and the starting
 * place, OnDrag moves the object through MoveBy and then puts it back on its line, and OnEndDrag
 * calls the script functions before GoBack restores the place. An empty DragUpFunc or DistanceFunc
 * drops its part of the movement as well as its call at the end. OnEndDrag and OnPointerUp share
 * isTrigger, so whichever calls its function first keeps the other from doing so.
 */
#include "client/ui/controls/MyDragObject.h"

#include "client/ui/panels/UIManager.h"
#include "engine/events/PointerEvent.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <utility>

namespace {

constexpr float LineHeight = 60;  // units above the parent's origin

}  // namespace

void MyDragObject::OnBeginDrag(PointerEvent& event) {
    // A second finger must not change the place to which the object goes back: the first one has moved it already.
    if (m_Finger.value_or(event.PointerId) == event.PointerId) {
        m_Finger = event.PointerId;
        m_StartPosition = GetTransform().LocalPosition();
    }
    StartDragFunc(StartFuncParam1);
}

void MyDragObject::OnDrag(PointerEvent& event) {
    // Dividing by the screen scale turns the finger's way into local units: at a width scale of 2,
    // 30 to the right move the object by 15.
    if (DragUpFunc)
        MoveBy({event.Delta.x / UIManager::ScreenWidthScale(), event.Delta.y / UIManager::ScreenHeightScale()});
    if (DistanceFunc)
        MoveBy(Vector3::Up);
    // currPos is left alone here and keeps the height from before: with only a DistanceFunc, an
    // object on the line gets a currPos.y of 61 but stays at 60.
    Vector3 position = GetTransform().LocalPosition();
    position.y = LineHeight;
    GetTransform().SetLocalPosition(position);
}

void MyDragObject::MoveBy(const Vector3& way) {
    currPos = GetTransform().LocalPosition() + way;
    GetTransform().SetLocalPosition(currPos);
}

void MyDragObject::OnEndDrag(PointerEvent& event) {
    // Cleared before the functions run: if one of them disables the component, OnDisabled finds no
    // drag to undo.
    if (m_Finger == event.PointerId)
        m_Finger.reset();
    if (DestroyFunc && !isTrigger) {
        DestroyFunc(DestroyFuncParam1, DestroyFuncParam2);
        isTrigger = true;
    }
    // If the function clears itself from its field, the object stays where it is.
    if (DragUpFunc) {
        DragUpFunc(currPos);
        if (DragUpFunc)
            GoBack();
    }
    if (DistanceFunc) {
        DistanceFunc(currPos, DistanceFuncParam1, DistanceFuncParam2);
        if (DistanceFunc)
            GoBack();
    }
}

void MyDragObject::OnDisabled() {
    // Without a drag under way, m_StartPosition may be out of date or never set, so the object
    // must not go there.
    if (std::exchange(m_Finger, std::nullopt) && (DragUpFunc || DistanceFunc))
        GoBack();
}

void MyDragObject::GoBack() {
    if (HasSceneObject())  // the script may have destroyed it
        GetTransform().SetLocalPosition(m_StartPosition);
}

void MyDragObject::OnPointerUp(PointerEvent&) {
    if (!MouseUpFunc || isTrigger)
        return;
    MouseUpFunc(MouseUpParam);
    isTrigger = true;
}

const Class<MyDragObject> MyDragObject::s_Class("Motiva.MyDragObject", [](Builder<MyDragObject>& c) {
    c.Base<Behaviour>();
    c.Variable("currPos", &MyDragObject::currPos);
    c.Variable("DropGoBackTime", &MyDragObject::DropGoBackTime);
    c.Variable("StartDragFunc", &MyDragObject::StartDragFunc);
    c.Variable("StartFuncParam1", &MyDragObject::StartFuncParam1);
    c.Variable("DestroyFunc", &MyDragObject::DestroyFunc);
    c.Variable("DestroyFuncParam1", &MyDragObject::DestroyFuncParam1);
    c.Variable("DestroyFuncParam2", &MyDragObject::DestroyFuncParam2);
    c.Variable("DistanceFunc", &MyDragObject::DistanceFunc);
    c.Variable("DistanceFuncParam1", &MyDragObject::DistanceFuncParam1);
    c.Variable("DistanceFuncParam2", &MyDragObject::DistanceFuncParam2);
    c.Variable("MouseUpFunc", &MyDragObject::MouseUpFunc);
    c.Variable("MouseUpParam", &MyDragObject::MouseUpParam);
    c.Variable("isTrigger", &MyDragObject::isTrigger);
    c.Variable("DragUpFunc", &MyDragObject::DragUpFunc);
    c.Function("OnEnable", &MyDragObject::OnEnabled);
    c.Function("OnBeginDrag", &MyDragObject::OnBeginDrag);
    c.Function("OnDrag", &MyDragObject::OnDrag);
    c.Function("OnEndDrag", &MyDragObject::OnEndDrag);
    c.Function("OnPointerUp", &MyDragObject::OnPointerUp);
});
