#pragma once

#include "engine/controls/ScrollRect.h"

// A scroll view with callbacks for drags, and for a pointer that leaves it. There are two for each: the first is called without the
// pointer's event, then the other one with it.
class ReScrollRect : public ScrollRect, public PointerExitHandler {
public:
    Callbacks<> OnPointerDown;  // a drag begins, with any button
    Callbacks<PointerEvent*> OnPointerDownWithParam;
    Callbacks<> OnPointerUp;  // a drag ends
    Callbacks<PointerEvent*> OnPointerUpWithParam;
    Callbacks<> OnPointerDrag;
    Callbacks<PointerEvent*> OnPointerDragWithParam;
    Callbacks<> OnExit;
    Callbacks<PointerEvent*> OnExitWithParam;

    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnPointerExit(PointerEvent& event) override;

private:
    static const Class<ReScrollRect> s_Class;
};
