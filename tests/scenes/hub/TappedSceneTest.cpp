#include "client/actors/BubbleInfo.h"
#include "client/audio/AudioManager.h"
#include "client/scenes/ShadowProjector.h"
#include "client/scenes/hub/GameGuildSceneControl.h"
#include "client/scenes/hub/GameHomeSceneControl.h"
#include "engine/device/Screen.h"
#include "engine/events/CanvasCaster.h"
#include "engine/events/EventSystem.h"
#include "engine/input/Input.h"
#include "engine/input/InputFeed.h"
#include "engine/object/Layers.h"
#include "engine/pack/Resources.h"
#include "engine/physics/BoxCollider.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "tests/Fuzz.h"
#include "tests/scenes/hub/HubTest.h"

#include <random>

static std::map<std::string, std::string> Places(std::map<std::string, std::string> files) {
    files.merge(std::map<std::string, std::string>{
        {"resources/Hall.lua", R"(return Object "Hall" {GameGuildSceneControl {m_OtherHeroRoot = "Members"}, Object "Members"})"},
        {"resources/Home.lua", R"(return Object "Home" {
            GameHomeSceneControl {m_OwnHeroRoot = "Owner", m_SceneObjsRoot = "Things"},
            Object "Owner" {LocalPosition = {3, 0, 0}},
            Object "Things" {Object "Furniture" {Object "Lamp" {LocalPosition = {0, 2, 0}, BoxCollider}}},
            Object "ShadowProjector" {ShadowProjector},
        })"},
        {"resources/Eye.lua", "return Object 'Eye' {LocalPosition = {0, 20, 0}, LocalRotation = {90, 0, 0}, Camera {IsMain = true}}"},
    });
    return files;
}

// The guild's hall and the player's home, seen from above: z leads up the screen.
class TappedSceneTest : public HubTest {
protected:
    TappedSceneTest() : HubTest(Places(FilesOfBubbles())) { SceneObject::Copy(Resources::Load<SceneObject>("Eye")); }

    Ref<SceneObject> Enter(const char* place) {
        SceneObject* const scene = SceneObject::Copy(Resources::Load<SceneObject>(place));
        Run("heard = '' hall = LuaHelper.GetGuildSceneControl() home = LuaHelper.GetHomeSceneControl()\n"
            "for _, scene in pairs {hall, home} do scene.GetClickObjFun = function(name) heard = heard .. name .. ' ' end end");
        Loop.Run();
        return scene;
    }
    // x and y are parts of the screen's width and height.
    void Tap(float x = 0.5f, float y = 0.5f) {
        InputFeed::FingerDown(0, At(x, y));
        Loop.Run();
        InputFeed::FingerUp(0);
        Loop.Run();
    }
    static Vector2 At(float x, float y) { return {x * static_cast<float>(Screen::Width()), y * static_cast<float>(Screen::Height())}; }
    std::string Heard() { return Run("local all = heard heard = '' return all"); }
    static PlayerMoveController* Member(int id) {
        const SceneObject* const object = SceneObject::Find("OtherPlayer_" + std::to_string(id) + "_doll");
        return object ? object->GetComponent<PlayerMoveController>() : nullptr;
    }
};

