#include "client/ui/controls/uPlayTween.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

void uPlayTween::OnStarted() {
    if (!tweenTarget)
        tweenTarget = &GetSceneObject();
    const ClassInfo& tweens = Class<uTweener>::Info();
    // GetComponentsInChildren finds nothing on an inactive object, but its own tweens count all the same.
    const bool looksBelow = inCludeChildren && tweenTarget->IsActiveInHierarchy();
    for (Component* const tween : looksBelow ? tweenTarget->GetComponentsInChildren(tweens) : tweenTarget->GetComponents(tweens))
        targetTweens.emplace_back(static_cast<uTweener*>(tween));
}

void uPlayTween::Answer(Trigger event) {
    if (event == trigger)
        PlayTweens();
}

void uPlayTween::PlayTweens() {
    for (const Ref<uTweener>& tween : targetTweens) {
        if (!tween || tween->tweenGroup != tweenGroup)
            continue;
        if (playDirection == Direction::Toggle)
            tween->Toggle();
        else
            tween->Play(playDirection == Direction::Forward);
    }
}

const Class<uPlayTween> uPlayTween::s_Class("Motiva.uPlayTween", [](Builder<uPlayTween>& c) {
    c.Base<Behaviour>();
    c.Saved("tweenTarget", &uPlayTween::tweenTarget);  // none: its own object
    c.Saved("playDirection", &uPlayTween::playDirection);
    c.Saved("trigger", &uPlayTween::trigger);          // the pointer event that starts the tweens
    c.Saved("tweenGroup", &uPlayTween::tweenGroup);    // only tweens of this group play
    c.Saved("inCludeChildren", &uPlayTween::inCludeChildren);  // also tweens on objects below the target that are active at the start
});
