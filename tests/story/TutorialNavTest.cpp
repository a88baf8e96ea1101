/*
 * Lays trails of arrows through Lua chunks in a small town scene and checks where they lie, when
 * they follow the player and when they are gone; the last test turns a signpost to its target
 * instead. The fixture creates the player and keeps the trail's component in the Lua global guide.
 * Arrows have to be loaded first, so Lay() finishes the loads and runs a frame before Arrows()
 * reads their places.
 */
#include "client/story/TutorialNav.h"

#include "client/actors/BubbleInfo.h"
#include "client/assets/pools/PoolModule.h"
#include "client/scenes/hub/GameTownSceneControl.h"
#include "client/story/TutorialLookAt.h"
#include "engine/object/Class.h"
#include "engine/object/Scenes.h"
#include "tests/scenes/hub/HubTest.h"

namespace {

// A town with the player at its origin, and the object "Stall" 4.6 units in front, to which the trail of arrows leads.
class Trail : public HubTest {
protected:
    static std::map<std::string, std::string> Files() {
        std::map<std::string, std::string> files = FilesOfBubbles();
        files["arrows/Ahead.lua"] = "return Object 'Ahead'";
        files["resources/Town.lua"] = R"(return {
            Object "Town" {HeadLookCamera, HeadLookCameraConfigObj, GameTownSceneControl {m_OwnHeroRoot = "Own"}}, Object "Own",
            Object "Stall" {LocalPosition = {0, 0, 4.6}},
        })";
        return files;
    }
    Trail() : HubTest(Files()) {
        Scenes::LoadAdditive("Town");
        Loop.Run(2);
        Town = GameTownSceneControl::GetInst();
        Town->CreateOwnPlayer("Hero", 100, 7, "", {}, false, false, 100);
        FinishLoads();
        Loop.Run(2);
        Run("guide = TutorialNav.Instance");
    }

    // The z of each arrow that is shown; "none" when there are no arrows.
    std::string Arrows() {
        // The clones share a parent, so one of them leads to the rest. The added 0.001 makes a
        // place halfway between two decimals round up in spite of float error: 1.15 becomes 1.2.
        return Run(R"(
            local root, places = SceneObject.Find('Ahead(Clone)'), {}
            if not root then return 'none' end
            root = root.Transform.Parent
            for i = 0, root.ChildCount - 1 do
                local arrow = root:Child(i)
                if arrow.Name == 'Ahead(Clone)' and arrow.SceneObject.IsActive then
                    table.insert(places, ('%.1f'):format(arrow.Position.z + 0.001))
                end
            end
            return table.concat(places, ' ')
        )");
    }
    void Lay(const std::string& chunk = "guide:SetTarget('Ahead', 'Stall')") {
        EXPECT_EQ(Run(chunk), "");
        FinishLoads();
        Loop.Run();
    }

    Ref<GameTownSceneControl> Town;
};

}  // namespace