TEST_F(TappedSceneTest, AtHomeTheNearestThingIsTappedAndInTheHallTheFarthest) {
    const SceneObject& names = BubbleInfo::UICanvas_3D_Obj();
    const Ref<SceneObject> home = Enter("Home");
    Tap();
    Tap();
    EXPECT_EQ(Heard(), "Lamp ") << "once for a bouncing finger";
    Loop.Run(5);
    Tap(0.5f, 0.01f);
    Run("home:OnClickObjFunc({})");
    EXPECT_EQ(Heard(), "Floor Floor ");
    Run("home:SetCanHideObjShowState(false, false)");
    EXPECT_FALSE(names.IsActive());
    Loop.Run(5);
    Tap();
    EXPECT_EQ(Heard(), "Floor ") << "the lamp is no more to be tapped";
    home->SetActive(false);
    EXPECT_TRUE(names.IsActive());
    home->SetActive(true);
    Loop.Run(5);
    Tap();
    EXPECT_EQ(Heard(), "Lamp ") << "on the next visit it is";
    Destroy(home.Get());
    Loop.Run(5);

    const Ref<SceneObject> hall = Enter("Hall");
    Run("hall:CreateOtherPlayer('Hero', 100, 7, 'Ada', Vector3(0, 0, 0), false, 100, false)");
    FinishLoads();
    Loop.Run(5);
    Tap();
    EXPECT_EQ(Heard(), "Floor ");
    SceneObject::Find("Floor")->GetComponent<BoxCollider>()->SetEnabled(false);
    Loop.Run(5);
    Tap();
    EXPECT_EQ(Heard(), "OtherPlayer_7_doll ");
    Run("BubbleInfo.SetUICanvas3DObjShow(false)");
    Destroy(hall.Get());
    Loop.Run();
    EXPECT_TRUE(names.IsActive()) << "or nobody in the next place had a name";
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(TappedSceneTest, TapsReachTheHallThroughTheJoysticksScreen) {
    SceneObject::Create("Events")->AddComponent<EventSystem>();
    SceneObject* const screen = SceneObject::Create("Stick");
    screen->AddComponent<Canvas>();
    screen->AddComponent<CanvasCaster>();
    SceneObject* const area = SceneObject::Create("Area");
    area->SetParent(screen, false);
    area->AddComponent<Image>();
    RectTransform::OfOrMake(*area).SetAnchors({0, 0}, {1, 1});
    RectTransform::OfOrMake(*area).SetSizeDelta({});
    Enter("Hall");
    const auto tapEach = [this] {
        for (const Vector2 place : {Vector2(0.3f, 0.7f), Vector2(0.5f, 0.5f), Vector2(0.3f, 0.9f)}) {
            Loop.Run(5);
            Tap(place.x, place.y);
        }
        return Heard();
    };
    EXPECT_EQ(tapEach(), "");
    Run("hall:AddExcludeOnVGUIModuleList('Stick')");
    EXPECT_EQ(tapEach(), "Floor ") << "only in the lower left";
    Run("hall:SetJoyStickUIPenetrateArea(0.6, 0.8)");
    EXPECT_EQ(tapEach(), "Floor Floor ");
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(TappedSceneTest, TheHallTellsWhereAFingerBeganToMove) {
    const Ref<SceneObject> hall = Enter("Hall");
    Run("hall:SetPanLeftCallbackFunc(function(place) heard = heard .. place.x .. ':' .. place.y .. ' ' end)");
    const auto drag = [this](Vector2 place, std::initializer_list<float> steps) {
        Loop.Run(5);
        InputFeed::FingerDown(0, place);
        Loop.Run();
        for (const float step : steps) {
            InputFeed::FingerMove(0, place += {step, 0});
            Loop.Run();
        }
        return Heard();
    };
    EXPECT_EQ(drag({100, 50}, {1, 20, 20}), "100:50 100:50 ");
    hall->SetActive(false);
    InputFeed::FingerUp(0);
    Loop.Run();
    hall->SetActive(true);
    EXPECT_EQ(drag({300, 50}, {30}), "300:50 ") << "the other drag ended while nobody looked";
    InputFeed::FingerUp(0);
    Loop.Run(15);
    EXPECT_EQ(Heard(), "Floor ") << "that was short enough for a tap";
    EXPECT_EQ(drag({500, 60}, {30}), "500:60 ");
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(TappedSceneTest, MembersWalkAboutInTheHall) {
    const Ref<SceneObject> hall = Enter("Hall");
    Run(R"(
        hall.PlayerMoveSpeed = 5
        hall:CreateOtherPlayer('Hero', 100, 1, 'Ada', Vector3(-5, 0, 0), true, 100, true)
        hall:CreateOtherPlayer('Hero', 50, 2, 'Bob', Vector3(-5, 0, 5), true, 100, false)
        hall:CreateOtherPlayer('Hero', 100, 3, 'Cleo', Vector3(-5, 0, -5), false, 100, false)
    )");
    FinishLoads();
    Loop.Run(300);
    EXPECT_LT(Distance(Place(Member(2)), {-5, 0, 5}), 0.1f) << "there is nothing to be seen in the hall";
    EXPECT_EQ(Member(1)->GetTransform().LocalEulerAngles().y, 0);
    EXPECT_EQ(Member(2)->GetTransform().LocalScale().x, 0.5f);

    Run(R"(
        local place = SceneObject.New('Well').Transform
        place.Position = Vector3(-15, 0, 10)
        hall:SetSceneObjPos(4, place)
        hall:SetSceneObjPos(4, hall.Transform)
    )");
    EXPECT_EQ(Run("local found, place = hall:GetSceneObjPos(4) return tostring(found) .. place.x"), "true-15");
    EXPECT_EQ(Run("local found, place = hall:GetSceneObjPos(5) return tostring(found) .. place.x"), "false0");
    EXPECT_EQ(
        Run("local found, place = GameGuildSceneControl.RandomPoint(Vector3(5, 0.5, 5), 0) return tostring(found) .. place.x"), "true5");
    EXPECT_EQ(
        Run("local found, place = GameGuildSceneControl.RandomPoint(Vector3(5, 90, 5)) return tostring(found) .. place.y"), "false90");
    Loop.Run(400);
    EXPECT_LT(Distance(Place(Member(2)), {-15, 0, 10}), 7) << "he went to see it";
    EXPECT_LT(Distance(Place(Member(1)), {-5, 0, 0}), 0.1f) << "the player himself doesn't";
    EXPECT_LT(Distance(Place(Member(3)), {-5, 0, -5}), 0.1f);

    Input::SetAxis("Vertical", -1);
    Loop.Run(20);
    Input::SetAxis("Vertical", 0);
    EXPECT_LT(Place(Member(1)).z, -1);
    EXPECT_EQ(Run("return tostring(hall:OnePlayerGoto(3, Vector3(5, 0, -5))) .. tostring(hall:OnePlayerGoto(9, Vector3(5, 0, -5)))"),
              "truefalse");
    Loop.Run(100);
    EXPECT_LT(Distance(Place(Member(3)), {5, 0, -5}), 1.1f);

    Run("hall:ModifyPlayerNickName(2, 'Bo') hall:SetOnePlayerHeadWord(2, 'Hello', 1, true)");
    Loop.Run(2);
    EXPECT_EQ(Member(2)->BubblePlayerName()->TextTitle()->GetText(), "Bo");
    EXPECT_EQ(Member(2)->BubbleHeadWord()->TextTitle()->GetText(), "Hello");

    const Ref<PlayerMoveController> old = Member(3);
    Run("hall:CreateOtherPlayer('Egg', 100, 3, 'Dora', Vector3(0, 0, 0), true, 100, false)");
    Loop.Run();
    EXPECT_FALSE(old);
    EXPECT_TRUE(Member(3));
    Run("hall:RemoveOnePlayer(3) hall:RemoveOnePlayer(3) hall:ReleaseAll() hall:ModifyPlayerNickName(2, 'Bo')");
    Loop.Run();
    EXPECT_FALSE(Member(2));
    Run("hall:SetOnePlayerHeadWord(2, 'Hello', 1, true) hall:CreateOtherPlayer('Hero', 100, 2, 'Bob', Vector3(0, 0, 0), true, 100, false)");
    Run("hall:Release() hall:CreateOtherPlayer('Hero', 100, 2, 'Bob', Vector3(0, 0, 0), true, 100, false)");
    Destroy(hall.Get());
    Loop.Run(30);
    EXPECT_FALSE(SceneObject::FindComponent<PlayerMoveController>());
    EXPECT_EQ(Run("return tostring(LuaHelper.GetGuildSceneControl())"), "nil");
    BubbleInfo::PrefabDicClear();
    ExpectNothingLeft();
}

TEST_F(TappedSceneTest, TheHallHasTheSameStepInEachFrameOrTheSameSpeed) {
    Enter("Hall");
    const auto walk = [this](const std::string& usesFrameTime) {
        Run("hall.PlayerMoveSpeed = 5 hall.MoveIsUseTimeDelta = " + usesFrameTime +
            " hall:CreateOtherPlayer('Hero', 100, 1, 'Ada', Vector3.Zero, false, 100, true)");
        FinishLoads();
        Loop.Run();
        Input::SetAxis("Vertical", 1);
        Loop.Run(20);
        Input::SetAxis("Vertical", 0);
        return Place(Member(1)).z;
    };
    EXPECT_NEAR(walk("false"), 1.8, 0.01);
    EXPECT_NEAR(walk("true"), 5, 0.01) << "in a second";
}

TEST_F(TappedSceneTest, ThePlayerStandsAtHomeWithHisShadow) {
    const Ref<SceneObject> hall = Enter("Hall"), home = Enter("Home");
    const auto isCaster = [](const SceneObject* model) {
        return model->Layer() == Layers::Number("ShadowCaster") && !model->FindChild("Shadow")->IsActive();
    };
    Run("home:CreateHomePlayer('Egg', 100, 1, 'Ada', Vector3(9, 9, 9)) home:CreateHomePlayer('Hero', 100, 1, 'Ada', Vector3(9, 9, 9))");
    Run("home:SetCanHideObjShowState(false, true)");
    FinishLoads();
    Loop.Run(3);
    EXPECT_FALSE(SceneObject::Find("Egg(Clone)"));
    const DollControl* const player = SceneObject::FindComponent<PlayerMoveController>()->PlayerDoll();
    const Ref<SceneObject> model = player->ModelObj();
    EXPECT_FALSE(model->IsActive()) << "hidden before he was there";
    Run("home:SetCanHideObjShowState(true, true)");
    EXPECT_TRUE(model->IsActive());
    EXPECT_EQ(player->GetTransform().Position(), Vector3(3, 0, 0));
    EXPECT_TRUE(isCaster(model.Get()));
    EXPECT_FALSE(model->FindChild("Box")->IsActive());
    Destroy(hall.Get());
    Loop.Run();
    EXPECT_TRUE(isCaster(model.Get())) << "whatever becomes of the place he came from";
    ShadowProjector::RemoveAllShadowCasterList();
    EXPECT_FALSE(isCaster(model.Get()));
    Run("home:ResetModelShadowCaster()");
    EXPECT_TRUE(isCaster(model.Get()));

    Run("home:ReleaseObj() home:ReleaseObj() home:ResetModelShadowCaster() home:SetCanHideObjShowState(true, true)");
    Loop.Run();
    EXPECT_FALSE(SceneObject::FindComponent<PlayerMoveController>());
    Run("home:CreateHomePlayer('Hero', 100, 1, 'Ada', Vector3(0, 0, 0))");
    Destroy(home.Get());
    Loop.Run(3);
    ExpectNothingLeft();
}

// Scripts call functions of the hall and the home at random, also while models load. Once the player has left both, no
// character is left there.
TEST_F(TappedSceneTest, NobodyStaysBehindWhereverThePlayerGoes) {
    std::mt19937 random(FuzzSetting("OMNI_FUZZ_SEED", 5));
    const auto one = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
    const Ref<SceneObject> scenes[] = {Enter("Hall"), Enter("Home")};
    State->Globals().Set("one", Callback<int(int)>(one));
    Run(R"(
        local function any(...) return (select(1 + one(select('#', ...)), ...)) end
        local function place() return Vector3(one(50) - 25, one(3), one(50) - 25) end
        local function model() return any('Hero', 'Hero', 'Egg', 'Nobody') end
        local well = SceneObject.New('Well').Transform
        steps = {
            function() hall:CreateOtherPlayer(model(), any(50, 100), one(6), 'Ada', place(), one(2) == 0, 100, one(4) == 0) end,
            function() hall:CreateOtherPlayer(model(), any(50, 100), one(6), 'Ada', place(), one(2) == 0, 100, one(4) == 0) end,
            function() hall:RemoveOnePlayer(one(6)) end,
            function() hall:OnePlayerGoto(one(6), place()) end,
            function() hall:ModifyPlayerNickName(one(6), 'Ida') end,
            function() hall:SetOnePlayerHeadWord(one(6), 'Hello', one(3), one(2) == 0) end,
            function() hall:SetSceneObjPos(one(3), well) end,
            function() any(hall.RemoveAllPlayer, hall.Release, hall.ReleaseAll)(hall) end,
            function() home:CreateHomePlayer(model(), 100, 1, 'Ada', place()) end,
            function() home:CreateHomePlayer(model(), 100, 1, 'Ada', place()) end,
            function() any(home.ReleaseObj, home.ReleaseAll, home.ResetModelShadowCaster)(home) end,
            function() home:SetCanHideObjShowState(one(2) == 0, one(2) == 0) end,
        }
        hall.GetClickObjFun = function() steps[1 + one(#steps)]() end
        home.GetClickObjFun = hall.GetClickObjFun
    )");
    for (int step = FuzzSetting("OMNI_FUZZ_ROUNDS", 3000); step; --step)
        switch (one(12)) {
        case 0: scenes[one(2)]->SetActive(one(3)); break;
        case 1: FinishLoads(); break;
        case 2: Tap(); break;
        case 3: Loop.Run(one(30)); break;
        default: Run("steps[1 + one(#steps)]()");
        }
    for (const Ref<SceneObject>& scene : scenes)
        scene->SetActive(one(2));
    Run("hall:Release() home:ReleaseObj()");
    for (const Ref<SceneObject>& scene : scenes)
        scene->SetActive(false);
    FinishLoads();
    Loop.Run(30);
    for (const char* const model : {"Hero(Clone)", "Egg(Clone)"})
        EXPECT_FALSE(SceneObject::Find(model)) << "seen in the next place";
    EXPECT_FALSE(IsStepHeard());
    for (const Ref<SceneObject>& scene : scenes)
        Destroy(scene.Get());
    Loop.Run(30);
    EXPECT_FALSE(SceneObject::FindComponent<PlayerMoveController>());
    EXPECT_EQ(BubbleInfo::UICanvas_3D_Obj().GetTransform().ChildCount(), 0);
    EXPECT_TRUE(AudioManager::CameraModuleMode);
    EXPECT_THAT(ObjectTable::KeptDestroyed(), IsEmpty());
    EXPECT_THAT(Errors(), testing::Each(HasSubstr("no this prefab:nobody")));
}
