/*
 * Checks that render textures hold the right pixels, whenever these are drawn and read. The tests
 * build a scene with the helpers of DrawTest, draw it by Camera::Render or Rendering::DrawFrame,
 * and read pixels back through the active render texture. Several of them change materials,
 * targets or textures between drawing and reading, because work that was put off must still show
 * the state at the time of the call. In a target of 16 pixels, the cameras show 4 pixels a unit,
 * with the world's origin at pixel (8, 8).
 */
#include "engine/base/Files.h"
#include "engine/device/Folders.h"
#include "engine/device/Screen.h"
#include "engine/draw/ImagePass.h"
#include "engine/draw/Rendering.h"
#include "engine/frame/Clock.h"
#include "engine/picture/Picture.h"
#include "tests/draw/Shapes.h"

namespace {

constexpr Color32 Black{0, 0, 0, 255}, Red{255, 0, 0, 255}, Green{0, 255, 0, 255}, Blue{0, 0, 255, 255};

}  // namespace

class RenderTextureTest : public DrawTest {};

// Without a window, a copy by ImagePass is only drawn when its pixels are read. It still shows what two cameras have drawn into the
// original before, although the original is no longer their target.
TEST_F(RenderTextureTest, HoldsWhatWasDrawnBeforeAnybodyLooked) {
    RenderTexture* shot = MakeTarget();
    Camera* scene = AddCamera(nullptr);
    scene->SetBackground({0, 0, 1, 1});
    // The mask has one bit for each layer: 1 is layer 0, where the red square lies, and 1u << 5 is
    // layer 5 with the green one.
    scene->SetCullingMask(1);
    Camera* panels = AddCamera(nullptr);
    // Clearing the colour as well would wipe out what the scene camera has drawn into the same
    // target.
    panels->SetClearing(ClearMode::DepthOnly);
    panels->SetCullingMask(1u << 5);
    AddSquare({0, 0, 0}, Color{1, 0, 0});
    // One unit is 4 pixels, so this square covers pixels 10 to 13 each way, and the one at the
    // origin covers 6 to 9. Pixel (2, 2) shows the background.
    AddSquare({1, 1, 0}, Color{0, 1, 0}, 2000, 5);
    // The order matters: the scene camera clears the colour, so it has to draw before the panels.
    // Each camera has the target just for its own Render call.
    for (Camera* camera : {scene, panels}) {
        camera->SetTarget(shot);
        camera->Render();
        camera->SetTarget(nullptr);
    }
    RenderTexture* copy = RenderTexture::GetTemporary(16, 16);
    Material gray(Shader::Find("WenkGame/Efx/RapidBlurEffect"));
    ImagePass::Copy(shot, copy, gray, 0);
    Rendering::DrawFrame();

    EXPECT_EQ(PixelAt(copy, 2, 2), Blue);
    EXPECT_EQ(PixelAt(shot, 8, 8), Red);
    EXPECT_EQ(PixelAt(shot, 12, 12), Green);
    RenderTexture::ReleaseTemporary(copy);
    // A released texture is handed out again for the same size, so its old user must not go on
    // drawing into it.
    EXPECT_EQ(RenderTexture::GetTemporary(16, 16), copy);
}

// One camera draws the same square into two textures, with another colour each time.
TEST_F(RenderTextureTest, ShowsThingsAsTheyWereWhenItWasDrawn) {
    RenderTexture *first = MakeTarget(), *second = MakeTarget();
    Camera* camera = AddCamera(nullptr);
    // Leaves the drawing to the two Render calls below.
    camera->SetEnabled(false);
    Shape* square = AddSquare({0, 0, 0}, Color{1, 0, 0});
    for (RenderTexture* portrait : {first, second}) {
        camera->SetTarget(portrait);
        camera->Render();
        // The material turns green after the first Render, before any pixel is read. The first
        // portrait must still come out red.
        square->SharedMaterial()->SetMainColor({0, 1, 0});
    }
    Rendering::DrawFrame();
    // Hiding the square before reading shows that the pixels don't depend on the scene at that
    // later time.
    square->SetEnabled(false);
    EXPECT_EQ(PixelAt(first, 8, 8), Red);
    EXPECT_EQ(PixelAt(second, 8, 8), Green);
}

