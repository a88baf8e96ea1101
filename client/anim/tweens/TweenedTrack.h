#pragma once

#include "client/anim/tweens/uTweener.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <string_view>

// What the tweens of scroll bars and sliders have in common.
namespace TweenedTrack {

void TellMissing(std::string_view tween, std::string_view control);

// The control on the tween's object as it is now; an error line if there is none.
template <class T> T* Find(const uTweener& tween, std::string_view nameOfTween) {
    T* const control = tween.GetSceneObject().GetComponent<T>();
    if (!control)
        TellMissing(nameOfTween, Class<T>::Info().Name);
    return control;
}

// Amounts run on beyond 1, and a track that was full begins again from empty: what shows is behind the point. A whole number
// is a full track, or an empty one if it carries.
float Shown(float amount, bool carries);

}  // namespace TweenedTrack
