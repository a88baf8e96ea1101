/*
 * Leads a left click and a submit event to the same Click, which calls the listeners of OnClick
 * only while CanBeSelected holds, so the handlers need no check of their own.
 */
#include "engine/controls/Button.h"

#include "engine/events/PointerEvent.h"
#include "engine/object/Class.h"

void Button::Click() {
    if (CanBeSelected())
        OnClick();
}

void Button::OnPointerClick(PointerEvent& event) {
    if (event.Button == PointerButton::Left)
        Click();
}

void Button::OnSubmit(UiEvent&) { Click(); }

const Class<Button> Button::s_Class("Button", [](Builder<Button>& c) {
    c.Base<Selectable>();
    c.Field("OnClick", &Button::OnClick);
    c.Function("OnPointerClick", &Button::OnPointerClick);
    c.Function("OnSubmit", &Button::OnSubmit);
});
