#pragma once

#include "engine/controls/Selectable.h"
#include "engine/script/Event.h"

// Can be clicked: with a finger, the left mouse button or, while it is selected, the return or space key. The pointer
// only finds it if its object, or one below, has a graphic with RaycastTarget, such as an Image.
class Button : public Selectable, public PointerClickHandler, public SubmitHandler {
public:
    Event<> OnClick;  // called at each click while the player can use the button

    // Calls the listeners of OnClick if the button is enabled and can be used, even while something covers it.
    void Click();

    void OnPointerClick(PointerEvent& event) override;  // called by the event system at a click; calls the listeners of OnClick
    void OnSubmit(UiEvent& event) override;             // called by the event system when a key presses the selected button

private:
    static const Class<Button> s_Class;
};
