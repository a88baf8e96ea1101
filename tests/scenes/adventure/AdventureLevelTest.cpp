/*
 * Runs an AdventureLevelCtrl in a small scene and checks what its scripts would notice: where
 * characters stand, which callbacks come and in which order, and what the cameras show. The tests
 * call the level mostly through Lua, let the loop run some frames, then compare the text from
 * Told(), the number of DollControl objects and the positions. The callbacks write into one Lua
 * list that Told() empties, so a comparison covers only what came since the last one. A model
 * loaded for the first time isn't there at once, which is why FinishLoads stands between a request
 * and the checks. The last test mixes the level's functions at random and then checks that nothing
 * is left.
 */
#include "client/assets/pools/PoolModule.h"
#include "client/assets/pools/PoolRoots.h"
#include "client/audio/AudioManager.h"
#include "client/scenes/adventure/AdventureLevelCtrl.h"
#include "engine/device/Screen.h"
#include "engine/draw/Camera.h"
#include "engine/frame/Clock.h"
#include "engine/input/Input.h"
#include "engine/input/InputFeed.h"
#include "engine/object/Class.h"
#include "engine/object/Layers.h"
#include "engine/object/Scenes.h"
#include "engine/pack/Resources.h"
#include "tests/Fuzz.h"
#include "tests/scenes/hub/HubTest.h"

#include <random>

// A level from x = -20 to 10, with an area around x = -10 whose front is on its west side, towards -x. Told() returns
// what the level's callbacks have got since the last call.
class AdventureLevelTest : public HubTest {
protected:
    // The map holds paths and Lua texts that HubTest adds to its own files. The area is 4 x 2 x 4
    // around x = -10, so it reaches from x = -12 to -8, and its turn by -90 degrees points its
    // forward axis at -x. Spot is turned by 180 degrees and scaled by 2, so that a node placed
    // there shows whether it takes over position and scale.
    AdventureLevelTest()
        : HubTest({{"resources/Level.lua", R"(return {
              Object "Eye" {LocalPosition = {0, 5, -18}, Camera {IsMain = true, FieldOfView = 30}},
              Object "Level" {AdventureLevelCtrl {PlayerRoot = "Own", EventRoot = "Nodes", MoveIsUseTimeDelta = true}},
              Object "Own", Object "Nodes",
              Object "EventRootNode" {Object "Area" {
                  LocalPosition = {-10, 1, 0}, LocalRotation = {0, -90, 0}, BoxCollider {Size = {4, 2, 4}, IsTrigger = true},
              }},
              Object "Spot" {LocalPosition = {5, 0, 3}, LocalRotation = {0, 180, 0}, LocalScale = {2, 2, 2}},
          })"},
                   {"resources/Sparks.lua", "return Object 'Sparks'"},
                   {"effects/Cut_Screen.lua", "return Object 'Cut_Screen' {Animation {Clips = {'effects/Clip'}}}"},
                   {"effects/Clip.lua", "return AnimationClip 'Cut_Screen' {Nodes = {{PositionX = {{0, 0}, {1, 0}}}}}"},
                   {"effects/Door_201.lua", "return Object 'Door_201'"}}) {
        // Both effect names get a pool of the empty object Sparks before the level is loaded.
        for (const char* const effect : {"BCommon_Die_01", "BCommon_Box_Gold"})
            PoolModule::Instance().CreatePool(effect, Resources::Load<SceneObject>("Sparks"), 0, false, PoolRoots::GetPSRoot(), nullptr);
        // Loading additively keeps the ground and the TestScene that HubTest has already made.
        Scenes::LoadAdditive("Level");
        Loop.Run(2);
        Level = SceneObject::FindComponent<AdventureLevelCtrl>();
        // The names level, told, tell, happened, note and spot are global, because later calls of
        // Run use them. tell() writes an object as its Name and other values through tostring.
        // Reading Name stands in a pcall, since not every userdata has one. note(what) makes a
        // callback that puts its arguments after the word, such as "enters Area". The function for
        // dragging writes x and y itself, as it gets a position.
        Run(R"(
            level, told = SceneObject.Find('Level'):GetComponent(AdventureLevelCtrl), {}
            function tell(what, ...)
                for _, value in ipairs {...} do
                    local isObject = type(value) == 'userdata' and pcall(function() return value.Name end)
                    what = what .. ' ' .. (isObject and value.Name or tostring(value))
                end
                table.insert(told, what)
            end
            function happened()
                local all = table.concat(told, '; ')
                told = {}
                return all
            end
            function note(what) return function(...) tell(what, ...) end end
            level:SetEventRangeFunc(note 'enters', note 'leaves', note 'in front of')
            level:SetTapCallbackFunc(note 'tap on')
            level:SetPanLeftCallbackFunc(function(from) tell('drag from', from.x, from.y) end)
            spot = SceneObject.Find('Spot').Transform
        )");
        EXPECT_THAT(Errors(), IsEmpty());
    }

    // Call it and drop the result to forget what has come so far, as FingersTapOrDrag does before
    // its first tap.
    std::string Told() { return Run("return happened()"); }
    // place is pasted into the script as the three arguments of a Vector3, such as "0, 0, 5". The
    // two frames after loading let the level update with the finished model.
    void Create(const std::string& place, const char* model = "Hero") {
        Run("level:CreateOwnPlayer('" + std::string(model) + "', 100, 7, '', Vector3(" + place + "), 0, false, false)");
        FinishLoads();
        Loop.Run(2);
    }
    PlayerMoveController* Own() const { return Level->PlayerMoveObj->GetComponent<PlayerMoveController>(); }
    PlayerMoveController* Pet() const { return Level->PlayerPetMoveObj->GetComponent<PlayerMoveController>(); }
    // The node must exist, since the result of GetNodeObj is used without a check.
    PlayerMoveController* Node(int number) const { return Level->GetNodeObj(number)->GetComponent<PlayerMoveController>(); }
    static Vector3 Eye() { return Camera::Main()->GetTransform().Position(); }
    static int Dolls() { return static_cast<int>(SceneObject::FindComponents(Class<DollControl>::Info()).size()); }
    // place is in pixels, with y counted from the bottom of the screen. The finger stays down for
    // one frame, so that the press and the release are seen in different frames, and the five
    // frames after it leave time for the callback.
    void Tap(const Vector2& place) {
        InputFeed::FingerDown(0, place);
        Loop.Run();
        InputFeed::FingerUp(0);
        Loop.Run(5);
    }
    // Drops the depth that WorldToScreenPoint gives as z, so the result can go straight to Tap.
    static Vector2 OnScreen(const Vector3& place) {
        const Vector3 point = Camera::Main()->WorldToScreenPoint(place);
        return {point.x, point.y};
    }

    Ref<AdventureLevelCtrl> Level;
};

