/*
 * Checks that MapWalkTool moves dolls along lists of points and tells when they arrive. AddWalker
 * loads a doll and registers it under an id, and Send starts a walk whose callback records a line
 * such as "1 is there". A frame lasts 0.05 seconds, so at 8 units a second a doll moves 0.4 a
 * frame, and the frame counts follow from that.
 */
#include "client/scenes/hub/MapWalkTool.h"

#include "tests/scenes/hub/HubTest.h"

class MapWalkToolTest : public HubTest {
protected:
    DollControl* AddWalker(int id) {
        DollControl* const doll = Scene->Add(std::to_string(id));
        Walks->AddDoll(id, doll);
        FinishLoads();
        Loop.Run(2);
        Seen();
        return doll;
    }
    void Send(int id, const std::vector<float>& path) {
        Walks->MovePlayer(id, path, {nullptr, [id] { See(std::to_string(id) + " is there"); }});
    }
    static Vector3 Seen3D(DollControl* doll) { return doll->ModelObj()->GetTransform().Position(); }

    const std::shared_ptr<MapWalkTool> Walks = std::make_shared<MapWalkTool>();
};

TEST_F(MapWalkToolTest, DollsWalkFromPointToPoint) {
    DollControl* const doll = AddWalker(1);
    DollControl* const other = AddWalker(2);
    // Three numbers make a point: (8, 0, 0), then (8, 0, 8). The last two make no whole point and
    // must be ignored.
    Send(1, {8, 0, 0, 8, 0, 8, 1, 1});
    Send(2, {0, 0, -40});
    // 10 steps of 0.4 make 4 and 11 make 4.4; the tolerance allows both.
    Loop.Run(11);
    EXPECT_NEAR(Seen3D(doll).x, 4, 0.41) << "8 a second";
    EXPECT_GT(doll->GetTransform().Forward().x, 0.99f);
    EXPECT_TRUE(LooksLikeRunning(doll));
    FramesUntil([&] { return !Happened().empty(); });
    Loop.Run(3);
    EXPECT_EQ(Seen3D(doll), Vector3(8, 0, 8));
    EXPECT_GT(doll->GetTransform().Forward().z, 0.99f);
    EXPECT_FALSE(LooksLikeRunning(doll));
    EXPECT_TRUE(doll->IsCustomCtrlModel);
    EXPECT_TRUE(LooksLikeRunning(other));

    // Destroyed in the middle of its 5 seconds' walk, the doll must still have its callback
    // called.
    Destroy(&other->GetSceneObject());
    Loop.Run(3);
    EXPECT_THAT(Happened(), ElementsAre("2 is there"));
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(MapWalkToolTest, ANewWalkTakesThePlaceOfTheOld) {
    DollControl* const doll = AddWalker(1);
    Send(1, {0, 0, 40});
    Loop.Run(10);
    const float z = Seen3D(doll).z;
    Send(1, {4, 0, z});
    Loop.Run(15);
    EXPECT_THAT(Happened(), ElementsAre("1 is there"));
    // Covers the 5 seconds that the first walk would have taken.
    Loop.Run(100);
    EXPECT_EQ(Seen3D(doll), Vector3(4, 0, z)) << "the first one pulls no more";

    // The callback of this empty path starts a walk itself, yet the one sent after it must win.
    Walks->MovePlayer(1, {}, {nullptr, [this, z] { Send(1, {4, 0, z + 8}); }});
    Send(1, {4, 0, z - 8});
    Loop.Run(30);
    EXPECT_THAT(Happened(), ElementsAre("1 is there"));
    EXPECT_EQ(Seen3D(doll), Vector3(4, 0, z - 8));

    Walks->RemoveDoll(1);
    Send(1, {0, 0, 0});
    EXPECT_THAT(Logged.back().Text, HasSubstr("找不到DollControl ：1"));
    Loop.Run(5);
    EXPECT_THAT(Happened(), IsEmpty());
    EXPECT_THAT(Errors(), IsEmpty());
}