TEST_F(RenderTextureTest, CanBeCopiedBeforeAnybodyLooked) {
    RenderTexture *seen = MakeTarget(), *copy = MakeTarget();
    AddCamera(seen)->SetBackground({1, 0, 0, 1});
    Rendering::DrawFrame();
    // Nobody has read a pixel of the source so far, so the copy itself has to make sure that it is
    // drawn first.
    ImagePass::Copy(seen, copy);
    EXPECT_EQ(PixelAt(copy, 8, 8), Red);
}

TEST_F(RenderTextureTest, ShowsAPictureThatWasLargerForAMoment) {
    RenderTexture* const seen = MakeTarget();
    auto* const picture = new Texture2D(4, 4);
    ImagePass::Copy(picture, seen);
    PixelAt(seen, 8, 8);  // uploads the picture to the GPU, in its first size
    // The size ends as it began, so comparing the old size with the new one would show no change.
    // The red pixels must reach the GPU all the same.
    picture->Resize(4, 100);
    picture->Resize(4, 4);
    picture->SetPixels(std::vector<Color32>(16, Red));
    ImagePass::Copy(picture, seen);
    EXPECT_EQ(PixelAt(seen, 8, 8), Red);
}

TEST_F(RenderTextureTest, IsFilledByItsEnabledCameraEveryFrame) {
    RenderTexture* target = MakeTarget();
    AddCamera(target)->SetBackground({1, 0, 0, 1});
    Rendering::DrawFrame();
    EXPECT_EQ(PixelAt(target, 1, 1), Red);
}

TEST_F(RenderTextureTest, IsDrawnBeforeTheScreenThatShowsIt) {
    // 32 pixels for 4 units make 8 pixels a unit. The square covers pixels 12 to 19, which
    // includes (16, 16) but not (0, 0).
    Screen::SetResolution(32, 32);
    RenderTexture* target = MakeTarget();
    Camera* screen = AddCamera(nullptr);
    // By depth alone, -50 would be drawn before 100. The square on the screen would then show a
    // target that isn't filled yet.
    screen->SetDepth(-50);
    Camera* model = AddCamera(target);
    model->SetDepth(100);
    model->SetBackground({0, 0, 1, 1});
    // With no layer in its mask, the camera draws just its blue background. The square that shows
    // the target is thus not drawn into the target itself.
    model->SetCullingMask(0);
    AddSquare({0, 0, 0}, Color::White)->SharedMaterial()->SetMainTexture(target);
    Rendering::DrawFrame();
    Texture2D picture(32, 32);
    // No render texture has been made active in this test, so this reads from the screen.
    picture.ReadPixels({0, 0, 32, 32}, 0, 0);
    EXPECT_EQ(Color32(picture.GetPixel(0, 0)), Black);
    EXPECT_EQ(Color32(picture.GetPixel(16, 16)), Blue);
}

TEST_F(RenderTextureTest, CountsAsMissingOnceDestroyed) {
    RenderTexture* target = MakeTarget();
    Camera* camera = AddCamera(target);
    Material material(Shader::Find("UI/Default"));
    material.SetMainTexture(target);
    RenderTexture::SetActive(target);
    camera->Render();
    // The camera, the material and the active slot all refer to the texture now. Each must give
    // null afterwards instead of a dangling pointer.
    DestroyNow(target);
    EXPECT_EQ(camera->Target(), nullptr);
    EXPECT_EQ(material.MainTexture(), nullptr);
    EXPECT_EQ(RenderTexture::Active(), nullptr);
}

