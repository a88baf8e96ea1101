/*
 * Drives the isle's scene control through Lua and touch input, frame by frame, and checks what
 * scripts, models and the camera show afterwards. The fixture builds a small isle from a Lua
 * resource and puts its control into the Lua global isle; callbacks then add to the global list
 * heard, which the tests read and empty. One test walks players along paths, one drags and taps
 * the view, and one places pointers at the edge of a frame. Errors are read the same way, so a
 * check covers what was logged since the previous one.
 */
#include "client/camera/paths/HeadLookCameraConfigObj.h"
#include "client/scenes/isle/IsleOfConquestSceneControl.h"
#include "client/ui/panels/UIManager.h"
#include "engine/device/Screen.h"
#include "engine/draw/Camera.h"
#include "engine/draw/EditorOverlay.h"
#include "engine/input/InputFeed.h"
#include "engine/pack/Resources.h"
#include "engine/physics/BoxCollider2D.h"
#include "tests/scenes/hub/HubTest.h"

static std::map<std::string, std::string> Files() {
    return {{"resources/Isle.lua", R"(return Object "Isle" {
        Object "Map" {
            IsleOfConquestSceneControl {m_dollRoot = "Players", DragSpeed = 0.01, RandomHeightList = {3}},
            HeadLookCamera, HeadLookCameraConfigObj {m_Config = {m_CameraLookOffset = {0, 2, 0}, m_ChangeSpeed = 10}},
        },
        Object "Players" {LocalPosition = {0, 0, 5}},
        Object "Tower" {LocalPosition = {0, 0, 18}, Object "Door" {BoxCollider {Size = {2, 2, 2}}}},
        Object "Eye" {Camera {IsMain = true, FieldOfView = 90}},
    })"}};
}

// An isle whose main camera looks along z. Scripts call hear() in callbacks, and Heard() returns what was passed to it
// since the last call.
class IsleOfConquestTest : public HubTest {
protected:
    IsleOfConquestTest() : HubTest(Files()) {
        // The copy has to exist before the script below reads Instance.
        Place = SceneObject::Copy(Resources::Load<SceneObject>("Isle"));
        Run("isle, heard = IsleOfConquestSceneControl.Instance, {}\n"
            "function hear(...) table.insert(heard, table.concat({...}, ' ')) end");
        Loop.Run();
    }
    // The text is joined before the list is replaced, so a second call right away returns an empty
    // string.
    std::string Heard() { return Run("local all = table.concat(heard, ', ') heard = {} return all"); }
    static SceneObject* Hero(int number = 0) {
        SceneObject* const root = SceneObject::Find("ActorRoot");
        return &root->GetTransform().Child(0)->Child(number)->GetSceneObject();
    }
    static Vector3& LookOffset() { return SceneObject::Find("Map")->GetComponent<HeadLookCameraConfigObj>()->m_Config->m_CameraLookOffset; }
    // Steps are relative and add up in from, with one frame for each. Without steps the finger
    // goes down and up in the same place, which is a tap lasting two frames.
    void Drag(Vector2 from, std::initializer_list<Vector2> steps) {
        InputFeed::FingerDown(0, from);
        Loop.Run();
        for (const Vector2 step : steps) {
            InputFeed::FingerMove(0, from += step);
            Loop.Run();
        }
        InputFeed::FingerUp(0);
        Loop.Run();
    }

    Ref<SceneObject> Place;
};

