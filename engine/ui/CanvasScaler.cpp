/*
 * Works out how many screen pixels one canvas unit covers, and registers the scaler's fields with
 * their setters.
 */
#include "engine/ui/CanvasScaler.h"

#include "engine/math/Math.h"
#include "engine/object/Class.h"

#include <cmath>

float CanvasScaler::FactorFor(Vector2 screenPixels) const {
    if (m_ScaleMode == CanvasScaleMode::ConstantPixelSize)
        return m_ScaleFactor;
    // For the reference 1334 x 750, a screen of 2668 x 750 gives 2 by width and 1 by height; with
    // m_Match at 0.5 the blend is 2 to the power of 0.5, about 1.41.
    const float byWidth = screenPixels.x / m_ReferenceResolution.x, byHeight = screenPixels.y / m_ReferenceResolution.y;
    // Values beyond 0 and 1 count as these ends, so the blend never extrapolates.
    if (m_Match <= 0)
        return byWidth;
    if (m_Match >= 1)
        return byHeight;
    // Blends the logarithms: on a screen twice as wide and half as high as the reference, the factor halfway between both is 1.
    return std::exp2(Math::Lerp(std::log2(byWidth), std::log2(byHeight), m_Match));
}

const Class<CanvasScaler> CanvasScaler::s_Class("CanvasScaler", [](Builder<CanvasScaler>& c) {
    c.Base<Behaviour>();
    c.Field("ScaleMode", &CanvasScaler::m_ScaleMode, &CanvasScaler::SetScaleMode);
    c.Field("ReferenceResolution", &CanvasScaler::m_ReferenceResolution, &CanvasScaler::SetReferenceResolution);
    c.Field("MatchWidthOrHeight", &CanvasScaler::m_Match, &CanvasScaler::SetMatchWidthOrHeight);
    c.Field("ScaleFactor", &CanvasScaler::m_ScaleFactor, &CanvasScaler::SetScaleFactor);
    c.Field("ReferencePixelsPerUnit", &CanvasScaler::m_ReferencePixelsPerUnit, &CanvasScaler::SetReferencePixelsPerUnit);
});
const Class<CanvasScaleMode> s_ModeClass("CanvasScaleMode");
