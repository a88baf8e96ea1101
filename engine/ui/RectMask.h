#pragma once

#include "engine/object/Behaviour.h"
#include "engine/ui/RectTransform.h"

template <class T> class Class;

// Cuts off all maskable graphics below its object at the edges of the object's rectangle. The pointer doesn't hit what is cut
// off.
class RectMask : public Behaviour, public RectListener {
public:
    // The rectangle in the space of the root canvas. If it is rotated against the canvas: the box around it.
    Rect CanvasRect() const;

    void OnEnabled() override;
    void OnDisabled() override;
    void OnRectChanged() override;

private:
    static const Class<RectMask> s_Class;
};
