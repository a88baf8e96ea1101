/*
 * Tests the commands that move or turn a hero, send a ball from him to the foe, or put an effect
 * on a place of the formation. Skills() wraps each command in a timeline of its own, and the
 * fixture lays out the formation and gives both actors their places in it. A test plays a timeline
 * by name, runs frames of 0.05 s and compares positions. For moves, turns to the foe and shots,
 * the first frame after play() still shows the start, so frame n stands for (n - 1) * 0.05 s.
 */
#include "client/actors/VantorActorCtrl.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/draw/TrailRenderer.h"
#include "engine/model/MeshRenderer.h"
#include "engine/object/Class.h"
#include "tests/battle/commands/GameWithSkills.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Timelines of 40 frames, nearly all with one command.
const std::pair<std::string, const char*> Commands[] = {
    {"ToSelf", "VantorCmtMove {PosType = 'SELF', OffsetPos = {1, 0, 2}, End = 0.5}"},
    {"ToTarget", "VantorCmtMove {OffsetPos = {1, 0, 2}, End = 0.5}"},
    {"ToFormation", "VantorCmtMove {PosType = 'FORMATION', OffsetPos = {1, 1, 2}, End = 0.5}"},
    {"ToFront", "VantorCmtMove {PosType = 'TARGET_FRONT', OffsetPos = {1, 0, 2}, End = 0.5}"},
    {"Slowly", "VantorCmtMove {PosType = 'SELF', OffsetPos = {0, 0, 16}, End = 0.2, Acceleration = 2}"},
    {"AtOnce", "VantorCmtMove {PosType = 'SELF', OffsetPos = {0, 0, 16}, Start = 0.2, End = 0.2}"},
    {"Back", "VantorCmtReturn {Start = 0.1, End = 0.5}"},
    {"ThereAndBack", "Object 'There' {VantorCmtMove {End = 0.2}}, Object 'Back' {VantorCmtReturn {Start = 0.3, End = 0.5}}"},
    {"Turn", "VantorCmtTurnTo {End = 0.5, FirstTime = 0.1, ThirdTime = 0.2}"},
    {"Spin", "VantorCmtRotate {RotateSpeed = 180, Acceleration = 0, End = 0.5}"},
    {"Freeze", "VantorCmtPauseAnimation {End = 0.5}"},
    {"Shot", "VantorCmtTrack {Prefab = 'effects/Ball', TargetNode = 'HEAD', End = 0.2}"},
    {"Ember", "VantorCmtTrack {Prefab = 'effects/Ball', End = 0.2, DelayReleaseTime = 0.2}"},
    {"RowShot", "VantorCmtTrack {Prefab = 'effects/Ball', Mode = 'FLY_TO_TARGET_ROW_CENTER', End = 0.2}"},
    {"SideShot", "VantorCmtTrack {Prefab = 'effects/Ball', Mode = 'FLY_TO_TARGET_FORMATION_CENTER', End = 0.2}"},
    {"Beam", "VantorCmtTrack {Prefab = 'effects/Ball', Mode = 'POINT_TO_POINT', TargetNode = 'HEAD'}"},
    {"SideBeam", "VantorCmtTrack {Prefab = 'effects/Ball', Mode = 'POINT_TO_TARGET_FORMATION_CENTER'}"},
};
// Compared by index with the expected places in BeamsReachAndEffectsStandInTheFormation, so both
// lists need the same order.
const char* const Places[] = {"SELF_COLUMN",       "SELF_ROW_CENTER",         "SELF_FORMATION_CENTER", "TARGET_COLUMN",
                              "TARGET_ROW_CENTER", "TARGET_FORMATION_CENTER", "SCENE_CENTER"};

std::map<std::string, std::string> Skills() {
    std::map<std::string, std::string> files{{"effects/Ball.lua", R"(return Object "Ball" {
        MeshFilter {Shape = "Cube"}, MeshRenderer, Object "Sparks" {ParticleSystem {}}, Object "Tail" {TrailRenderer {}},
    })"}};
    // 40 frames of 1/30 s are 1.33 s. That is longer than any End given here, so a command is seen
    // to end while its timeline still runs.
    const auto add = [&](const std::string& name, const std::string& command) {
        files["skills/" + name + ".lua"] = "return Object '" + name + "' {VantorCmtTimeLineCtrl {Length = 40}, " + command + "}";
    };
    for (const auto& [name, command] : Commands)
        add(name, command);
    for (const std::string place : Places)
        add(place, "VantorCmtEffectOnPos {Prefab = 'effects/Ball', PosType = '" + place + "', End = 0.5}");
    return files;
}

