/*
 * Looks for the Escape key in each frame and clicks the first button in the list that can be
 * pressed. All BackKeys share two frame numbers, the last answer and the last rest. These let only
 * one of them answer a key press, and tell other code through HasAnswered whether the key is
 * taken.
 */
#include "client/ui/BackKey.h"

#include "engine/controls/Button.h"
#include "engine/events/EventSystem.h"
#include "engine/events/RayCaster.h"
#include "engine/events/SendEvent.h"
#include "engine/frame/Clock.h"
#include "engine/input/Keyboard.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/RectTransform.h"

#include <algorithm>

namespace {

// Whether the button can be used and nothing covers its middle.
bool CanBePressed(const Button& button) {
    const SceneObject& object = button.GetSceneObject();
    const RectTransform* const rect = RectTransform::Of(&button.GetTransform());
    const auto* const caster = object.GetComponentInParent<RayCaster>();
    if (!rect || !caster || !button.CanBeSelected())
        return false;
    const Vector3 middle = rect->TransformPoint(rect->GetRect().Center());
    const PointerHit hit = RayCaster::CastFirst(RectTransform::WorldToScreenPoint(middle, caster->EventCamera()));
    // Compares the click handler found for the hit object, not the hit object itself, with the
    // button.
    return FindHandler<PointerClickHandler>(hit.Object.Get()) == &object;
}

bool Rests(const Button& button) { return button.IsActiveAndEnabled() && !button.CanBeUsed(); }

bool HasControlUsedIt() {
    const EventSystem* const events = EventSystem::Current();
    return events && events->HasUsedBackKey();
}

}  // namespace

// Neither number can be ahead of the current frame, so the larger one equals it exactly when one
// of them does. Both start at -1, which matches no frame.
bool BackKey::HasAnswered() { return std::max(s_LastAnswer, s_LastRest) == Clock::FrameCount() || HasControlUsedIt(); }

void BackKey::OnFrame() {
    // Only an answer stops the other BackKeys. s_LastRest isn't checked here, so one whose buttons
    // rest doesn't keep another from answering.
    if (!Keyboard::WasPressed(KeyCode::Escape) || s_LastAnswer == Clock::FrameCount() || HasControlUsedIt())
        return;
    const auto found = std::ranges::find_if(m_Buttons, [](const Ref<Button>& button) { return button && CanBePressed(*button); });
    if (found == m_Buttons.end()) {
        if (std::ranges::any_of(m_Buttons, [](const Ref<Button>& button) { return button && Rests(*button); }))
            s_LastRest = Clock::FrameCount();
        return;
    }
    // Noted before the click, so that code run by the click already sees the key as used.
    s_LastAnswer = Clock::FrameCount();
    (*found)->Click();
}

const Class<BackKey> BackKey::s_Class("BackKey", [](Builder<BackKey>& c) {
    c.Base<Behaviour>();
    c.Needed("Buttons", &BackKey::m_Buttons);
});
