#pragma once

#include "engine/controls/Selectable.h"
#include "engine/script/Event.h"

class ToggleGroup;

// Is on or off, and changes with a click. In a ToggleGroup without AllowsNone, a click only switches it on.
class Toggle : public Selectable, public PointerClickHandler, public SubmitHandler {
public:
    bool IsOn() const { return m_On; }
    // Switching a toggle on switches the others in its group off, before its own listeners are called.
    void SetOn(bool on);
    Event<bool> OnValueChanged;  // with the new value of IsOn

    ToggleGroup* Group() const;  // at most one toggle of a group is on
    void SetGroup(ToggleGroup* group);
    void SetMark(Graphic* mark);  // visible only while the toggle is on

    void OnEnabled() override;
    void OnDisabled() override;
    void OnPointerClick(PointerEvent& event) override;  // called by the event system at a click; switches the toggle
    void OnSubmit(UiEvent& event) override;             // called by the event system when a key presses the selected toggle

private:
    static const Class<Toggle> s_Class;

    void Click();
    void ShowMark();

    bool m_On = false;
    Ref<ToggleGroup> m_Group;
    Ref<Graphic> m_Mark;
};