// The hero at x = 3 looks to the right, and the foe at x = -3 to the left. Each side has two rows of two places.
class SkillMoves : public GameWithSkills {
protected:
    SkillMoves() : GameWithSkills(Skills()) {
        // Side 1 has its places at x = 11 to 14 and z = 0, side 2 at x = -11 to -14 and z = 1 to
        // 4. join() gives the hero place 2 of side 1 and the foe place 4 of side 2, but they don't
        // stand there, so a result tells whether a command went by the formation or by the actor.
        // The 0.0001 in at() keeps a tiny negative number from being printed as -0.00.
        Run(R"(
            local formation = VantorBattleFormation
            formation.SetFormationSize(2, 2, 1)
            formation.SetSceneCenter(Vector3(0, 7, 0))
            for place = 1, 4 do
                formation.SetFormationPos(1, place, 10 + place, 0, 0)
                formation.SetFormationPos(2, place, -10 - place, 0, place)
            end
            function join() hero.ForceID, hero.FormationID, foe.ForceID, foe.FormationID = 1, 2, 2, 4 end
            function at(transform)
                local place = transform.Position
                return ('%.2f %.2f %.2f'):format(place.x + 0.0001, place.y + 0.0001, place.z + 0.0001)
            end
            function where() return at(hero.Transform) end
            join()
        )");
    }

    // Runs so many frames. Returns what the Lua expression `look` gives after each, by default the hero's position.
    std::vector<std::string> Frames(int count, const std::string& look = "where()") {
        std::vector<std::string> seen;
        for (int frame = 0; frame < count; ++frame) {
            Loop.Run();
            seen.push_back(Run("return " + look));
        }
        return seen;
    }
    // Returns the only active copy of this effect; null when none is active.
    SceneObject* Shown(const char* name = "Ball") const {
        // Compares only the beginning of the pool's name, so another effect whose name begins with
        // Ball would be found as well.
        for (const auto& [pool, copies] : Pools.GetPools())
            for (const auto& copy : copies->GetAllObjects())
                if (pool.starts_with(name) && copy->IsActive())
                    return copy.Get();
        return nullptr;
    }
    // Only for moments when a copy is active, as the null of Shown() isn't caught here.
    Vector3 ShownAt() const { return Shown()->GetTransform().Position(); }
};

}  // namespace

