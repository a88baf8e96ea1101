/*
 * Builds the small world that the tests of characters share: ground, a wall, two models, the
 * managers and a TestScene that adds characters. Files come from the test, from the texts here and
 * from the sample game, and are joined before GameWithPacks gets them. The constructor sets the
 * length of a frame first, then makes the managers, the ground and the scene, and runs one frame.
 * The helpers judge characters from outside, by the position of a body part or by a clip that is
 * playing.
 */
#include "tests/scenes/hub/HubTest.h"

#include "client/audio/AudioManager.h"
#include "client/boot/GameManager.h"
#include "client/framework/AppFacade.h"
#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/frame/Clock.h"
#include "engine/object/Class.h"
#include "engine/pack/Resources.h"

// The callback reports the finished character through See, so a test that compares what has
// happened may have to drop this line first.
DollControl* TestScene::Add(const std::string& id, const std::string& model, const Vector3& position) {
    return AddDoll(model, 100, id, &GetTransform(), DollTypeEnum::Player, true, false, false, position,
                   [](DollControl* doll) { See(doll->Name() + " is there"); });
}

const Class<TestScene> TestScene::s_Class("TestScene", [](Builder<TestScene>& c) { c.Base<SceneDollBase>(); });

// merge keeps an entry whose path is already there, so a test can replace any of these files by
// passing its own. The floor is 1 high and centred at y = -0.5, which puts its top at y = 0. Body
// stands at z = 0 in the idle clip and at 1 in the running clip, and LooksLikeRunning relies on
// this.
static std::map<std::string, std::string> Together(std::map<std::string, std::string> files) {
    files.merge(std::map<std::string, std::string>{
        {"resources/Material/UI_NoAlpha.lua", "return Material {}"},
        {"resources/Ground.lua", R"(return Object "Ground" {
            NavMeshSurface, Object "Floor" {LocalPosition = {0, -0.5, 0}, BoxCollider {Size = {40, 1, 40}}},
            Object "Wall" {LocalPosition = {10, 1, 0}, BoxCollider {Size = {1, 2, 40}}},
        })"},
        {"heroes/Hero.lua", R"(return Object "Hero" {
            Animation {Clips = {"Clips/Ani_M01_Idle_01", "Clips/Ani_M01_Run_01"}},
            Object "Shadow", Object "RootBuff" {LocalPosition = {0, 2, 0}}, Object "Body",
            Object "Box" {BoxCollider {Size = {1, 3, 1}, Center = {0, 1.5, 0}}},
        })"},
        {"heroes/Clips.lua", R"(
            local function clip(name, z)
                return AnimationClip("Ani_M01_" .. name) {Wrap = "Loop", Nodes = {{Node = "Body", PositionZ = {{0, z}, {1, z}}}}}
            end
            return {clip("Idle_01", 0), clip("Run_01", 1)}
        )"},
        {"eggs/Egg.lua", "return Object 'Egg' {Object 'Body', Object 'RootBuff'}"},
    });
    files.merge(FilesOfTheGame({"skills/SSS_BHeroAudio_Move.lua", "se/Step.lua", "parts/Sound.lua"}));
    return files;
}

std::map<std::string, std::string> HubTest::FilesOfBubbles() {
    return FilesOfTheGame(
        {"bubbles/UI_BubbleInfo_Item.lua", "bubbles/UI_BubblePlayerName_Item.lua", "bubbles/UI_BubbleWord_Item.lua",
         "bubbles/UI_BubbleDWorldTitle_Item.lua", "bubbles/UI_BubbleDrawEquip_Item.lua", "parts/Bubble.lua", "parts/Controls.lua",
         "resources/Shapes/Disc.png", "resources/Shapes/Round.lua", "resources/Material/MatOverlay.lua", "resources/Shapes/Nothing.png"});
}

HubTest::HubTest(std::map<std::string, std::string> moreFiles) : GameWithPacks(Together(std::move(moreFiles))) {
    Clock::SetFixedFrameTime(0.05);
    AppFacade::Instance().AddManager<GameManager>("GameManager");
    AppFacade::Instance().AddManager<AudioManager>("AudioMgr");
    SceneObject::Copy(Resources::Load<SceneObject>("Ground"));
    Scene = SceneObject::Create("Scene")->AddComponent<TestScene>();
    // Gives scripts an EventManager whose events are just printed. A test that wants to see them
    // puts its own table in its place.
    Run("EventManager = {OnGlobalEvent = print}");
    Loop.Run();
    EXPECT_THAT(Errors(), IsEmpty());
}

// Init comes before SetIsOwePlayer, and both before the model has been waited for. The caller gets
// a character whose model exists, or the check fails here.
PlayerMoveController* HubTest::Add(const std::string& id, const Vector3& position, bool isOwn, const std::string& model) {
    DollControl* const doll = Scene->Add(id, model, position);
    auto* const who = doll->GetSceneObject().AddComponent<PlayerMoveController>();
    who->Init();
    who->SetIsOwePlayer(isOwn);
    FinishLoads();
    Loop.Run(2);
    EXPECT_TRUE(doll->ModelObj());
    return who;
}

// 0.5 lies halfway between the two places of Body. The model must also stand exactly where its
// character does.
bool HubTest::LooksLikeRunning(const DollControl* who) {
    const SceneObject* const model = who->ModelObj();
    EXPECT_EQ(model->GetTransform().Position(), who->GetTransform().Position());
    return model->FindChild("Body")->GetTransform().LocalPosition().z > 0.5f;
}

// 14 frames of 1/20 s are 0.7 s. The first look comes before the first frame, and the search ends
// as soon as a Step is playing, so the number of frames that pass varies.
bool HubTest::IsStepHeard() {
    for (int frame = 0; frame < 14; ++frame, Loop.Run())  // as long as two steps take
        for (Component* const source : SceneObject::FindComponents(Class<AudioSource>::Info()))
            if (static_cast<AudioSource*>(source)->IsPlaying() && static_cast<AudioSource*>(source)->Clip()->Name() == "Step")
                return true;
    return false;
}

// Frames of half a second let more time pass during the changes of scene. The clock keeps this
// setting, so call it at the end of a test.
void HubTest::ExpectNothingLeft() {
    Clock::SetFixedFrameTime(0.5);
    ChangeScenesForLong();
    EXPECT_THAT(OpenPacks(), IsEmpty());
    EXPECT_THAT(Errors(), IsEmpty());
}
