/*
 * Runs Lua chunks that use cameras, materials and textures, and compares the text that they
 * return. The last tests destroy assets from a script and then free them, to see what the engine
 * still holds or makes again.
 */
#include "engine/device/Screen.h"
#include "engine/object/Class.h"
#include "tests/draw/Shapes.h"
#include "tests/script/ScriptFixture.h"

class DrawScript : public ScriptFixture {};

// A script draws a camera's picture into a render texture, and reads a pixel of it.
TEST_F(DrawScript, PhotographsACamera) {
    Screen::SetResolution(64, 32);
    const auto* camera = SceneObject::Create("Eye")->AddComponent<Camera>();
    // The script reads the last pixel of its 8 x 4 picture, which shows the green background. The
    // target must be active before ReadPixels. Once the target is taken away, the camera has the
    // screen's width again: 64, not 8.
    EXPECT_EQ(Run(R"(
        local camera = Camera.All[0]
        camera.Clearing = ClearMode.Color
        camera.Background = Color.New(0, 1, 0, 1)
        camera.Orthographic = true
        local shot = RenderTexture.New(8, 4, 16)
        shot.Filter = TextureFilter.Point
        camera.Target = shot
        camera:Render()
        RenderTexture.Active = shot
        local picture = Texture2D.New(8, 4)
        picture:ReadPixels(Rect.New(0, 0, 8, 4), 0, 0)
        picture:Apply()
        camera.Target = nil
        RenderTexture.Active = nil
        local color = picture:GetPixel(7, 3)
        return color.r .. " " .. color.g .. " " .. picture.Width .. " " .. camera.PixelWidth
    )"),
              "0 1 8 64");
    EXPECT_EQ(camera->Target(), nullptr);
}

TEST_F(DrawScript, SetsUpMaterials) {
    SceneObject::Create("Page")->AddComponent<Shape>();
    // The copy takes over queue and color; its later gray value doesn't reach the original, which
    // keeps 1.
    EXPECT_EQ(Run(R"(
        local material = Material.New(Shader.Find("Model/Page"))
        material:SetFloat("_Gray", 1)
        material:SetColor("_Color", Color.New(1, 0.5, 0, 1))
        material.RenderQueue = 4000
        local copy = Material.New(material)
        copy:SetFloat("_Gray", 0.5)
        return material:GetFloat("_Gray") .. " " .. copy:GetFloat("_Gray") .. " " .. copy.RenderQueue .. " " ..
               copy.MainColor.g .. " " .. tostring(copy:HasProperty("_Nothing")) .. " " .. tostring(Shader.Find("Nothing"))
    )"),
              "1 0.5 4000 0.5 false nil");
}

// Built-in assets, which all code shares, are made anew after a script has destroyed them.
TEST_F(DrawScript, CannotTakeBuiltInAssetsAway) {
    const std::string chunk = "return Texture2D.White.Name .. Texture2D.Black.Name .. Shader.Find('UI/Default').Name";
    for (const char* act : {"", "Texture2D.White:DestroyNow() Shader.Find('UI/Default'):DestroyNow()"}) {
        // The second pass destroys two assets and asks for them in the same chunk. The run after
        // the loop asks again once they were freed.
        EXPECT_EQ(Run(act + chunk), "WhiteBlackUI/Default") << act;
        State->CollectGarbage();
        ObjectTable::FreeDestroyed();
    }
    EXPECT_EQ(Run(chunk), "WhiteBlackUI/Default");
}

TEST_F(DrawScript, KeepsNoMemoryOfAPictureThatItHasDestroyed) {
    // The variable is global, so the script still refers to the picture when the memory is
    // checked.
    Run("picture = Texture2D.New(512, 512) picture:DestroyNow()");
    ObjectTable::FreeDestroyed();
    EXPECT_THAT(ObjectTable::KeptDestroyed(), testing::IsEmpty());
}
