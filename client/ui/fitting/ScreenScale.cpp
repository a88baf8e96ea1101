/*
 * Divides the screen's pixels by the scaler's reference resolution, separately for each axis.
 */
#include "client/ui/fitting/ScreenScale.h"

#include "client/framework/DebugLog.h"
#include "engine/device/Screen.h"
#include "engine/ui/CanvasScaler.h"

namespace {

float ScaleOf(int pixels, float units, const char* name) {
    const float scale = static_cast<float>(pixels) / units;
    // The caller has checked that units is above 0, so this is about a screen side of 0 pixels; it
    // is logged and counts as 1.
    if (scale != 0)
        return scale;
    DebugLog::LogErrorFormat("{0} = 0!!", name);
    return 1;
}

}  // namespace

std::optional<ScreenScale> ScreenScale::Of(const CanvasScaler& scaler) {
    const Vector2 units = scaler.ReferenceResolution();
    // Written with a negation so that NaN is turned away too.
    if (!(units.x > 0) || !(units.y > 0))
        return std::nullopt;
    return ScreenScale{ScaleOf(Screen::Width(), units.x, "m_ScreenWidthScale"), ScaleOf(Screen::Height(), units.y, "m_ScreenHeightScale")};
}
