#include "client/battle/DropHandCard.h"

#include "client/battle/DragHandCard.h"
#include "engine/events/PointerEvent.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

void DropHandCard::OnDrop(PointerEvent& event) {
    ShowReceiving(false);
    if (const DragHandCard* const card = CardOf(event))
        GetDropFun(card->DragParam, card->DropParam);
}

void DropHandCard::OnPointerEnter(PointerEvent& event) {
    const DragHandCard* const card = CardOf(event);
    if (!card)
        return;
    ShowReceiving(true);
    OnPointerEnterFun(card->DragParam, card->DropParam);
}

void DropHandCard::OnPointerExit(PointerEvent& event) {
    ShowReceiving(false);
    if (const DragHandCard* const card = CardOf(event))
        OnPointerExitFun(card->DragParam, card->DropParam);
}

void DropHandCard::ShowReceiving(bool shown) {
    if (receivingObject)
        receivingObject->SetActive(shown);
}

const DragHandCard* DropHandCard::CardOf(const PointerEvent& event) {
    const auto* const card = event.DraggedObject ? event.DraggedObject->GetComponent<DragHandCard>() : nullptr;
    return card && card->IsDraggedBy(event) ? card : nullptr;
}

const Class<DropHandCard> DropHandCard::s_Class("DropHandCard", [](Builder<DropHandCard>& c) {
    c.Base<Behaviour>();
    c.Field("receivingObject", &DropHandCard::receivingObject);
    c.Variable("GetDropFun", &DropHandCard::GetDropFun);
    c.Field("DropParam", &DropHandCard::DropParam);
    c.Variable("OnPointerEnterFun", &DropHandCard::OnPointerEnterFun);
    // Has no effect: the functions get the numbers of the card.
    c.Field("OnPointerEnterParam1", &DropHandCard::OnPointerEnterParam1);
    // Has no effect: the functions get the numbers of the card.
    c.Field("OnPointerEnterParam2", &DropHandCard::OnPointerEnterParam2);
    c.Variable("OnPointerExitFun", &DropHandCard::OnPointerExitFun);
    c.Field("OnPointerExitParam1", &DropHandCard::OnPointerExitParam1);  // has no effect: the functions get the numbers of the card
    c.Field("OnPointerExitParam2", &DropHandCard::OnPointerExitParam2);  // has no effect: the functions get the numbers of the card
    c.Function("OnEnable", &DropHandCard::OnEnabled);
    c.Function("OnDrop", &DropHandCard::OnDrop);
    c.Function("OnPointerEnter", &DropHandCard::OnPointerEnter);
    c.Function("OnPointerExit", &DropHandCard::OnPointerExit);
});
