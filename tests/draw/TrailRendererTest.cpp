/*
 * Checks how the points of a trail age, stand still and become a ribbon. Fly moves the object one
 * unit a frame, and a frame lasts 0.125 seconds, so a time of 0.5 seconds keeps a path of 4 units.
 * The oldest point is at the front and the newest at the back.
 */
#include "engine/draw/TrailRenderer.h"
#include "engine/object/Class.h"
#include "tests/draw/Shapes.h"
#include "tests/frame/Witness.h"
#include "tests/Print.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class TrailRendererTest : public DrawTest {
protected:
    TrailRendererTest() {
        Trail->SetTime(0.5f);
        Loop.Run();
    }
    // Moves the trail's object one unit to the right in each frame.
    void Fly(int frames) {
        while (frames-- > 0) {
            Trail->GetTransform().Translate({1, 0, 0});
            Loop.Run();
        }
    }

    // Members are built in this order, so the loop exists before the trail's object.
    FrameLoop Loop{0.125};
    TrailRenderer* Trail = SceneObject::Create("Comet")->AddComponent<TrailRenderer>();
};

}  // namespace

TEST_F(TrailRendererTest, IsAsLongAsItsTime) {
    Fly(10);
    EXPECT_EQ(Trail->Points().front(), Vector3(6, 0, 0));
    EXPECT_EQ(Trail->Points().back(), Vector3(10, 0, 0));
    // The object rests at 10 for two frames, yet its points go on ageing, so the oldest end moves
    // from 6 to 8.
    Loop.Run(2);
    EXPECT_EQ(Trail->Points().front(), Vector3(8, 0, 0));
    Trail->Clear();
    EXPECT_THAT(Trail->Points(), IsEmpty());
    Trail->GetTransform().SetPosition({100, 0, 0});
    Fly(1);
    EXPECT_EQ(Trail->Points().front(), Vector3(101, 0, 0));
}

// Battles pause trails by giving them a very long time.
TEST_F(TrailRendererTest, StandsStillUnderAVeryLongTime) {
    Fly(10);
    const std::vector<Vector3> before = Trail->Points();
    Trail->SetTime(1000000);
    Loop.Run(100);
    EXPECT_EQ(Trail->Points().size(), before.size());
    EXPECT_NEAR(Trail->Points().front().x, before.front().x, 0.001f);
    Trail->SetTime(0.5f);
    Fly(1);
    // The 100 frames under the long time must not count as age: the object is at 11 now, and 11 -
    // 4 = 7.
    EXPECT_NEAR(Trail->Points().front().x, 7, 0.001f);
}

TEST_F(TrailRendererTest, IsARibbonThatFacesTheCamera) {
    RenderTexture* target = MakeTarget();
    Camera* camera = AddCamera(target);
    Trail->SetSharedMaterial(MakeMaterial("Effect/Alpha", {0, 1, 0, 1}));
    Trail->GetTransform().SetPosition({-2, 0, 0});
    // Drops what was recorded at the origin before the object was moved.
    Trail->Clear();
    Fly(3);
    camera->Render();
    const Color32 green{0, 255, 0, 255}, black{0, 0, 0, 255};
    // The object has reached x = 1, which is pixel 8 + 4 = 12. Pixel 11 lies just behind it and 13
    // ahead. Row 10 starts half a unit above the path, beyond the ribbon's edge.
    EXPECT_EQ(PixelAt(target, 11, 8), green);  // near the object
    EXPECT_EQ(PixelAt(target, 11, 10), black);
    EXPECT_EQ(PixelAt(target, 13, 8), black);  // ahead of the object
}
