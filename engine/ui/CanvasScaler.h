#pragma once

#include "engine/object/Behaviour.h"

#include "engine/math/Vector.h"

template <class T> class Class;

enum class CanvasScaleMode : int { ConstantPixelSize = 0, ScaleWithScreenSize = 1 };

// Scales the root canvas on its object: by default so that the canvas is as wide as the reference resolution, in units, on any
// screen. Changes show after the next layout. Does nothing on a world canvas.
class CanvasScaler : public Behaviour {
public:
    // ScaleWithScreenSize: by ReferenceResolution; ConstantPixelSize: by ScaleFactor, whatever the screen's size is.
    CanvasScaleMode ScaleMode() const { return m_ScaleMode; }
    void SetScaleMode(CanvasScaleMode mode) { m_ScaleMode = mode; }
    Vector2 ReferenceResolution() const { return m_ReferenceResolution; }  // the size for which the layout was made, in units
    void SetReferenceResolution(Vector2 resolution) { m_ReferenceResolution = resolution; }
    // 0: the canvas has the width of the reference resolution, 1: its height; in between, a blend.
    float MatchWidthOrHeight() const { return m_Match; }
    void SetMatchWidthOrHeight(float match) { m_Match = match; }
    float ScaleFactor() const { return m_ScaleFactor; }  // screen pixels in one unit, in the mode ConstantPixelSize
    void SetScaleFactor(float factor) { m_ScaleFactor = factor; }
    // A sprite with so many PixelsPerUnit shows each of its pixels as a unit of the canvas.
    float ReferencePixelsPerUnit() const { return m_ReferencePixelsPerUnit; }
    void SetReferencePixelsPerUnit(float pixels) { m_ReferencePixelsPerUnit = pixels; }

    // Screen pixels in one unit, for a screen of this size.
    float FactorFor(Vector2 screenPixels) const;

private:
    static const Class<CanvasScaler> s_Class;

    CanvasScaleMode m_ScaleMode = CanvasScaleMode::ScaleWithScreenSize;
    Vector2 m_ReferenceResolution{1334, 750};
    float m_Match = 0;
    float m_ScaleFactor = 1;
    float m_ReferencePixelsPerUnit = 100;
};
