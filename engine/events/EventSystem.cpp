/*
 * Turns keyboard and pointer input into event calls on scene objects. Only the system that Current
 * returns does the work: in RunFrame it first serves the selected object, then follows the
 * pointers, each of which has a PointerTrack in m_Pointers. Handlers run in the middle of this and
 * may select something or disable the system, so the code loops over copies of the track list and
 * asks for Current and Selected anew between steps.
 */
#include "engine/events/EventSystem.h"

#include "engine/device/App.h"
#include "engine/events/PointerTrack.h"
#include "engine/frame/Clock.h"
#include "engine/input/Input.h"
#include "engine/input/Keyboard.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <algorithm>
#include <optional>
#include <utility>

namespace {

std::vector<EventSystem*> s_Enabled;  // in the order in which they were enabled
Ref<EventSystem> s_Latest;            // the latest one that has handled pointers, and when
int s_LatestFrame = -1;

std::optional<MoveDirection> TypedDirection() {
    constexpr std::pair<KeyCode, MoveDirection> arrows[] = {
        {KeyCode::Left, MoveDirection::Left},
        {KeyCode::Up, MoveDirection::Up},
        {KeyCode::Right, MoveDirection::Right},
        {KeyCode::Down, MoveDirection::Down}};
    // One direction a frame: with Left and Down typed together, Left wins because it comes first
    // in the table.
    for (const auto& [key, direction] : arrows)
        if (Keyboard::IsTyped(key))
            return direction;
    return std::nullopt;
}

}  // namespace

// The system enabled first stays in charge until it is disabled. With A and then B enabled, A is
// current; after A is disabled and enabled again, the list is B, A and B is current.
EventSystem* EventSystem::Current() { return s_Enabled.empty() ? nullptr : s_Enabled.front(); }

// If a handler disables the only system while it follows pointers in frame 120, this still returns
// that system in frame 120, and null from frame 121 on.
EventSystem* EventSystem::OfThisFrame() {
    EventSystem* const current = Current();
    return !current && s_LatestFrame == Clock::FrameCount() ? s_Latest.Get() : current;
}

void EventSystem::RunFrame() {
    if (EventSystem* const system = Current())
        system->TellSelected();
    // A handler may have disabled the event system.
    if (EventSystem* const system = Current()) {
        // Noted before the pointers are followed, so that OfThisFrame already works for handlers
        // called from there.
        s_Latest = system;
        s_LatestFrame = Clock::FrameCount();
        system->FollowPointers();
    }
}

void EventSystem::OnEnabled() {
    s_Enabled.push_back(this);
    m_Pointers.clear();  // left from before it was disabled
}

// Doesn't clear m_Pointers: IsPointerOverElement still answers for the rest of the frame (see OfThisFrame).
void EventSystem::OnDisabled() {
    std::erase(s_Enabled, this);
    // The copy keeps each track alive even if the system is enabled again meanwhile, which clears
    // m_Pointers.
    for (const std::shared_ptr<PointerTrack>& pointer : std::vector(m_Pointers))
        if (!App::IsQuitting())
            pointer->End();
}

SceneObject* EventSystem::Selected() const { return m_Selected.Get(); }

void EventSystem::Select(SceneObject* object) {
    if (object == m_Selected.Get())
        return;
    // Emptied before OnDeselect is sent: only so can the check below tell that a handler has
    // selected something itself. That object has then been through a Select of its own.
    const Ref<SceneObject> before = std::exchange(m_Selected, nullptr);
    UiEvent event;
    SendEvent(before.Get(), &DeselectHandler::OnDeselect, event);
    // A handler of OnDeselect may have selected an object, such as an input field that wants to keep the keys: that one stays.
    if (m_Selected)
        return;
    m_Selected = object;
    SendEvent(object, &SelectHandler::OnSelect, event);
}

bool EventSystem::IsPointerOverElement(int pointerId) const {
    return std::ranges::any_of(m_Pointers, [pointerId](const std::shared_ptr<PointerTrack>& pointer) {
        return pointer->Id() == pointerId && pointer->IsOverElement();
    });
}

std::vector<int> EventSystem::PointersOn(const SceneObject& object) const {
    std::vector<int> pointers;
    for (const std::shared_ptr<PointerTrack>& pointer : m_Pointers)
        if (pointer->IsOn(object))
            pointers.push_back(pointer->Id());
    return pointers;
}

std::vector<int> EventSystem::PointersPressing(const SceneObject& object) const {
    std::vector<int> pointers;
    for (const std::shared_ptr<PointerTrack>& pointer : m_Pointers)
        if (pointer->Presses(object))
            pointers.push_back(pointer->Id());
    return pointers;
}

