/*
 * Works out one of four states from whether the control can be used and which pointers are on it
 * or press it, then shows it by tint, sprite or Animator parameters. The pointer handlers,
 * SetInteractable and canvas group changes end in UpdateState, which calls OnStateChanged if the
 * state differs. SetTargetGraphic and SetTransition clear the old look before they change their
 * field, then draw the new one without a fade. OnEnabled and OnDisabled keep a list of the enabled
 * controls, which Neighbour searches when an arrow key moves the selection.
 */
#include "engine/controls/Selectable.h"

#include "engine/events/EventSystem.h"
#include "engine/events/PointerEvent.h"
#include "engine/frame/Clock.h"
#include "engine/model/Animator.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Image.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace {

// Holds plain pointers that own nothing: OnEnabled adds a control and OnDisabled takes it out, so
// an override that doesn't call the base breaks the list.
std::vector<Selectable*> s_Enabled;  // for arrow keys, which lead from one to another

// OnEnabled may already have taken over a pointer from the event system when an event for it
// arrives, so a number that is present isn't added again.
void AddOnce(std::vector<int>& numbers, int number) {
    if (!std::ranges::count(numbers, number))
        numbers.push_back(number);
}

// Measures from the middle of the rectangle, so the place of the pivot doesn't influence which
// neighbour is nearest. Without a RectTransform, the object's origin is used.
Vector3 WorldCenter(const Selectable& control) {
    const RectTransform* const rect = RectTransform::Of(&control.GetTransform());
    return control.GetTransform().TransformPoint(rect ? Vector3(rect->GetRect().Center()) : Vector3());
}

}  // namespace

// State

bool Selectable::CanBeUsed() const { return m_Interactable && CanvasGroup::AllowsInteraction(GetSceneObject()); }

void Selectable::SetInteractable(bool on) {
    if (on == m_Interactable)
        return;
    // Stored before the selection is given up, so code that runs during the deselection already
    // finds the control unusable. IsSelected is true only with a current event system, so
    // Current() needs no test here.
    m_Interactable = on;
    if (!on && IsSelected())
        EventSystem::Current()->Select(nullptr);
    UpdateState(false);
}

void Selectable::OnEnabled() {
    s_Enabled.push_back(this);
    // Pointers that stayed on the control while it was disabled don't enter it again.
    if (const EventSystem* const system = EventSystem::Current()) {
        m_PointersOver = system->PointersOn(GetSceneObject());
        m_PointersDown = system->PointersPressing(GetSceneObject());
    }
    // The state may equal the one from before the control was disabled, but OnDisabled has cleared
    // the look. Passing true has it drawn again in any case.
    UpdateState(true);
}

void Selectable::OnDisabled() {
    std::erase(s_Enabled, this);
    // A disabled control gets no events, so it wouldn't hear when these pointers leave it or are lifted.
    m_PointersOver.clear();
    m_PointersDown.clear();
    // m_State keeps its last value here. Only the look is reset, and a fade that is under way with
    // ColorTint is stopped.
    ShowNothing();
}

void Selectable::OnPointerEnter(PointerEvent& event) {
    AddOnce(m_PointersOver, event.PointerId);
    UpdateState(false);
}

void Selectable::OnPointerExit(PointerEvent& event) {
    std::erase(m_PointersOver, event.PointerId);
    UpdateState(false);
}

void Selectable::OnPointerDown(PointerEvent& event) {
    // Other buttons don't change the look. OnPointerUp has the same test, so a right button that
    // is lifted doesn't end a press by the left one.
    if (event.Button != PointerButton::Left)
        return;
    AddOnce(m_PointersDown, event.PointerId);
    UpdateState(false);
}

void Selectable::OnPointerUp(PointerEvent& event) {
    if (event.Button != PointerButton::Left)
        return;
    std::erase(m_PointersDown, event.PointerId);
    UpdateState(false);
}

