#include "client/ui/elements/ScreenSwitchModule.h"
#include "client/ui/elements/UI_MaskScreenSwitch_Update.h"
#include "client/ui/panels/UIManager.h"
#include "engine/device/Screen.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/object/Class.h"
#include "engine/object/Layers.h"
#include "engine/ui/RawImage.h"
#include "tests/ui/elements/ElementPanel.h"

namespace {

// A screen of one colour, behind a mask.
class ScreenSwitch : public ElementPanel {
protected:
    ScreenSwitch() {
        Page = Add<Image>("page", {}, {1334, 750});
        Page->GetSceneObject().SetLayerOfTree(Layers::UI);
        auto* const mask = Add<Image>("mask", {}, {1334, 750});
        mask->GetSceneObject().SetLayer(Layers::UI);
        mask->SetMaterial(Slide.Get());
        Place<UI_MaskScreenSwitch_Update>("switch", R"({"m_ImageMask": )" + To(*mask) + R"(, "m_Material": )" + To(*Slide) + "}");
        Set("page", Page);
    }
    void Show(const char* color) {
        Run("page.Color = Color.New(" + std::string(color) + ", 1)");
        Loop.Run();
    }
    static Color32 ColorOfTheScreen() {
        Texture2D screen(Screen::Width(), Screen::Height());
        screen.ReadPixels({0, 0, static_cast<float>(screen.Width()), static_cast<float>(screen.Height())}, 0, 0);
        return screen.GetPixel(screen.Width() / 2, screen.Height() / 2);
    }
    static int Pictures() {
        int count = 0;
        for (std::uint32_t i = 0; i < ObjectTable::SlotCount; ++i)
            if (ObjectTable::Slots[i].Id != 0 && dynamic_cast<Texture2D*>(ObjectTable::Slots[i].Target))
                ++count;
        return count;
    }

    Use<Material> Slide = new Material(Shader::Find("UI/Transition"));
    Image* Page;
};

}  // namespace

TEST_F(ScreenSwitch, KeepsThePictureOfTheOldScreenUntilItGoes) {
    constexpr Color32 Red{255, 0, 0, 255}, Green{0, 255, 0, 255}, Blue{0, 0, 255, 255};
    Run("switch:MakeTextureTransparent()");
    Show("1, 0, 0");
    Run("switch:TryPlay(function() hear('ready', Clock.FrameCount) end)");
    EXPECT_EQ(Heard(), "");
    const int before = Clock::FrameCount();
    Show("1, 0, 0");
    EXPECT_EQ(Heard(), "ready " + ToText(before + 1));
    Show("0, 0, 1");
    EXPECT_EQ(ColorOfTheScreen(), Red);
    Run("switch.Step = 1");
    Loop.Run();
    EXPECT_EQ(ColorOfTheScreen(), Blue);
    EXPECT_EQ(Run("return switch.Step"), "1");

    // Two calls in one frame get the same picture of the screen, without the picture that still covers it.
    Show("0, 1, 0");
    Run("switch.Step = 0 switch:TryPlay(function() hear(1) end) switch:TryPlay(function() hear(2) end) switch:TryPlay(nil)");
    Loop.Run();
    EXPECT_EQ(Heard(), "1, 2");
    Show("0, 0, 1");
    EXPECT_EQ(ColorOfTheScreen(), Green);
    Run("switch:MakeTextureTransparent()");
    Loop.Run();
    EXPECT_EQ(ColorOfTheScreen(), Blue);
    EXPECT_EQ(Run("return switch.m_tex.Width .. ' ' .. switch.Step"), "1 0");
}

