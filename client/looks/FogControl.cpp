#include "client/looks/FogControl.h"

#include "client/looks/UnderWaterFog.h"
#include "engine/draw/Camera.h"
#include "engine/frame/Clock.h"
#include "engine/math/Math.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

void FogControl::InitFog() {
    if (!ViewCamera)
        ViewCamera = GetSceneObject().GetOrAddComponent<Camera>();
    if (!FogEffect)
        FogEffect = GetSceneObject().GetOrAddComponent<UnderWaterFog>();
    if (ViewCamera->GetTransform().Position().y >= FogEffect->height)
        FogEffect->fogColor.a = 0;
}

void FogControl::OnFrame() {
    FadeFactor = FadeSpeed > 0 ? Math::Clamp(FadeFactor + Clock::DeltaTime() / FadeSpeed, 0.0f, FadeSpeed) : 0;
    float& strength = FogEffect->fogColor.a;
    if (ViewCamera->GetTransform().Position().y <= FogEffect->height) {
        FogEffect->SetEnabled(true);
        strength = Math::Lerp(strength, 1, FadeFactor);
        return;
    }
    strength = Math::Lerp(strength, 0, 2 * FadeFactor);
    if (strength <= 0.01f)
        FogEffect->SetEnabled(false);
}

const Class<FogControl> FogControl::s_Class("FogControl", [](Builder<FogControl>& c) {
    c.Base<Behaviour>();
    // How fast the fog fades in: in each frame, its strength grows by this part of what is missing to full strength. It fades out
    // twice as fast. From 1 on, the fog appears and disappears at once.
    c.Saved("FadeSpeed", &FogControl::FadeSpeed);
});
