#include "client/actors/VantorActorCtrl.h"
#include "client/camera/CameraModule.h"
#include "client/scenes/SceneSchedulerNative.h"
#include "client/ui/panels/PanelManager.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/controls/Button.h"
#include "engine/device/Screen.h"
#include "engine/draw/Camera.h"
#include "engine/frame/Clock.h"
#include "engine/input/InputFeed.h"
#include "engine/object/Class.h"
#include "engine/ui/RectTransform.h"
#include "tests/Folders.h"
#include "tests/Fuzz.h"
#include "tests/Logged.h"
#include "tests/sample/InstalledGame.h"
#include "tests/sample/RunningGame.h"
#include "tests/sample/Sight.h"

#include <gmock/gmock.h>

#include <random>
#include <regex>

using testing::Each;

namespace {

// Taps like a player whose finger moves a little on the screen.
std::string Tap(int frame, int x, int y) { return InstalledGame::Drag(frame, {{x, y}, {x + 3, y + 2}}); }

struct Line {
    int Frame;
    std::string Text;
};

// Returns the log's info messages that begin with a match of the expression. Text is only the part that matches.
std::vector<Line> LinesOf(const std::string& log, const std::string& expression) {
    std::vector<Line> lines;
    const std::regex like("(\\d+)\tinfo\t(" + expression + ")");
    for (auto found = std::sregex_iterator(log.begin(), log.end(), like); found != std::sregex_iterator(); ++found)
        lines.push_back({std::stoi((*found)[1]), (*found)[2]});
    return lines;
}

std::vector<std::string> TextsOf(const std::string& log, const std::string& expression) {
    std::vector<std::string> texts;
    for (const Line& line : LinesOf(log, expression))
        texts.push_back(line.Text);
    return texts;
}

// The frame of the first line that matches the expression. With later = 1, that of the second such line, and so on.
int FrameOf(const std::string& log, const std::string& expression, std::size_t later = 0) {
    const auto lines = LinesOf(log, expression);
    EXPECT_GT(lines.size(), later) << expression << "\n" << log;
    return lines.size() > later ? lines[later].Frame : 0;
}

class SampleFight : public RunningGame {
protected:
    // Starts a fight, and runs frames until the player can choose the first card.
    void Begin() {
        Script("require('Places/Battlefield').Enter()");
        RunUntil(IsOpen("UI_Formation_Panel/Below/Way/Go"));
        SceneObject::Find("UI_Formation_Panel/Below/Way/Go")->GetComponent<Button>()->Click();
        RunUntil(IsOpen("UI_Battle_Panel/Countdown"));
    }
};

// Logs for each comet of a skill whether it starts at the monster that throws it.
constexpr const char* WatchComets = R"(
    local Stage = require 'Battle/Stage'
    local show, thrower, wasThere = Stage.Show, nil, false
    function Stage.Show(move)
        thrower = Stage.ActorOf(move.by)
        show(move)
    end
    UpdateBeat:Add(function()
        local comet = SceneObject.Find('Comet(Clone)')
        if comet and not wasThere then
            local way = Vector3.Distance(comet.Transform.Position, thrower.Transform.Position)
            print('A comet leaves ' .. (way < 2 and 'its thrower.' or 'somebody else.'))
        end
        wasThere = comet ~= nil
    end)
)";

// Logs after each arrival in the meadow what the game looks like, what waits in pools, and how much memory native code uses.
constexpr const char* WatchMeadow = R"(
    local Places = require 'Places/Places'
    function VantorFramework.Util.Random(least) return least end  -- the same fight each time
    local function count(root) return root:GetComponentsInChildren(Transform, true).Count end
    -- Without the stars of those who fell: their pool keeps as many as were seen at once, which differs.
    local function countSkills()
        local skills = VantorBattleEngine.GetSkillRoot().Transform
        local all = count(skills)
        for i = 0, skills.ChildCount - 1 do
            if skills:Child(i).Name == 'BCommon_Die_01(Clone)' then all = all - count(skills:Child(i)) end
        end
        return all
    end
    EventManager.Listen('OnArrive', function(place)
        if place ~= Places.Meadow then return end
        StartCoroutine(function()
            WaitForSeconds(1)
            local eye, sounds, loops = LuaHelper.GetGameManager():GetGameModule('CameraModule'), SceneObject.FindComponents(AudioSource), 0
            for i = 0, sounds.Count - 1 do loops = loops + (sounds[i].IsPlaying and sounds[i].Loop and 1 or 0) end
            print(('How it is: time %g, eye %s %s %g, %d loops, %d controls'):format(
                Clock.TimeScale, tostring(eye.Pos), tostring(eye.Rot), eye.Fov, loops, count(SceneObject.Find('UICanvas'))))
            print(('What waits: %d characters, %d skills, %d effects'):format(
                count(VantorBattleEngine.GetActorRoot()), countSkills(), count(VantorBattleEngine.GetPSRoot())))
            print(('%.1f MiB'):format(OmniProfiler.ManagedUsedMemory))
        end)
    end)
)";

}  // namespace