TEST_F(SkillMoves, LeadToWhereTheTimelineBegan) {
    // The hero looks along +x, so his right is -z. {1, 0, 2} means 1 to the right and 2 ahead:
    // from (3, 0, 0), ToSelf ends at (5, 0, -1). ToTarget lays the same offset from the foe along
    // the hero's axes, -3 + 2 = -1, and ToFront along the foe's own, -3 - 2 = -5. ToFormation adds
    // {1, 1, 2} unturned to the middle of the foe's side, (-12.5, 0, 2.5).
    const std::pair<const char*, const char*> ends[] = {
        {"ToSelf", "5.00 0.00 -1.00"},
        {"ToTarget", "-1.00 0.00 -1.00"},
        {"ToFormation", "-11.50 1.00 4.50"},
        {"ToFront", "-5.00 0.00 1.00"},
    };
    for (const auto& [skill, end] : ends) {
        // The foe is moved away after play(), so the ends above are reached only if the goal is
        // taken when the timeline begins.
        Run("hero.Transform.Position = Vector3(3, 0, 0) play('" + std::string(skill) + "') foe.Transform.Position = Vector3(9, 9, 9)");
        Loop.Run();
        EXPECT_EQ(Run("return where()"), "3.00 0.00 0.00") << skill;
        Loop.Run(15);
        EXPECT_EQ(Run("return where()"), end) << skill;
        Run("line:Stop() foe.Transform.Position = Vector3(-3, 0, 0)");
    }
    // For a hero of side 2, x and z of the offset are reversed: -12.5 - 1 = -13.5 and 2.5 - 2 =
    // 0.5. No frame runs here, so Stop() itself has to put him at the end of his way.
    EXPECT_EQ(Run("hero.ForceID = 2 play('ToFormation') line:Stop() return where()"), "-13.50 1.00 0.50") << "the other side, from behind";

    Run("hero.Transform.Position = Vector3(0, 0, 0) play('Slowly')");
    // With an Acceleration of 2, the way grows with the square of the time: a quarter of it gives
    // 16 / 16 = 1, half of it 16 / 4 = 4. The fourth frame would give 9, but it is the last of the
    // move and has to reach the goal.
    EXPECT_THAT(Frames(4), ElementsAre("0.00 0.00 0.00", "1.00 0.00 0.00", "4.00 0.00 0.00", "16.00 0.00 0.00")) << "there in time";
    // Start equals End, so the move takes no time at all. The hero has to arrive all the same.
    Run("line:Stop() hero.Transform.Position = Vector3(0, 0, 0) play('AtOnce')");
    EXPECT_THAT(Frames(5).back(), "16.00 0.00 0.00");

    // The hero is moved elsewhere, and led by Back to where the timeline began.
    Run("line:Stop() hero.Transform.Position = Vector3(3, 0, 0) play('Back') hero.Transform.Position = Vector3(11, 0, 0)");
    // Back starts at 0.1 s, so after four frames the way back has begun, and the pause catches him
    // before its end.
    Loop.Run(4);
    Run("Battle.Pause(true)");
    const std::string paused = Run("return where()");
    EXPECT_EQ(Frames(9).back(), paused);
    Run("Battle.Pause(false)");
    EXPECT_EQ(Frames(9).back(), "3.00 0.00 0.00");
    EXPECT_THAT(Errors(), IsEmpty());

    // Without a foe, the way there moves nobody. The way back then leads to where this timeline began, not the last one.
    Run("play('ThereAndBack') line:Stop() hero.Transform.Position, foe = Vector3(20, 0, 0), nil play('ThereAndBack')");
    EXPECT_EQ(Frames(20).back(), "20.00 0.00 0.00");
    // Takes away the errors of the timeline without a foe, so that front() below finds that of
    // ToTarget.
    Errors();
    Run("line:Stop() hero.Transform.Position = Vector3(3, 0, 0) play('ToTarget')");
    EXPECT_EQ(Frames(20).back(), "3.00 0.00 0.00");
    EXPECT_EQ(Errors().front(), "[VantorCmtTimeLineCtrl.Initialize]ToTarget(Clone) error");
}

