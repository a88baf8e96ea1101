#include "client/ui/text/UICharLimit.h"

#include "engine/base/Utf16.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

void UICharLimit::SetCharLimit(int limit) {
    CharLimit = limit;
    if (_input && _input->CharacterLimit() < limit)
        _input->SetCharacterLimit(limit);
}

void UICharLimit::FindInput() {
    if (!_input)
        _input = GetSceneObject().GetComponent<InputField>();
}

// The listener is never removed: the limit also counts while this component is disabled.
void UICharLimit::OnEnabled() {
    if (listenerAdded || !_input)
        return;
    listenerAdded = true;
    _input->OnEndEdit.Add(this, &UICharLimit::TrimToLimit);
}

void UICharLimit::TrimToLimit(const std::string& text) {
    if (CharLimit > 0 && _input)
        if (const std::size_t end = Utf16::ByteOf(text, CharLimit); end < text.size())  // never inside a character
            _input->SetText(text.substr(0, end));
}

const Class<UICharLimit> UICharLimit::s_Class("UICharLimit", [](Builder<UICharLimit>& c) {
    c.Base<Behaviour>();
    c.Field("CharLimit", &UICharLimit::CharLimit);  // 0 or less: no limit
    c.Saved("_input", &UICharLimit::_input);
    c.AfterRead<&UICharLimit::FindInput>();
    c.Function("SetCharLimit", &UICharLimit::SetCharLimit);  // also sets the field's own limit if that is lower, or 0 (no limit)
    c.Function("OnEnabled", &UICharLimit::OnEnabled);
});