// One player and one pet live through the whole test, so each part starts where the part before it
// left them.
TEST_F(AdventureLevelTest, ThePlayerWalksWithHisPetHoweverOftenHeIsMade) {
    Create("0, 0, 0");
    Run("level:CreatePet('Hero', 50, 3, Vector3(0, 0, 0), false)");
    FinishLoads();
    // 60 frames of 1/20 s give him three seconds. The result has everything told on the way, with
    // the arrival where its callback came, so the order of events can be compared too.
    const auto walkTo = [this](float x) {
        Run("level:LetOwnPlayerAutoGoTo(Vector3(" + std::to_string(x) +
            ", 0, 0), function(_, place) tell(('arrives %.1f'):format(place.x)) end)");
        Loop.Run(60);
        return Told();
    };
    // He stops 0.8 before the target: 6 - 0.8 = 5.2 on the way east, and -9 + 0.8 = -8.2 on the
    // way west further down.
    EXPECT_EQ(walkTo(6), "arrives 5.2") << "one step before";
    EXPECT_LT(Distance(Place(Own()), Place(Pet())), 4);
    // The 50 given to CreatePet is a percentage, hence the scale of 0.5.
    EXPECT_NEAR(Pet()->GetTransform().LocalScale().x, 0.5f, 0.01f);
    const SceneObject* const model = Level->PlayerModelObj.Get();
    // CreateOwnPlayer is called a second time, with another model and place. The model object must
    // be the same one as before, so an existing player isn't built anew.
    Create("0, 0, 5", "Egg");
    EXPECT_EQ(Level->PlayerModelObj.Get(), model) << "who is there stays as he looks";
    // Puts the player right onto his pet. Their colliders overlap now, yet the callbacks for a
    // meeting must stay silent.
    Level->SetOwnPlayerCustomPosRot(Place(Pet()), Quaternion::Identity, false);
    Loop.Run(3);
    EXPECT_EQ(Told(), "") << "his pet is nobody whom he meets";

    // The area ends at x = -8, so at -8.2 he has just stepped in. He comes from the east while its
    // front looks west, which is why "in front of" is told with false.
    EXPECT_EQ(walkTo(-9), "enters Area; in front of Area false; arrives -8.2") << "he comes from behind";
    EXPECT_LT(Distance(Place(Own()), Place(Pet())), 4) << "and so does the pet";
    // The player and the pet, although CreateOwnPlayer has run twice.
    EXPECT_EQ(Dolls(), 2);

    Run("level:SetOwnPlayerShowState(false, true, true)");
    EXPECT_FALSE(Level->PlayerModelObj.Get()->IsActive());
    // He walks from -8.2 to about 5.2 while the pet stays, which leaves some 13 units between
    // them, well over the 8 that are checked.
    walkTo(6);
    EXPECT_GT(Distance(Place(Own()), Place(Pet())), 8) << "a hidden pet stays behind";
    Run("level:SetOwnPlayerShowState(true, true, true)");
    Loop.Run(60);
    EXPECT_LT(Distance(Place(Own()), Place(Pet())), 4);

    // The joystick moves the player, unless SetOwnPlayerCanRunState forbids it.
    Run("level:SetOwnPlayerCanRunState(false)");
    // The axis is held for one second while running is forbidden, and he must still stand near
    // 5.2. It stays at -1 when the ban is lifted, so the next second has to carry him past x = 0
    // without new input.
    Input::SetAxis("Horizontal", -1);
    Loop.Run(20);
    EXPECT_NEAR(Place(Own()).x, 5, 0.6);
    Run("level:SetOwnPlayerCanRunState(true)");
    Loop.Run(20);
    Input::SetAxis("Horizontal", 0);
    EXPECT_LT(Place(Own()).x, 0);
    EXPECT_THAT(Errors(), IsEmpty());
}

