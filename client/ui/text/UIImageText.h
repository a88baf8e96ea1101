#pragma once

#include "client/assets/packs/UIABConfigClass.h"
#include "engine/object/Behaviour.h"

#include <string_view>
#include <vector>

class Image;
class RectTransform;

// Writes a number or a short text with a picture for each character, from one of the picture tables. The row begins at the left
// edge, and makes its object as wide as itself.
//
// A picture that isn't loaded yet comes later, and leaves the row as it is: so pictures should be as wide as the template's.
class UIImageText final : public Behaviour {
public:
    Ref<Image> RawImg;  // the template of all characters, and the first of them

    void SetValue(std::string_view text);
    void SetValue(int number);
    // Shows one picture on RawImg, and gives RawImg the picture's size. If the picture has to be loaded first, the size
    // is that of the former one.
    void SetSprite(int id);

    void OnCreated() override { EnsureSetUp(); }

private:
    static const Class<UIImageText> s_Class;

    static constexpr char16_t Zero = u'0';

    void EnsureSetUp();
    Image& UseImage(std::size_t index);

    int _zeroSpriteId = 0;
    UIConfigTypeEnum _atlasType = UIConfigTypeEnum::UIOther;
    float _spacing = 0;

    std::vector<Ref<Image>> m_CharImages;  // one for each character of the longest text so far; disabled where the present one is shorter
    Ref<RectTransform> m_SelfRect;
};
