#pragma once

#include "engine/controls/ScrollRect.h"

// A scroll view that tells when it is dragged, and when the pointer leaves it. Each is told twice: first without the pointer's
// event, then with it.
class ReScrollRect : public ScrollRect, public PointerExitHandler {
public:
    Callbacks<> OnPointerDown;  // a drag begins, with any button
    Callbacks<PointerEvent*> OnPointerDownWithParam;
    Callbacks<> OnPointerUp;  // it ends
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