// While the control is being enabled, calls OnStateChanged even if the state is the same as before, and without a fade.
void Selectable::UpdateState(bool isBeingEnabled) {
    if (!IsActiveAndEnabled())
        return;
    // Being disabled outweighs the pointers. A press counts only while some pointer is on the
    // control: dragging off it while pressing gives Normal, and coming back gives Pressed again
    // without a new press.
    ControlState state = ControlState::Normal;
    if (!CanBeUsed())
        state = ControlState::Disabled;
    else if (!m_PointersOver.empty())
        state = !m_PointersDown.empty() ? ControlState::Pressed : ControlState::Highlighted;
    // The new state is stored before the virtual call, so an override that asks State() gets the
    // new one.
    if (std::exchange(m_State, state) != state || isBeingEnabled)
        OnStateChanged(state, isBeingEnabled);
}

// Look

void Selectable::OnStateChanged(ControlState state, bool instant) {
    // Chooses one of four values of the same type, whether colours, sprites or names. It returns a
    // copy, which lives until the end of the statement that uses it.
    const auto pick = [state](const auto& normal, const auto& highlighted, const auto& pressed, const auto& disabled) {
        switch (state) {
        case ControlState::Highlighted: return highlighted;
        case ControlState::Pressed: return pressed;
        case ControlState::Disabled: return disabled;
        default: return normal;
        }
    };
    switch (m_Transition) {
    case Transition::None: break;
    case Transition::ColorTint:
        ShowColor(pick(m_Colors.Normal, m_Colors.Highlighted, m_Colors.Pressed, m_Colors.Disabled) * m_Colors.Multiplier, instant);
        break;
    // Normal has no sprite of its own in StateSprites. The empty Use<Sprite> takes its place and
    // removes the override, so the image shows its own sprite.
    case Transition::SpriteSwap: ShowSprite(pick(Use<Sprite>(), m_Sprites.Highlighted, m_Sprites.Pressed, m_Sprites.Disabled).Get()); break;
    case Transition::Animation:
        TurnSwitches(pick(m_Triggers.Normal, m_Triggers.Highlighted, m_Triggers.Pressed, m_Triggers.Disabled));
        break;
    }
}

// The qualified call leaves out the overrides of derived classes, as the state itself hasn't
// changed and only the look of this class has to be redrawn.
void Selectable::ShowAgain() {
    if (IsActiveAndEnabled())
        Selectable::OnStateChanged(m_State, true);
}

// Goes by the present transition and target, so it has to run before either is replaced. Otherwise
// the old graphic would keep its tint or override sprite.
void Selectable::ShowNothing() {
    if (m_Transition == Transition::ColorTint)
        ShowColor(Color::White, true);
    else if (m_Transition == Transition::SpriteSwap)
        ShowSprite(nullptr);
}

// Compares names and not states, so two states may share a parameter. If Highlighted and Pressed
// are both called "Over", it is set to true twice while the control is pressed, and the second
// call doesn't undo the first.
void Selectable::TurnSwitches(const std::string& on) {
    auto* const animator = GetSceneObject().GetComponent<Animator>();
    if (!animator)
        return;
    for (const std::string* name : {&m_Triggers.Normal, &m_Triggers.Highlighted, &m_Triggers.Pressed, &m_Triggers.Disabled})
        if (!name->empty())
            animator->SetBool(*name, *name == on);
}

void Selectable::ShowSprite(Sprite* sprite) {
    if (Image* const image = TargetImage())
        image->SetOverrideSprite(sprite);
}

void Selectable::ShowColor(const Color& color, bool instant) {
    // An older fade has to end first, or two routines would write different tints to the graphic
    // in the same frame.
    StopRoutine(std::exchange(m_Fade, {}));
    Graphic* const graphic = TargetGraphic();
    if (!graphic)
        return;
    // A fade time of 0 or less is handled here, which also keeps FadeTo from dividing by zero.
    if (instant || m_Colors.FadeSeconds <= 0)
        graphic->SetTint(color);
    else if (graphic->Tint() != color)
        m_Fade = StartRoutine(FadeTo(color));
}

