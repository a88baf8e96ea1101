/*
 * Keeps the list of contacts, one for each pair of source and button, and records presses, moves
 * and releases in it. Release only marks a contact; ForgetLastFrame removes it later, once its
 * shown phase is Ended or beyond. Until then the contact keeps its finger id and makes Press
 * refuse the same source and button.
 */
#include "engine/input/PointerState.h"

#include "engine/frame/Clock.h"

#include <algorithm>

namespace {

constexpr float TapDistance = 40;  // pixels
constexpr double TapSeconds = 0.3;

struct Tap {
    Vector2 Position;
    double Time = -1;
    int Count = 0;
} s_LastTap;

int LowestFreeId() {
    int id = 0;
    while (std::ranges::any_of(PointerState::Contacts, [id](const Contact& contact) { return contact.Shown.FingerId == id; }))
        ++id;
    return id;
}

int CountTap(Vector2 position) {
    const double now = Clock::ExactUnscaledTime();
    const bool isNext =
        s_LastTap.Time >= 0 && now - s_LastTap.Time <= TapSeconds && (position - s_LastTap.Position).Length() <= TapDistance;
    s_LastTap = {position, now, isNext ? s_LastTap.Count + 1 : 1};
    return s_LastTap.Count;
}

}  // namespace

// The pointer is valid only until Contacts grows or shrinks.
Contact* PointerState::Find(std::int64_t source, PointerButton button) {
    for (Contact& contact : Contacts)
        if (contact.Source == source && contact.Button == button)
            return &contact;
    return nullptr;
}

bool PointerState::Press(std::int64_t source, PointerButton button, Vector2 position) {
    if (Contact* known = Find(source, button)) {
        if (known->IsUp)
            return false;
        known->Position = position;
        return true;
    }
    Contact contact{.Source = source, .Button = button, .PressPosition = position, .Position = position};
    contact.Shown.Position = position;
    if (button == PointerButton::Left) {
        contact.Shown.FingerId = LowestFreeId();
        contact.Shown.TapCount = CountTap(position);
    } else {
        // Right gives -2 and Middle -3, so these ids never collide with those of LowestFreeId,
        // which start at 0.
        contact.Shown.FingerId = -1 - static_cast<int>(button);
    }
    Contacts.push_back(contact);
    return true;
}

void PointerState::Move(std::int64_t source, Vector2 position) {
    for (Contact& contact : Contacts)
        if (contact.Source == source && !contact.IsUp)
            contact.Position = position;
}

void PointerState::Release(std::int64_t source, PointerButton button, std::optional<Vector2> position, bool isCanceled) {
    Contact* const contact = Find(source, button);
    if (!contact || contact->IsUp)
        return;
    contact->Position = position.value_or(contact->Position);
    contact->IsUp = contact->WentUp = true;
    contact->IsCanceled = isCanceled;
}

void PointerState::ForgetLastFrame() {
    std::erase_if(Contacts, [](const Contact& contact) { return contact.IsOver(); });
    // A contact that is up but not yet shown as ended survives with IsUp set and WentUp cleared.
    for (Contact& contact : Contacts)
        contact.IsNew = contact.WentUp = false;
    Scroll = {};
}