TEST_F(ScreenSwitch, FreesItsPictures) {
    Set("photo", Add<RawImage>("photo"));
    Loop.Run();
    ColorOfTheScreen();
    const int before = Pictures();
    for (int i = 0; i < 5; ++i) {
        Run("switch:TryPlay(nil)");
        Loop.Run(2);
        ColorOfTheScreen();  // without a window, the screen is only drawn when its pixels are read
        EXPECT_LE(Pictures(), before + 2);
    }
    Loop.Run();
    EXPECT_EQ(Pictures(), before + 1);
    Run("photo.Texture = switch.m_tex switch:TryPlay(nil)");
    Loop.Run(2);
    ColorOfTheScreen();
    Loop.Run();
    EXPECT_EQ(Pictures(), before + 2) << "somebody else shows the old one";
    Run("photo.Texture = nil collectgarbage()");
    Loop.Run();
    ColorOfTheScreen();
    Loop.Run();
    Run("Object.DestroyNow(switch.SceneObject)");
    EXPECT_EQ(Pictures(), before);
    EXPECT_FALSE(Slide->MainTexture());
}

TEST_F(ScreenSwitch, SaysWhatIsMissing) {
    // All images without a material of their own share one, which mustn't get the picture.
    auto* const mask = SceneObject::Find("mask")->GetComponent<Image>();
    mask->SetMaterial(nullptr);
    Run("switch:TryPlay(function() hear('never') end)");
    Loop.Run(2);
    EXPECT_FALSE(mask->GetMaterial()->MainTexture());
    EXPECT_THAT(Logged().back().Text, testing::HasSubstr("needs a material"));
    Run("switch.m_Material = nil");
    EXPECT_NE(Run("switch:MakeTextureTransparent()"), "");
    EXPECT_NE(Run("return switch.Step"), "");
    DestroyNow(&mask->GetSceneObject());
    Run("switch:TryPlay(function() hear('never') end)");
    Loop.Run(2);
    EXPECT_EQ(Heard(), "");
    EXPECT_GE(Logged().back().Kind, Log::Level::Error);
}

TEST_F(ScreenSwitch, PutsStillPicturesInFrontOfACamera) {
    Root->GetSceneObject().SetTag("GUIRoot");
    auto* const module = Place<ScreenSwitchModule>("module");
    Loop.Run();
    ScreenSwitchBase& pictures = *module->m_ScreenSwitchBase;
    Camera* const eye = UIManager::GetInst()->UICamera();
    pictures.AddCamera(eye);
    Run("switch:MakeTextureTransparent()");
    Show("0, 1, 0");
    auto* const target = new RenderTexture(8, 8, 0);
    eye->SetTarget(target);
    const Texture2D* const image = pictures.CaptureScreenshot({0, 0, 40, 20}, 40, 20);
    EXPECT_FALSE(eye->Target());
    EXPECT_FALSE(RenderTexture::Active());
    EXPECT_EQ(image->Width(), 40);
    EXPECT_EQ(image->GetPixel(20, 10), Color(0, 1, 0, 1));

    for (int count = 1; count <= 2; ++count) {
        pictures.CreateSprite({0, 0, 40, 20}, 40, 20);
        const auto sprites = eye->GetSceneObject().GetComponentsInChildren(Class<SpriteRenderer>::Info());
        ASSERT_EQ(std::ssize(sprites), count);
        auto& sprite = static_cast<SpriteRenderer&>(*sprites.back());
        EXPECT_EQ(sprite.Name(), "Sprite_");
        EXPECT_EQ(sprite.SortingOrder(), 100);
        EXPECT_EQ(sprite.GetSprite()->Size(), Vector2(0.4f, 0.2f));
        EXPECT_EQ(sprite.GetTransform().LocalPosition(), Vector3(0, 0, 100));
        EXPECT_NEAR(sprite.GetTransform().LocalScale().x, 100, 0.1f) << "13.34 units on 1334 pixels";
        if (count == 2) {
            const Ref<const Texture> picture = sprite.GetSprite()->GetTexture();
            Destroy(&sprite.GetSceneObject());
            Loop.Run(2);
            EXPECT_FALSE(picture) << "it goes with its object";
        }
    }
    EXPECT_THROW(ScreenSwitchBase().CreateSprite({0, 0, 4, 4}, 4, 4), std::exception);
}
