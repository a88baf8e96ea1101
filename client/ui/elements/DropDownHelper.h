#pragma once

#include "engine/controls/Dropdown.h"
#include "engine/script/ScriptReference.h"

#include <string>
#include <vector>

// Lets scripts fill the drop-down on its object, and tells them which entry is chosen:
//
//     for i, name in ipairs(names) do helper:AddOption(name, i == 1, i == #names) end
//     helper.OnOptionsChanged = function(index) ... end
class DropDownHelper final : public Behaviour {
public:
    // Adds an entry to a list. With `clear`, the list is emptied first; with `apply`, the whole list is then appended
    // to the entries of the drop-down. Only the Dropdown's own Clear() removes these.
    void AddOption(std::string caption, bool clear, bool apply);

    int GetDropDownValue() { return GetDropdown().Value(); }     // index of the chosen entry, from 0
    void SetValue(int index) { GetDropdown().SetValue(index); }  // chooses the entry with this index, from 0

    void OnCreated() override { GetDropdown(); }
    void OnStarted() override;

private:
    static const Class<DropDownHelper> s_Class;

    Dropdown& GetDropdown();

    std::vector<DropdownEntry> pendingOptions;
    ScriptFunction OnOptionsChanged;
    Ref<Dropdown> dropdown;
};
