#pragma once

#include "engine/events/EventHandlers.h"
#include "engine/object/Behaviour.h"

class Button;
class SceneObject;
class Scrollbar;
class uTweenLocalPosition;
template <class T> class Class;

// Arrows that move the content of the scroll view on the same object by a step. If the view has scroll bars, an arrow is hidden while
// there is nothing more to see in its direction. Until the content is longer than the view for the first time, the arrows stay as the
// template has them.
class UI_ScrollerCtrl final : public Behaviour, public DragPressHandler, public ScrollHandler {
public:
    void OnStarted() override;
    void OnLateFrame() override;
    // The player takes over: a glide that an arrow has begun ends.
    void OnDragPress(PointerEvent&) override { EndGlide(); }
    void OnScroll(PointerEvent&) override { EndGlide(); }

private:
    static const Class<UI_ScrollerCtrl> s_Class;

    enum : int { ToLeft = 1, ToRight, Up, Down };

    void AddArrow(const Ref<Button>& arrow, int direction);
    void MoveContent(int direction);
    void EndGlide();

    struct FollowedBar {
        Ref<Scrollbar> Bar;
        float Value = 0, Size = 1;  // the bar's, in the last frame
    };
    static void Follow(FollowedBar& followed, float mostInView, const Ref<Button>& toLowEnd, const Ref<Button>& toHighEnd);

    Ref<Button> button_L, button_R, button_U, button_D;
    Ref<SceneObject> obj_Content;
    float move_offset = 200;
    Ref<uTweenLocalPosition> m_Glide;
    FollowedBar m_Horizontal, m_Vertical;
};
