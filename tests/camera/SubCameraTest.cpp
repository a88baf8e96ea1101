#include "client/camera/SubCamera.h"
#include "engine/object/Layers.h"
#include "tests/draw/Shapes.h"

// Before the game has begun there is no camera module, and the engine says which camera is the main one.
TEST_F(DrawTest, ASubCameraShowsItsLayersOverWhateverHidesThem) {
    RenderTexture* const target = MakeTarget();
    Camera* const main = AddCamera(target);
    main->SetMain(true);
    AddSquare({0, 0, 5}, Color(1, 0, 0, 1), 2000, Layers::Number("Character"));
    AddSquare({0, 0, 0}, Color(0, 0, 1, 1));
    const auto middle = [&] {
        for (Camera* const camera : Camera::All())
            camera->Render();
        return PixelAt(target, 8, 8);
    };
    EXPECT_EQ(middle(), Color32(0, 0, 255, 255));
    SubCamera* const figures = SubCamera::CreateSubCamera("Figures");
    figures->SetSubCameraClearFlags(ClearMode::DepthOnly);
    EXPECT_EQ(middle(), Color32(0, 0, 255, 255));
    figures->ShowSubCamera(true);
    EXPECT_EQ(middle(), Color32(255, 0, 0, 255));
    figures->ShowSubCamera(false);
    EXPECT_EQ(middle(), Color32(0, 0, 255, 255));
}
