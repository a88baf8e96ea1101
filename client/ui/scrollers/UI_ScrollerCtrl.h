#pragma once

#include "engine/object/Behaviour.h"
#include "engine/object/Class.h"

class Button;
class SceneObject;
class Scrollbar;

// Arrows for the scroll view on its object, which move its content by a step. They go where there is nothing more to see, if the
// view has bars and its content is longer than the view from the start on: that is looked at only once.
class UI_ScrollerCtrl final : public Behaviour {
public:
    void OnStarted() override;

private:
    static const Class<UI_ScrollerCtrl> s_Class;

    enum : int { ToLeft = 1, ToRight, Up, Down };

    void AddArrow(const Ref<Button>& arrow, int direction);
    void MoveContent(int direction);
    void ShowHorizontalArrows(float value);
    void ShowVerticalArrows(float value);

    Ref<Button> button_L, button_R, button_U, button_D;
    Ref<SceneObject> obj_Content;
    float move_offset = 200;
    Ref<Scrollbar> m_HorizontalBar, m_VerticalBar;
};
