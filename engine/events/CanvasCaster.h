#pragma once

#include "engine/events/RayCaster.h"

class Canvas;

// Lets the elements of the canvas on its object be touched. A canvas below that canvas needs a CanvasCaster of its own.
class CanvasCaster : public RayCaster {
public:
    Camera* EventCamera() const override;
    void Cast(Vector2 screenPoint, const Visitor& visitor) override;
    int SortingLayer() const override;
    int SortingOrder() const override;

private:
    static const Class<CanvasCaster> s_Class;

    Canvas* GetCanvas() const;
};