// Hiding the level must remove its characters and its own delayed calls. Showing it again starts
// with no player and no nodes.
TEST_F(AdventureLevelTest, TheLevelIsEmptyOnceItIsHidden) {
    // A pet needs the player. Without him the call fails, and Run returns the text of the error.
    EXPECT_THAT(Run("level:CreatePet('Egg', 100, 3, Vector3(0, 0, 0), false)"), HasSubstr("does not exist")) << "without its owner";
    Create("0, 0, 0");
    Run("level:CreatePet('Egg', 100, 3, Vector3(0, 0, 0), false) level:CreatePet('Egg', 100, 4, Vector3(0, 0, 0), false)");
    // Two delayed calls with the same delay of 1, which differ in what hiding does to them: the
    // one of DelayCallLuaFunction is dropped, the one of SetDelayTimeCallback still comes.
    Run("level:LoadNode('Hero', 100, spot, 1, false, true, nil) level:DelayCallLuaFunction(1, note 'too late')");
    Run("level:SetDelayTimeCallback(1, note 'of the scene')");
    FinishLoads();
    // The player, two pets with the numbers 3 and 4, and node 1.
    EXPECT_EQ(Dolls(), 4);
    Level->GetSceneObject().SetActive(false);
    Loop.Run();
    EXPECT_EQ(Dolls(), 0);
    EXPECT_TRUE(AudioManager::CameraModuleMode) << "the ears are the next place's";
    Level->GetSceneObject().SetActive(true);
    Loop.Run(40);
    EXPECT_EQ(Told(), "of the scene");
    EXPECT_EQ(Run("return tostring(level:GetOwnActorCtrl()) .. tostring(level:GetNodeObj(1))"), "nilnil");
    // Calls the level directly instead of through Create, which would run frames. The next checks
    // are about the same frame: the model must be there and already look along +x.
    Run("level:CreateOwnPlayer('Hero', 100, 7, '', Vector3(0, 0, 0), 0, false, false)");
    ASSERT_TRUE(Own()->PlayerDoll()->ModelObj()) << "at once, since it was there before";
    EXPECT_GT(Own()->PlayerDoll()->ModelObj()->GetTransform().Forward().x, 0.99f) << "it is seen in this frame";
    Loop.Run();
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(AdventureLevelTest, NodesComeMeetThePlayerAndGo) {
    Create("0, 0, 0");
    // Node 1 is requested twice before either model has loaded. Both callbacks come, the newer
    // request's first, but only the Hero of the second request stays: with the player that makes
    // two dolls, not three.
    Run("level:LoadNode('Egg', 100, spot, 1, false, true, note 'old') level:LoadNode('Hero', 50, spot, 1, false, true, note 'comes')");
    FinishLoads();
    Loop.Run(2);
    EXPECT_EQ(Told(), "comes 1 Hero(Clone) Node_1_doll; old 1 Egg(Clone) Node_1_doll");
    Loop.Run(2);
    EXPECT_EQ(Dolls(), 2);
    EXPECT_LT(Distance(Place(Node(1)), {5, 0, 3}), 0.01f);
    EXPECT_EQ(Node(1)->GetTransform().LocalScale(), Vector3(1, 1, 1)) << "half of the spot's";

    // The monster walks to where the player was, which counts as if the player had come near.
    EXPECT_EQ(Run("level:LetNodeStartMonsterEvent(1) return level:NodeMonsterMoveToPlayer(1, nil)"), "True");
    // From (5, 0, 3) to the player at the origin it is about 5.8 units, which the node covers in
    // these two seconds. It stops beside him, not on him.
    Loop.Run(40);
    EXPECT_EQ(Told(), "enters Box");
    EXPECT_LT(Distance(Place(Node(1)), Place(Own())), 1.6f);
    // The second result of NodeMonsterMoveToPlayer tells whether the node has reached him;
    // select(2, ...) leaves out the first.
    EXPECT_EQ(Run("return select(2, level:NodeMonsterMoveToPlayer(1, nil))"), "True") << "it is there";
    // CallNodeStartMonsterEvent tells of the meeting at once, without a frame in between. Node 2
    // doesn't exist, and asking for it must neither tell anything nor log an error.
    Run("level:LetNodeStopMove(1) level:CallNodeStartMonsterEvent(1) level:CallNodeStartMonsterEvent(2)");
    EXPECT_EQ(Told(), "enters Box");
    Run("level:LetNpcFaceToPlayer(1)");
    const Vector3 way = Place(Own()) - Place(Node(1));
    EXPECT_LT(Angle(Node(1)->GetTransform().Forward(), way), 1);

    // The target is random, so the script only notes whether its x lies between -10 and 0. Around
    // x = -5 that is 5 to each side, so the 10 given to LetNpcRandomWalk is the whole width.
    Run("EventManager = {OnGlobalEvent = function(name, node, place) tell(name, node, place.x > -10 and place.x < 0) end}");
    Run("level:LetNodeCanMove(1) level:LetNpcRandomWalk(1, Vector3(-5, 0, 0), 10)");
    Loop.Run(80);
    EXPECT_EQ(Told(), "AdventureNpcRandomWalkTargetPos 1 true; enters Box; leaves Box") << "it passes him";
    // There is no ground near a height of 90, so no point is found. The result is false together
    // with a place still at that height.
    EXPECT_EQ(Run("local isFound, place = level:RandomPoint(Vector3(0, 90, 0), 3, nil) return tostring(isFound) .. place.y"), "false90");

    Run("level:NodeChangeModel('Egg', 100, 1, note 'changes')");
    FinishLoads();
    Loop.Run(2);
    Run("level:SetNodeShowState(1, false)");
    EXPECT_FALSE(Level->GetNodeModelObj(1)->IsActive());
    Run("level:SetAllNodeObjShowState(true, 2)");
    EXPECT_TRUE(Level->GetNodeModelObj(1)->IsActive());
    // The second NodeDie and the RemoveNode meet a node that is already dying, so "dies 1" is told
    // once. It is told in the same frame, before the loop runs again.
    Run("level:NodeDie(1, false, note 'dies') level:NodeDie(1, false, note 'dies') level:RemoveNode(1)");
    EXPECT_EQ(Told(), "changes 1 Egg(Clone) Node_1_doll; dies 1");
    Loop.Run(2);
    EXPECT_EQ(Dolls(), 1);
    EXPECT_THAT(Errors(), IsEmpty());
    // A number without a node gives False and one logged error. Reading Errors() also empties the
    // list, so ExpectNothingLeft at the end doesn't meet this error again.
    EXPECT_EQ(Run("return level:NodeMonsterMoveToPlayer(1, nil)"), "False");
    EXPECT_THAT(Errors(), ElementsAre("NodeMonsterMoveToPlayer can't find 1"));
    Run("level:LoadNode('Hero', 100, spot, 2, false, true, nil)");
    Loop.Run(40);
    // A Ref, because the model may be gone by the last check, which accepts a destroyed model as
    // well as a hidden one. One frame after NodeDie the model is still seen, and hiding the level
    // has to end that without another frame.
    const Ref<SceneObject> falling = Level->GetNodeModelObj(2);
    Run("level:NodeDie(2, false, nil)");
    Loop.Run();
    EXPECT_TRUE(falling->IsActive());
    Level->GetSceneObject().SetActive(false);
    EXPECT_FALSE(falling && falling->IsActive());
    ExpectNothingLeft();  // also of characters that have died
}

TEST_F(AdventureLevelTest, TheCameraFollowsThePlayerUntilAnEndIsInView) {
    // The names are collected first and reach the camera's mask later. There, starting from a mask
    // of 1, Water adds its own bit and Nowhere adds bit 31.
    Run("level:AddCameraLayerNames('Nowhere') level:AddCameraLayerNames('Water')");
    Camera::Main()->SetCullingMask(1);
    Create("0, 0, 0");
    Run("level:InitLevel() level:ResetCameraPos(Vector3(0, 0, 0))");
    EXPECT_EQ(Camera::Main()->CullingMask(), 1u | 1u << 31 | 1u << Layers::Water);
    Loop.Run();
    // With the player at the origin, the camera moves from (0, 5, -18) by 2 to the right and a
    // little up and forward. The 2 in x is the lead that the checks below count on.
    EXPECT_LT(Distance(Eye(), {2, 5.1f, -17.88f}), 0.01f);
    // Moves the player and gives the camera one frame to follow. The result is the camera's x,
    // rounded to a tenth so that it can be compared exactly: 5 for a player at 3.
    const auto put = [this](float x, float z) {
        Level->SetOwnPlayerCustomPosRot({x, 0, z}, Quaternion::Identity, true);
        Loop.Run();
        return std::round(Eye().x * 10) / 10;
    };
    EXPECT_EQ(put(3, 4), 5);
    EXPECT_NEAR(Eye().z, -17.88f, 0.01f) << "it stays as deep in the scene";

    SceneObject* const end = SceneObject::Create("End");
    end->GetTransform().SetPosition({-20, 0, 0});
    // Only the left side has an end, at x = -20. The right side is left open with nil.
    Run("level:SetCameraPosLeftLimitObj(SceneObject.Find('End')) level:SetCameraPosRightLimitObj(nil)");
    float held = 0;
    // Goes west in steps of half a unit, from 3 to -15.5. held keeps the camera's x of the last
    // step, by which time the end has stopped it.
    for (float x = 3; x > -16; x -= 0.5f)
        held = put(x, 0);
    // The screen's left edge is x = 0, so the end may lie up to 10 pixels outside the picture or
    // 70 inside. For a player at -15 the camera must still stand at held.
    const float edge = OnScreen({-20, 0, 0}).x;
    EXPECT_GT(edge, -10) << "the end has just come into view";
    EXPECT_LT(edge, 70);
    EXPECT_EQ(put(-15, 0), held);
    for (float x = -15; x < 3; x += 0.5f)
        EXPECT_LT(std::abs(put(x, 0) - Eye().x), 0.1f);
    EXPECT_EQ(put(3, 0), 5) << "it follows him again";

    // The player goes back to 0, which would put the camera at 2. With following switched off it
    // stays at 5.
    Run("level:SetUpdateCameraPosState(false)");
    EXPECT_EQ(put(0, 0), 5);
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(AdventureLevelTest, CharactersCanHaveACameraOfTheirOwn) {
    Camera* const main = Camera::Main();
    const std::uint32_t all = main->CullingMask(), characters = Layers::MaskOfNames({"Character"}), water = 1u << Layers::Water;
    // The named layer moves over to the second camera: it shows characters only, and the main
    // camera loses exactly that bit.
    Run("level:AddCameraLayerNames('Character') level:SetUseSubCamera(true)");
    const Ref<Camera> own = Level->GetSubCamera();
    EXPECT_NE(own.Get(), main);
    EXPECT_EQ(own->CullingMask(), characters);
    EXPECT_EQ(main->CullingMask(), all & ~characters);
    // A layer named after the second camera exists reaches its mask by the time InitLevel has run.
    Run("level:AddCameraLayerNames('Water') level:InitLevel()");
    EXPECT_EQ(own->CullingMask(), characters | water);
    Create("0, 0, 0");
    Run("level:ResetCameraPos(Vector3(0, 0, 0))");
    Loop.Run();
    // The second camera ends up where the main camera stands in the test above, while
    // m_MainCameraOrginPos keeps the place where the main camera began.
    EXPECT_LT(Distance(own->GetTransform().Position(), {2, 5.1f, -17.88f}), 0.01f);
    EXPECT_LT(Distance(Level->m_MainCameraOrginPos, {0, 5, -18}), 0.01f);
    Level->GetSceneObject().SetActive(false);
    EXPECT_EQ(main->CullingMask(), all) << "or nobody would be seen in the next place";
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(AdventureLevelTest, FingersTapOrDrag) {
    Create("0, 0, 0");
    Run("level:InitLevel() level:ResetCameraPos(Vector3(0, 0, 0))");
    Run("level:LoadNode('Hero', 100, spot, 1, false, false, nil)");
    FinishLoads();
    Loop.Run(5);
    Told();
    // hero points at the node's Box, two units above Spot. sky is in the same column but in the
    // top row of pixels, where the ray meets no collider.
    const Vector2 hero = OnScreen({5, 2, 3}), sky{hero.x, static_cast<float>(Screen::Height()) - 1};
    Tap(hero);
    EXPECT_EQ(Told(), "tap on Box; tap on Floor") << "the nearest first";
    Tap(sky);
    EXPECT_EQ(Told(), "");
    Run("level.CanClick = false");
    Tap(hero);
    EXPECT_EQ(Told(), "");
    // A finger has to move by more than 10 pixels to drag: with 10 it still taps, with 11 it
    // drags. The callback gets the place where the finger went down, (300, 200), not where it
    // ended.
    Run("level.CanClick = true level:SetPanCheckMoveValue(10, 0.5)");
    // way is positive in both calls, so the finger moves to the right, and this is what calls the
    // function given to SetPanLeftCallbackFunc.
    const auto drag = [&](float way) {
        InputFeed::FingerDown(0, {300, 200});
        Loop.Run();
        InputFeed::FingerMove(0, {300 + way, 200});
        Loop.Run();
        InputFeed::FingerUp(0);
        Loop.Run(5);
        return Told();
    };
    EXPECT_THAT(drag(10), testing::StartsWith("tap on")) << "a finger that trembles";
    EXPECT_EQ(drag(11), "drag from 300 200");
    // After ResetAll the same tap that was told before tells nothing.
    Run("level:ResetAll()");
    Tap(hero);
    EXPECT_EQ(Told(), "");
    EXPECT_THAT(Errors(), IsEmpty());
}

// Scripts call the level's functions at random, also in its callbacks. Once the level is hidden, no character is left.
TEST_F(AdventureLevelTest, NobodyStaysBehindWhateverHappens) {
    // The same seed gives the same sequence, so a failing run can be repeated. one(count) gives 0
    // to count - 1, and count must not be 0. Lua gets the same function, so scripts and C++ draw
    // from one sequence.
    std::mt19937 random(FuzzSetting("OMNI_FUZZ_SEED", 3));
    const auto one = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
    State->Globals().Set("one", Callback<int(int)>(one));
    // steps is global, since the loop below picks from it and more() calls it from callbacks.
    // more() does something in one of three calls, and isWithin keeps a step started by it from
    // starting another, which could go on without end. Places reach from x = -25 to 24 and z = -20
    // to 19, so some lie off the ground or behind the wall. Steps that need the player ask own()
    // first, because without him they would log errors.
    Run(R"(
        local function any(...) return (select(1 + one(select('#', ...)), ...)) end
        local function place() return Vector3(one(50) - 25, one(3), one(40) - 20) end
        local function model() return any('Hero', 'Hero', 'Egg') end
        local isWithin
        local function more()
            if isWithin or one(3) > 0 then return end
            isWithin = true
            steps[1 + one(#steps)]()
            isWithin = false
        end
        local function own() return level:GetOwnActorCtrl() end
        steps = {
            function() level:CreateOwnPlayer(model(), any(50, 100), 1, '', place(), 0, false, one(2) == 0) end,
            function() level:CreateOwnPlayer(model(), any(50, 100), 1, '', place(), 0, false, one(2) == 0) end,
            function() if own() then level:CreatePet(model(), 100, one(2), place(), one(2) == 0) end end,
            function() level:LoadNode(model(), 100, spot, one(3), false, one(4) > 0, more) end,
            function() level:LoadNode(model(), 100, spot, one(3), false, one(4) > 0, more) end,
            function() level:NodeChangeModel(model(), 100, one(3), more) end,
            function() level:RemoveNode(one(3)) end,
            function() level:NodeDie(one(3), one(2) == 0, more) end,
            function() level:LetOwnPlayerAutoGoTo(place(), more) end,
            function() level:LetNpcRandomWalk(one(3), place(), 10) end,
            function() if own() and level:GetNodeObj(1) then level:LetNodeStartMonsterEvent(1) level:NodeMonsterMoveToPlayer(1, nil) end end,
            function() level:LetNodeCanMove(one(3)) end,
            function() level:SetAllNodeObjShowState(one(2) == 0, one(3)) end,
            function() if own() then level:SetOwnPlayerShowState(one(2) == 0, one(2) == 0, one(2) == 0) end end,
            function() level:SetOwnPlayerCustomPosRot(place(), Quaternion.Identity, one(2) == 0) end,
            function() level:DelayCallLuaFunction(one(3), more) end,
            function() level:SetUseSubCamera(one(2) == 0) end,
            function() if one(5) == 0 then level:ResetAll() end end,
        }
        level:SetEventRangeFunc(more, more, more)
        level:SetTapCallbackFunc(more)
        level:InitLevel()
    )");
    EXPECT_THAT(Errors(), IsEmpty());
    // Numbers 4 to 11 of the twelve run a script step, so about two of three rounds do. The others
    // show or hide the level, finish loads, tap somewhere or let up to 29 frames pass. SetActive
    // gets false for 0 only, so the level is shown twice as often as it is hidden.
    for (int step = FuzzSetting("OMNI_FUZZ_ROUNDS", 2000); step; --step)
        switch (one(12)) {
        case 0: Level->GetSceneObject().SetActive(one(3)); break;
        case 1: FinishLoads(); break;
        case 2: Tap({static_cast<float>(one(Screen::Width())), static_cast<float>(one(Screen::Height()))}); break;
        case 3: Loop.Run(one(30)); break;
        default: Run("steps[1 + one(#steps)]()");
        }
    // The range callbacks go first, so that they can't start new steps during the end. Showing the
    // level before hiding it makes sure that it really goes through hiding, even if the last round
    // left it hidden.
    Run("level:SetEventRangeFunc(nil, nil, nil) level:ReleaseSwitchScreen()");
    Level->GetSceneObject().SetActive(true);
    Level->GetSceneObject().SetActive(false);
    FinishLoads();
    // 20 frames of half a second make ten seconds, which is time for delayed calls and dying
    // characters to come to their end before the dolls are counted.
    Clock::SetFixedFrameTime(0.5);
    Loop.Run(20);
    EXPECT_EQ(Dolls(), 0);
    for (const char* const model : {"Hero(Clone)", "Egg(Clone)"})
        EXPECT_FALSE(SceneObject::Find(model)) << "seen in the next place";
    EXPECT_TRUE(AudioManager::CameraModuleMode);
    Destroy(&Level->GetSceneObject());
    Loop.Run(5);
    ChangeScenesForLong();
    EXPECT_THAT(OpenPacks(), IsEmpty());
    EXPECT_THAT(ObjectTable::KeptDestroyed(), IsEmpty());
    EXPECT_THAT(Errors(), IsEmpty());
}