TEST_F(RenderTextureTest, KeepsItsStateWithoutADeviceAndWithAbsurdSizes) {
    // Zero, negative, far too many pixels in total, and too wide in one direction. The object
    // still reports the size it was asked for.
    for (const auto& [width, height] : {std::pair{0, 10}, {-5, 5}, {1 << 30, 1 << 30}, {100000, 1}}) {
        RenderTexture* target = new RenderTexture(width, height, 24);
        EXPECT_EQ(target->Width(), width);
        Camera* camera = AddCamera(target);
        camera->Render();
        Texture2D picture(4, 4);
        RenderTexture::SetActive(target);
        picture.ReadPixels({0, 0, 4, 4}, 0, 0);
        // AddCamera clears to black, so white means that no drawn pixel was read.
        EXPECT_EQ(picture.GetPixel(0, 0), Color::White) << width;
    }
}

TEST_F(RenderTextureTest, SmoothsEdgesWithSeveralSamplesAPixel) {
    RenderTexture* target = MakeTarget();
    target->SetSamples(4);
    Camera* camera = AddCamera(target);
    AddSquare({0.125f, 0, 0}, Color{1, 0, 0});  // its left and right edges run through the middle of pixels
    camera->Render();
    // The left edge lies at 0.125 - 0.5 = -0.375 units, which is pixel 8 - 1.5 = 6.5. Half of
    // pixel 6 is covered, so its red is near 0.5. With one sample it would be either 0 or 1.
    const Color edge = PixelAt(target, 6, 8);
    EXPECT_GT(edge.r, 0.2f);
    EXPECT_LT(edge.r, 0.8f);
}

TEST_F(RenderTextureTest, ReadsAnyRectangleWithoutLeavingThePicture) {
    RenderTexture* target = MakeTarget(4);
    AddCamera(target)->SetBackground({1, 0, 0, 1});
    Rendering::DrawFrame();
    RenderTexture::SetActive(target);
    Texture2D picture(4, 4);
    picture.SetPixels(std::vector<Color32>(16, Green));
    // Columns 2 and 3 exist and go to columns 1 and 2; the rest of the width is cut off. The
    // height 3.9 counts as 3 rows, from -1 to 1. Row -1 doesn't exist but keeps its place, so rows
    // 0 and 1 go to rows 1 and 2.
    picture.ReadPixels({2, -1, 100, 3.9f}, 1, 0);
    for (int y = 0; y < 4; ++y)
        for (int x = 0; x < 4; ++x)
            EXPECT_EQ(Color32(picture.GetPixel(x, y)), (x == 1 || x == 2) && (y == 1 || y == 2) ? Red : Green) << x << ' ' << y;
    // These values are near or beyond the range of int. Nothing is compared here; the call just
    // has to come back without overflowing into memory outside the picture.
    picture.ReadPixels({-2e9f, -2e9f, 4e9f, 4e9f}, -2000000000, 2000000000);
    Texture2D corner(1, 1);
    // Shifted by -3, source pixel (3, 3) lands on (0, 0), and the others fall outside.
    corner.ReadPixels({0, 0, 4, 4}, -3, -3);
    EXPECT_EQ(Color32(corner.GetPixel(0, 0)), Red);
}

TEST_F(RenderTextureTest, SavesThePictureOfAFrameToCome) {
    Screen::SetResolution(20, 10);
    AddCamera(nullptr)->SetBackground({0, 1, 0, 1});
    const std::string file = Folders::Persistent() + "/frame.png";
    // The request comes before the frame is drawn. The file must be complete when DrawFrame
    // returns, as it is read right after.
    Rendering::SavePictureOf(Clock::FrameCount(), file);
    Rendering::DrawFrame();
    const Picture picture = Picture::Decode(Files::ReadBytes(file));
    EXPECT_EQ(std::pair(picture.Width, picture.Height), std::pair(20, 10));
    EXPECT_EQ(picture.Pixels[0], Green);
}
