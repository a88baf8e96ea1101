/*
 * Packs a small scene together with an intact font, one with a changed ascent and one cut short,
 * then opens the result and runs a frame. The heights and visible counts of the three texts tell
 * which font each of them got.
 */
#include "engine/app/MainLoop.h"
#include "engine/base/Files.h"
#include "engine/log/Log.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Scenes.h"
#include "engine/pack/Resources.h"
#include "engine/ui/Text.h"
#include "tests/pack/PackedContent.h"

#include <gmock/gmock.h>

// The game's own default font, Font/Default, replaces that of the system. A damaged font is logged, and texts that refer to it are left
// without a font.
TEST(TextContent, TextsUseFontsOfTheirContent) {
    const std::string font = Files::ReadBytes("/usr/share/fonts/truetype/wqy/wqy-microhei.ttc");
    std::string tall = font;
    const std::size_t metrics = tall.find("hhea") + 8;  // where the offset of that table stands; its third number is the ascent
    // The offset is stored with its highest byte first. Without the cast to unsigned char, bytes
    // from 0x80 on could turn negative and spoil the sum.
    const auto byte = [&tall, metrics](int i) { return static_cast<std::size_t>(static_cast<unsigned char>(tall[metrics + i])); };
    // This is the high byte of the ascent, so the ascent becomes at least 16 * 256 = 4096 units.
    tall[(byte(0) << 24 | byte(1) << 16 | byte(2) << 8 | byte(3)) + 4] = 16;  // two ems
    PackedContent content({
        {"resources/Start.lua", R"(return {Object "Screen" {Canvas {},
            Object "Plain" {RectTransform {SizeDelta = {300, 90}}, Text {Text = "你好", FontSize = 30, Alignment = "LowerRight"}},
            Object "Own" {RectTransform {SizeDelta = {300, 50}}, Text {Text = "abc", Font = "Own"}},
            Object "Bad" {RectTransform {SizeDelta = {300, 50}}, Text {Text = "abc", Font = "Bad"}},
        }})"},
        {"resources/Own.ttc", font},
        {"resources/Font/Default.ttc", tall},
        {"resources/Bad.ttf", font.substr(0, 1000)},
    });
    // Packing accepts the damaged font; the error only comes when the scene is loaded, which is
    // why the output is captured around that.
    ASSERT_TRUE(content.Pack()) << content.Messages;
    ASSERT_TRUE(Resources::Open(content.Out()));
    testing::internal::CaptureStdout();
    ASSERT_TRUE(Scenes::Replace("Start"));
    MainLoop::RunFrame();
    EXPECT_THAT(testing::internal::GetCapturedStdout(), testing::HasSubstr("no font with outlines, or it is damaged"));

    const auto find = [](const char* name) { return SceneObject::Find(name)->GetComponent<Text>(); };
    EXPECT_EQ(find("Plain")->Generator().VisibleCount(), 2);
    EXPECT_EQ(find("Plain")->Alignment(), TextAlignment::LowerRight);
    // Two ems at font size 30 are 60, which only the changed default font reaches.
    EXPECT_GE(find("Plain")->PreferredHeight(), 60);
    EXPECT_EQ(find("Own")->Generator().VisibleCount(), 3);
    EXPECT_LT(find("Own")->PreferredHeight(), 20);
    EXPECT_EQ(find("Bad")->GetFont(), nullptr);
    EXPECT_EQ(find("Bad")->Generator().VisibleCount(), 0);
}
