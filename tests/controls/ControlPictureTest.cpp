/*
 * Builds one screen of controls from plain coloured images, draws a single frame and compares
 * chosen pixels with the colours that should lie there. The fixture's helpers make the images and
 * labels, with places measured from the middle of their parent. The test sets the state of the
 * controls by code, runs the UI update, then the drawing, and reads pixels only after that, since
 * they come from the finished frame. The whole picture is also saved, so a failed comparison can
 * be looked at.
 */
#include "engine/controls/Button.h"
#include "engine/controls/Dropdown.h"
#include "engine/controls/ScrollRect.h"
#include "engine/controls/Scrollbar.h"
#include "engine/controls/Slider.h"
#include "engine/draw/Rendering.h"
#include "engine/draw/Texture2D.h"
#include "engine/object/Class.h"
#include "engine/ui/Image.h"
#include "engine/ui/RectMask.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiUpdate.h"
#include "tests/Folders.h"
#include "tests/ui/Screen.h"

#include <filesystem>

namespace {

const Color Ink{0.13f, 0.16f, 0.25f, 1}, Paper{0.93f, 0.95f, 0.98f, 1}, Accent{0.2f, 0.5f, 0.95f, 1};

class ControlPicture : public UiTest {
protected:
    Image* AddArea(const char* name, Color color, Vector2 position, Vector2 size, RectTransform* parent = nullptr) {
        Image* const image = Add<Image>(name, position, size, parent);
        image->SetColor(color);
        return image;
    }
    Text* AddText(const char* text, Vector2 size, RectTransform& parent, Color color = Color::White) {
        Text* const label = Add<Text>("text", {}, size, &parent);
        label->SetText(text);
        label->SetFontSize(22);
        label->SetAlignment(TextAlignment::MiddleCenter);
        label->SetColor(color);
        return label;
    }
    Button* AddButton(const char* text, Vector2 position) {
        Image* const plate = AddArea("button", Accent, position, {200, 60});
        AddText(text, {200, 60}, plate->GetRectTransform());
        return plate->GetSceneObject().AddComponent<Button>();
    }
    // Takes a place in the root's own coordinates, carries it through world space to the screen of
    // Eye, and reads that one pixel into a texture of one by one. A frame has to be drawn first.
    Color PixelAt(Vector2 place) const {
        const Vector2 pixel = RectTransform::WorldToScreenPoint(Root->TransformPoint(place), Eye);
        auto* picture = new Texture2D(1, 1);
        picture->ReadPixels({pixel.x, pixel.y, 1, 1}, 0, 0);
        return picture->GetPixel(0, 0);
    }
};

}  // namespace

