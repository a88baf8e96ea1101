#pragma once

#include "engine/draw/Sprite.h"
#include "engine/events/EventHandlers.h"
#include "engine/frame/Routine.h"
#include "engine/math/Color.h"
#include "engine/object/Behaviour.h"
#include "engine/ui/CanvasGroup.h"

#include <string>
#include <vector>

class Graphic;
class Image;
enum class MoveDirection : int;
template <class T> class Class;

enum class ControlState : int { Normal = 0, Highlighted = 1, Pressed = 2, Disabled = 3 };

// How a control shows its state: with the colour or the sprite of its target graphic, or with the Animator on its object.
enum class Transition : int { None = 0, ColorTint = 1, SpriteSwap = 2, Animation = 3 };

// The colour that the target graphic is multiplied by in each state of a control.
struct StateColors {
    Color Normal = Color::White;
    Color Highlighted{0.96f, 0.96f, 0.96f, 1};  // while a pointer is on the control
    Color Pressed{0.78f, 0.78f, 0.78f, 1};      // while a pointer presses the control
    Color Disabled{0.78f, 0.78f, 0.78f, 0.5f};  // while the player can't use the control
    float Multiplier = 1;                       // a factor for all of these colours
    float FadeSeconds = 0.1f;                   // of real time

private:
    static const Class<StateColors> s_Class;
};
// The sprite that the target image shows in each state of a control with the Transition SpriteSwap. Where none is set, the image
// shows its own.
struct StateSprites {
    Use<Sprite> Highlighted, Pressed, Disabled;

private:
    static const Class<StateSprites> s_Class;
};
// For a control with the Transition Animation: names of boolean parameters of the Animator on its object. That of the control's
// present state is true, the others are false. An empty name stands for none.
struct StateTriggers {
    std::string Normal = "Normal", Highlighted = "Highlighted", Pressed = "Pressed", Disabled = "Disabled";

private:
    static const Class<StateTriggers> s_Class;
};

// Where arrow keys lead from a control.
enum class NavigationMode : int { None = 0, Automatic = 1, Explicit = 2 };
struct Navigation {
    NavigationMode Mode = NavigationMode::Automatic;  // with Automatic, keys lead to the nearest control in their direction
    Ref<class Selectable> Left, Up, Right, Down;      // the controls that the keys lead to in the mode Explicit

private:
    static const Class<Navigation> s_Class;
};

// Base of controls such as Button. Shows on a target graphic whether it can be used and whether a pointer is on it or
// presses it, and is selected by a press or by keys.
//
// Derived classes override OnStateChanged to show more. Overrides of OnEnabled, OnDisabled and the pointer handlers
// have to call those of Selectable.
class Selectable
    : public Behaviour,
      public SelectedByPress,
      public PointerEnterHandler,
      public PointerExitHandler,
      public PointerDownHandler,
      public PointerUpHandler,
      public MoveHandler,
      public CanvasGroupListener {
public:
    bool IsInteractable() const { return m_Interactable; }  // false: the player can't use the control
    void SetInteractable(bool on);
    // Whether the player can use the control: it is interactable, and so are all enabled canvas groups on its object and above.
    bool CanBeUsed() const;

    // The graphic that shows the state; unless set, the one on the control's own object.
    Graphic* TargetGraphic() const;
    void SetTargetGraphic(Graphic* graphic);
    Image* TargetImage() const;  // nothing when the target graphic is no image

    Transition GetTransition() const { return m_Transition; }
    void SetTransition(Transition transition);
    const StateColors& Colors() const { return m_Colors; }  // for the Transition ColorTint
    void SetColors(const StateColors& colors);
    const StateSprites& Sprites() const { return m_Sprites; }  // for the Transition SpriteSwap
    void SetSprites(const StateSprites& sprites);
    const StateTriggers& Triggers() const { return m_Triggers; }  // parameters of the Animator on the control's object
    void SetTriggers(const StateTriggers& triggers) { m_Triggers = triggers; }

    // Selects the control, which then gets the keys. Does nothing without an event system.
    void Select();
    bool IsSelected() const;
    void SetNavigation(const Navigation& navigation) { m_Navigation = navigation; }
    Selectable* Neighbour(MoveDirection direction) const;

    ControlState State() const { return m_State; }

    bool CanBeSelected() const override { return IsActiveAndEnabled() && CanBeUsed(); }
    void OnEnabled() override;
    void OnDisabled() override;
    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerExit(PointerEvent& event) override;  // called by the event system when a pointer leaves the control
    void OnPointerDown(PointerEvent& event) override;  // called by the event system when a pointer presses the control
    void OnPointerUp(PointerEvent& event) override;    // called by the event system when a press ends
    void OnMove(MoveEvent& event) override;
    void OnCanvasGroupChanged() override { UpdateState(false); }

protected:
    // Called on every change of the state, and when the control is enabled. Being selected is no state. `instant`: the new look is
    // shown without a fade.
    virtual void OnStateChanged(ControlState state, bool instant);

private:
    static const Class<Selectable> s_Class;

    void UpdateState(bool isBeingEnabled);
    void ShowAgain();
    void ShowNothing();
    void ShowColor(const Color& color, bool instant);
    void ShowSprite(Sprite* sprite);
    void TurnSwitches(const std::string& on);
    Routine FadeTo(Color color);

    bool m_Interactable = true;
    Ref<Graphic> m_TargetGraphic;
    Transition m_Transition = Transition::ColorTint;
    StateColors m_Colors;
    StateSprites m_Sprites;
    StateTriggers m_Triggers;
    Navigation m_Navigation;

    ControlState m_State = ControlState::Normal;
    std::vector<int> m_PointersOver, m_PointersDown;  // their PointerIds
    RoutineHandle m_Fade;
};
