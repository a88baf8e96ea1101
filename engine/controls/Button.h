#pragma once

#include "engine/controls/Selectable.h"
#include "engine/script/Event.h"

// Can be clicked: with a finger, the left mouse button or, while it is selected, the return or space key.
class Button : public Selectable, public PointerClickHandler, public SubmitHandler {
public:
    Event<> OnClick;

    // Clicks the button like a finger: nothing happens while the button can't be used.
    void Click();

    void OnPointerClick(PointerEvent& event) override;
    void OnSubmit(UiEvent& event) override;

private:
    static const Class<Button> s_Class;
};
