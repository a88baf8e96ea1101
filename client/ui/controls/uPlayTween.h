#pragma once

#include "client/anim/tweens/uTweener.h"
#include "client/ui/controls/uIPointHandler.h"

#include <vector>

// Plays the tweens of this object, or of another one, when the pointer does something to this one: a card turns when it is touched.
// Content has to disable these tweens, or they also play by themselves at the start.
class uPlayTween final : public Behaviour, public uIPointHandler {
public:
    void OnPointerEnter(PointerEvent&) override { Answer(Trigger::OnPointerEnter); }
    void OnPointerDown(PointerEvent&) override { Answer(Trigger::OnPointerDown); }
    void OnPointerClick(PointerEvent&) override { Answer(Trigger::OnPointerClick); }
    void OnPointerUp(PointerEvent&) override { Answer(Trigger::OnPointerUp); }
    void OnPointerExit(PointerEvent&) override { Answer(Trigger::OnPointerExit); }

    void OnStarted() override;

private:
    static const Class<uPlayTween> s_Class;

    void Answer(Trigger event);
    void PlayTweens();

    Ref<SceneObject> tweenTarget;
    Direction playDirection = Direction::Forward;
    Trigger trigger = Trigger::OnPointerClick;
    int tweenGroup = 0;
    bool inCludeChildren = false;
    std::vector<Ref<uTweener>> targetTweens;
};