// Takes the colour by value, because the routine goes on after its caller's argument is gone. With
// FadeSeconds 0.1 and frames of 0.04 seconds, part becomes 0.4, 0.8 and 1.2. A channel going from
// 1 to 0.78 is then 0.912, 0.824 and at last exactly 0.78.
Routine Selectable::FadeTo(Color color) {
    // A Ref and not a plain pointer, as the graphic may be destroyed while the routine waits for a
    // frame. It also keeps the fade on the graphic it began with.
    const Ref<Graphic> graphic = TargetGraphic();
    const Color from = graphic->Tint();
    float part = 0;
    while (part < 1) {
        co_await NextFrame();
        if (!graphic)
            co_return;
        part += Clock::UnscaledDeltaTime() / m_Colors.FadeSeconds;
        graphic->SetTint(part < 1 ? from + (color - from) * part : color);
    }
}

Graphic* Selectable::TargetGraphic() const { return m_TargetGraphic ? m_TargetGraphic.Get() : GetSceneObject().GetComponent<Graphic>(); }

Image* Selectable::TargetImage() const { return dynamic_cast<Image*>(TargetGraphic()); }

void Selectable::SetTargetGraphic(Graphic* graphic) {
    if (m_TargetGraphic.Get() == graphic)
        return;
    // Clears the old graphic while TargetGraphic() still returns it; after the next line it would
    // be out of reach.
    ShowNothing();
    m_TargetGraphic = graphic;
    ShowAgain();
}

void Selectable::SetTransition(Transition transition) {
    if (m_Transition == transition)
        return;
    ShowNothing();
    m_Transition = transition;
    ShowAgain();
}

void Selectable::SetColors(const StateColors& colors) {
    m_Colors = colors;
    ShowAgain();
}

void Selectable::SetSprites(const StateSprites& sprites) {
    m_Sprites = sprites;
    ShowAgain();
}

// Selection

void Selectable::Select() {
    if (EventSystem* const system = EventSystem::Current())
        system->Select(&GetSceneObject());
}

bool Selectable::IsSelected() const {
    const EventSystem* const system = EventSystem::Current();
    return system && HasSceneObject() && system->Selected() == &GetSceneObject();
}

void Selectable::OnMove(MoveEvent& event) {
    if (Selectable* const next = Neighbour(event.Direction))
        next->Select();
}

// Returns null when there is nowhere to go, and OnMove then leaves the selection as it is.
Selectable* Selectable::Neighbour(MoveDirection direction) const {
    if (m_Navigation.Mode == NavigationMode::None)
        return nullptr;
    if (m_Navigation.Mode == NavigationMode::Explicit) {
        // The order Left, Up, Right, Down has to match the numbers of MoveDirection, which serve
        // as the index. The same holds for `ways` below.
        const Ref<Selectable> set[] = {m_Navigation.Left, m_Navigation.Up, m_Navigation.Right, m_Navigation.Down};
        Selectable* const next = set[static_cast<int>(direction)].Get();
        return next && next->CanBeSelected() && !RayCaster::IsCovered(next->GetSceneObject()) ? next : nullptr;
    }
    constexpr Vector3 ways[] = {{-1, 0, 0}, {0, 1, 0}, {1, 0, 0}, {0, -1, 0}};
    // Turns the direction with the control, so on a rotated panel the right key leads along the
    // panel's own right side.
    const Vector3 way = GetTransform().Rotation() * ways[static_cast<int>(direction)];
    const Vector3 here = WorldCenter(*this);
    Selectable* best = nullptr;
    float bestScore = 0;
    for (Selectable* other : s_Enabled) {
        if (other == this || other->m_Navigation.Mode == NavigationMode::None || !other->CanBeSelected())
            continue;
        // The nearer and the straighter ahead, the better.
        const Vector3 there = WorldCenter(*other) - here;
        // This is the cosine of the angle divided by the distance. With the right key, a control
        // at (100, 0) scores 100 / 10000 = 0.01, one at (100, 100) scores 100 / 20000 = 0.005, and
        // one at (60, 30) wins with 60 / 4500 = 0.013. Controls behind get a negative score and
        // never beat the initial 0. One at the very same place gives NaN, which fails the
        // comparison as well.
        const float score = Dot(way, there) / there.SquaredLength();
        // The score is tested first, so the ray caster is asked only about controls that would
        // become the best.
        if (score > bestScore && !RayCaster::IsCovered(other->GetSceneObject())) {
            best = other;
            bestScore = score;
        }
    }
    return best;
}

