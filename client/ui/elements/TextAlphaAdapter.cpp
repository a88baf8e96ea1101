/*
 * Keeps the alpha digits of a rich text's colour tags current: OnStarted subscribes to the text's
 * changes, and each change, like OnEnabled, runs every tag through MergeAlpha.
 */
#include "client/ui/elements/TextAlphaAdapter.h"

#include "engine/math/Math.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Text.h"

#include <algorithm>

void TextAlphaAdapter::OnStarted() {
    targetText = GetSceneObject().GetComponent<Text>();
    if (!targetText || !targetText->IsRichText())
        return;
    colorTagPattern.emplace("(color=#[a-f0-9]{6,8})", Pattern::IgnoreCase);
    targetText->OnVerticesDirty.Add(this, &TextAlphaAdapter::ApplyAlphaToTags);
}

// SetText leads to another call of this function. By then, there is nothing left to change.
void TextAlphaAdapter::ApplyAlphaToTags() {
    // A text that isn't rich leaves the pattern without a value, and OnEnabled calls this all the
    // same.
    if (colorTagPattern && targetText)
        targetText->SetText(colorTagPattern->Replace(
            targetText->GetText(), [this](const Pattern::Match& match) { return MergeAlpha(std::string(match[0].Text)); }));
}

std::string TextAlphaAdapter::MergeAlpha(std::string value) const {
    constexpr std::size_t Opaque = std::string_view("color=#rrggbb").size();
    constexpr std::string_view Digits = "0123456789abcdef";
    // Drops an alpha from an earlier pass: color=#ff000080 has 15 characters, more than the 13 of
    // Opaque.
    if (value.size() > Opaque)
        value.resize(value.size() - 2);
    // An alpha of 0.5 gives 127, so 7 and 15: "7f". The clamp keeps both indices within Digits.
    const auto alpha = static_cast<unsigned>(std::clamp(Math::TruncateToInt(targetText->GetColor().a * 255), 0, 255));
    return value + Digits[alpha / 16] + Digits[alpha % 16];
}

const Class<TextAlphaAdapter> TextAlphaAdapter::s_Class("TextAlphaAdapter", [](Builder<TextAlphaAdapter>& c) { c.Base<Behaviour>(); });