TEST_F(SkillMoves, TurnTheOwnerAndLetHimLookWhereHeDid) {
    const std::string yaw = "math.floor(hero.Transform.EulerAngles.y + 0.5)";
    Run("play('Turn')");
    // The half turn takes FirstTime, 0.1 s, which makes 90 degrees a frame. He faces the foe until
    // 0.3 s, that is End less ThirdTime, and then turns back to where he looked before.
    EXPECT_THAT(Frames(12, yaw), ElementsAre("90", "180", "270", "270", "270", "270", "270", "233", "180", "90", "90", "90"));
    Run("line:Stop() play('Turn')");
    // After four frames he still faces the foe. Stop() has to give him back his old look at once.
    Loop.Run(4);
    EXPECT_EQ(Run("line:Stop() return " + yaw), "90");
    // The hero never turns upside down, but looks up to a foe who stands higher.
    const struct {
        // The hero stands at (3, 0, 0). A foe at (-3, 6, 0) is 6 away and 6 up, so he looks up by
        // 45 degrees. A foe straight above gives him no side to turn to: he leans back from where
        // he looked, +x, and his Up becomes -x.
        const char* Foe;
        Vector3 Forward, Up;
    } cases[] = {
        {"Vector3(-3, 0.01, 0)", {-1, 0, 0}, {0, 1, 0}},
        {"Vector3(-3, 6, 0)", {-0.7071f, 0.7071f, 0}, {0.7071f, 0.7071f, 0}},
        {"Vector3(3, 3, 3)", {0, 0.7071f, 0.7071f}, {0, 0.7071f, -0.7071f}},
        {"Vector3(3, 3, 0)", {0, 1, 0}, {-1, 0, 0}},
    };
    for (const auto& [foe, forward, up] : cases) {
        // The hero looks along +x again before each case, since the result for the foe above him
        // depends on it.
        Run("hero.Transform.EulerAngles, foe.Transform.Position = Vector3(0, 90, 0), " + std::string(foe) + " play('Turn')");
        Loop.Run(5);
        const Transform& hero = SceneObject::Find("Hero(Clone)")->GetTransform();
        EXPECT_LT(Distance(hero.Forward(), forward) + Distance(hero.Up(), up), 0.02f) << foe;
        Run("line:Stop()");
    }
    Run("foe.Transform.Position = Vector3(-3, 0, 0) play('Spin')");
    // 180 degrees a second are 9 a frame, and here the first frame turns him already. The tenth
    // brings back the old look instead of going on to 180.
    EXPECT_THAT(Frames(12, yaw), ElementsAre("99", "108", "117", "126", "135", "144", "153", "162", "171", "90", "90", "90"));
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(SkillMoves, LeaveHiddenOnesHiddenAndTheNextOneAlone) {
    // The hero is hidden when the skill begins, and shown in the middle of it; then the other way round.
    for (const char* const first : {"false", "true"}) {
        Run("hero.Transform.Position = Vector3(3, 0, 0) hero:Show(" + std::string(first) + ") play('ToSelf')");
        Loop.Run(4);
        Run("hero:Show(" + std::string(*first == 'f' ? "true" : "false") + ")");
        // The move goes on in x and z either way. Only the height depends on whether he is hidden,
        // and Show(true) then brings him up to the goal of the move.
        EXPECT_EQ(Frames(12).back(), *first == 'f' ? "5.00 0.00 -1.00" : "5.00 -1000.00 -1.00");
        Run("line:Stop() hero:Show(true)");
        EXPECT_EQ(Run("return where()"), "5.00 0.00 -1.00");
    }
    // Hidden characters stand 1000 units below their place. The hero turns to the place itself, and shoots there.
    Run("hero.Transform.Position = Vector3(3, 0, 0) foe:Show(false) play('Turn')");
    // Six frames lie within the time that he faces the foe. A pitch of 0 shows that he doesn't
    // look down to y = -1000.
    Loop.Run(6);
    EXPECT_EQ(Run("return math.floor(hero.Transform.EulerAngles.x + 0.5)"), "0");
    Run("line:Stop() play('Shot')");
    Loop.Run(3);
    EXPECT_GE(ShownAt().y, 0);
    Run("line:Stop() foe:Show(true)");

    for (const char* const skill : {"ToSelf", "Turn", "Spin", "Back"}) {
        // The released hero may come out of the pool again as the new one, while the timeline of
        // the old one still runs. 18 frames are longer than each End here and must change neither
        // his place nor his look.
        Run("play('" + std::string(skill) + "') hero:Release() hero = actor('Hero', 1)");
        const std::string look = "where() .. hero.Transform.Forward.x";
        const std::string before = Run("return " + look);
        EXPECT_EQ(Frames(18, look).back(), before) << skill;
        Run("line:Stop()");
    }
    Run("play('Freeze') hero:Release() hero = actor('Hero', 1)");
    Loop.Run(18);
    EXPECT_THAT(Errors(), IsEmpty());
    // This time the owner is destroyed in the middle of the move instead of going back to the
    // pool.
    Run("play('ToSelf') hero.SceneObject:DestroyNow()");
    Loop.Run(18);
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(SkillMoves, ShotsLeaveTheShooterEachTime) {
    Run("foe.Transform.Position = Vector3(-5, 0, 0)");
    // Each timeline ends while its flight still lacks a step. The next one gets the same ball from the pool, which the old flight must not
    // move.
    for (const char* const when : {"first", "second", "third"}) {
        Run("play('Shot')");
        const SceneObject& ball = *Shown();
        std::vector<long> way;
        for (int frame = 0; frame < 3; ++frame) {
            Loop.Run();
            way.push_back(std::lround(ball.GetTransform().Position().x));
        }
        // The foe is 8 away and the flight takes 0.2 s, so the ball flies 2 units a frame. The
        // fourth frame, which would bring it to -3, ends the flight and takes it away.
        EXPECT_THAT(way, ElementsAre(3, 1, -1)) << when;
        EXPECT_GT(ball.GetTransform().Forward().y, 0) << "towards the head";
        EXPECT_TRUE(ball.GetComponent<MeshRenderer>()->IsEnabled());
        Loop.Run();
        EXPECT_FALSE(Shown());
        Run("line:Stop()");
    }

    // The flight ends at 0.2 s, but the ball is kept for another 0.2 s so that its particles can
    // run out. Mesh and trail have to vanish at once, or a ball would be seen standing at the
    // target.
    Run("play('Ember')");
    Loop.Run(4);
    EXPECT_FALSE(Shown()->GetComponent<MeshRenderer>()->IsEnabled());
    EXPECT_THAT(Shown()->NeedChild("Tail").GetComponent<TrailRenderer>()->Points(), IsEmpty());
    EXPECT_GT(Shown()->NeedChild("Sparks").GetComponent<ParticleSystem>()->ParticleCount(), 0) << "they run out";
    Loop.Run(5);
    EXPECT_FALSE(Shown());

    Run("play('Shot')");
    // Two frames bring the ball to x = 1. The nine frames of the pause don't count for the flight,
    // so the next one after it gives -1.
    Loop.Run(2);
    Run("Battle.Pause(true)");
    Loop.Run(9);
    EXPECT_NEAR(ShownAt().x, 1, 1e-4);
    EXPECT_EQ(Shown()->NeedChild("Sparks").GetComponent<ParticleSystem>()->PlaybackSpeed(), 0);
    Run("Battle.Pause(false)");
    Loop.Run();
    EXPECT_NEAR(ShownAt().x, -1, 1e-4);
    // The ball is still flying here, and Stop(true) has to remove it without another frame.
    Run("line:Stop(true)");
    EXPECT_FALSE(Shown());

    // The middle of the foe's row, places 3 and 4, and that of his whole side. The foe himself
    // stands at x = -5, so a ball that flew to him would miss both. After three frames, half of
    // the flight is done: RowShot is at (-5.25, 0, 1.75).
    const std::pair<const char*, Vector3> ends[] = {{"RowShot", {-13.5f, 0, 3.5f}}, {"SideShot", {-12.5f, 0, 2.5f}}};
    for (const auto& [skill, end] : ends) {
        Run("play('" + std::string(skill) + "')");
        Loop.Run(3);
        EXPECT_LT(Distance(ShownAt(), Lerp({3, 0, 0}, end, 0.5f)), 1e-4f) << skill;
        Run("line:Stop()");
    }
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(SkillMoves, BeamsReachAndEffectsStandInTheFormation) {
    Run("foe.Transform.Position = Vector3(3, 0, 25) play('Beam')");
    // The foe is 25 away and his head counts as 4 up, so the beam is about 25.3 long. The scale
    // along z is a tenth of that, 2.53, while x keeps its 2.
    EXPECT_NEAR(Shown()->GetTransform().LocalScale().z, std::hypot(25.0, 4) / 10, 1e-4);
    EXPECT_EQ(Shown()->GetTransform().LocalScale().x, 2);
    EXPECT_EQ(ShownAt(), Vector3(3, 0, 0));
    Run("line:Stop() play('SideBeam')");
    // From (3, 0, 0) to the middle of side 2, (-12.5, 0, 2.5), the length is about 15.7 and the
    // scale 1.57. Where the foe stands plays no part.
    EXPECT_NEAR(Shown()->GetTransform().LocalScale().z, std::hypot(15.5, 2.5) / 10, 1e-4);
    EXPECT_LT(Shown()->GetTransform().Forward().x, -0.9f);
    Run("line:Stop()");

    // The hero has place 2 of side 1, the foe place 4 of side 2. COLUMN gives the first place of
    // their row, 1 and 3, ROW_CENTER the mean of that row, as (11 + 12) / 2 = 11.5, and
    // FORMATION_CENTER the mean of all four places, 12.5. SCENE_CENTER is what SetSceneCenter()
    // got.
    const Vector3 places[] = {{11, 0, 0}, {11.5f, 0, 0}, {12.5f, 0, 0}, {-13, 0, 3}, {-13.5f, 0, 3.5f}, {-12.5f, 0, 2.5f}, {0, 7, 0}};
    for (std::size_t i = 0; i < std::size(places); ++i) {
        Run("play('" + std::string(Places[i]) + "')");
        EXPECT_EQ(ShownAt(), places[i]) << Places[i];
        EXPECT_GT(Shown()->GetTransform().Forward().x, 0.99f);
        EXPECT_EQ(Shown()->GetTransform().LocalScale(), Vector3(2, 2, 2));
        // Twelve frames are 0.6 s, past End but short of the timeline's 1.33 s, so it is the
        // command that takes the effect away.
        Loop.Run(12);
        EXPECT_FALSE(Shown());
        Run("line:Stop()");
    }
    EXPECT_THAT(Errors(), IsEmpty());
}
