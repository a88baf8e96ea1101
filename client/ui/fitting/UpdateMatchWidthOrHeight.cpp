/*
 * Sets the match value of a canvas scaler anew in each frame, from the ratio of the screen to the
 * reference resolution.
 */
#include "client/ui/fitting/UpdateMatchWidthOrHeight.h"

#include "client/ui/fitting/ScreenScale.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/CanvasScaler.h"

void UpdateMatchWidthOrHeight::RefreshMatch() {
    // A screen of 2400 x 1080 with a reference of 1920 x 1080 gives scales of 1.25 and 1, so the
    // height is matched. Without a scaler or a usable reference, nothing changes.
    if (auto* const scaler = GetSceneObject().GetComponentInChildren<CanvasScaler>())
        if (const auto scale = ScreenScale::Of(*scaler))
            scaler->SetMatchWidthOrHeight(scale->Match());
}

const Class<UpdateMatchWidthOrHeight> UpdateMatchWidthOrHeight::s_Class("UpdateMatchWidthOrHeight",
                                                                        [](Builder<UpdateMatchWidthOrHeight>& c) { c.Base<Behaviour>(); });