TEST_F(Trail, LiesBeforeThePlayerWhereverHeGoes) {
    Lay();
    // The way is split into as many whole steps as fit at the default distance of 1.5: 4.6 units
    // give 3 steps of 1.53. From z = 2, the remaining 2.6 units hold just one.
    EXPECT_EQ(Arrows(), "0.0 1.5 3.1");
    Town->OwnPlayerObj()->GetTransform().SetPosition({0, 0, 2});
    Loop.Run(2);
    EXPECT_EQ(Arrows(), "2.0");
    // The target may be a Transform, too. Arrows() looks for clones of Ahead alone, so the old
    // arrows are used again in spite of the new name, now 2.6 / 2 = 1.3 apart.
    Lay("guide.Distance = 1 guide:SetTarget('Other', SceneObject.Find('Stall').Transform)");
    EXPECT_EQ(Arrows(), "2.0 3.3");

    // While the player stands still, the trail isn't laid anew: an arrow that was moved away stays there.
    Loop.Run();
    Run("SceneObject.Find('Ahead(Clone)').Transform.Position = Vector3(9, 9, 9)");
    Loop.Run(20);
    EXPECT_THAT(Arrows(), HasSubstr("9.0"));

    Lay("guide:Hide()");
    Town->OwnPlayerObj()->GetTransform().SetPosition({});
    Loop.Run(2);
    EXPECT_EQ(Arrows(), "none");
    Lay();
    EXPECT_EQ(Arrows(), "0.0 1.2 2.3 3.5");
    // Without a target, the trail stays as it was laid although the player moves.
    Run("guide._target = nil");
    Town->OwnPlayerObj()->GetTransform().SetPosition({0, 0, 2});
    Loop.Run(2);
    EXPECT_EQ(Arrows(), "0.0 1.2 2.3 3.5");
    EXPECT_THAT(Errors(), IsEmpty());
    Run("guide:SetTarget('Ahead', 'Nobody')");
    EXPECT_THAT(Errors(), ElementsAre("target is null."));

    PoolModule::Instance().Clear(true, "Ahead");  // as VantorBattleEngine.Clear does with all pools
    Lay();
    EXPECT_EQ(Arrows(), "2.0 3.3");

    // Instance makes a new object with the default distance. The global guide still means the old
    // one, so the next chunk asks for Instance again.
    DestroyNow(&TutorialNav::Instance()->GetSceneObject());
    EXPECT_EQ(Arrows(), "none");
    EXPECT_EQ(Run("return TutorialNav.Instance.Distance"), "1.5");
    Town->Release();
    Lay("TutorialNav.Instance:SetTarget('Ahead', 'Stall')");
    EXPECT_EQ(Arrows(), "none") << "of nobody";
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(Trail, FollowsThePlayerAlsoWithHisNewLook) {
    Lay();
    Town->ReCreateOwnPlayer("Egg", 100, 7, "", false, false, 100);
    FinishLoads();
    Loop.Run(2);
    Town->OwnPlayerObj()->GetTransform().SetPosition({0, 0, 2});
    Loop.Run(2);
    EXPECT_EQ(Arrows(), "2.0");
    EXPECT_THAT(Errors(), IsEmpty());
}

// The template of the first arrows is missing. The second trail is hidden before its arrows have come.
TEST_F(Trail, ComesOnceThereAreArrows) {
    Lay("guide:SetTarget('Nothing', 'Stall')");
    EXPECT_EQ(Arrows(), "none");
    const std::size_t errors = Errors().size();
    Town->OwnPlayerGoto({0, 0, 3});
    Loop.Run(20);
    EXPECT_THAT(Errors(), IsEmpty()) << "it doesn't ask in each frame. At first: " << errors;
    // Hide() runs before Lay() finishes the loads. Arrows that arrive afterwards must not show,
    // even when the object is made active again.
    Lay("guide:SetTarget('Ahead', 'Stall') guide:Hide()");
    Run("guide.SceneObject:SetActive(true)");
    Loop.Run(2);
    EXPECT_EQ(Arrows(), "none");
    Lay();
    EXPECT_NE(Arrows(), "none");
    DestroyNow(&TutorialNav::Instance()->GetSceneObject());
    Town->Release();
    BubbleInfo::PrefabDicClear();
    ExpectNothingLeft();
}

TEST_F(Trail, SignpostsTurnToTheirTargetAndStayUpright) {
    auto* const post = SceneObject::Create("Post")->AddComponent<TutorialLookAt>();
    Transform& place = post->GetTransform();
    const auto yaw = [&] {
        Loop.Run();
        EXPECT_NEAR(place.Up().y, 1, 1e-5);
        return std::round(place.EulerAngles().y);
    };
    place.SetPosition({0, 3, 0});
    place.SetLocalEulerAngles({0, 30, 0});
    post->LookAt("");
    post->LookAt("Nobody");
    EXPECT_EQ(yaw(), 30);
    SceneObject* const stall = SceneObject::Find("Stall");
    post->LookAt("Stall");
    EXPECT_EQ(yaw(), 0);
    // Seen from {0, 3, 0}, the target is to the left and lower. Only the horizontal direction
    // counts, so the post turns to 270 degrees without tilting.
    stall->GetTransform().SetPosition({-5, 0, 0});
    EXPECT_EQ(yaw(), 270);
    post->LookAt("Nobody");
    post->ResetTransform();
    EXPECT_EQ(place.Position(), Vector3());
    EXPECT_EQ(yaw(), 270);
    // The post stands at the origin since ResetTransform(), so a target above it gives no
    // horizontal direction to turn to.
    stall->GetTransform().SetPosition({0, 9, 0});
    EXPECT_EQ(yaw(), 270) << "right above it";
    stall->GetTransform().SetPosition({0, 0, 9});
    post->StopLookAt();
    EXPECT_EQ(yaw(), 270);
    // The target at {0, 0, 9} would give a yaw of 0, but it is destroyed before a frame turns the
    // post.
    post->LookAt("Stall");
    DestroyNow(stall);
    EXPECT_EQ(yaw(), 270);
    EXPECT_THAT(Errors(), IsEmpty());
}
