#pragma once

#include "engine/object/Behaviour.h"

#include <vector>

class Toggle;
template <class T> class Class;

// Lets at most one of its active toggles be on.
class ToggleGroup : public Behaviour {
public:
    // Off: the one that is on can't be clicked off.
    bool AllowsNone() const { return m_AllowNone; }
    void SetAllowsNone(bool on) { m_AllowNone = on; }

    Toggle* ActiveToggle() const;  // the one that is on, or none
    void SwitchAllOff();

private:
    friend class Toggle;
    static const Class<ToggleGroup> s_Class;

    void Add(Toggle& toggle);
    void Remove(Toggle& toggle);
    void SwitchOffAllBut(Toggle& toggle);

    bool m_AllowNone = false;
    std::vector<Ref<Toggle>> m_Toggles;
};
