/*
 * Checks the cameras that paint dolls into pictures. RTCameraCtrl is driven through scripts to see
 * how it makes, places, hides and deletes cameras by Id. Then the middle of the screen is read
 * while dolls come and go, to show that their cameras don't paint over the main one. The last test
 * hands one picture from camera to camera through a CameraPreview.
 */
#include "client/actors/dolls/RTCameraCtrl.h"

#include "engine/draw/Camera.h"
#include "engine/draw/Texture2D.h"
#include "engine/ui/RawImage.h"
#include "tests/actors/dolls/DollTest.h"

namespace {

// A blue scene.
class RTCameras : public DollTest {
protected:
    RTCameras() {
        auto* const eye = SceneObject::Create("Eye")->AddComponent<Camera>();
        eye->SetMain(true);
        eye->SetClearing(ClearMode::Color);
        eye->SetBackground({0, 0, 1, 1});
    }
    // Returns the color in the middle of the screen.
    static Color32 Color() {
        auto* const read = new Texture2D(1, 1);
        read->ReadPixels({667, 375, 1, 1}, 0, 0);
        return read->GetPixel(0, 0);
    }
};

}  // namespace

TEST_F(RTCameras, StandInARow) {
    // Whichever getter asks first for an Id makes its camera, and later calls find the same one:
    // adding 7 again doesn't replace it.
    EXPECT_EQ(Run("local all = RTCameraCtrl  a = all.GetRTCamrea(7) b = all.GetRTCamreaObj(8)  all.AddRTCamrea(7)"
                  "return tostring(a == all.GetRTCamrea(7)) .. tostring(b == all.GetRTCamrea(8).SceneObject)"),
              "truetrue");
    const auto place = [this](const char* id) {
        return Run(std::string("return RTCameraCtrl.GetRTCamreaObj(") + id + ").Transform.LocalPosition.x");
    };
    EXPECT_EQ(Run("return a.Transform.LocalPosition.y"), "-200");
    // Each new camera stands one offset farther along x: 7 came first, at 1 * 10, and 8 second, at
    // 2 * 10.
    EXPECT_EQ(place("7") + " " + place("8"), "10 20");
    Run("RTCameraCtrl.OneOffset = 20 RTCameraCtrl.CamFov = 30");
    // Settings apply when a camera is made. The third one stands at 3 * 20 and gets the new offset
    // as its Far, while 7 keeps its place at 10 and its Far of 10.
    EXPECT_EQ(place("7") + " " + place("9"), "10 60");
    EXPECT_EQ(Run("local c = RTCameraCtrl.GetRTCamrea(9) return c.Far .. ' ' .. c.FieldOfView .. ' ' .. a.Far"), "20 30 10");
    Run("RTCameraCtrl.DeleteRTCameraObj(7) RTCameraCtrl.DeleteRTCameraObj(123)");
    // A free place isn't filled while other cameras remain: the new 7 is the fourth made, at 4 *
    // 20. Once all are deleted, the row starts again at 1 * 20.
    EXPECT_EQ(place("7"), "80");
    Run("for _, id in ipairs {7, 8, 9} do RTCameraCtrl.DeleteRTCameraObj(id) end");
    EXPECT_EQ(place("1"), "20");
    Run("RTCameraCtrl.HideRTCameraObj(1) RTCameraCtrl.HideRTCameraObj(2)");
    EXPECT_EQ(Run("return RTCameraCtrl.GetRTCamreaObj(1).IsActive"), "False");
    Run("RTCameraCtrl.rt_texture_format = RenderTextureFormat.Argb4444");
    EXPECT_EQ(RTCameraCtrl::rt_texture_format(), RenderTextureFormat::Argb32) << "this is no phone";

    // A camera that a script has destroyed stays missing until its Id is deleted.
    Run("RTCameraCtrl.GetRTCamreaObj(1):Destroy()");
    // The destroyed object goes at the end of a frame, so one has to pass before the camera is
    // missing.
    Loop.Run();
    EXPECT_EQ(Run("return RTCameraCtrl.GetRTCamrea(1)"), "");
    Run("RTCameraCtrl.DeleteRTCameraObj(1)");
    EXPECT_EQ(place("1"), "20");
    EXPECT_THAT(Errors(), IsEmpty());
}

// A doll's camera needs a target even before its picture exists and after that was deleted: without one, it would paint the whole screen
// black.
TEST_F(RTCameras, LeaveTheSceneAlone) {
    Loop.Run();
    const Color32 blue = Color();
    EXPECT_EQ(blue.b, 255);
    Add("Hero", DollTypeEnum::UIShowRt);
    DollControl* const second = Add("Hero", DollTypeEnum::UIShowRt);
    second->SetImageRT(SceneObject::Create("Image")->AddComponent<RawImage>(), true);
    Loop.Run();
    EXPECT_EQ(Color(), blue);
    FinishLoads();
    Loop.Run();
    EXPECT_EQ(Color(), blue);
    ASSERT_TRUE(second->ModelObj());
    second->Release();
    EXPECT_EQ(Color(), blue);
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(RTCameras, APreviewShowsWhatAnyCameraSees) {
    Run("local object = SceneObject.New('Preview') object:AddComponent(RawImage) preview = object:AddComponent(CameraPreview)"
        "a = SceneObject.New('A'):AddComponent(Camera) b = SceneObject.New('B'):AddComponent(Camera)"
        "preview:SetCamera(a)");
    const auto targetOf = [](const char* camera) { return SceneObject::Find(camera)->GetComponent<Camera>()->Target(); };
    const Ref<RenderTexture> picture = targetOf("A");
    ASSERT_TRUE(picture) << "before its first frame";
    // At four bytes a pixel, this size takes 1920 * 1080 * 4 = 8,294,400 bytes.
    EXPECT_EQ(Vector2(picture->Width(), picture->Height()), Vector2(1920, 1080));
    EXPECT_EQ(SceneObject::Find("Preview")->GetComponent<RawImage>()->GetTexture(), picture.Get());
    // The second camera takes over the same picture, and nil changes nothing: b keeps both its
    // target and its place in the preview.
    Run("preview:SetCamera(b) preview:SetCamera(nil)");
    EXPECT_EQ(targetOf("B"), picture.Get());
    EXPECT_EQ(Run("return tostring(preview.ObjectCamera == b)"), "true");
    for (const char* name : {"Preview", "A", "B"})
        Destroy(SceneObject::Find(name));
    Loop.Run(2);
    EXPECT_FALSE(picture) << "eight megabytes each time";
    EXPECT_THAT(Errors(), IsEmpty());
}
