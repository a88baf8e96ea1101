#pragma once

#include "engine/object/Behaviour.h"

#include <vector>

class Toggle;
template <class T> class Class;

// Lets at most one of its active toggles be on. Toggles belong to it by their Group, not by their place in the tree.
class ToggleGroup : public Behaviour {
public:
    // If false, a click can't switch off the toggle that is on.
    bool AllowsNone() const { return m_AllowNone; }
    void SetAllowsNone(bool on) { m_AllowNone = on; }

    Toggle* ActiveToggle() const;  // the toggle that is on, or nothing
    void SwitchAllOff();           // also if AllowsNone is false

private:
    friend class Toggle;
    static const Class<ToggleGroup> s_Class;

    void Add(Toggle& toggle);
    void Remove(Toggle& toggle);
    void SwitchOffAllBut(Toggle& toggle);

    bool m_AllowNone = false;
    std::vector<Ref<Toggle>> m_Toggles;
};
