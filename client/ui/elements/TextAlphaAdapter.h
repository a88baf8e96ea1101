#pragma once

#include "engine/base/Pattern.h"
#include "engine/object/Behaviour.h"

#include <optional>
#include <string>

class Text;
template <class T> class Class;

// Lets coloured words fade with the text that they stand in: each <color=#rrggbb> of the text on its object gets the text's own alpha, as
// <color=#rrggbbaa>, whenever the text or its colour changes. Has no effect unless the text is a rich text from the beginning.
class TextAlphaAdapter final : public Behaviour {
public:
    void OnStarted() override;
    void OnEnabled() override { ApplyAlphaToTags(); }

private:
    static const Class<TextAlphaAdapter> s_Class;

    void ApplyAlphaToTags();
    std::string MergeAlpha(std::string value) const;

    Ref<Text> targetText;
    std::optional<Pattern> colorTagPattern;  // no value unless the text is a rich text at the start
};
