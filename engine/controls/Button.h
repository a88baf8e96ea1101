#pragma once

#include "engine/controls/Selectable.h"
#include "engine/script/Event.h"

// Is clicked: by the primary button of the pointer or, while selected, by a key.
class Button : public Selectable, public PointerClickHandler, public SubmitHandler {
public:
    Event<> OnClick;

    // As the pointer and the keys do it: nothing happens while it can't be used.
    void Click();

    void OnPointerClick(PointerEvent& event) override;
    void OnSubmit(UiEvent& event) override;

private:
    static const Class<Button> s_Class;
};
