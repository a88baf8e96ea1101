#pragma once

#include "engine/events/EventHandlers.h"
#include "engine/object/Behaviour.h"

class Button;
class SceneObject;
class Scrollbar;
class uTweenLocalPosition;
template <class T> class Class;

// Arrows for the scroll view on its object, which move its content by a step. They go where there is nothing more to see, if the
// view has bars. While its content was never longer than the view, they stay as the layout has them.
class UI_ScrollerCtrl final : public Behaviour, public DragPressHandler, public ScrollHandler {
public:
    void OnStarted() override;
    void OnLateFrame() override;
    // Then the content is the player's, wherever it was gliding to.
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
        float Value = 0, Size = 1;  // as it was last
    };
    static void Follow(FollowedBar& followed, float mostInView, const Ref<Button>& toLowEnd, const Ref<Button>& toHighEnd);

    Ref<Button> button_L, button_R, button_U, button_D;
    Ref<SceneObject> obj_Content;
    float move_offset = 200;
    Ref<uTweenLocalPosition> m_Glide;
    FollowedBar m_Horizontal, m_Vertical;
};
