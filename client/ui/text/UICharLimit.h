#pragma once

#include "engine/controls/InputField.h"

#include <string>

// Cuts what an input field finally holds, when editing ends. While players type, the field's own limit counts, which is never
// lower. In 16-bit units.
class UICharLimit : public Behaviour {
public:
    int CharLimit = 0;

    void SetCharLimit(int limit);

    void OnEnabled() override;

private:
    static const Class<UICharLimit> s_Class;

    void FindInput();
    void TrimToLimit(const std::string& text);

    Ref<InputField> _input;  // the one on its object, unless content names another
    bool listenerAdded = false;
};