TEST_F(IsleOfConquestTest, PlayersWalkFromPointToPoint) {
    // A path is a flat list of x, y, z triples. The seventh number here is no point: it arrives as
    // ModelScale. Player 8 was never created, so his callback runs at once and an error is logged.
    Run(R"(
        isle:CreatePlayer('7', 'Hero', 0.999, function(model) model.Transform.Position = Vector3(1, 0, 0) end)
        isle:MovePlayer('7', {1, 0, 16, 2, 0, 16, 99}, function() hear('there') end)  -- his model still loads
        isle:MovePlayer('8', {1, 0, 16}, function() hear('nobody') end)
    )");
    EXPECT_EQ(Heard(), "nobody");
    EXPECT_THAT(Errors(), ElementsAre("【冒险岛】找不到PlayerDoll：8"));
    FinishLoads();
    Loop.Run(2);
    const DollControl* const player = SceneObject::Find("7_doll")->GetComponent<DollControl>();
    EXPECT_EQ(player->ModelScale, 99);
    EXPECT_EQ(player->GetTransform().LocalScale(), Vector3(0.999f, 0.999f, 0.999f));
    // The condition looks at the length of heard and not at Heard(), which would empty the list.
    // 17 units at 8 a second take 2.125 seconds, so 42 frames mean about 0.05 seconds each, or 0.4
    // units a frame. The frame counts below rest on this.
    const int frames = FramesUntil([this] { return Run("return #heard") == "1"; });
    EXPECT_NEAR(frames, 42, 3) << "16 units and one more, 8 a second";
    EXPECT_EQ(player->ModelObj()->GetTransform().Position(), Vector3(2, 0, 16));
    Loop.Run(5);
    EXPECT_FALSE(LooksLikeRunning(player));
    SceneObject::Find("7_doll")->GetTransform().SetPosition({});
    Loop.Run(2);
    EXPECT_EQ(player->ModelObj()->GetTransform().Position(), Vector3(2, 0, 16)) << "he stays where his way has ended";
    EXPECT_EQ(Heard(), "there");

    // A new way takes the place of the old one, also of one that a callback has begun.
    Run("isle:MovePlayer('7', {2, 0, 0}, function() hear('old') end)");
    // Ten frames cover about 4 of the 16 units, so the old way is still under way when the next
    // call replaces it.
    Loop.Run(10);
    Run("isle:MovePlayer('7', {}, function() hear('at once') isle:MovePlayer('7', {2, 0, 0}, function() hear('from within') end) end)");
    EXPECT_EQ(Heard(), "at once");
    Loop.Run(3);
    Run("isle:MovePlayer('7', {2, 0, 8}, function() hear('new') end)");
    Loop.Run(60);
    EXPECT_EQ(Heard(), "new");
    // The callback starts a way and then fails. The next call must still replace that way, so
    // 'old' is never heard.
    Run("isle:MovePlayer('7', {}, function() isle:MovePlayer('7', {2, 0, 0}, function() hear('old') end) error 'odd' end)");
    EXPECT_THAT(Errors(), ElementsAre(HasSubstr("odd")));
    Run("isle:MovePlayer('7', {2, 0, 8}, function() hear('after an error') end)");
    Loop.Run(60);
    EXPECT_EQ(Heard(), "after an error");

    // Ids may also be numbers, even fractional ones. Unlike MovePlayer, an animation for a missing
    // player logs nothing, which the check for no errors at the end of this test covers.
    Run("isle:PlayPlayerAnime(7.9, AnimType.WALK) isle:PlayPlayerAnime(7, AnimType.IDLE, true) isle:PlayPlayerAnime(9, AnimType.IDLE)");
    EXPECT_EQ(Run("return select(2, pcall(isle.PlayPlayerAnime, isle, 7)):match('invalid.*')"),
              "invalid arguments to method: IsleOfConquestSceneControl.PlayPlayerAnime");
    // He starts at z = 5, the place of Players, and has 3 units to go, about 8 frames. The 14
    // frames run below are enough.
    Run("isle:CreatePlayer('10', 'Hero', 1, function(model) isle:MovePlayer('10', {0, 0, 8}, function() hear('set out at once') end) body = model end)");
    FinishLoads();
    Loop.Run(4);
    EXPECT_NE(Run("return body.Transform.Position.z"), "5");
    Loop.Run(10);
    EXPECT_EQ(Heard(), "set out at once");

    // Even if the model is loaded already, a player only sets out once placed by the callback of CreatePlayer.
    Run(R"(
        isle:CreatePlayer('11', 'Hero', 1, function(model) model.Transform.Position = Vector3(9, 0, 0) body = model end)
        isle:MovePlayer('11', {9, 0, 8}, nil)
    )");
    // Had he set out from Players at x = 0, he would be near x = 4 after these frames.
    Loop.Run(10);
    EXPECT_EQ(Run("return body.Transform.Position.x"), "9");

    // The isle is hidden while a player walks. When it is shown again, the player goes on, whether or not the next
    // point of the path was reached meanwhile.
    for (const int frames : {1, 30}) {
        // Brings him back to z = 0, so both rounds start alike. The first point is then 8 units or
        // about 20 frames away: 5 frames before hiding and 1 after leave him short of it, while 30
        // more give time enough to reach it.
        Run("isle:MovePlayer('7', {2, 0, 0}, nil)");
        Loop.Run(60);
        Run("isle:MovePlayer('7', {2, 0, 8, 2, 0, 16}, function() hear('there at last') end)");
        Loop.Run(5);
        Place->SetActive(false);
        Loop.Run(frames);
        EXPECT_EQ(Heard(), "");
        Place->SetActive(true);
        Loop.Run(5);
        EXPECT_TRUE(LooksLikeRunning(player));
        Loop.Run(50);
        EXPECT_EQ(Heard(), "there at last") << frames;
        EXPECT_FALSE(LooksLikeRunning(player));
        EXPECT_EQ(player->ModelObj()->GetTransform().Position(), Vector3(2, 0, 16));
    }

    Place->SetActive(false);
    EXPECT_EQ(Run("isle:MovePlayer('7', {2, 0, 8}, function() hear('back') end)"), "");
    Place->SetActive(true);
    Loop.Run(60);
    EXPECT_EQ(Heard(), "back") << "sent off while the isle was hidden";

    // The way would take about 20 frames, so the 60 after Clear show that its callback was
    // dropped.
    Run("isle:MovePlayer('7', {2, 0, 0}, function() hear('gone') end)");
    Loop.Run(2);
    Run("isle:Clear()");
    Loop.Run(60);
    EXPECT_EQ(Heard(), "");
    EXPECT_THAT(Errors(), IsEmpty());
    Destroy(Place.Get());
    Loop.Run();
    ExpectNothingLeft();
}

