#include "client/ui/elements/HollowOutMask.h"

#include "engine/object/Class.h"
#include "engine/ui/Image.h"
#include "tests/frame/Witness.h"
#include "tests/ui/Screen.h"

using testing::ElementsAre;

TEST_F(UiTest, AHollowMaskCoversAllButItsTargetAndMayLetFingersThroughThere) {
    FrameLoop loop(0.05);
    Add<Image>("Button", {100, 50}, {200, 100});
    auto* const mask = Add<HollowOutMask>("Mask", {}, {1334, 750});
    RectTransform& proxy = AddRect("Proxy", {100, 50}, {200, 100});
    const auto hit = [&](Vector2 place) {
        std::string first = "nothing";
        Surface->VisitHits(Middle + place, [&](const Graphic& graphic) {
            first = graphic.Name();
            return false;
        });
        return first;
    };
    const auto corners = [&] {
        loop.Run(2);
        std::vector<Vector2> all;
        for (const Vertex& vertex : mask->Drawn()->Vertices())
            all.emplace_back(vertex.Position.x, vertex.Position.y);
        return all;
    };
    const auto hole = [&] {
        const std::vector<Vector2> all = corners();
        return std::vector(all.begin() + 4, all.end());
    };
    EXPECT_EQ(corners().size(), 4);

    mask->SetTarget(&proxy);
    EXPECT_THAT(corners(), ElementsAre(Vector2(-667, 375), Vector2(667, 375), Vector2(667, -375), Vector2(-667, -375), Vector2(0, 100),
                                       Vector2(200, 100), Vector2(200, 0), Vector2(0, 0)));
    EXPECT_EQ(hit({100, 50}), "Mask");
    mask->IsHollowEvent = true;
    EXPECT_EQ(hit({100, 50}), "Button");
    EXPECT_EQ(hit({0, -50}), "Mask");

    proxy.SetAnchoredPosition({0, 0});
    EXPECT_THAT(hole(), ElementsAre(Vector2(-100, 50), Vector2(100, 50), Vector2(100, -50), Vector2(-100, -50)));
    proxy.SetLocalScale({});
    EXPECT_EQ(corners().size(), 4);
    proxy.SetLocalScale({1, 1, 1});
    EXPECT_EQ(hole().size(), 4);
    DestroyNow(&proxy.GetSceneObject());
    EXPECT_EQ(hole().size(), 4) << "it stays";
    EXPECT_EQ(hit({0, 0}), "Mask") << "but leads nowhere";
    mask->SetTarget(nullptr);
    EXPECT_EQ(corners().size(), 4);
}
