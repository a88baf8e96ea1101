#pragma once

#include "engine/events/EventHandlers.h"
#include "engine/object/Behaviour.h"
#include "engine/script/Callback.h"

template <class T> class Class;

// Tells scripts when a card in the player's hand is touched and clicked. Each function gets two numbers of the card, so that the same
// function can serve all cards.
//
// A click also goes to everything that lies behind the card, which gets a submit and then the click. So cards that overlap are all clicked
// where they do, the front one last.
class ClickHandCard final
    : public Behaviour,
      public PointerEnterHandler,
      public PointerExitHandler,
      public PointerDownHandler,
      public PointerUpHandler,
      public PointerClickHandler {
public:
    Callback<void(int, int)> OnPointerClickFun;
    int OnPointerClickParam1 = 0, OnPointerClickParam2 = 0;
    Ref<SceneObject> receivingObject;  // only to be seen while a finger is on the card
    Callback<void(int, int)> OnPointerEnterFun;
    int OnPointerEnterParam1 = 0, OnPointerEnterParam2 = 0;
    Callback<void(int, int)> OnPointerExitFun;
    int OnPointerExitParam1 = 0, OnPointerExitParam2 = 0;

    void OnEnabled() override;
    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerExit(PointerEvent& event) override;
    // Does nothing, but takes the press: else an ancestor of the card could get it.
    void OnPointerDown(PointerEvent& event) override {}
    void OnPointerUp(PointerEvent& event) override {}
    void OnPointerClick(PointerEvent& event) override;

private:
    static const Class<ClickHandCard> s_Class;

    // Hands the event to the handlers of that kind on each object behind the card.
    template <class H, class E> void PassEvent(PointerEvent& event, void (H::*kind)(E&)) const;
};
