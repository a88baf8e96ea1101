/*
 * Lets ScrollRect handle each drag event first and then runs the callbacks, so these see the
 * scroll view after its own reaction. Scripts fill the callbacks as variables, and can build
 * functions for them that carry a table along.
 */
#include "client/ui/lists/ReScrollRect.h"

#include "engine/controls/Scrollbar.h"
#include "engine/events/PointerEvent.h"
#include "engine/object/Class.h"

void ReScrollRect::OnBeginDrag(PointerEvent& event) {
    ScrollRect::OnBeginDrag(event);
    OnPointerDown();
    OnPointerDownWithParam(&event);
}

void ReScrollRect::OnDrag(PointerEvent& event) {
    ScrollRect::OnDrag(event);
    OnPointerDrag();
    OnPointerDragWithParam(&event);
}

void ReScrollRect::OnEndDrag(PointerEvent& event) {
    ScrollRect::OnEndDrag(event);
    OnPointerUp();
    OnPointerUpWithParam(&event);
}

// Has no ScrollRect step before the callbacks, unlike the three drag handlers.
void ReScrollRect::OnPointerExit(PointerEvent& event) {
    OnExit();
    OnExitWithParam(&event);
}

const Class<ReScrollRect> ReScrollRect::s_Class("ReScrollRect", [](Builder<ReScrollRect>& c) {
    using Plain = void();
    using WithParam = void(PointerEvent*);
    c.Base<ScrollRect>();
    c.Variable("OnPointerDown", &ReScrollRect::OnPointerDown);
    // UIDiffSizeWarpContent assigns this one and OnPointerUpWithParam in InitPool, which
    // ClearItems runs again, so its own handlers take the place of what scripts set there before.
    c.Variable("OnPointerDownWithParam", &ReScrollRect::OnPointerDownWithParam);
    c.Variable("OnPointerUp", &ReScrollRect::OnPointerUp);
    c.Variable("OnPointerUpWithParam", &ReScrollRect::OnPointerUpWithParam);
    c.Variable("OnPointerDrag", &ReScrollRect::OnPointerDrag);
    c.Variable("OnPointerDragWithParam", &ReScrollRect::OnPointerDragWithParam);
    c.Variable("OnExit", &ReScrollRect::OnExit);
    c.Variable("OnExitWithParam", &ReScrollRect::OnExitWithParam);
    // A script that calls this runs both exit callbacks itself.
    c.Function("OnPointerExit", &ReScrollRect::OnPointerExit);

    // Takes a function and a table, and returns a function for OnPointerDown that passes this table to the given function first.
    // OnScrollDrag, OnScrollEndDrag and OnScrollExit do so for OnPointerDrag, OnPointerUp and OnExit.
    c.Function("OnScrollBeginDrag", CallbackOf<Plain>, Defaults(nullptr));
    // The names with WithParam build functions for the variables of that kind, which get the
    // event, too. Apart from this difference, all eight names stand for the same helper.
    c.Function("OnScrollBeginDragWithParam", CallbackOf<WithParam>, Defaults(nullptr));
    c.Function("OnScrollDrag", CallbackOf<Plain>, Defaults(nullptr));
    c.Function("OnScrollDragWithParam", CallbackOf<WithParam>, Defaults(nullptr));
    c.Function("OnScrollEndDrag", CallbackOf<Plain>, Defaults(nullptr));
    c.Function("OnScrollEndDragWithParam", CallbackOf<WithParam>, Defaults(nullptr));
    c.Function("OnScrollExit", CallbackOf<Plain>, Defaults(nullptr));
    c.Function("OnScrollExitWithParam", CallbackOf<WithParam>, Defaults(nullptr));
});
