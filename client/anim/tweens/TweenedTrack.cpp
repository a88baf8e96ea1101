#include "client/anim/tweens/TweenedTrack.h"

#include "engine/base/Format.h"
#include "engine/log/Log.h"

#include <cmath>

void TweenedTrack::TellMissing(std::string_view tween, std::string_view control) {
    Log::Error(Format("'{0}' can't find '{1}'", tween, control));
}

float TweenedTrack::Shown(float amount, bool carries) {
    return amount > 1 || (carries && amount == 1) ? amount - std::floor(amount) : amount;
}
