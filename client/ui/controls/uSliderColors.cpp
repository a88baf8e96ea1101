/*
 * Blends a list of colours by a slider's value and puts the result on an image. OnStarted finds
 * the slider and image and subscribes OnValueChanged, which does the blending.
 */
#include "client/ui/controls/uSliderColors.h"

#include "engine/controls/Slider.h"
#include "engine/log/Log.h"
#include "engine/math/Math.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Image.h"

#include <algorithm>

void uSliderColors::OnStarted() {
    cachedSlider = GetSceneObject().GetComponent<Slider>();
    if (!cachedSlider)
        return Log::Error(" 'uSliderColors' can't find 'Slider'.");
    if (!target)
        target = GetSceneObject().GetComponentInChildren<Image>();
    cachedSlider->OnValueChanged.Add(this, &uSliderColors::OnValueChanged);
    // Colours the image for the value that the slider already has, without waiting for a change.
    OnValueChanged(cachedSlider->Value());
}

void uSliderColors::OnValueChanged(float value) {
    if (!target || colors.empty())
        return;
    const std::size_t last = colors.size() - 1;
    const float place = static_cast<float>(last) * value;
    // With three colours, a value of 0.25 gives place 0.5, halfway between the first two. A value
    // of 1 gives below = last, which has no next colour to blend with.
    const auto below = static_cast<std::size_t>(std::max(Math::TruncateToInt(place), 0));
    target->SetColor(below < last ? Lerp(colors[below], colors[below + 1], place - static_cast<float>(below)) : colors[last]);
}

const Class<uSliderColors> uSliderColors::s_Class("Motiva.uSliderColors", [](Builder<uSliderColors>& c) {
    c.Base<Behaviour>();
    c.Saved("target", &uSliderColors::target);  // none: the first image on the slider or below it
    c.Saved("colors", &uSliderColors::colors);  // spread evenly over the slider's values from 0 to 1; unless set, red, yellow and green
});
