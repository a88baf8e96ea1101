#include "engine/device/Screen.h"
#include "engine/draw/Rendering.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiUpdate.h"
#include "tests/Folders.h"
#include "tests/ui/Screen.h"

#include <filesystem>

namespace {

class TextPicture : public UiTest {
protected:
    Text* AddText(std::string text, Vector2 position, Vector2 size, int fontSize = 20, RectTransform* parent = nullptr) {
        Text* made = Add<Text>("text", position, size, parent);
        made->SetFontSize(fontSize);
        made->SetText(std::move(text));
        return made;
    }
    static void Draw() {
        UiUpdate::Run();
        Rendering::DrawFrame();
    }
    static void Save(const std::string& name) {
        std::filesystem::create_directories(BuildFolder + "/pictures");
        Rendering::SavePicture(BuildFolder + "/pictures/" + name + ".png");
    }
};

}  // namespace

TEST_F(TextPicture, TextLooksRightOnEveryDevice) {
    Image* back = Add<Image>("back");
    back->GetRectTransform().SetAnchors({0, 0}, {1, 1});
    back->GetRectTransform().SetSizeDelta({});
    back->SetColor({0.93f, 0.95f, 0.98f});
    Image* dark = Add<Image>("dark", {330, 0}, {640, 720});
    dark->SetColor({0.13f, 0.2f, 0.32f});

    const std::string sample = "Grumpy wizards make toxic jam 你好，世界！欢迎来到精灵草原。";
    float y = 330;
    for (const int size : {10, 12, 14, 16, 18, 20, 24, 28, 36, 48}) {
        for (const float x : {-330.0f, 330.0f}) {
            Text* line = AddText(std::to_string(size) + " " + sample, {x, y}, {620, 80}, size);
            line->SetColor(x < 0 ? Color{0.1f, 0.12f, 0.2f} : Color{1, 1, 1});
            line->SetAlignment(TextAlignment::UpperLeft);
        }
        y -= static_cast<float>(size) * 1.35f + 4 + (size > 18 ? static_cast<float>(size) * 1.2f : 0);
    }
    Text* rich = AddText("<b>Bold 粗体</b> <i>italic fjord 斜体</i> <color=#ff8800>orange</color> <size=30>large</size> "
                         "<color=red>red <b><i>both</i></b></color>  jagged (fff)",
                         {-330, -330}, {620, 60}, 22);
    rich->SetColor({0.1f, 0.12f, 0.2f});

    for (const auto& [width, height] : {std::pair{1334, 750}, {2340, 1080}, {1024, 768}}) {
        Screen::SetResolution(width, height, true);
        Scaler->SetMatchWidthOrHeight(static_cast<float>(width) / 1334 < static_cast<float>(height) / 750 ? 0 : 1);
        Draw();
        Save("text-" + std::to_string(width));
    }
}