// From the meadow to the victory and back: the player lets two monsters change places, drags a card onto an enemy, pauses the
// fight for a while, and then always plays the first card in hand. The link breaks with the third card, and the next card gets no
// answer at first.
TEST(SampleBattle, LeadsFromTheMeadowToTheVictoryAndBack) {
    InstalledGame game(
        "game/SCRIPTCALL_NTF times=2\ngame/SCRIPTCALL_NTF times=1 cut=0\ngame/SCRIPTCALL_NTF times=1\ngame/SCRIPTCALL_NTF times=1 mute=0\n");
    const std::string script = game.Content() + "/comets.lua";
    Files::Write(script, WatchComets);

    constexpr int Pause = 350, GoOn = 410, End = 1500;
    std::string player =
        InstalledGame::EnterAsNew(90) + Tap(200, 510, 681) +
        InstalledGame::Drag(250, {{530, 90}, {533, 130}, {545, 220}, {561, 330}, {574, 452}, {578, 455}}) + Tap(275, 868, 90) +
        InstalledGame::Drag(
            310, {{581, 120}, {590, 150}, {620, 220}, {700, 300}, {850, 370}, {1045, 400}, {1063, 405}, {1068, 400}, {1064, 404}}) +
        Tap(Pause, 1144, 78) + Tap(GoOn, 1144, 78) + Tap(900, 1253, 78) + Tap(End, 667, 78);
    for (int frame = 430; frame < End; frame += 30)
        player += Tap(frame, 416, 120);
    const auto play = [&](const std::string& name, const std::string& pictures) {
        return game.Play(End + 60, player, name, " --script " + script + pictures);
    };
    const std::string log = play("one", "");
    const std::string moves = "\\w+: (Strike|Shot|GreatBlow). .*";
    EXPECT_EQ(TextsOf(log, moves), TextsOf(InstalledGame().Play(End, player, "one"), moves)) << "a lost link bends no fight";
    ExpectInOrder(log, {"Pip: Shot. Sproutling loses", "A comet leaves its thrower.", "重登开始", "重登结束", "A comet leaves its thrower.",
                        "The player has won."});
    EXPECT_EQ(log.find("somebody else"), log.npos);
    EXPECT_THAT(Files::ReadText(game.Content() + "/../one/preferences.json"), testing::HasSubstr("hasEvolved")) << "for good";

    // The log tells in which frames to take the pictures.
    const std::string ours = "(Pip|Boulder|Clover)";
    const int hit = FrameOf(log, ours + ": Shot. \\w+ loses 1") + 33, hurt = FrameOf(log, "\\w+: Shot. " + ours + " loses 1") + 33;
    const int blow = FrameOf(log, "\\w+: GreatBlow"), victory = FrameOf(log, "The player has won");
    const std::map<int, std::string> pictures{
        {255, "place"},       {318, "aim"},        {Pause + 35, "pause"}, {GoOn - 5, "pause later"},   {hit, "hit"},
        {hurt, "hurt"},       {blow + 20, "dark"}, {blow + 52, "blow"},   {victory + 70, "evolution"}, {End - 10, "victory"},
        {End + 55, "meadow"},
    };
    EXPECT_EQ(play("two", InstalledGame::PicturesOf("battle", pictures)), log) << "whether or not anybody looks";
    EXPECT_EQ(play("three", InstalledGame::PicturesOf("battle-again", pictures)), log);
    for (const auto& [frame, name] : pictures)
        EXPECT_EQ(
            Files::ReadBytes(BuildFolder + "/battle/" + name + ".png"), Files::ReadBytes(BuildFolder + "/battle-again/" + name + ".png"))
            << name;

    const Area all{0, 0, 1334, 750}, field{0, 130, 1334, 470}, overHead{560, 500, 220, 250};
    const auto see = [](const char* name) { return Sight(BuildFolder + "/battle/" + name + ".png"); };
    const auto isDark = [&](const char* name) { return see(name).CountLike(all, {0, 0, 0, 255}) > 700000; };
    for (const char* const number : {"hit", "hurt"})
        EXPECT_GT(see(number).CountLike(overHead, {255, 255, 255, 255}), 1000) << number;
    EXPECT_LT(see("pause").Difference(see("pause later"), field), 0.01) << "only pollen moves";
    EXPECT_GT(see("aim").Difference(see("pause"), field), 0.3);
    EXPECT_TRUE(isDark("dark"));
    game.Play(victory + 74, player + InstalledGame::Down(victory + 70, 186, 680, 1) + InstalledGame::Up(victory + 71, 1), "leaver",
              " --script " + script + InstalledGame::PicturesOf("battle", {{victory + 73, "left"}}));
    EXPECT_TRUE(isDark("left")) << "until the next place is there";
    EXPECT_GT(see("dark").Sproutlings(all), 500) << "bright all the same";
    EXPECT_TRUE(isDark("evolution"));
    EXPECT_FALSE(isDark("victory"));
}