TEST_F(IsleOfConquestTest, AFingerMovesTheViewWithinItsBound) {
    EXPECT_EQ(HeadLookCamera::Patch_DistancePect, 50) << "the zoom with which its camera begins";
    // Without a pan name, nil is passed for both the drag and the end function, so only a tap
    // function is registered.
    Run("local function hearPlace(what) return function(x, z) hear(what, ('%.2f %.2f'):format(x, z)) end end\n"
        "register = function(tap, pan) isle.Lua_RegisterGestureEventHandlers(\n"
        "    function(object) hear(tap, object and object.Name or 'nothing') end, pan and hearPlace(pan), pan and hearPlace('end')) end\n"
        "register('tap', 'pan')");
    const Vector2 middle(static_cast<float>(Screen::Width()) / 2, static_cast<float>(Screen::Height()) / 2);
    constexpr Vector2 Left{-100, 0}, Down{0, -100};
    DestroyNow(SceneObject::Find("Ground(Clone)"));
    Drag(middle, {Left});
    EXPECT_EQ(Heard().substr(0, 13), "pan 0.00 0.00") << "it has no bound yet";

    // The camera looks at x = 0 and z = 18, the middle of this rectangle
    Run("isle.Lua_InitSceneBound({10, 23, -10, 13})");
    // Dragging left moves the view towards greater x, and dragging down towards greater z. The
    // last step asks for 10 units but gets 2, as the bound stops the offset at x = 3.
    Drag(middle, {Left, Down, 10 * Left});
    EXPECT_THAT(Heard(), testing::StartsWith("pan 1.00 0.00, pan 0.00 1.00, pan 2.00 0.00, end "));
    EXPECT_EQ(LookOffset(), Vector3(3, 2, 1));
    // The smaller x comes first this time, whereas the larger did above.
    Run("isle.Lua_InitSceneBound({-10, 17.9, 0.5, 0})");
    Drag(middle, {Left, Down});
    EXPECT_THAT(Heard(), testing::StartsWith("pan 0.50 -0.10, pan 0.00 -0.10, "));
    EXPECT_THAT(EditorOverlay::Lines(), testing::Contains(testing::Field(&DebugLines::Line::From, Vector3(-10, 0, 17.9f))));

    Run("isle.Lua_CameraFollowTarget(SceneObject.Find('Tower').Transform)");
    EXPECT_EQ(LookOffset(), Vector3(0, 2, 0)) << "as in the beginning";

    Run("register('also') isle.UpdateFun = function() frames = (frames or 0) + 1 end");
    // The collider belongs to Door, but the functions are given its parent Tower. Registering
    // again adds a function and keeps the earlier one, and they run in that order.
    Drag(middle, {});
    EXPECT_EQ(Heard(), "tap Tower, also Tower");
    // This removes the latest function of each kind: 'also' for taps, and 'pan' and 'end' for
    // drags, since the second registration had none. The first tap function stays.
    Run("isle.Lua_ClearGestureEventHandlers()");
    Drag(middle, {Left});
    Loop.Run();
    EXPECT_EQ(Heard(), "tap nothing") << "the camera has moved; the drag's function was the latest one";
    // UpdateFun has run for 2 frames of the tap, 3 of the drag with one step and 1 more, 6 in all.
    EXPECT_EQ(Run("return isle.Lua_GetRandomHeight() .. ' ' .. frames"), "3 6");

    // A value other than 0 shows that destroying the isle is what resets it.
    HeadLookCamera::Patch_DistancePect = 70;
    Destroy(Place.Get());
    Loop.Run();
    EXPECT_EQ(HeadLookCamera::Patch_DistancePect, 0);
    EXPECT_THAT(Run("return select(2, pcall(IsleOfConquestSceneControl.Lua_GetRandomHeight))"), HasSubstr("destroyed"));
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(IsleOfConquestTest, PointersShowWhoIsOutOfView) {
    UIManager::GetInst();
    const Camera& screen = *UIManager::GetInst()->UICamera();
    Loop.Run(2);
    SceneObject* const frame = SceneObject::Create("Frame");
    frame->SetLayer(5);
    // The frame covers 80 percent of the UI camera's view in each direction, and a pointer is
    // expected on its edge, half of this size from the middle.
    const Vector2 size = 0.8f * (Vector2(screen.ViewportToWorldPoint({1, 1, 0})) - Vector2(screen.ViewportToWorldPoint({0, 0, 0})));
    frame->AddComponent<BoxCollider2D>()->SetSize(size);
    SceneObject* const pointer = SceneObject::Create("Pointer");
    SceneObject::Create("Arrow")->SetParent(pointer);
    State->Globals().Set("target", SceneObject::Create("Target"));
    State->Globals().Set("pointer", pointer);

    // The camera stands in the middle and looks along z. IsInFrustum isn't checked for places behind the camera, marked
    // by IsInView: it may be true there.
    const struct {
        const char* Place;
        bool IsInView;
        // Degrees counterclockwise for an arrow that points down when unturned: 90 is right, 180
        // up and 270 left.
        float Turn;
        Vector2 Side;
    } cases[] = {
        {"0, -30, 10", false, 0, {0, -1}}, {"30, 0, 10", false, 90, {1, 0}}, {"-30, 0, 10", false, 270, {-1, 0}},
        {"0, 30, 10", false, 180, {0, 1}}, {"30, 0, -10", true, 90, {1, 0}}, {"-1, 0, -0.1", true, 270, {-1, 0}},
        {"0, 3, -10", true, 180, {0, 1}},
    };
    // For places behind the camera a plain perspective division would swap the sides: x = 30 at z
    // = -10 gives -3, which is left. The pointer must still go right.
    for (const auto& [place, isInView, turn, side] : cases) {
        Run("target.Transform.Position = Vector3(" + std::string(place) + ")");
        Run("isle:SetPointerRot(target.Transform, pointer.Transform)");
        if (!isInView) {
            EXPECT_EQ(Run("return isle:IsInFrustum(target.Transform)"), "False") << place;
        }
        // The turn is applied to the pointer's first child, the arrow, while the pointer itself is
        // moved.
        EXPECT_NEAR(pointer->GetTransform().Child(0)->EulerAngles().z, turn, 0.01f) << place;
        const Vector3 at = pointer->GetTransform().Position();
        EXPECT_NEAR(at.x, side.x * size.x / 2, 0.01f) << place;
        EXPECT_NEAR(at.y, side.y * size.y / 2, 0.01f) << place;
    }
    EXPECT_THAT(Errors(), IsEmpty());
}
