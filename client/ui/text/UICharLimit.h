#pragma once

#include "engine/controls/InputField.h"

#include <string>

// Cuts the text of an input field to CharLimit when editing ends. While the player types, the field's own limit counts, which may be
// higher. Both are in UTF-16 code units.
class UICharLimit : public Behaviour {
public:
    int CharLimit = 0;

    void SetCharLimit(int limit);

    void OnEnabled() override;

private:
    static const Class<UICharLimit> s_Class;

    void FindInput();
    void TrimToLimit(const std::string& text);

    // The field on the same object, unless content names another. Nothing if code has added this component: then no text is cut.
    Ref<InputField> _input;
    bool listenerAdded = false;
};
