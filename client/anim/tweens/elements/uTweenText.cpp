/*
 * Works out the number for each step, rounds it to the wanted digits and writes it into the label.
 */
#include "client/anim/tweens/elements/uTweenText.h"

#include "engine/base/Text.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Text.h"

#include <algorithm>
#include <cmath>

uTweenText* uTweenText::Begin(Text& label, float from, float to, float duration, float delay) {
    return BeginBetween<uTweenText>(label.GetSceneObject(), from, to, duration, delay);
}

Text* uTweenText::CacheText() const { return GetSceneObject().GetComponent<Text>(); }

void uTweenText::OnTweenUpdate(float factor, bool) {
    Text* const label = CacheText();
    if (!label)
        return;
    // Weighted from both ends, so that a factor of 1 gives exactly `to`, without a rounding error
    // from a difference.
    const float number = (1 - factor) * from + factor * to;
    // With 2 digits, parts is 100: 3.14159 becomes 314.159, then 314, then 3.14. Digits below 0
    // count as 0, above 15 as 15.
    const double parts = std::pow(10, std::clamp(digits, 0, 15));
    // Rounds a half to the even neighbour. Adding 0 turns -0 into 0.
    label->SetText(ToText(std::nearbyint(number * parts) / parts + 0.0));
}

const Class<uTweenText> uTweenText::s_Class("Motiva.uTweenText", [](Builder<uTweenText>& c) {
    c.Base<uTween<float>>();
    c.Field("digits", &uTweenText::digits);
    c.Property("cacheText", &uTweenText::CacheText);
    c.Function("Begin", &uTweenText::Begin);
});