// Buttons, toggles, a slider, a list with a scrollbar and an open dropdown, as a player sees them.
TEST_F(ControlPicture, EveryControlShowsWhatItIs) {
    AddArea("back", Paper, {}, {1334, 750});
    AddButton("Play", {-450, 250});
    Button* const locked = AddButton("Locked", {-450, 160});
    locked->SetEnabled(false);
    locked->SetInteractable(false);
    locked->SetEnabled(true);  // shows the disabled colour at once, without a fade

    for (const bool on : {true, false}) {
        Image* const box = AddArea("toggle", Ink, {on ? -500.0f : -400.0f, 70}, {50, 50});
        Toggle* const toggle = box->GetSceneObject().AddComponent<Toggle>();
        toggle->SetMark(AddArea("mark", Accent, {}, {34, 34}, &box->GetRectTransform()));
        toggle->SetOn(on);
    }

    Image* const track = AddArea("slider", Ink, {-450, -20}, {200, 16});
    Slider* const slider = track->GetSceneObject().AddComponent<Slider>();
    slider->SetFill(&AddArea("fill", Accent, {}, {0, 16}, &track->GetRectTransform())->GetRectTransform());
    slider->SetHandle(&AddArea("handle", Color::White, {}, {20, 40}, &track->GetRectTransform())->GetRectTransform());
    // The track reaches from -550 to -350, so this value puts the middle of the handle at -550 +
    // 0.7 * 200 = -410.
    slider->SetValue(0.7f);

    Image* const view = AddArea("view", Color::White, {0, 100}, {300, 400});
    view->GetSceneObject().AddComponent<RectMask>();
    RectTransform& content = AddRect("content", {}, {300, 1000}, &view->GetRectTransform());
    content.SetPivot({0.5f, 1});
    for (int i = 0; i < 10; ++i) {
        // The ten lines fill the content exactly: the first reaches up to 450 + 50 = 500, the last
        // down to -450 - 50 = -500.
        Image* const line = AddArea("line", i % 2 ? Paper : Color(0.8f, 0.86f, 0.95f, 1), {0, 450 - 100.0f * i}, {300, 100}, &content);
        AddText(std::to_string(i + 1).c_str(), {300, 100}, line->GetRectTransform(), Ink);
    }
    Image* const barTrack = AddArea("bar", Ink, {165, 100}, {16, 400});
    Scrollbar* const bar = barTrack->GetSceneObject().AddComponent<Scrollbar>();
    bar->SetDirection(TrackDirection::BottomToTop);
    // The grip starts without any height, so the accent colour found at its middle below proves
    // that the controls have given it a length.
    RectTransform& grip = AddArea("grip", Accent, {}, {16, 0}, &barTrack->GetRectTransform())->GetRectTransform();
    bar->SetHandle(&grip);
    ScrollRect* const list = view->GetSceneObject().AddComponent<ScrollRect>();
    list->SetContent(&content);
    list->SetVerticalBar(bar);
    list->SetNormalizedPosition(RectAxis::Vertical, 1);
    // Set last, the bar decides where the list stands, not the position given before.
    bar->SetValue(0.5f);

    Image* const choice = AddArea("choice", Ink, {420, 250}, {240, 50});
    Dropdown* const dropdown = choice->GetSceneObject().AddComponent<Dropdown>();
    dropdown->SetCaption(AddText("", {240, 50}, choice->GetRectTransform()));
    Image* const menu = AddArea("menu", Ink, {0, -25}, {240, 50}, &choice->GetRectTransform());
    // With its pivot at the top, the menu hangs from the lower edge of the choice, at 250 - 25 =
    // 225.
    menu->GetRectTransform().SetPivot({0.5f, 1});
    menu->GetRectTransform().SetAnchoredPosition({0, -25});
    Image* const entry = AddArea("entry", Color(0.3f, 0.35f, 0.5f, 1), {}, {236, 48}, &menu->GetRectTransform());
    // The anchored position counts from the anchors, so the middle of the first entry lies 25
    // below the menu's top, at 225 - 25 = 200.
    entry->GetRectTransform().SetAnchors({0.5f, 1}, {0.5f, 1});
    entry->GetRectTransform().SetAnchoredPosition({0, -25});
    auto* const item = entry->GetSceneObject().AddComponent<DropdownItem>();
    item->SetMark(AddArea("mark", Accent, {-105, 0}, {12, 12}, &entry->GetRectTransform()));
    item->SetCaption(AddText("", {236, 48}, entry->GetRectTransform()));
    dropdown->SetTemplate(&menu->GetRectTransform());
    dropdown->Append({{"Water"}, {"Fire"}, {"草"}});
    dropdown->SetValue(1);
    AddArea("panel", Color::White, {420, 150}, {300, 100});  // drawn after the dropdown, but behind its open list
    dropdown->Open();

    UiUpdate::Run();
    Rendering::DrawFrame();
    std::filesystem::create_directories(BuildFolder + "/pictures");
    Rendering::SavePicture(BuildFolder + "/pictures/controls.png");

    // Adds up the differences of the three colour channels and leaves alpha out. The small
    // tolerance forgives rounding in the drawn picture.
    const auto isLike = [](const Color& a, const Color& b) {
        return std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b) < 0.05f;
    };
    // The place is near the corner of the plate, where the label in the middle doesn't cover it.
    EXPECT_TRUE(isLike(PixelAt({-540, 270}), Accent));
    // The disabled tint darkens the accent to 0.78 and shows it half transparent over the paper.
    // For red this gives 0.2 * 0.78 * 0.5 + 0.93 * 0.5 = 0.543.
    const Color dimmed = Accent * Color(0.78f, 0.78f, 0.78f, 1) * 0.5f + Paper * 0.5f;
    EXPECT_TRUE(isLike(PixelAt({-540, 180}), dimmed));
    EXPECT_TRUE(isLike(PixelAt({-500, 70}), Accent));
    EXPECT_TRUE(isLike(PixelAt({-400, 70}), Ink));
    EXPECT_TRUE(isLike(PixelAt({-460, -20}), Accent));
    // The handle reaches down to -40 and the track only to -28, so at -35 the handle alone can be
    // seen.
    EXPECT_TRUE(isLike(PixelAt({-410, -35}), Color::White));
    EXPECT_TRUE(isLike(PixelAt({165, 100}), Accent));
    EXPECT_TRUE(isLike(PixelAt({165, 290}), Ink));
    EXPECT_TRUE(isLike(PixelAt({0, 310}), Paper));  // above the view, whose mask cuts the list off
    EXPECT_TRUE(isLike(PixelAt({525, 200}), {0.3f, 0.35f, 0.5f, 1}));
    EXPECT_TRUE(isLike(PixelAt({315, 150}), Accent));  // the mark of the chosen entry
    // The first entry isn't chosen, so its mark is hidden at the place where the second entry
    // shows one.
    EXPECT_TRUE(isLike(PixelAt({315, 200}), {0.3f, 0.35f, 0.5f, 1}));
}