// Descriptions

const Class<StateColors> StateColors::s_Class("StateColors", [](Builder<StateColors>& c) {
    c.New<>();
    c.Field("Normal", &StateColors::Normal);
    c.Field("Highlighted", &StateColors::Highlighted);
    c.Field("Pressed", &StateColors::Pressed);
    c.Field("Disabled", &StateColors::Disabled);
    c.Field("Multiplier", &StateColors::Multiplier);
    c.Field("FadeSeconds", &StateColors::FadeSeconds);
});

// There is no field for Normal, in which the image shows its own sprite.
const Class<StateSprites> StateSprites::s_Class("StateSprites", [](Builder<StateSprites>& c) {
    c.New<>();
    c.Field("Highlighted", &StateSprites::Highlighted);  // while a pointer is on the control
    c.Field("Pressed", &StateSprites::Pressed);          // while a pointer presses the control
    c.Field("Disabled", &StateSprites::Disabled);        // while the player can't use the control
});

const Class<StateTriggers> StateTriggers::s_Class("StateTriggers", [](Builder<StateTriggers>& c) {
    c.New<>();
    c.Field("Normal", &StateTriggers::Normal);
    c.Field("Highlighted", &StateTriggers::Highlighted);  // while a pointer is on the control
    c.Field("Pressed", &StateTriggers::Pressed);          // while a pointer presses the control
    c.Field("Disabled", &StateTriggers::Disabled);        // while the player can't use the control
});

const Class<Navigation> Navigation::s_Class("Navigation", [](Builder<Navigation>& c) {
    c.New<>();
    c.Field("Mode", &Navigation::Mode);
    c.Field("Left", &Navigation::Left);
    c.Field("Up", &Navigation::Up);
    c.Field("Right", &Navigation::Right);
    c.Field("Down", &Navigation::Down);
});

namespace {
const Class<Transition> s_TransitionClass("Transition");
const Class<NavigationMode> s_ModeClass("NavigationMode");
}  // namespace

const Class<Selectable> Selectable::s_Class("Selectable", [](Builder<Selectable>& c) {
    c.Base<Behaviour>();
    c.Field("Interactable", &Selectable::m_Interactable, &Selectable::SetInteractable);
    // Registered with TargetGraphic() as its getter, which falls back to the graphic on the
    // control's own object while the field is null.
    c.Field("TargetGraphic", &Selectable::m_TargetGraphic, &Selectable::TargetGraphic, &Selectable::SetTargetGraphic);
    c.Field("Transition", &Selectable::m_Transition, &Selectable::SetTransition);
    c.Field("Colors", &Selectable::m_Colors, &Selectable::SetColors);
    c.Field("Sprites", &Selectable::m_Sprites, &Selectable::SetSprites);
    c.Field("Triggers", &Selectable::m_Triggers, &Selectable::SetTriggers);
    c.Field("Navigation", &Selectable::m_Navigation, &Selectable::SetNavigation);

    c.Function("CanBeUsed", &Selectable::CanBeUsed);
    // Has no field of its own but shares m_TargetGraphic. The lambda is needed because
    // SetTargetGraphic takes any Graphic, while this property is typed as an Image.
    c.Property("TargetImage", &Selectable::TargetImage, [](Selectable& control, Image* image) { control.SetTargetGraphic(image); });
    c.Function("Select", &Selectable::Select);
    c.Function("OnPointerEnter", &Selectable::OnPointerEnter);  // called by the event system when a pointer comes onto the control
    c.Function("OnPointerExit", &Selectable::OnPointerExit);
    c.Function("OnPointerDown", &Selectable::OnPointerDown);
    c.Function("OnPointerUp", &Selectable::OnPointerUp);
});
