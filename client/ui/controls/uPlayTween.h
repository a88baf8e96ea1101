#pragma once

#include "client/anim/tweens/uTweener.h"
#include "client/ui/controls/uIPointHandler.h"

#include <vector>

// Plays the tweens of an object when the pointer does something to its own one: a card turns when it is touched. Those tweens
// begin switched off, or they play by themselves.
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
