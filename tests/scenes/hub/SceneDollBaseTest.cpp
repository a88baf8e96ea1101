/*
 * Checks that a scene keeps one doll for an id and that dolls, models and script timers end when
 * they are removed or the scene goes. Many steps act before FinishLoads, because a model that
 * arrives late must not bring back a doll that is gone.
 */
#include "tests/scenes/hub/HubTest.h"

#include "engine/object/Class.h"

class SceneDollBaseTest : public HubTest {};

TEST_F(SceneDollBaseTest, ADollIsThereOnceUntilItIsRemoved) {
    DollControl* const doll = Scene->Add("7");
    EXPECT_EQ(doll->Name(), "7_doll");
    FinishLoads();
    Loop.Run();
    // The id decides: the doll that is there is returned, whatever model is asked for, and no
    // second arrival is reported.
    EXPECT_EQ(Scene->Add("7", "Egg"), doll);
    Loop.Run();
    EXPECT_THAT(Happened(), ElementsAre("7_doll is there"));
    const Ref<SceneObject> model = doll->ModelObj();

    Scene->RemoveDoll("7", true, false);
    Loop.Run();
    EXPECT_FALSE(Scene->GetSceneDoll("7"));
    EXPECT_TRUE(model->IsActive()) << "it is the caller's now";
    Scene->Add("8");
    Loop.Run();
    // With false as the second argument, the doll is found by its object's name instead of its id.
    Scene->RemoveDoll("8_doll", false, true);
    Loop.Run();
    EXPECT_FALSE(SceneObject::Find("8_doll"));
    Scene->RemoveDoll("8", true, true);
    // Destroyed without RemoveDoll, so the scene itself must notice that the id is free again.
    Destroy(&Scene->Add("9")->GetSceneObject());
    Loop.Run();
    EXPECT_TRUE(Scene->Add("9")) << "of the destroyed one nothing is left";
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(SceneDollBaseTest, NobodyStaysWhoseModelWasStillLoading) {
    for (const bool release : {true, false}) {
        // The Ref becomes false when the doll is destroyed, which may wait until its load is
        // finished.
        const Ref<DollControl> doll = Scene->Add("7", release ? "Hero" : "Egg");
        Scene->RemoveDoll("7", true, release);
        EXPECT_FALSE(Scene->GetSceneDoll("7"));
        EXPECT_FALSE(SceneObject::Find("7_doll")) << "neither names nor taps find it any more";
        FinishLoads();
        Loop.Run(2);
        EXPECT_FALSE(doll);
    }
    ExpectNothingLeft();

    Scene->Add("0", "There is no such model");
    Scene->RemoveDoll("0", true, true);
    EXPECT_EQ(Errors().size(), 1u);
    Loop.Run(2);
    EXPECT_EQ(SceneObject::Find("Scene")->GetTransform().ChildCount(), 0);
    Scene->Add("1");
    Scene->ReleaseAll();
    Loop.Run(2);
    EXPECT_EQ(SceneObject::Find("Scene")->GetTransform().ChildCount(), 0);
    Scene->Add("2");
    Scene->RemoveDoll("2", true, true);
    Scene->Add("3");
    // Doll 2 is already removed and doll 3 still in use, both with loads pending; no model that
    // arrives later may stay.
    Destroy(Scene);
    Loop.Run(2);
    EXPECT_EQ(SceneObject::Find("Scene")->GetTransform().ChildCount(), 0);
    FinishLoads();
    Loop.Run();
    EXPECT_FALSE(SceneObject::Find("Hero(Clone)"));
    ExpectNothingLeft();
}

TEST_F(SceneDollBaseTest, ScriptsTimersEndWithTheScene) {
    State->Globals().Set("scene", Scene);
    Run(R"(
        heard = ''
        local function hear(what) return function() heard = heard .. what end end
        scene:SetDelayTimeCallback(0.2, hear('once '))
        timer = scene:SetCDTimeCallback(0.1, hear('a'))
        scene:SetCDTimeCallbackWithDelay(0.1, 0.2, hear('b'))
    )");
    // At 0.05 seconds a frame, "a" is heard at once and again after 0.1 seconds, and "b" after its
    // delay of 0.1.
    Loop.Run(3);
    EXPECT_EQ(Run("return heard"), "aab");
    // While the scene is disabled its timers stand still: these 10 frames add nothing, and
    // afterwards the rest of the 0.2 seconds before "once " runs out.
    Scene->SetEnabled(false);
    Loop.Run(10);
    Scene->SetEnabled(true);
    Loop.Run(2);
    EXPECT_EQ(Run("timer:Stop() return heard"), "aabonce a");
    // "b" comes again 0.2 seconds after its first time, while "a" has been stopped.
    Loop.Run(2);
    EXPECT_EQ(Run("return heard"), "aabonce ab");
    Run("scene:ReleaseAll()");
    Loop.Run(10);
    EXPECT_EQ(Run("return heard"), "aabonce ab");
    EXPECT_THAT(Errors(), IsEmpty());
}
