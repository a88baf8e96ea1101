/*
 * Shows numbers and short strings as rows of images, and checks the left edge of each picture and
 * the width of the row. The fixture copies a row from a template and loads the sprites of five
 * characters in advance, but not that of 7. The tests then call the row through scripts and
 * compare its layout, written as one string.
 */
#include "client/ui/text/UIImageText.h"

#include "engine/object/Class.h"
#include "engine/object/FieldJson.h"
#include "engine/picture/Picture.h"
#include "engine/ui/Image.h"
#include "tests/assets/packs/GameWithPacks.h"

using testing::HasSubstr;
using testing::IsEmpty;

namespace {

std::string Wide(int width) { return Picture::EncodePng(width, 1, std::vector(width, Color32{255, 255, 255, 255})); }

// A row with a picture for each character. All pictures are loaded, except for that of "7".
class ImageTextTest : public GameWithPacks {
protected:
    // The id of a digit is _zeroSpriteId plus the digit, so 7 has 100 + 7 = 107; minus and dot lie
    // below it at 97 and 98. The pictures differ in width, so a wrong one also shifts what
    // follows.
    ImageTextTest()
        : GameWithPacks({{"digits/0.png", Wide(25)},
                         {"digits/1.png", Wide(20)},
                         {"digits/2.png", Wide(30)},
                         {"digits/-.png", Wide(10)},
                         {"digits/Dot.png", Wide(5)},
                         {"late/7.png", Wide(40)},
                         {"lua/Config/client/ABFileConfigUI.json",
                          R"({"id": [97, 98, 100, 101, 102, 107], "ab_name": ["digits", "digits", "digits", "digits", "digits", "late"],
                              "asset_name": ["-", "Dot", "0", "1", "2", "7"]})"},
                         {"rows/Row.lua", R"(return Object 'Row' {
                              RectTransform {SizeDelta = {500, 60}},
                              UIImageText {RawImg = 'Num', _zeroSpriteId = 100, _spacing = 4},
                              Object 'Num' {RectTransform {Pivot = {0, 0.5}}, Image {Sprite = 'digits/0'}},
                          })"}}) {
        Run("VantorFramework.ResourceManager.LoadPrefabAsync('Row', function(made) row = SceneObject.Copy(made):GetComponent(UIImageText) end)");
        FinishLoads();
        Run("row:SetValue('012-.')");  // loads these pictures
        FinishLoads();
    }

    // Returns each visible picture with its left edge, and the width of the whole row: "1@0 2@24 | 54".
    std::string Shown() {
        std::string shown;
        const SceneObject& row = *SceneObject::Find("Row(Clone)");
        const Rect whole = RectTransform::Of(&row.GetTransform())->GetRect();
        for (Component* const component : row.GetComponentsInChildren(Class<Image>::Info())) {
            const auto& image = static_cast<Image&>(*component);
            const RectTransform& place = image.GetRectTransform();
            if (image.IsEnabled())
                shown += image.GetSprite()->Name() + "@" + ToText(place.LocalPosition().x + place.GetRect().x - whole.x) + " ";
        }
        return shown + "| " + ToText(whole.width);
    }
    static int Images() { return SceneObject::Find("Row(Clone)")->ChildCount(); }
};

}  // namespace

TEST_F(ImageTextTest, IsARowOfPictures) {
    // Widths add up with a gap of 4: 121 takes 20 + 4 + 30 + 4 + 20 = 78. The number 12.7 loses
    // its fraction, while the string '1.2' keeps its dot. An empty string has no widths, but one
    // gap is still taken off, hence -4.
    const struct {
        const char* Value;
        const char* Row;
    } cases[] = {
        {"121", "1@0 2@24 1@58 | 78"},     {"0", "0@0 | 25"}, {"-12", "-@0 1@14 2@38 | 68"}, {"12.7", "1@0 2@24 | 54"},
        {"'1.2'", "1@0 Dot@24 2@33 | 63"}, {"''", "| -4"},    {"'21'", "2@0 1@34 | 54"},
    };
    for (const auto& [value, row] : cases) {
        EXPECT_EQ(Run(std::string("row:SetValue(") + value + ")"), "");
        EXPECT_EQ(Shown(), row) << value;
        EXPECT_EQ(Images(), 5) << "they are used again";
    }
    EXPECT_THAT(Run("row:SetValue({})"), HasSubstr("invalid arguments to method: UIImageText.SetValue"));
    EXPECT_THAT(Run("row:SetValue(1, 2)"), HasSubstr("invalid arguments to method: UIImageText.SetValue"));
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(ImageTextTest, KeepsItsPlacesWhenAPictureComesLate) {
    Run("row:SetValue(171)");
    // The second image still holds the 1 from the constructor, 20 wide. When the 7 comes with its
    // 40, the places and the row's width stay; only the next SetValue reckons with 40 + 4 = 44.
    EXPECT_EQ(Shown(), "1@0 1@24 1@48 | 68") << "what was there before";
    FinishLoads();
    EXPECT_EQ(Shown(), "1@0 7@24 1@48 | 68");
    Run("row:SetValue(71)");
    EXPECT_EQ(Shown(), "7@0 1@44 | 64");
}

TEST_F(ImageTextTest, CanShowOnePictureInPlaceOfTheFirstCharacter) {
    Run("row:SetValue(12) row:SetSprite(100)");
    EXPECT_EQ(Shown(), "0@0 2@24 | 54");
    EXPECT_EQ(SceneObject::Find("Num")->GetComponent<Image>()->GetRectTransform().GetRect().width, 25);

    auto* const row = SceneObject::Find("Row(Clone)")->GetComponent<UIImageText>();
    // This is the largest int, so adding the digit 1 to it would leave the range. The call must
    // still end without an error.
    FieldJson::Read(Json::Parse(R"({"_zeroSpriteId": 2147483647})"), Class<UIImageText>::Info(), static_cast<Object*>(row));
    EXPECT_EQ(Run("row:SetValue(1)"), "") << "a picture that no table has";

    Run("row.RawImg = nil row:SetSprite(100)");
    EXPECT_THAT(Errors(), testing::Contains(HasSubstr("image is null")));
    // Six characters need one image more than the five there are, and without RawImg there is none
    // to copy.
    EXPECT_THAT(Run("row:SetValue(121212)"), HasSubstr("has no RawImg"));
}
