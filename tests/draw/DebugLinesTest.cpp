/*
 * Draws lines from an object's update, runs the frame loop and looks at columns of the camera's
 * picture. Debug lines must show in the picture, hidden by nearer things, while overlay shapes are
 * merely recorded. Both lists must be empty after a frame in which nobody draws.
 */
#include "engine/draw/DebugLines.h"
#include "engine/draw/EditorOverlay.h"
#include "engine/object/Class.h"
#include "tests/draw/Shapes.h"
#include "tests/frame/Witness.h"

#include <set>

TEST_F(DrawTest, DebugLinesAreSeenForOneFrameBehindWhatStandsBeforeThem) {
    FrameLoop loop;
    RenderTexture* target = MakeTarget();
    Camera* camera = AddCamera(target);
    AddSquare({1, 0, 0}, {1, 0, 0, 1});
    const auto column = [&](int x) {
        camera->Render();
        Texture2D* picture = Read(target);
        std::set<int> colors;
        for (int y = 0; y < 16; ++y) {
            const Color32 color = picture->GetPixel(x, y);
            // Integer division keeps just the channels at 255, so black is 0, red is 100 and cyan
            // is 11.
            colors.insert(color.r / 255 * 100 + color.g / 255 * 10 + color.b / 255);
        }
        return colors;
    };
    auto* drawer = Witness::Create("drawer");
    drawer->Do("updates", [] {
        DebugLines::Draw({-2, 0.1f, 5}, {2, 0.1f, 5}, {0, 1, 1, 1});
        EditorOverlay::DrawLine({-2, 1, 0}, {2, 1, 0}, {0, 0, 1, 1});
        EditorOverlay::DrawWireSphere({0, 0, 0}, 1, {0, 0, 1, 1});
    });
    loop.Run(2);
    // The blue overlay line crosses this column too and would add a 1 if the camera drew it.
    EXPECT_THAT(column(4), testing::ElementsAre(0, 11));
    // Here the red square at z = 0 hides the line at z = 5.
    EXPECT_THAT(column(12), testing::ElementsAre(0, 100));
    // Two frames have run, but the line of the first is gone.
    ASSERT_EQ(DebugLines::OfFrame().size(), 1u);
    EXPECT_EQ(DebugLines::OfFrame()[0].To, Vector3(2, 0.1f, 5));
    EXPECT_EQ(EditorOverlay::Lines().size(), 1u);
    EXPECT_FALSE(EditorOverlay::Spheres().at(0).IsSolid);
    drawer->SetEnabled(false);
    loop.Run();
    EXPECT_THAT(column(4), testing::ElementsAre(0));
    EXPECT_TRUE(DebugLines::OfFrame().empty() && EditorOverlay::Lines().empty() && EditorOverlay::Spheres().empty());
}