// The player has 20 seconds to choose a card, then the game plays one. These seconds don't pass while a question is open, and they pass no
// faster when the fight is sped up.
TEST(SampleBattle, TimeWaitsForAnAnswer) {
    const std::string player = InstalledGame::EnterAsNew(90) + Tap(200, 510, 681) + Tap(275, 868, 90);
    const std::string log =
        InstalledGame().Play(1110, player + Tap(310, 1253, 78) + InstalledGame::Key(320, "Escape") + Tap(700, 475, 180), "one");
    EXPECT_GT(FrameOf(log, "\\w+: Shot.*"), 1060);
}

TEST_F(SampleFight, IsSeenWholeOnEveryScreen) {
    Enter();
    RunUntil([] { return !SceneSchedulerNative::IsBusy(); });
    Begin();
    Loop.Run(40);
    const auto look = [&](int width, int height) {
        Screen::Resize(width, height);
        Loop.Run(3);
        return Camera::Main()->FieldOfView();
    };
    const float usual = look(1334, 750);
    for (const auto& [width, height] : {std::pair(1000, 1000), {1000, 1400}, {2400, 1080}, {1334, 750}}) {
        const float fov = look(width, height);
        EXPECT_EQ(fov > usual + 0.1f, width <= height);
        for (Component* const actor : SceneObject::FindComponents(Class<VantorActorCtrl>::Info()))
            EXPECT_NEAR(Camera::Main()->WorldToViewportPoint(actor->GetTransform().Position()).x, 0.5, 0.42) << width << " x " << height;
    }
    // While a skill zooms, another screen size doesn't change its field of view. When the skill sets the usual one again, the camera
    // fits it to the new screen.
    const auto zoom = [&](float fov) {
        CameraModule::Instance()->SetFov(fov);
        Loop.Run(2);
    };
    zoom(26);
    EXPECT_EQ(look(1000, 1000), 26);
    zoom(usual);
    EXPECT_GT(Camera::Main()->FieldOfView(), usual + 10);
}

TEST_F(SampleFight, IsAsFastAsWantedAfterOneThatWasLeftOverACard) {
    Enter();
    RunUntil([] { return !SceneSchedulerNative::IsBusy(); });
    Begin();
    Script("require('Places/Places').Go(1)");
    RunUntil([] { return !SceneSchedulerNative::IsBusy(); });
    Script("require('Battle/Stage').Hurry(true)");
    EXPECT_EQ(Clock::TimeScale(), 2);
}

