/*
 * Keeps an on/off value, shows it by a mark and keeps the toggle's group in step. Clicks and
 * submits end in Click, which flips the value through SetOn. The toggle is on its group's list
 * only while it is active.
 */
#include "engine/controls/Toggle.h"

#include "engine/controls/TellOfValue.h"
#include "engine/controls/ToggleGroup.h"
#include "engine/events/PointerEvent.h"
#include "engine/object/Class.h"
#include "engine/ui/Graphic.h"

void Toggle::SetOn(bool on) {
    if (on == m_On)
        return;
    // Stored before the group and the listeners run, so a nested SetOn with the same value returns
    // at once.
    m_On = on;
    ShowMark();
    if (on && m_Group && IsActiveAndEnabled())
        m_Group->SwitchOffAllBut(*this);
    // A listener of another toggle in the group may have switched this one back.
    if (m_On == on)
        TellOfValue(OnValueChanged, on, [&] { return m_On == on; });
}

void Toggle::Click() {
    if (!CanBeSelected())
        return;
    // Holds back only clicks and submits: SetOn(false) still switches the toggle off. A disabled
    // group holds nothing.
    const bool isHeldOn = m_On && m_Group && m_Group->IsActiveAndEnabled() && !m_Group->AllowsNone();
    if (!isHeldOn)
        SetOn(!m_On);
}

ToggleGroup* Toggle::Group() const { return m_Group.Get(); }

void Toggle::SetGroup(ToggleGroup* group) {
    if (m_Group.Get() == group)
        return;
    // An inactive toggle is on no list, so it only remembers the group and joins it in OnEnabled.
    const bool isActive = IsActiveAndEnabled();
    if (m_Group && isActive)
        m_Group->Remove(*this);
    m_Group = group;
    if (group && isActive)
        group->Add(*this);
}

void Toggle::SetMark(Graphic* mark) {
    m_Mark = mark;
    ShowMark();
}

void Toggle::ShowMark() {
    // The mark is hidden by an alpha of 0; its object stays active.
    if (m_Mark)
        m_Mark->SetTint({1, 1, 1, m_On ? 1.0f : 0.0f});
}

void Toggle::OnEnabled() {
    Selectable::OnEnabled();
    ShowMark();
    if (m_Group)
        m_Group->Add(*this);
}

void Toggle::OnDisabled() {
    if (m_Group)
        m_Group->Remove(*this);
    Selectable::OnDisabled();
}

void Toggle::OnPointerClick(PointerEvent& event) {
    if (event.Button == PointerButton::Left)
        Click();
}

void Toggle::OnSubmit(UiEvent&) { Click(); }

const Class<Toggle> Toggle::s_Class("Toggle", [](Builder<Toggle>& c) {
    c.Base<Selectable>();
    c.Field("IsOn", &Toggle::m_On, &Toggle::SetOn);
    c.Field("Group", &Toggle::m_Group, &Toggle::SetGroup);
    c.Field("Mark", &Toggle::m_Mark, &Toggle::SetMark);
    c.Field("OnValueChanged", &Toggle::OnValueChanged);
    c.Function("OnPointerClick", &Toggle::OnPointerClick);
    c.Function("OnSubmit", &Toggle::OnSubmit);
});
