#pragma once

#include "engine/controls/ScrollRect.h"

// A scroll view with callbacks for drags, and for a pointer that leaves it. There are two for each: the first is called without the
// pointer's event, then the other one with it.
class ReScrollRect : public ScrollRect, public PointerExitHandler {
public:
    Callbacks<> OnPointerDown;                        // a drag begins, with any button
    Callbacks<PointerEvent*> OnPointerDownWithParam;  // a drag begins
    Callbacks<> OnPointerUp;                          // a drag ends
    Callbacks<PointerEvent*> OnPointerUpWithParam;    // a drag ends
    Callbacks<> OnPointerDrag;                        // the finger has moved
    Callbacks<PointerEvent*> OnPointerDragWithParam;  // the finger has moved
    Callbacks<> OnExit;                               // a pointer leaves the scroll view
    Callbacks<PointerEvent*> OnExitWithParam;         // a pointer leaves the scroll view

    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnPointerExit(PointerEvent& event) override;

private:
    static const Class<ReScrollRect> s_Class;
};
