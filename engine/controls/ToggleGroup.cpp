/*
 * Keeps a list of the active toggles that name this group, and switches the others off when one
 * goes on or joins while on. This works only while the group itself is active.
 */
#include "engine/controls/ToggleGroup.h"

#include "engine/controls/Toggle.h"
#include "engine/object/Class.h"

// While the group is disabled, several toggles may be on; the first on the list is returned.
Toggle* ToggleGroup::ActiveToggle() const {
    for (const Ref<Toggle>& toggle : m_Toggles)
        if (toggle && toggle->IsOn())
            return toggle.Get();
    return nullptr;
}

void ToggleGroup::SwitchAllOff() {
    // Loops over a copy, since listeners called by SetOn may add or remove toggles.
    for (const Ref<Toggle>& toggle : std::vector(m_Toggles))
        if (toggle)
            toggle->SetOn(false);
}

void ToggleGroup::Add(Toggle& toggle) {
    // With A on, adding B that is also on switches A off: the newcomer wins.
    m_Toggles.emplace_back(&toggle);
    if (toggle.IsOn())
        SwitchOffAllBut(toggle);
}

void ToggleGroup::Remove(Toggle& toggle) { std::erase(m_Toggles, Ref(&toggle)); }

// Goes through a copy of the list, as listeners may change the group.
void ToggleGroup::SwitchOffAllBut(Toggle& toggle) {
    if (!IsActiveAndEnabled())
        return;
    for (const Ref<Toggle>& other : std::vector(m_Toggles))
        if (other && other.Get() != &toggle)
            other->SetOn(false);
}

const Class<ToggleGroup> ToggleGroup::s_Class("ToggleGroup", [](Builder<ToggleGroup>& c) {
    c.Base<Behaviour>();
    c.Field("AllowsNone", &ToggleGroup::m_AllowNone, &ToggleGroup::SetAllowsNone);
    c.Function("ActiveToggle", &ToggleGroup::ActiveToggle);
    c.Function("AnyTogglesOn", [](ToggleGroup& group) { return group.ActiveToggle() != nullptr; });
    c.Function("SwitchAllOff", &ToggleGroup::SwitchAllOff);
});
