#include "client/ui/scrollers/UI_ScrollerCtrl.h"

#include "client/anim/tweens/places/uTweenLocalPosition.h"
#include "engine/controls/Button.h"
#include "engine/controls/Scrollbar.h"
#include "engine/controls/ScrollRect.h"
#include "engine/object/SceneObject.h"

void UI_ScrollerCtrl::OnStarted() {
    if (const auto* const view = GetSceneObject().GetComponent<ScrollRect>()) {
        m_HorizontalBar = view->HorizontalBar();
        m_VerticalBar = view->VerticalBar();
    }
    if (m_HorizontalBar && m_HorizontalBar->Size() < 0.98f)
        m_HorizontalBar->OnValueChanged.Add(this, &UI_ScrollerCtrl::ShowHorizontalArrows);
    if (m_VerticalBar && m_VerticalBar->Size() < 0.99f)
        m_VerticalBar->OnValueChanged.Add(this, &UI_ScrollerCtrl::ShowVerticalArrows);
    AddArrow(button_L, ToLeft);
    AddArrow(button_R, ToRight);
    AddArrow(button_U, Up);
    AddArrow(button_D, Down);
}

void UI_ScrollerCtrl::AddArrow(const Ref<Button>& arrow, int direction) {
    if (arrow)
        arrow->OnClick.Add({this, [this, direction] { MoveContent(direction); }});
}

// The content goes the other way.
void UI_ScrollerCtrl::MoveContent(int direction) {
    constexpr float Seconds = 0.5f;
    if (!obj_Content)
        return;
    const Vector3 from = obj_Content->GetTransform().LocalPosition();
    Vector3 to = from;
    switch (direction) {
    case ToLeft: to.x += move_offset; break;
    case ToRight: to.x -= move_offset; break;
    case Up: to.y -= move_offset; break;
    case Down: to.y += move_offset; break;
    default: return;
    }
    uTweenLocalPosition::Begin(*obj_Content, from, to, Seconds, 0);
}

namespace {

void Show(const Ref<Button>& arrow, bool isSeen) {
    if (arrow)
        arrow->GetSceneObject().SetActive(isSeen);
}

}  // namespace

void UI_ScrollerCtrl::ShowHorizontalArrows(float value) {
    Show(button_R, value < 1);
    Show(button_L, value > 0);
}

void UI_ScrollerCtrl::ShowVerticalArrows(float value) {
    Show(button_U, value < 1);
    Show(button_D, value > 0);
}

const Class<UI_ScrollerCtrl> UI_ScrollerCtrl::s_Class("UI_ScrollerCtrl", [](Builder<UI_ScrollerCtrl>& c) {
    c.Base<Behaviour>();
    c.Saved("button_L", &UI_ScrollerCtrl::button_L);  // shows what is to the left
    c.Saved("button_R", &UI_ScrollerCtrl::button_R);  // to the right
    c.Saved("button_U", &UI_ScrollerCtrl::button_U);  // above
    c.Saved("button_D", &UI_ScrollerCtrl::button_D);  // below
    c.Saved("obj_Content", &UI_ScrollerCtrl::obj_Content);  // of the scroll view
    c.Saved("move_offset", &UI_ScrollerCtrl::move_offset);  // how far a step goes
});