void EventSystem::TellSelected() {
    // An object that was hidden while selected loses the selection before any key can reach it.
    if (m_Selected && !m_Selected->IsActiveInHierarchy())
        Select(nullptr);
    UiEvent event;
    SendEvent(Selected(), &UpdateSelectedHandler::OnUpdateSelected, event);
    const bool isBack = Keyboard::WasPressed(KeyCode::Escape);
    // The handler has taken the keys, Escape included: the frame is marked, so HasUsedBackKey is
    // true although no OnCancel was sent.
    if (event.IsUsed) {
        if (isBack)
            m_BackKeyUsed = Clock::FrameCount();
        return;
    }
    if (const auto direction = TypedDirection()) {
        MoveEvent move{.Direction = *direction};
        SendEvent(Selected(), &MoveHandler::OnMove, move);
    }
    const bool isSubmit =
        Keyboard::WasPressed(KeyCode::Return) || Keyboard::WasPressed(KeyCode::KeypadEnter) || Keyboard::WasPressed(KeyCode::Space);
    // Selected is read again after the move: if OnMove has changed the selection, Return in the
    // same frame submits the new object.
    if (isSubmit && m_Selected && !RayCaster::IsCovered(*m_Selected))
        SendEvent(Selected(), &SubmitHandler::OnSubmit, event);
    if (isBack) {
        // A new event, because an OnSubmit handler may have set IsUsed on the other one, which
        // would look like a handled cancel.
        UiEvent cancel;
        SendEvent(Selected(), &CancelHandler::OnCancel, cancel);
        if (cancel.IsUsed || OnBackKey)
            m_BackKeyUsed = Clock::FrameCount();
        if (!cancel.IsUsed)
            OnBackKey();
    }
}

// Needs no reset: a mark set in frame 50 no longer matches in frame 51.
bool EventSystem::HasUsedBackKey() const { return m_BackKeyUsed == Clock::FrameCount(); }

void EventSystem::FollowPointers() {
    const std::vector<PointerInput> inputs = Input::Pointers();
    const auto isThere = [&inputs](const std::shared_ptr<PointerTrack>& pointer) {
        const auto input = std::ranges::find(inputs, pointer->Id(), &PointerInput::Id);
        if (input != inputs.end())
            return pointer->GoesOnWith(*input);
        // A finger that landed and lifted within one frame counts as on the screen for one more frame.
        return std::ranges::count(Input::Touches(), pointer->Id(), &Touch::FingerId) > 0;
    };
    // Old tracks end before the inputs are followed, so an input whose track doesn't go on with it
    // gets a new track under the same Id below.
    for (const std::shared_ptr<PointerTrack>& pointer : std::vector(m_Pointers))
        if (!isThere(pointer)) {
            // Taken out first, so that the list no longer holds this track while it ends.
            std::erase(m_Pointers, pointer);
            pointer->End();
        }
    for (const PointerInput& input : inputs) {
        // Following the previous pointer may have disabled the system; the remaining inputs are
        // then left alone.
        if (!IsActiveAndEnabled())
            return;
        auto found = std::ranges::find(m_Pointers, input.Id, &PointerTrack::Id);
        if (found == m_Pointers.end())
            found = m_Pointers.insert(found, std::make_shared<PointerTrack>(input, *this));
        const std::shared_ptr<PointerTrack> pointer = *found;  // stays in memory when a handler disables and enables the event system
        pointer->Follow(input);
    }
}

void EventSystem::SelectPressed(SceneObject* pressed) {
    SceneObject* const control = FindHandler<SelectedByPress>(pressed);
    bool canBeSelected = false;
    // One willing component is enough. If all refuse, the selection is cleared; no control further
    // up is tried.
    if (control)
        for (Component* component : control->Components())
            if (const auto* selectable = dynamic_cast<const SelectedByPress*>(component))
                canBeSelected = canBeSelected || selectable->CanBeSelected();
    Select(canBeSelected ? control : nullptr);
}

const Class<EventSystem> EventSystem::s_Class("EventSystem", [](Builder<EventSystem>& c) {
    c.Base<Behaviour>();
    c.Field("DragThreshold", &EventSystem::m_DragThreshold, &EventSystem::SetDragThreshold);

    c.Property("Current", &EventSystem::Current);
    // Assigning in a script goes through Select, and so sends OnDeselect and OnSelect too.
    c.Property("Selected", &EventSystem::Selected, &EventSystem::Select);
    c.Function("IsPointerOverElement", &EventSystem::IsPointerOverElement, Defaults(0));
    // Returns everything under the event's Position, front-most first.
    c.Function("CastAll", [](PointerEvent& event) { return RayCaster::CastAll(event.Position); });
    c.Function("IsCovered", &RayCaster::IsCovered);  // whether an element in front of a control keeps fingers from the control's middle
});
