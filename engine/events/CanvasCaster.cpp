/*
 * Looks up the Canvas on its own object at each call and passes the question on to it, so nothing
 * is kept here that could go stale. Without a Canvas there is no camera, nothing is hit, and both
 * sorting values are 0.
 */
#include "engine/events/CanvasCaster.h"

#include "engine/draw/SortingLayers.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"

Camera* CanvasCaster::EventCamera() const {
    const Canvas* const canvas = GetCanvas();
    return canvas ? canvas->EventCamera() : nullptr;
}

void CanvasCaster::Cast(Vector2 screenPoint, const Visitor& visitor) {
    if (const Canvas* const canvas = GetCanvas())
        canvas->VisitHits(screenPoint, [&](Graphic& element) {
            // The visitor's answer is handed back to VisitHits as it is.
            return visitor({.Object = &element.GetSceneObject(), .Caster = this, .Element = &element});
        });
}

int CanvasCaster::SortingLayer() const {
    const Canvas* const canvas = GetCanvas();
    return canvas ? SortingLayers::Place(canvas->SortingLayerName()) : 0;
}

int CanvasCaster::SortingOrder() const {
    const Canvas* const canvas = GetCanvas();
    return canvas ? canvas->SortingOrder() : 0;
}

Canvas* CanvasCaster::GetCanvas() const { return GetSceneObject().GetComponent<Canvas>(); }

const Class<CanvasCaster> CanvasCaster::s_Class("CanvasCaster", [](Builder<CanvasCaster>& c) { c.Base<RayCaster>(); });
