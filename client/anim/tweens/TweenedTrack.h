#pragma once

#include "client/anim/tweens/uTweener.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <string_view>

// What the tweens of scroll bars and sliders have in common.
namespace TweenedTrack {

void TellMissing(std::string_view tween, std::string_view control);

// Returns the control that is on the tween's object now. Null, and an error in the log, when there is none.
template <class T> T* Find(const uTweener& tween, std::string_view nameOfTween) {
    T* const control = tween.GetSceneObject().GetComponent<T>();
    if (!control)
        TellMissing(nameOfTween, Class<T>::Info().Name);
    return control;
}

// Returns how full a track is for an amount, which may be above 1: a track that was full begins again from empty, so only the part
// behind the decimal point shows. Exactly 1 shows as full, or with `carries` as empty.
float Shown(float amount, bool carries);

}  // namespace TweenedTrack
