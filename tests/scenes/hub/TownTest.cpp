#include "client/actors/AnimType.h"
#include "client/actors/BubbleInfo.h"
#include "client/assets/pools/PoolModule.h"
#include "client/assets/pools/PoolRoots.h"
#include "client/audio/AudioManager.h"
#include "client/camera/paths/HeadLookCamera.h"
#include "client/camera/paths/HeadLookCameraConfigObj.h"
#include "client/scenes/hub/GameTownSceneControl.h"
#include "engine/device/Screen.h"
#include "engine/draw/Camera.h"
#include "engine/frame/Clock.h"
#include "engine/input/Input.h"
#include "engine/input/InputFeed.h"
#include "engine/model/Animator.h"
#include "engine/object/Class.h"
#include "engine/object/Layers.h"
#include "engine/object/Scenes.h"
#include "engine/pack/Resources.h"
#include "engine/physics/BoxCollider.h"
#include "tests/Fuzz.h"
#include "tests/scenes/hub/HubTest.h"

#include <functional>
#include <limits>
#include <random>

// A town with an arena, a market with a stall in it, and places for two people who live there. Told() returns what the
// town's callbacks have got since the last call.
class TownTest : public HubTest {
protected:
    static std::map<std::string, std::string> Files() {
        std::map<std::string, std::string> files = FilesOfBubbles();
        files["resources/Ui_Arrow_02.lua"] = "return Object 'Ui_Arrow_02'";
        files["resources/Lights.lua"] = R"(return AnimatorController {States = {
            {Name = "Default", Transitions = {{To = "Lit", If = {"Start"}}}}, {Name = "Lit", Transitions = {{To = "Default", If = {"Stop"}}}},
        }})";
        files["resources/Door.lua"] = R"(return AnimatorController {States = {
            {Name = "Default", Transitions = {{To = "DoorOpen", If = {"DoorOpen"}}}},
            {Name = "DoorOpen", Clip = "Flight", Transitions = {{To = "Default", If = {"DoorClose"}}}},
        }})";
        files["resources/Flight.lua"] = "return AnimationClip {Nodes = {{PositionY = {{0, 30}, {2, 20}}}}}";
        for (const std::string flight : {"Camera_02", "Camera_03"})
            files["resources/" + flight + ".lua"] =
                "return AnimatorController {States = {"
                "{Name = 'Default', Transitions = {{To = '" +
                flight +
                "', If = {'IsPlay'}}}},"
                "{Name = '" +
                flight + "', Clip = 'Flight', Transitions = {{To = 'Default', IfNot = {'IsPlay'}}}}}}";
        files["resources/Town.lua"] = R"(
            local function area(name, size, view, start, stop)
                view.m_HeadLookCameraType = "Area"
                return Object(name) {
                    LocalPosition = {-10, 0, 0}, BoxCollider {Size = {size, 4, size}, IsTrigger = true}, HeadLookCameraConfigObj {m_Config = view},
                    AreaEffectConfigObj {m_Configs = {{m_EffectAnimator = "Lantern of " .. name, m_StartDelayTime = start, m_StopDelayTime = stop}}},
                    Object("Lantern of " .. name) {Animator {Controller = "Lights"}},
                }
            end
            return {
                Object "Eye" {Camera {IsMain = true}, Animator {Controller = "Camera_02"}},
                Object "Town" {
                    HeadLookCamera, HeadLookCameraConfigObj {m_Config = {m_YawAngle = 0}},
                    GameTownSceneControl {
                        m_OwnHeroRoot = "Own", m_OtherHeroRoot = "Others", m_SceneObjsRoot = "Places", m_CabHideSceneRoot = {"Fountain"},
                        m_HomeDoorAnimator = "Door", m_CameraMoveAnimator = "Eye", m_RuntimeAnimatorController = "Camera_03",
                    },
                },
                Object "Own", Object "Others", Object "Fountain", Object "ShadowProjector" {Projector {Orthographic = true}, ShadowProjector},
                Object "Places" {
                    Object "PF_root" {Object "PF_Arena" {LocalPosition = {0, 0, 12}, BubbleInfo, HeadLookCameraConfigObj {m_Config = {
                        m_HeadLookCameraType = "Point", m_YawAngle = 45}}}, Object "PF_Born" {LocalPosition = {0, 0, -10}}},
                    Object "Npc_root" {Object "Npc_1" {LocalPosition = {5, 0, 0}, LocalScale = {2, 2, 2}}, Object "Npc_2147483647"},
                    Object "Other_root" {
                        Object "Other_Door" {Object "Town_Door" {Object "Door_Obstacle"}, Object "Door" {Animator {Controller = "Door"}}},
                        Object "Other_Born0" {LocalPosition = {0, 0, -17}}, Object "Other_BornPet" {LocalPosition = {-8, 0, -17}},
                    },
                },
                area("Market", 8, {m_Level = 1, m_YawAngle = 10}, 1, 0), area("Stall", 4, {m_Level = 3, m_YawAngle = 30}, 0, 1),
            }
        )";
        return files;
    }
    TownTest() : HubTest(Files()) {
        PoolModule::Instance().CreatePool(
            "Ui_Arrow_02", Resources::Load<SceneObject>("Ui_Arrow_02"), 0, false, PoolRoots::GetPSRoot(), nullptr);
        Scenes::LoadAdditive("Town");
        Loop.Run(2);
        Town = GameTownSceneControl::GetInst();
        Run(R"(
            town, told = LuaHelper.GetGameTownSceneControl(), {}
            local function tell(what)
                return function(self, value) told[#told + 1] = self.Who .. what .. (value.Name or ("%.0f, %.0f"):format(value.x, value.z)) end
            end
            town:SetClickObjCallbackLuaFunc({Who = "he "}, nil, nil, tell "is at ", tell "goes to ", nil)
            town:SetLoadModelOkFunc(function(id, kind) told[#told + 1] = id .. " is a " .. kind end)
            function happened()
                local all = table.concat(told, "; ")
                told = {}
                return all
            end
        )");
        EXPECT_THAT(Errors(), IsEmpty());
    }

    std::string Told() { return Run("return happened()"); }
    void Enter(const Vector3& place = {}) {
        Town->CreateOwnPlayer("Hero", 100, 7, "Ada", place, false, false, 100);
        Town->CameraAniState(true);
        Town->CameraAniState(false);
        FinishLoads();
        Loop.Run(2);
        Told();
    }
    float Yaw() {
        Loop.Run(400);
        return std::round(Town->GetHeadLookCameraYawAngle());
    }
    static bool IsLit(const char* lantern) { return SceneObject::Find(lantern)->GetComponent<Animator>()->CurrentState().IsName("Lit"); }
    static bool IsDoorOpen() { return SceneObject::Find("Door")->GetComponent<Animator>()->CurrentState().IsName("DoorOpen"); }
    bool IsPlayerSeen() const { return Town->GetOwnPlayerObj()->IsActive(); }
    static int Dolls() { return static_cast<int>(SceneObject::FindComponents(Class<DollControl>::Info()).size()); }

    Ref<GameTownSceneControl> Town;
};

TEST_F(TownTest, ScriptsSendThePlayerThroughTheTown) {
    EXPECT_EQ(Run("return town:OwnPlayerGoto(Vector3(0, 0, 5)), town:GetOwnPlayerPos()"), "False");
    Run("town.m_fSyncPosTime = 0.5 "
        "town:CreateOwnPlayer('Hero', 100, 7, 'Ada', Vector3(0, 0, 0), false, false, 100) town:CameraAniState(true) town:CameraAniState(false)");
    FinishLoads();
    EXPECT_EQ(Told(), "he goes to 0, 0; 7 is a 1");
    EXPECT_EQ(Run("local _, arena = town:GetSceneObj(SceneObjEnum.PF_Arena) town:CreateGroundEffect(arena.Transform.Position) "
                  "return town:OwnPlayerGotoObj(arena)"),
              "True");
    Loop.Run(5);
    EXPECT_TRUE(SceneObject::Find("Ui_Arrow_02(Clone)"));
    FramesUntil([&] { return Town->GetOwnPlayerPos().second.z > 10.5f; });
    Loop.Run(10);
    EXPECT_FALSE(SceneObject::Find("Ui_Arrow_02(Clone)"));
    EXPECT_EQ(Told(), "he goes to 0, 12; he is at PF_Arena");
    EXPECT_NEAR(Town->GetOwnPlayerPos().second.z, 11, 0.5);
    EXPECT_EQ(Yaw(), 45) << "it looks at the arena";
    EXPECT_EQ(Told(), "") << "what hasn't changed is no news";

    Run("town:SetSceneObjHeadLookCameraTarget(SceneObjEnum.PF_Arena, false) town:OwnPlayerGoto(Vector3(0, 0, 0))");
    Loop.Run(10);
    Run("town:StopOwnPlayerWalk()");
    const float z = Town->GetOwnPlayerPos().second.z;
    EXPECT_EQ(Yaw(), 0) << "back to him";
    EXPECT_NEAR(Town->GetOwnPlayerPos().second.z, z, 0.1);
    Run("local _, arena = town:GetSceneObj(SceneObjEnum.PF_Arena) town:OwnPlayerGotoObj(arena)");
    EXPECT_EQ(Yaw(), 0);
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(TownTest, AreasLightUpWhileThePlayerIsThere) {
    Enter({-7, 0, 0});
    Loop.Run(15);
    EXPECT_FALSE(IsLit("Lantern of Market")) << "yet";
    Loop.Run(10);
    EXPECT_TRUE(IsLit("Lantern of Market"));
    EXPECT_FALSE(IsLit("Lantern of Stall"));
    Town->OwnPlayerGoto({0, 0, 0});
    Loop.Run(40);
    EXPECT_FALSE(IsLit("Lantern of Market"));

    Town->OwnPlayerGoto({-7, 0, 0});
    Loop.Run(60);
    EXPECT_TRUE(IsLit("Lantern of Market"));
    Town->Release();
    Loop.Run(2);
    EXPECT_FALSE(IsLit("Lantern of Market")) << "he has left the town from there";
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(TownTest, AreasAreLitForWhoIsThereHoweverQuicklyHeTurnsRound) {
    Enter();
    const auto go = [&](float x, int frames) {
        Town->OwnPlayerGoto({x, 0, 0});
        Loop.Run(frames);
    };
    go(-8, 26);
    go(0, 60);
    EXPECT_FALSE(IsLit("Lantern of Market")) << "he was there for a moment only";
    go(-10, 60);
    EXPECT_TRUE(IsLit("Lantern of Stall"));
    go(0, 15);
    go(-10, 60);
    EXPECT_TRUE(IsLit("Lantern of Stall")) << "he was away for a moment only";
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(TownTest, TheHighestAreaInWhichThePlayerStandsSaysHowTheCameraLooks) {
    Enter();
    const auto go = [&](float x) {
        Town->OwnPlayerGoto({x, 0, 0});
        return Yaw();
    };
    EXPECT_EQ(go(-7), 10);
    EXPECT_EQ(go(-10), 30);
    SceneObject* const arena = SceneObject::Find("PF_Arena");
    arena->GetTransform().SetPosition({-12, 0, 0});
    Town->OwnPlayerGotoObj(*arena);
    EXPECT_EQ(Yaw(), 45);
    Town->ResetCameraTarget();
    EXPECT_EQ(Yaw(), 30);
    Town->ReCreateOwnPlayer("Egg", 100, 7, "Ada", false, false, 100);
    EXPECT_EQ(Yaw(), 30) << "while he changes his looks";
    EXPECT_EQ(go(-6.5f), 10);
    EXPECT_EQ(go(0), 0);
    EXPECT_EQ(go(-10), 30);
    Town->Release();
    Enter();
    EXPECT_EQ(Yaw(), 0) << "who left from there has left it";
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(TownTest, AnAreaSaysHowFarAwayTheCameraIsWhileThePlayerIsThere) {
    Enter();
    const auto distanceAt = [&](float x) {
        Town->OwnPlayerGoto({x, 0, 0});
        Loop.Run(400);
        return Distance(Camera::Main()->GetTransform().Position(), Town->GetOwnPlayerPos().second);
    };
    const float usual = distanceAt(5);
    SceneObject::Find("Market")->GetComponent<HeadLookCameraConfigObj>()->m_Config->CurvePoints = {
        {0, 0, 0}, {0, 3, 4}, {0, -3, -38}, {0, 0, 2}, {0, 0, -60}, {0, -2, 0}};
    EXPECT_GT(distanceAt(-7), usual * 1.5f);
    EXPECT_NEAR(distanceAt(5), usual, 0.1f);
}

TEST_F(TownTest, AnAreaThatIsClosedIsLeftByThePlayerWhoStandsInIt) {
    Enter();
    Town->OwnPlayerGoto({-10, 0, 0});
    SceneObject* const stall = SceneObject::Find("Stall");
    for (const bool isClosed : {false, true, false}) {
        stall->SetActive(!isClosed);
        EXPECT_EQ(Yaw(), isClosed ? 10 : 30);
    }
    EXPECT_TRUE(IsLit("Lantern of Stall"));
    DestroyNow(stall->GetComponent<BoxCollider>());
    EXPECT_EQ(Yaw(), 10);
    EXPECT_FALSE(IsLit("Lantern of Stall"));
    SceneObject::Find("Lantern of Market")->SetParent(nullptr);
    EXPECT_TRUE(IsLit("Lantern of Market"));
    Destroy(SceneObject::Find("Market"));
    EXPECT_EQ(Yaw(), 0);
    EXPECT_FALSE(IsLit("Lantern of Market"));
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(TownTest, PetsStayBehindTheirOwners) {
    Town->CreatePet("Egg", 100, 8, {}, false);
    EXPECT_FALSE(Town->GetPetPos(8).first) << "of nobody";
    FinishLoads();
    Town->RemoveOnePet(8);
    Loop.Run();
    EXPECT_EQ(Dolls(), 0);
    Told();
    Town->CreatePet("Egg", 100, 8, {}, false);
    Town->CreateOtherPlayer("Hero", 100, 8, "Ben", {4, 0, 4}, false, false, 100);
    Town->CreatePet("Egg", 100, 8, {4, 0, 4}, false);
    FinishLoads();
    Loop.Run(2);
    EXPECT_EQ(Told(), "8 is a 3; 8 is a 2");
    EXPECT_EQ(Dolls(), 2);
    EXPECT_NEAR(Town->GetPetObj(8)->GetTransform().LocalScale().x, 1.4, 1e-5);
    const auto distance = [&] { return Distance(Town->GetPetPos(8).second, Town->GetOnePlayerPos(8).second); };
    EXPECT_NEAR(distance(), 3, 1);
    ASSERT_TRUE(Town->OnePlayerGoto(8, {-5, 0, -15}));
    Loop.Run(100);
    EXPECT_NEAR(distance(), 3, 1);
    EXPECT_LT(Town->GetPetPos(8).second.z, -8);

    // The owner gets another model, and the pet still follows.
    Town->CreateOtherPlayer("Egg", 100, 8, "Ben", Town->GetOnePlayerPos(8).second, true, false, 100);
    FinishLoads();
    Loop.Run(2);
    ASSERT_TRUE(Town->OnePlayerGoto(8, {0, 0, 10}));
    Loop.Run(100);
    EXPECT_GT(Town->GetPetPos(8).second.z, 3);
    Town->RemoveOnePlayer(8, true);
    Loop.Run(2);
    EXPECT_EQ(Dolls(), 0);

    const Vector3 forward(0, 0, 1);
    for (int i = 0; i < 100; ++i)
        EXPECT_LT(Town->RandomPetPoint({}, forward).z, 1);
    EXPECT_EQ(Run("return GameTownSceneControl.RandomPoint(Vector3(0, 99, 0))"), "False");
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(TownTest, WhoWandersGoesWhereThereIsSomethingToDo) {
    Town->CreateOtherPlayer("Hero", 100, 8, "Ben", {0, 0, -15}, false, true, 100);
    FinishLoads();
    const auto isAtArena = [&] { return Distance(Town->GetOnePlayerPos(8).second, {0, 0, 12}) < 8; };
    for (int i = 0; i < 10000 && !isAtArena(); ++i)
        Loop.Run();
    EXPECT_TRUE(isAtArena());
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(TownTest, BehindAScreenNobodyIsSeen) {
    Enter();
    Town->CreateNPC("Hero", 100, 1, "", 100);
    FinishLoads();
    const auto isSeen = [](SceneObject* doll) { return doll->GetComponent<DollControl>()->ModelObj()->IsActive(); };
    SceneObject* const npc = SceneObject::Find("Npc_1_doll");
    EXPECT_EQ(npc->GetTransform().Position(), Vector3(5, 0, 0));
    Town->SetCanHideObjShowState(false, false, false);
    EXPECT_FALSE(SceneObject::Find("Fountain"));
    EXPECT_FALSE(isSeen(npc));
    EXPECT_FALSE(isSeen(Town->OwnPlayerObj()));
    EXPECT_FALSE(BubbleInfo::UICanvas_3D_Obj().IsActive());
    EXPECT_FALSE(Town->CanClick);
    Town->CreatePet("Egg", 100, 7, {}, false);
    Town->ReCreateOwnPlayer("Hero", 100, 7, "Ada", false, false, 100);
    FinishLoads();
    EXPECT_FALSE(isSeen(Town->GetPetObj(7)));
    EXPECT_TRUE(isSeen(Town->OwnPlayerObj())) << "whom the screen may show";
    Town->SetCanHideObjShowState(true, false, true);
    EXPECT_TRUE(SceneObject::Find("Fountain"));
    EXPECT_TRUE(isSeen(npc));
    EXPECT_TRUE(isSeen(Town->GetPetObj(7)));
    Town->SetNpcShowState(1, false);
    EXPECT_FALSE(isSeen(npc));

    Town->ReCreateOwnPlayer("Hero", 100, 7, "Ada", true, false, 100);
    FinishLoads();
    Town->SetCanHideObjShowState(false, false, false);
    Town->SetCanHideObjShowState(true, false, true);
    EXPECT_FALSE(isSeen(Town->OwnPlayerObj())) << "he wasn't before, either";
    EXPECT_FALSE(isSeen(npc));
    Town->SetAllDollShowState(true);
    EXPECT_TRUE(isSeen(Town->OwnPlayerObj()));
    EXPECT_TRUE(isSeen(npc));

    // The town is left while a screen hides it. The next time, everything is seen again.
    Town->SetCanHideObjShowState(false, false, false);
    Town->Release();
    Town->CreateOtherPlayer("Hero", 100, 8, "Ben", {}, false, false, 100);
    FinishLoads();
    EXPECT_TRUE(isSeen(SceneObject::Find("OtherPlayer_8_doll")));
    EXPECT_TRUE(SceneObject::Find("Fountain"));
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(TownTest, ThePlayerAndHisPetCastShadowsIfTheyAreTo) {
    Town->CreatePet("Egg", 100, 7, {}, true);
    Town->CreateOwnPlayer("Hero", 100, 7, "Ada", {}, false, false, 100);
    Town->CreatePet("Egg", 100, 7, {}, true);
    Town->CreateOtherPlayer("Hero", 100, 8, "Ben", {}, false, false, 100);
    FinishLoads();
    Loop.Run(2);
    const auto castsShadow = [](const char* doll) {
        return SceneObject::Find(doll)->GetComponent<DollControl>()->ModelObj()->Layer() == Layers::Number("ShadowCaster");
    };
    Town->ResetModelShadowCaster();
    EXPECT_TRUE(castsShadow("Pet_7_doll"));
    EXPECT_FALSE(castsShadow("OwnPlayer_doll"));
    Town->ReCreateOwnPlayer("Hero", 100, 7, "Ada", false, true, 100);
    FinishLoads();
    Loop.Run(2);
    Town->ResetModelShadowCaster();
    EXPECT_TRUE(castsShadow("OwnPlayer_doll"));
    EXPECT_FALSE(castsShadow("OtherPlayer_8_doll"));
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(TownTest, WhoLivesThereDoesWhatScriptsSayOnce) {
    Town->CreateNPC("Hero", 100, 1, "Cleo", 100);
    Town->CreateNPC("Hero", 100, 9, "Nobody", 100);  // has no place
    Town->CreateNPC("Hero", 100, std::numeric_limits<int>::max(), "Last", 100);
    Town->LetNPCPlayAni(1, AnimType::WALK);  // ignored: the model still loads
    FinishLoads();
    Loop.Run(5);
    EXPECT_EQ(Dolls(), 2);
    const auto* const npc = SceneObject::Find("Npc_1_doll")->GetComponent<DollControl>();
    EXPECT_FALSE(LooksLikeRunning(npc));
    Town->LetNPCPlayAni(1, AnimType::WALK);  // lasts a second
    Loop.Run(14);
    EXPECT_TRUE(LooksLikeRunning(npc));
    Town->LetNPCPlayAni(1, AnimType::WALK);
    Loop.Run(14);
    EXPECT_TRUE(LooksLikeRunning(npc)) << "again for as long";
    Loop.Run(14);
    EXPECT_FALSE(LooksLikeRunning(npc));
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(TownTest, PlacesHaveTheirNames) {
    EXPECT_EQ(Run("local found, place = town:ChangeGameObjectNameToSceneObjEnum('PF_Arena') "
                  "return tostring(found) .. place .. tostring(place == SceneObjEnum.PF_Arena)"),
              "true4true");
    for (const char* const name : {"None", "SceneFuncObj_Num", "pf_arena", ""})
        EXPECT_FALSE(Town->ChangeGameObjectNameToSceneObjEnum(name).first) << name;
    EXPECT_EQ(Town->GetSceneObjPos(SceneObjEnum::PF_Arena), std::pair(true, Vector3(0, 0, 12)));
    EXPECT_EQ(Town->GetSceneObjPos(SceneObjEnum::PF_Home), std::pair(false, Vector3()));
    EXPECT_TRUE(Town->GetSceneBubbleInfo(SceneObjEnum::PF_Arena).first);
    EXPECT_FALSE(Town->GetSceneBubbleInfo(SceneObjEnum::Npc_1).first);
    Town->SetHomeDoorObstacleState(false);
    EXPECT_FALSE(SceneObject::Find("Door_Obstacle"));
}

// A camera that stands still looks down on the town, with z up the screen. Here, Told() returns what callbacks get for taps, and no
// longer where the player goes.
class TappedTownTest : public TownTest {
protected:
    TappedTownTest() {
        Enter();
        Town->CameraAniState(true);
        Transform& eye = Camera::Main()->GetTransform();
        eye.SetPosition({0, 30, 0});
        eye.SetLocalEulerAngles({90, 0, 0});
        Run(R"(
            local function tell(what)
                return function(self, ...)
                    local kind, object, id = ...
                    if select("#", ...) == 4 then kind, _, object, id = ... end
                    told[#told + 1] = kind and what .. kind .. " " .. object.Name .. " " .. id or what
                end
            end
            town:SetClickObjCallbackLuaFunc({}, tell "", tell "end", nil, nil, tell "later ")
        )");
        Loop.Run(5);
    }
    // Taps with a finger that trembles, perhaps with another finger in the same frame, and returns what the callbacks have got.
    std::string Tap(const Vector3& place, float tremble = 3, bool withAnother = false) {
        const Vector3 seen = Town->WorldToScreenPoint(place);
        const Vector2 at(seen.x, seen.y);
        Loop.Run(5);
        InputFeed::FingerDown(0, at);
        if (withAnother)
            InputFeed::FingerDown(1, at + Vector2(50, 0));
        Loop.Run();
        InputFeed::FingerMove(0, at + Vector2(tremble, 0));
        Loop.Run();
        InputFeed::FingerMove(0, at);
        Loop.Run();
        InputFeed::FingerUp(0);
        if (withAnother)
            InputFeed::FingerUp(1);
        Loop.Run(2);
        return Told();
    }
};

TEST_F(TappedTownTest, TapsTellAllThatLiesUnderTheFinger) {
    const Vector3 ground(0, 0, -5);
    EXPECT_EQ(Tap(ground), "") << "scripts haven't said yet how fingers tremble";
    Run("town:SetPanCheckMoveValue(10, 0.5)");
    EXPECT_EQ(Tap(ground), "1 Floor -3; end");
    EXPECT_EQ(Tap(ground, 3, true), "1 Floor -3; end") << "once for two fingers";
    EXPECT_EQ(Tap(ground, 20), "") << "a drag";

    SceneObject* const arena = SceneObject::Find("PF_Arena");
    arena->AddComponent<BoxCollider>();
    HeadLookCameraConfig& view = *arena->GetComponent<HeadLookCameraConfigObj>()->m_Config;
    view.m_ActionTimeDelay = -1;
    EXPECT_EQ(Tap({0, 0, 12}), "2 PF_Arena 4; 1 Floor -3; end");
    view.m_ActionTimeDelay = 0;
    EXPECT_EQ(Tap({0, 0, 12}), "2 PF_Arena 4; 1 Floor -3; end; later 2 PF_Arena 4");
    arena->SetName("Elsewhere");
    arena->SetTag("Block_01");
    EXPECT_EQ(Tap({0, 0, 12}), "1 Floor -3; end");
    arena->SetTag("");
    EXPECT_EQ(Tap({0, 0, 12}), "2 Elsewhere -1; 1 Floor -3; end; later 2 Elsewhere -1");

    SceneObject::Find("Floor")->SetLayer(Layers::Number("Character"));
    EXPECT_EQ(Tap(ground), "end");
    EXPECT_EQ(Tap({100, 0, 0}), "") << "nothing there";
    Run("town.CanClick = false");
    EXPECT_EQ(Tap(ground), "");
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(TappedTownTest, TapsTellWhoSomebodyIs) {
    Run("town:SetPanCheckMoveValue(10, 0.5)");
    SceneObject::Find("Floor")->SetLayer(Layers::Number("Character"));
    const auto add = [](const char* name, float x) {
        SceneObject* const doll = SceneObject::Create(name);
        doll->AddComponent<DollControl>();
        doll->AddComponent<BoxCollider>();
        doll->GetTransform().SetPosition({x, 3, -5});
    };
    const std::pair<const char*, const char*> people[] = {
        {"OwnPlayer_doll", "4 OwnPlayer_doll -2; end"},
        {"Pet_7_doll", "5 Pet_7_doll 7; end"},
        {"OtherPlayer_7_doll", "6 OtherPlayer_7_doll 7; end"},
        {"Pet_8_doll", "7 Pet_8_doll 8; end"},
        {"Npc_3_doll", "0 Npc_3_doll 3; end"},
        {"Pet_x_doll", "4 Pet_x_doll -2; end"},
    };
    float x = -6;
    for (const auto& [name, told] : people) {
        add(name, x);
        EXPECT_EQ(Tap({x, 3, -5}), told);
        x += 2;
    }
}

TEST_F(TappedTownTest, ADragOnTheRightMovesTheCameraNearer) {
    const auto drag = [&](float x, bool isLifted = true, float y = 0.15f) {
        const float before = HeadLookCamera::Patch_DistancePect;
        Vector2 at(x * static_cast<float>(Screen::Width()), y * static_cast<float>(Screen::Height()));
        Loop.Run(5);
        InputFeed::FingerDown(0, at);
        Loop.Run();
        for (int i = 0; i < 5; ++i) {
            InputFeed::FingerMove(0, at += {0, 30});
            Loop.Run();
        }
        if (isLifted)
            InputFeed::FingerUp(0);
        Loop.Run();
        return HeadLookCamera::Patch_DistancePect - before;
    };
    Town->ChangeCameraDistanceByOffset(1e6f);
    EXPECT_LT(drag(0.7f), 0);
    EXPECT_EQ(drag(0.3f), 0) << "the joystick is there";
    Town->CanClick = false;
    EXPECT_EQ(drag(0.7f), 0);
    Town->CanClick = true;

    // The phone is unfolded.
    Screen::Resize(Screen::Width(), Screen::Width());
    EXPECT_LT(drag(0.7f, true, 0.8f), 0);

    // While a thumb leads the player, the other hand taps and drags as ever.
    InputFeed::FingerDown(5, {100, 100});
    Loop.Run();
    InputFeed::FingerMove(5, {100, 150});
    EXPECT_LT(drag(0.7f), 0);
    InputFeed::FingerMove(5, {130, 150});
    EXPECT_EQ(Tap({0, 0, -5}, 0), "1 Floor -3; end");
    InputFeed::FingerUp(5);

    // The player leaves the town while a finger still drags there.
    drag(0.7f, false);
    Town->GetSceneObject().SetActive(false);
    InputFeed::FingerUp(0);
    Loop.Run();
    Town->GetSceneObject().SetActive(true);
    EXPECT_EQ(Tap({0, 0, -5}, 0), "1 Floor -3; end");
}

TEST_F(TownTest, ThePlayerComesOutOfHisHomeWhileTheCameraFlies) {
    Enter();
    Town->EnterTownWithNoAni();  // an earlier visit
    Town->Release();
    Town->CreateOwnPlayer("Hero", 100, 7, "Ada", {}, false, false, 100);
    Town->CreatePet("Egg", 100, 7, {}, false);
    Run("town:EnterTownWithFirstEnterTownAni(function() told[#told + 1] = 'never' end) "
        "town:EnterTownWithFirstEnterTownAni(function() told[#told + 1] = 'landed' end)");
    FinishLoads();
    EXPECT_FALSE(IsPlayerSeen()) << "also when his model comes later";
    EXPECT_FALSE(Town->CanClick);
    EXPECT_FALSE(IsDoorOpen());
    EXPECT_GT(Camera::Main()->GetTransform().Position().y, 20);
    FramesUntil(IsDoorOpen);
    EXPECT_FALSE(IsPlayerSeen());
    EXPECT_FALSE(SceneObject::Find("Door_Obstacle"));
    Told();
    FramesUntil([&] { return IsPlayerSeen(); });
    EXPECT_NEAR(Town->GetOwnPlayerPos().second.z, -17, 1);
    EXPECT_TRUE(Town->CanClick);
    EXPECT_EQ(Told(), "");
    Loop.Run(30);
    EXPECT_THAT(Told(), HasSubstr("landed"));
    EXPECT_NEAR(Town->GetOwnPlayerPos().second.z, -11, 0.6);
    Loop.Run(100);
    EXPECT_LT(Distance(Town->GetOwnPetPos().second, Town->GetOwnPlayerPos().second), 4);
    EXPECT_LT(Camera::Main()->GetTransform().Position().y, 20) << "follows him";
    EXPECT_TRUE(Town->OwnPlayerObj()->GetComponent<PlayerMoveController>()->IsJoyStickMode);
    EXPECT_TRUE(SceneObject::Find("Door_Obstacle"));
    EXPECT_TRUE(IsDoorOpen());
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(TownTest, ThePlayerGoesHomeAndItsDoorCloses) {
    Enter();
    Town->CreatePet("Egg", 100, 7, {}, false);
    FinishLoads();
    Town->EnterTownWithNoAni();
    Loop.Run(60);
    EXPECT_TRUE(IsDoorOpen());
    Run("town:SetHomeDoorObstacleState(false) town:TryPlayGoHome(2, function() told[#told + 1] = 'home' end)");
    EXPECT_FALSE(Town->CanClick);
    EXPECT_NEAR(Town->GetOwnPlayerPos().second.z, -10, 1);
    Loop.Run(38);
    EXPECT_TRUE(IsPlayerSeen());
    EXPECT_NEAR(Town->GetOwnPlayerPos().second.z, -17, 0.1);
    EXPECT_THAT(Told(), Not(HasSubstr("home")));
    Loop.Run(5);
    EXPECT_THAT(Told(), HasSubstr("home"));
    EXPECT_FALSE(IsPlayerSeen());
    EXPECT_FALSE(IsDoorOpen());
    Loop.Run(60);
    EXPECT_FALSE(IsDoorOpen());
    EXPECT_LT(Distance(Town->GetOwnPetPos().second, {-8, 0, -17}), 4);
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(TownTest, WhoLeavesAtAnyMomentCanComeOutOfTheDoorAgain) {
    for (int frames = 0; frames < 130; frames += 9) {
        SCOPED_TRACE(frames);
        for (const bool isLast : {false, true}) {
            Town->CreateOwnPlayer("Hero", 100, 7, "Ada", {}, false, false, 100);
            FinishLoads();
            Run("town:EnterTownWithFirstEnterTownAni(function() told[#told + 1] = 'landed' end)");
            Loop.Run(isLast ? 150 : frames);
            if (!isLast && frames % 2)
                Town->TryPlayGoHome(0, {});
            if (isLast) {
                EXPECT_THAT(Told(), HasSubstr("landed"));
                EXPECT_TRUE(IsPlayerSeen());
                EXPECT_TRUE(IsDoorOpen());
                EXPECT_NEAR(Town->GetOwnPlayerPos().second.z, -11, 0.6);
            }
            Town->Release();
            Told();
            EXPECT_TRUE(SceneObject::Find("Door_Obstacle"));
        }
    }
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(TownTest, OfTwoWaysThroughTheDoorOnlyTheLaterOneCounts) {
    for (const std::string later : {"EnterTownWithNoAni()", "EnterTownWithLeaveHomeAni(function() told[#told + 1] = 'later' end)",
                                    "TryPlayGoHome(1.5, function() told[#told + 1] = 'later' end)"})
        for (int frames = 1; frames < 110; frames += 12) {
            SCOPED_TRACE(later + " after " + std::to_string(frames));
            Town->CreateOwnPlayer("Hero", 100, 7, "Ada", {0, 0, -17}, false, false, 100);
            FinishLoads();
            Run("town:EnterTownWithFirstEnterTownAni(function() told[#told + 1] = 'sooner' end)");
            Loop.Run(frames);
            Told();
            Run("town:SetHomeDoorObstacleState(false) town:" + later);
            Loop.Run(25);
            const bool goesHome = later.starts_with("Try"), flies = !later.ends_with("()");
            EXPECT_EQ(IsPlayerSeen(), true);
            Loop.Run(125);
            const std::string told = Told();
            EXPECT_THAT(told, Not(HasSubstr("sooner")));
            EXPECT_EQ(told.find("later") != told.npos, flies);
            EXPECT_EQ(IsPlayerSeen(), !goesHome);
            EXPECT_EQ(Town->CanClick, !goesHome);
            if (!goesHome) {
                EXPECT_TRUE(SceneObject::Find("Door_Obstacle"));
                EXPECT_NEAR(Town->GetOwnPlayerPos().second.z, -10, 1.6);
                EXPECT_LT(Distance(Camera::Main()->GetTransform().Position(), Town->GetOwnPlayerPos().second), 20);
            }
            Town->Release();
        }
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(TownTest, WhoComesToAnotherPlaceInMidFlightIsThere) {
    Enter({0, 0, -17});
    Town->EnterTownWithLeaveHomeAni({});
    Loop.Run(10);
    Enter({3, 0, 5});
    Town->EnterTownWithNoAni();
    Loop.Run(100);
    EXPECT_NEAR(Distance(Town->GetOwnPlayerPos().second, {3, 0, 5}), 0, 0.1);
    EXPECT_TRUE(SceneObject::Find("Door_Obstacle"));
}

TEST_F(TownTest, WhoChangesHisLooksGoesOn) {
    Enter();
    Run("local _, arena = town:GetSceneObj(SceneObjEnum.PF_Arena) town:OwnPlayerGotoObj(arena) town:CreateGroundEffect(Vector3(0, 0, 12))");
    Loop.Run(5);
    Town->ReCreateOwnPlayer("Egg", 100, 7, "Ada", false, false, 100);
    EXPECT_TRUE(SceneObject::Find("Ui_Arrow_02(Clone)"));
    FinishLoads();
    Loop.Run(60);
    EXPECT_NEAR(Town->GetOwnPlayerPos().second.z, 11, 0.5);
    EXPECT_THAT(Told(), HasSubstr("he is at PF_Arena"));
    EXPECT_FALSE(SceneObject::Find("Ui_Arrow_02(Clone)"));

    Town->SetCanUseJoyStick(true);
    Input::SetAxis("Horizontal", 1);
    Loop.Run(5);
    Town->ReCreateOwnPlayer("Hero", 100, 7, "Ada", false, false, 100);
    const float x = Town->GetOwnPlayerPos().second.x;
    FinishLoads();
    Loop.Run(5);
    EXPECT_GT(Town->GetOwnPlayerPos().second.x, x + 1);
    Input::SetAxis("Horizontal", 0);

    Run("town:OwnPlayerGoto(Vector3(0, 0, 0)) town:CreateGroundEffect(Vector3(0, 0, 0)) town:RemoveOnePlayer(7, true)");
    EXPECT_FALSE(SceneObject::Find("Ui_Arrow_02(Clone)")) << "nobody comes";
    EXPECT_THAT(Errors(), IsEmpty());
}

// The town's functions are called at random. When the player leaves, no character stays, and the player can return.
TEST_F(TownTest, NobodyStaysWhenTheTownIsLeft) {
    std::mt19937 random(FuzzSetting("OMNI_FUZZ_SEED", 5));
    const auto one = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
    const auto place = [&] { return Vector3(static_cast<float>(one(50) - 25), 0, static_cast<float>(one(50) - 25)); };
    const auto model = [&] { return one(3) ? "Hero" : "Egg"; };
    for (int step = FuzzSetting("OMNI_FUZZ_ROUNDS", 3000); step; --step) {
        const int id = one(5);
        switch (one(22)) {
        case 0: Town->CreateOwnPlayer(model(), 100, 0, "Ada", place(), one(2), one(2), 100); break;
        case 1: Town->ReCreateOwnPlayer(model(), 100, 0, "Ada", one(2), one(2), 100); break;
        case 2:
        case 3: Town->CreateOtherPlayer(model(), 100, 1 + id, "Ben", place(), one(2), one(2), 100); break;
        case 4:
        case 5: Town->CreatePet(model(), 100, id, place(), one(2)); break;
        case 6: Town->ReCreatePet(model(), 100, id, one(2)); break;
        case 7: Town->RemoveOnePlayer(id, one(2)); break;
        case 8: Town->CreateNPC(model(), 100, 1, one(2) ? "Cleo" : "", 100); break;
        case 9: Town->LetNPCPlayAni(1, one(2) ? AnimType::WIN1 : AnimType::SPE_IDLE); break;
        case 10: one(2) ? Town->RemoveOneNpc(1) : Town->SetOneNPCHeadWord(1, "Hello", 1, true); break;
        case 11: Town->OnePlayerGoto(id, place()); break;
        case 12: Town->CreateGroundEffect(place()); break;
        case 13: Town->SetCanHideObjShowState(one(2), one(2), true); break;
        case 14: Town->ResetModelShadowCaster(); break;
        case 15: Town->GetSceneObject().SetActive(one(4)); break;
        case 16: one(2) ? Town->TryPlayGoHome(static_cast<float>(one(3)), {}) : Town->EnterTownWithNoAni(); break;
        case 17: one(2) ? Town->EnterTownWithFirstEnterTownAni({}) : Town->EnterTownWithLeaveHomeAni({}); break;
        default: one(3) ? Loop.Run(one(10)) : FinishLoads();
        }
        if (one(100) == 0) {
            Town->Release();
            Town->GetSceneObject().SetActive(true);
            EXPECT_FALSE(Town->GetOwnPlayerPos().first);
            EXPECT_TRUE(AudioManager::CameraModuleMode);
            if (one(2)) {
                FinishLoads();
                Loop.Run(2);
                ASSERT_EQ(Dolls(), 0) << step;
            }
        }
    }
    Destroy(&Town->GetSceneObject());
    Loop.Run(30);
    EXPECT_EQ(Dolls(), 0);
    EXPECT_FALSE(SceneObject::Find("Hero(Clone)"));
    EXPECT_FALSE(SceneObject::Find("Ui_Arrow_02(Clone)"));
    EXPECT_TRUE(AudioManager::CameraModuleMode);
    EXPECT_THAT(ObjectTable::KeptDestroyed(), IsEmpty());
    EXPECT_THAT(Errors(), IsEmpty());
}

// The player is sent home and out of the door, gets other models, and the game is paused, all at random and also in
// callbacks. In the end, the player can walk, and the camera and the areas know where the player is.
TEST_F(TownTest, WhateverHappensThePlayerCanWalkOn) {
    Run("EventManager = {OnGlobalEvent = function() town:ResetCameraTarget() end}");
    std::mt19937 random(FuzzSetting("OMNI_FUZZ_SEED", 5));
    const auto one = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
    const auto place = [&] { return Vector3(static_cast<float>(one(24) - 15), 0, static_cast<float>(one(30) - 15)); };
    const auto model = [&] { return one(3) ? "Hero" : "Egg"; };
    const auto come = [&] {
        Town->CreateOwnPlayer(model(), 100, 7, "Ada", place(), one(2), one(2), 100);
        Town->CreatePet("Egg", 100, 7, place(), true);
        Town->EnterTownWithNoAni();
    };
    bool isCalm = true;  // false: callbacks act, too
    std::string steps;
    const std::function<void(int)> act = [&](int step) {
        steps += " " + std::to_string(step);
        const Callback<void()> then = [&] { isCalm ? void() : act(one(11)); };
        switch (step) {
        case 0: Town->ReCreateOwnPlayer(model(), 100, 7, "Ada", false, one(2), 100); break;
        case 1: Town->ReCreatePet(model(), 100, 7, one(2)); break;
        case 2:
            Town->SetOwnPlayerTargetObj(nullptr);
            Town->OwnPlayerGoto(place());
            break;
        case 3: Town->OwnPlayerGotoObj(*SceneObject::Find("PF_Arena")); break;
        case 4: Town->StopOwnPlayerWalk(); break;
        case 5: Town->SetCanHideObjShowState(one(2), one(2), true); break;
        case 6: Town->EnterTownWithNoAni(); break;
        case 7: one(2) ? Town->EnterTownWithFirstEnterTownAni(then) : Town->EnterTownWithLeaveHomeAni(then); break;
        case 8: Clock::SetTimeScale(static_cast<float>(one(2))); break;
        case 9: Town->SetCanUseJoyStick(one(2)); break;
        case 10: Input::SetAxis("Horizontal", static_cast<float>(one(3) - 1)); break;
        case 11:
            Town->GetSceneObject().SetActive(false);
            Loop.Run(one(3));
            Town->GetSceneObject().SetActive(true);
            break;
        case 12:
            Town->TryPlayGoHome(static_cast<float>(one(2)), {});
            Loop.Run(one(40));
            Town->SetHomeDoorObstacleState(true);
            come();
            break;
        default: one(3) ? Loop.Run(one(60)) : FinishLoads();
        }
    };
    const auto answer = [&] {
        if (!isCalm && one(3) == 0)
            act(one(11));
    };
    Town->SetLoadModelOkFunc([&](int, LoadModelType) { answer(); });
    State->Globals().Set("answer", Callback<void()>(answer));
    Run("town:SetClickObjCallbackLuaFunc({}, nil, nil, answer, answer, nil)");
    for (int round = FuzzSetting("OMNI_FUZZ_ROUNDS", 80); round; --round) {
        come();
        steps = "in round " + std::to_string(round) + ":";
        isCalm = false;
        for (int i = one(12); i > 0; --i)
            act(one(16));
        isCalm = true;
        SCOPED_TRACE(steps);
        Clock::SetTimeScale(1);
        Input::SetAxis("Horizontal", 0);
        Town->SetCanHideObjShowState(true, false, true);
        FinishLoads();
        Loop.Run(300);

        // Both areas are squares around the same place. On their edges, anything goes.
        const Vector3 from = Town->GetOwnPlayerPos().second;
        const float fromStall = std::max(std::abs(from.x + 10), std::abs(from.z));
        const bool isAtStall = fromStall < 2.2f, isAtMarket = fromStall < 4.2f;
        if (std::abs(fromStall - 2.5f) > 0.3f && std::abs(fromStall - 4.5f) > 0.3f) {
            EXPECT_EQ(IsLit("Lantern of Stall"), isAtStall);
            EXPECT_EQ(IsLit("Lantern of Market"), isAtMarket);
            if (Distance(from, {0, 0, 12}) > 2)
                EXPECT_NEAR(Town->GetHeadLookCameraYawAngle(), isAtStall ? 30 : isAtMarket ? 10 : 0, 1);
        }

        const Vector3 goal(0, 0, from.z > 0 ? -5 : 7);
        Town->SetOwnPlayerTargetObj(nullptr);
        Town->OwnPlayerGoto(goal);
        Loop.Run(100);
        const Vector3 place = Town->GetOwnPlayerPos().second;
        EXPECT_LT(Distance(place, goal), 1.7f);
        EXPECT_LT(Distance(place, Town->GetOwnPetPos().second), 4.5f);
        EXPECT_LT(Distance(place, Camera::Main()->GetTransform().Position()), 25);
        EXPECT_TRUE(IsPlayerSeen());
        EXPECT_TRUE(SceneObject::Find("Door_Obstacle"));
        EXPECT_FALSE(IsLit("Lantern of Market") || IsLit("Lantern of Stall"));
        ASSERT_FALSE(HasFailure());
        Town->Release();
    }
    EXPECT_THAT(Errors(), IsEmpty());
}
