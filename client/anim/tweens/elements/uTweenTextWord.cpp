/*
 * Cuts the text to the number of units that the step allows, rounded up: from 0 to 5, a factor of
 * 0.1 gives 0.5 and so already shows the first letter.
 */
#include "client/anim/tweens/elements/uTweenTextWord.h"

#include "engine/base/Utf16.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Text.h"

#include <algorithm>
#include <cmath>

uTweenTextWord* uTweenTextWord::Begin(Text& label, float from, float to, float duration, float delay) {
    return BeginBetween<uTweenTextWord>(label.GetSceneObject(), from, to, duration, delay);
}

void uTweenTextWord::OnTweenUpdate(float factor, bool) {
    Text* const label = GetSceneObject().GetComponent<Text>();
    if (!label)
        return;
    // An easing may go beyond the text, either way.
    const float units = std::min(std::max(0.0f, std::ceil((1 - factor) * from + factor * to)), static_cast<float>(ShowWord.size()));
    // The limit above is in bytes, never fewer than the UTF-16 units in UTF-8 text, so it hides
    // nothing. ByteOf turns units into the byte to cut at.
    label->SetText(ShowWord.substr(0, Utf16::ByteOf(ShowWord, static_cast<std::size_t>(units))));
}

const Class<uTweenTextWord> uTweenTextWord::s_Class("Motiva.uTweenTextWord", [](Builder<uTweenTextWord>& c) {
    c.Base<uTween<float>>();
    c.Saved("ShowWord", &uTweenTextWord::ShowWord);
});
