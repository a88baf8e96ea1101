#pragma once

#include "engine/events/EventHandlers.h"
#include "engine/object/Behaviour.h"
#include "engine/script/Callback.h"

class DragHandCard;
template <class T> class Class;

// An object on which a DragHandCard can be dropped. The functions get the card's DragParam and DropParam. Other things
// that are dragged here are ignored.
class DropHandCard final : public Behaviour, public DropHandler, public PointerEnterHandler, public PointerExitHandler {
public:
    Ref<SceneObject> receivingObject;     // only to be seen while a card is dragged over this object
    Callback<void(int, int)> GetDropFun;  // called when a card is dropped here
    Callback<void(int, int)> OnPointerEnterFun;
    Callback<void(int, int)> OnPointerExitFun;  // when the card leaves, but not after a drop
    // Only for scripts: the functions get the numbers of the card instead.
    int DropParam = 0;
    int OnPointerEnterParam1 = 0, OnPointerEnterParam2 = 0;
    int OnPointerExitParam1 = 0, OnPointerExitParam2 = 0;

    void OnEnabled() override { ShowReceiving(false); }
    void OnDrop(PointerEvent& event) override;
    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerExit(PointerEvent& event) override;

private:
    static const Class<DropHandCard> s_Class;

    void ShowReceiving(bool shown);
    static const DragHandCard* CardOf(const PointerEvent& event);  // null unless a card is being dragged, and not only its list
};
