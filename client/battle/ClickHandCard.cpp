/*
 * Turns touches on a card into calls of its functions and sends clicks on to what lies behind it.
 * Enter and exit first switch receivingObject, then call their function with the card's two
 * numbers. A click goes to the objects behind as a submit, then to them as a click, and last to
 * the card's own function. All cards share one mark for the click that is being passed on.
 */
#include "client/battle/ClickHandCard.h"

#include "engine/base/Restore.h"
#include "engine/events/PointerEvent.h"
#include "engine/events/RayCaster.h"
#include "engine/events/SendEvent.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

void ClickHandCard::OnEnabled() {
    // Only a touch shows the object, so it starts hidden each time the card is enabled.
    if (receivingObject)
        receivingObject->SetActive(false);
}

void ClickHandCard::OnPointerEnter(PointerEvent&) {
    if (receivingObject)
        receivingObject->SetActive(true);
    OnPointerEnterFun(OnPointerEnterParam1, OnPointerEnterParam2);
}

void ClickHandCard::OnPointerExit(PointerEvent&) {
    if (receivingObject)
        receivingObject->SetActive(false);
    OnPointerExitFun(OnPointerExitParam1, OnPointerExitParam2);
}

template <class H, class E> void ClickHandCard::PassEvent(PointerEvent& event, void (H::*kind)(E&)) const {
    // The pointer is only compared with the hits, never followed.
    const SceneObject* const card = &GetSceneObject();  // a handler behind the card may destroy it
    bool isBehind = false;
    // If the hits are X, this card, Y and Z, in that order, X is left out, and Y and Z get the
    // event. If the card isn't among the hits, nothing gets it.
    for (const PointerHit& hit : RayCaster::CastAll(event.Position)) {
        if (hit.Object.Get() == card)
            isBehind = true;
        else if (isBehind)
            SendEvent(hit.Object.Get(), kind, event);
    }
}

// Only the front card hands the click to all that lies behind it. If each card behind it did so, too, one click on thirty cards would
// become a billion.
void ClickHandCard::OnPointerClick(PointerEvent& event) {
    static const PointerEvent* s_Passed = nullptr;
    // A card behind gets the same event object while the mark still points to it, so it skips this
    // block and only calls its own function.
    if (s_Passed != &event) {
        // Puts the former mark back at the end of the block, so that a different click sent by a
        // handler is passed on in full, and this one is still marked after it.
        const Restore passed(s_Passed, static_cast<const PointerEvent*>(&event));
        PassEvent(event, &SubmitHandler::OnSubmit);
        // A submit may have destroyed the card. Then neither the click for the objects behind nor
        // the card's own function follows.
        if (!HasSceneObject())
            return;
        PassEvent(event, &PointerClickHandler::OnPointerClick);
    }
    OnPointerClickFun(OnPointerClickParam1, OnPointerClickParam2);
}

const Class<ClickHandCard> ClickHandCard::s_Class("ClickHandCard", [](Builder<ClickHandCard>& c) {
    c.Base<Behaviour>();
    c.Variable("OnPointerClickFun", &ClickHandCard::OnPointerClickFun);
    c.Field("OnPointerClickParam1", &ClickHandCard::OnPointerClickParam1);
    c.Field("OnPointerClickParam2", &ClickHandCard::OnPointerClickParam2);
    c.Field("receivingObject", &ClickHandCard::receivingObject);
    c.Variable("OnPointerEnterFun", &ClickHandCard::OnPointerEnterFun);
    c.Field("OnPointerEnterParam1", &ClickHandCard::OnPointerEnterParam1);
    c.Field("OnPointerEnterParam2", &ClickHandCard::OnPointerEnterParam2);
    c.Variable("OnPointerExitFun", &ClickHandCard::OnPointerExitFun);
    c.Field("OnPointerExitParam1", &ClickHandCard::OnPointerExitParam1);
    c.Field("OnPointerExitParam2", &ClickHandCard::OnPointerExitParam2);
    c.Function("OnEnable", &ClickHandCard::OnEnabled);
    c.Function("OnPointerEnter", &ClickHandCard::OnPointerEnter);
    c.Function("OnPointerExit", &ClickHandCard::OnPointerExit);
    c.Function("OnPointerClick", &ClickHandCard::OnPointerClick);
    c.Function("OnPointerDown", &ClickHandCard::OnPointerDown);
    c.Function("OnPointerUp", &ClickHandCard::OnPointerUp);
});
