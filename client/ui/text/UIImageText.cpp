/*
 * Lays out a row of images, one for each UTF-16 code unit of a text, and picks each picture by
 * arithmetic on the character code. The row is filled from left to right, and images left over
 * from a longer text are disabled. They stay in the list, so a later text can use them again
 * without new copies.
 */
#include "client/ui/text/UIImageText.h"

#include "client/ui/UITools.h"
#include "engine/base/Text.h"
#include "engine/base/Utf16.h"
#include "engine/object/Class.h"
#include "engine/object/Errors.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Image.h"

#include <cstdint>

// SetValue calls this, too: a text may be set before OnCreated has run.
void UIImageText::EnsureSetUp() {
    if (m_SelfRect)
        return;
    // The template has to be the first entry, so that copies are needed only from the second
    // character on. Without a template the list stays empty, and the first character makes
    // UseImage throw.
    if (RawImg)
        m_CharImages.push_back(RawImg);
    m_SelfRect = &RectTransform::OfOrMake(GetSceneObject());
}

void UIImageText::SetValue(std::string_view text) {
    EnsureSetUp();
    const std::u16string characters = Utf16::FromUtf8(text);
    float width = 0;
    for (std::size_t i = 0; i < characters.size(); ++i) {
        Image& image = UseImage(i);
        // With a _zeroSpriteId of 500, "7" gives 55 - 48 + 500 = 507, and "." gives 46 - 48 + 500
        // = 498.
        UITools::SetImageSprite(&image, static_cast<int>(_atlasType), static_cast<int>(std::int64_t{characters[i]} - Zero + _zeroSpriteId));
        const float imageWidth = image.PreferredWidth();
        image.GetRectTransform().SetInsetAndSizeFromEdge(RectEdge::Left, width, imageWidth);
        width += imageWidth + _spacing;
    }
    for (std::size_t i = characters.size(); i < m_CharImages.size(); ++i)
        m_CharImages[i]->SetEnabled(false);
    // The loop also adds a gap behind the last character. Two pictures 20 wide with a spacing of 2
    // bring width to 44, so the row is 42 wide.
    m_SelfRect->SetSize(RectAxis::Horizontal, width - _spacing);
}

Image& UIImageText::UseImage(std::size_t index) {
    // An index may be at most the size of the list. SetValue keeps to this by counting up from 0,
    // so one copy at a time is enough.
    if (index == m_CharImages.size()) {
        if (!RawImg)
            throw MissingReference("\"" + Name() + "\" has no RawImg for its characters.");
        m_CharImages.emplace_back(SceneObject::Copy(&RawImg->GetSceneObject(), &GetTransform())->GetComponent<Image>());
    }
    Image& image = *m_CharImages[index];
    image.SetEnabled(true);
    return image;
}

void UIImageText::SetValue(int number) { SetValue(ToText(number)); }

void UIImageText::SetSprite(int id) {
    UITools::SetImageSprite(RawImg.Get(), static_cast<int>(_atlasType), id);
    if (RawImg)
        RawImg->SetNativeSize();
}

const Class<UIImageText> UIImageText::s_Class("UIImageText", [](Builder<UIImageText>& c) {
    c.Base<Behaviour>();
    c.Field("RawImg", &UIImageText::RawImg);
    // The id of the picture for "0". Those of other characters follow in the order of character codes: "1" has the next one.
    c.Saved("_zeroSpriteId", &UIImageText::_zeroSpriteId);
    c.Saved("_atlasType", &UIImageText::_atlasType);  // the table of the pictures
    c.Saved("_spacing", &UIImageText::_spacing);      // the gap between two characters
    c.Function("SetValue", Overload<std::string_view>(&UIImageText::SetValue));
    c.Function("SetValue", Overload<int>(&UIImageText::SetValue));
    c.OneErrorText("SetValue");
    c.Function("SetSprite", &UIImageText::SetSprite);
});