// However a fight ends, the meadow is then as it was before. The test plays OMNI_FUZZ_ROUNDS fights and two more, and
// OMNI_FUZZ_SEED chooses other taps in them.
TEST(SampleBattle, LeavesNothingBehind) {
    InstalledGame game;
    const std::string script = game.Content() + "/meadow.lua";
    Files::Write(script, WatchMeadow);

    std::mt19937 random(static_cast<unsigned>(FuzzSetting("OMNI_FUZZ_SEED", 1)));
    const auto below = [&](std::size_t count) { return random() % count; };
    std::string player = InstalledGame::EnterAsNew(90);
    int frame = 200;
    const auto fight = [&](int frames) {
        constexpr std::pair<int, int> Controls[] = {{540, 60}, {540, 60}, {540, 60}, {1144, 78}, {1253, 78}};  // a card, pause and speed
        player += Tap(frame, 510, 681) + Tap(frame + 65, 868, 90);
        frame += 100;
        for (const int end = frame + frames; frame < end; frame += 5 + static_cast<int>(below(20))) {
            const auto [x, y] = Controls[below(std::size(Controls))];
            player += Tap(frame, x, y);
        }
    };
    for (int fights = FuzzSetting("OMNI_FUZZ_ROUNDS", 8); fights > 0; --fights) {
        fight(static_cast<int>(below(500)));
        // A fight can be left in a pause. It may be paused already, so this is tried before and after pressing "Pause".
        player += Tap(frame + 4, 186, 681) + Tap(frame + 8, 1144, 78) + Tap(frame + 12, 186, 681);
        frame += 70;
    }
    // The player leaves one more fight by being away for so long that the game begins anew, and the last one by ending the program.
    fight(100);
    player += InstalledGame::Away(frame, 601) + InstalledGame::Enter(frame + 50);
    frame += 120;
    fight(100);
    const std::string log = game.Play(frame, player, "one", " --script " + script);
    ExpectNoError(log);

    const auto states = TextsOf(log, "How it is: .*"), waiting = TextsOf(log, "What waits: .*"), memory = TextsOf(log, ".* MiB");
    EXPECT_THAT(states, Each(states.front()));
    EXPECT_THAT(std::vector(waiting.begin() + 2, waiting.end()), Each(waiting.back()));
    EXPECT_LE(std::stod(memory.back()), 1.1 * std::stod(memory[3]));  // 0 with sanitizers
}

namespace {

class SampleFormation : public RunningGame {};

}  // namespace

// A monster can be dragged by its head in the panel, or by the monster itself.
TEST_F(SampleFormation, AMonsterIsDraggedToWhereItIsToStand) {
    const Logged errors(Log::Level::Error);
    Enter();
    RunUntil([] { return !SceneSchedulerNative::IsBusy(); });
    Script("require('Places/Battlefield').Fight({{kind = 'Pebblet', place = 1, level = 1, size = 0.5, tint = {1, 1, 1}}}, function() end)");
    RunUntil(IsOpen("Names/Reach 3"));
    Loop.Run(40);
    const auto placeOf = [](int monster) { return SceneObject::Find("Names/Body " + std::to_string(monster))->GetTransform().Position(); };
    const auto pixelOf = [&](int monster) { return Vector2(Camera::Main()->WorldToScreenPoint(placeOf(monster))); };
    const auto isNear = [](const Vector3& a, const Vector3& b) { return Distance(a, b) < 0.05f; };
    for (const bool byHead : {false, true}) {
        const Vector3 first = placeOf(1), third = placeOf(3);
        const Vector2 goal = pixelOf(1);
        const auto& head = *RectTransform::Of(&SceneObject::Find("Below/Head 3")->GetTransform());
        const Vector2 from = byHead ? RectTransform::WorldToScreenPoint(head.Position(), PanelManager::UICamera()) : pixelOf(3);
        InputFeed::FingerDown(0, from);
        for (int i = 1; i <= 5; ++i) {
            Loop.Run();
            InputFeed::FingerMove(0, Lerp(from, goal, static_cast<float>(i) / 5));
        }
        Loop.Run(3);
        EXPECT_LT(Distance(RectTransform::WorldToScreenPoint(head.Position(), PanelManager::UICamera()), goal), 60)
            << "it goes with the finger";
        InputFeed::FingerUp(0);
        Loop.Run(20);
        EXPECT_TRUE(isNear(placeOf(3), first) && isNear(placeOf(1), third)) << byHead;
    }
    EXPECT_THAT(errors.Lines, testing::IsEmpty());
}
