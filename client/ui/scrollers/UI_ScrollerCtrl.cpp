#include "client/ui/scrollers/UI_ScrollerCtrl.h"

#include "client/anim/tweens/places/uTweenLocalPosition.h"
#include "engine/controls/Button.h"
#include "engine/controls/Scrollbar.h"
#include "engine/controls/ScrollRect.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

void UI_ScrollerCtrl::OnStarted() {
    if (const auto* const view = GetSceneObject().GetComponent<ScrollRect>()) {
        m_Horizontal.Bar = view->HorizontalBar();
        m_Vertical.Bar = view->VerticalBar();
    }
    AddArrow(button_L, ToLeft);
    AddArrow(button_R, ToRight);
    AddArrow(button_U, Up);
    AddArrow(button_D, Down);
}

void UI_ScrollerCtrl::AddArrow(const Ref<Button>& arrow, int direction) {
    if (arrow)
        arrow->OnClick.Add({this, [this, direction] { MoveContent(direction); }});
}

// The direction is the one in which the player looks further: to show what is to the left, the content moves to the right.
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
    m_Glide = uTweenLocalPosition::Begin(*obj_Content, from, to, Seconds, 0);
}

void UI_ScrollerCtrl::EndGlide() {
    if (m_Glide)
        m_Glide->SetEnabled(false);
}

namespace {

void Show(const Ref<Button>& arrow, bool isSeen) {
    if (arrow)
        arrow->GetSceneObject().SetActive(isSeen);
}

}  // namespace

void UI_ScrollerCtrl::OnLateFrame() {
    Follow(m_Horizontal, 0.98f, button_L, button_R);
    Follow(m_Vertical, 0.99f, button_D, button_U);
}

// Compares the bar in each frame instead of listening to it: scripts may fill the list at any time, and a bar that begins with the
// right value never reports a change.
void UI_ScrollerCtrl::Follow(FollowedBar& followed, float mostInView, const Ref<Button>& toLowEnd, const Ref<Button>& toHighEnd) {
    if (!followed.Bar)
        return;
    const float value = followed.Bar->Value(), size = followed.Bar->Size();
    if (value == followed.Value && size == followed.Size)
        return;
    const bool isLonger = size < mostInView, wasLonger = followed.Size < mostInView;
    followed.Value = value;
    followed.Size = size;
    if (!isLonger && !wasLonger)
        return;
    Show(toLowEnd, isLonger && value > 0);
    Show(toHighEnd, isLonger && value < 1);
}

const Class<UI_ScrollerCtrl> UI_ScrollerCtrl::s_Class("UI_ScrollerCtrl", [](Builder<UI_ScrollerCtrl>& c) {
    c.Base<Behaviour>();
    c.Saved("button_L", &UI_ScrollerCtrl::button_L);  // shows what is to the left
    c.Saved("button_R", &UI_ScrollerCtrl::button_R);  // shows what is to the right
    c.Saved("button_U", &UI_ScrollerCtrl::button_U);  // shows what is above
    c.Saved("button_D", &UI_ScrollerCtrl::button_D);  // shows what is below
    c.Saved("obj_Content", &UI_ScrollerCtrl::obj_Content);  // the content of the scroll view
    c.Saved("move_offset", &UI_ScrollerCtrl::move_offset);  // how far a step goes
});
