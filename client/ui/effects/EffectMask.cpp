/*
 * Fits particles and graphics to the nearest RectMask above their object, once after each
 * enabling. OnFrame retries until the object has a parent, in ICON mode a width, and no Animator
 * above is still playing; then Apply does the work. Particles are limited through the stencil
 * buffer and graphics through a clip rectangle. OnDisabled takes back the scaling only.
 */
#include "client/ui/effects/EffectMask.h"

#include "engine/draw/ParticleSystem.h"
#include "engine/model/Animator.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/pack/Resources.h"
#include "engine/ui/Image.h"
#include "engine/ui/RectMask.h"

#include <algorithm>
#include <utility>

namespace {

constexpr float PlainWidth = 130;

// Values of the materials' "_StencilComp".
constexpr int LessOrEqual = 4, Always = 8;
// What the mask's material leaves in the stencil buffer.
constexpr int MaskedArea = 2;

// The search begins at the parent, so a component on the object itself isn't found.
template <class T> T* FindAbove(const SceneObject& object) {
    for (const SceneObject* above = object.Parent(); above; above = above->Parent())
        if (T* const found = above->GetComponent<T>())
            return found;
    return nullptr;
}

void MarkArea(const RectMask& mask) {
    auto* const material = Resources::Load<Material>("Material/UI_PSMask");
    if (!material)
        return;
    auto* image = mask.GetSceneObject().GetComponent<Image>();
    if (!image) {
        image = mask.GetSceneObject().AddComponent<Image>();
        // An image added only to mark the area mustn't catch the pointer events meant for what
        // lies below it.
        image->SetRaycastTarget(false);
    }
    image->SetMaterial(material);
}

}  // namespace

void EffectMask::OnFrame() {
    if (m_IsApplied || !GetSceneObject().Parent())
        return;
    if (maskMode == MaskMode::ICON) {
        const RectTransform* const rect = RectTransform::Of(&GetTransform());
        if (!rect || !(rect->Size().x > 0))
            return;  // the layout hasn't given it a size yet
        // A width of 65 gives 0.5. This is worked out again in each frame of the wait, so the
        // width at the time of Apply counts.
        m_Scale = rect->Size().x / PlainWidth;
    }
    if (!AwaitsAnimation())
        Apply();
}

bool EffectMask::AwaitsAnimation() const {
    const auto* const animator = FindAbove<Animator>(GetSceneObject());
    // A disabled Animator doesn't hold the effect back. A state that repeats does so only for its
    // first pass, as its time then goes beyond 1.
    return animator && animator->IsEnabled() && animator->CurrentState().NormalizedTime < 1;
}

void EffectMask::Apply() {
    m_IsApplied = true;
    const RectMask* const mask = FindAbove<RectMask>(GetSceneObject());
    MaskParticles(mask != nullptr);
    for (Component* const component : GetSceneObject().GetComponentsInChildren(Class<MaskableGraphic>::Info(), true)) {
        auto& graphic = static_cast<MaskableGraphic&>(*component);
        // Without a mask, a rectangle set under an earlier parent has to go, or the graphic would
        // stay cut.
        mask ? graphic.SetClipRect(mask->CanvasRect()) : graphic.ClearClipRect();
    }
    if (mask)
        MarkArea(*mask);
}

void EffectMask::MaskParticles(bool isMasked) {
    for (Component* const component : GetSceneObject().GetComponentsInChildren(Class<ParticleSystem>::Info(), true)) {
        if (Material* const material = static_cast<ParticleSystem*>(component)->OwnMaterial()) {
            // Reference 2 passes where the buffer holds 2 or more, thus in the marked area.
            // Without a mask, the test passes everywhere.
            material->SetInt("_StencilComp", isMasked ? LessOrEqual : Always);
            material->SetInt("_Stencil", isMasked ? MaskedArea : 0);
        }
        if (maskMode == MaskMode::ICON)
            ScaleOnce(component->GetSceneObject());
    }
}

void EffectMask::ScaleOnce(SceneObject& object) {
    // An object can come up more than once, as when it has two particle systems. A second scaling
    // by 0.5 would leave it at a quarter of its size.
    if (std::ranges::find(m_ScaledObjects, Ref(&object)) != m_ScaledObjects.end())
        return;
    Transform& place = object.GetTransform();
    place.SetLocalScale(place.LocalScale() * m_Scale);
    m_ScaledObjects.emplace_back(&object);
}

void EffectMask::OnDisabled() {
    // Emptying the list lets the next enabling scale the objects anew. m_Scale is still the factor
    // they were multiplied by, because OnFrame changes it only before Apply.
    for (const Ref<SceneObject>& object : std::exchange(m_ScaledObjects, {}))
        if (object)
            object->GetTransform().SetLocalScale(object->GetTransform().LocalScale() / m_Scale);
}

const Class<EffectMask> EffectMask::s_Class("EffectMask", [](Builder<EffectMask>& c) {
    c.Base<Behaviour>();
    c.Saved("maskMode", &EffectMask::maskMode);
});

namespace {

const Class<EffectMask::MaskMode> s_ModeClass("EffectMask.MaskMode");

}  // namespace
