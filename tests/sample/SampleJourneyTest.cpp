#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "tests/Folders.h"
#include "tests/sample/InstalledGame.h"
#include "tests/sample/Sight.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <map>
#include <regex>
#include <set>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

namespace {

// A script that logs, each time the player comes to the town, how far away the camera is, and which characters and effects are there.
constexpr const char* WatchTown = R"(
    EventManager.Listen('OnTown', function()
        StartCoroutine(function()
            local last, still = Vector3.Zero, 0
            Yield(function()
                local eye = Camera.Main.Transform.Position
                still, last = Vector3.Distance(eye, last) < 0.002 and still + 1 or 0, eye
                return still == 5
            end)
            local names = {}
            for _, root in ipairs {VantorBattleEngine.GetActorRoot(), VantorBattleEngine.GetPSRoot()} do
                for i = 0, root.Transform.ChildCount - 1 do
                    local body = root.Transform:Child(i).SceneObject
                    if body.IsActiveInHierarchy then table.insert(names, body.Name:match '^[%a_]+') end
                end
            end
            table.sort(names)
            local away = Vector3.Distance(last, SceneObject.Find('OwnPlayer_doll').Transform.Position)
            print(('In the town, seen from %.1f: %s'):format(away, table.concat(names, ' ')))
        end)
    end)
)";

// A script that looks for the objects whose names are in Wanted, from the frame From on. When the first one in view has come to
// rest, the script logs where it is on the screen. Of several objects with the same name, it takes the one farthest from the player.
constexpr const char* Eyes = R"(
    local function isFree(at)  -- whether a point is on the screen, and no button, joystick or list is there
        local isLeft, isRight = at.x < 340, at.x > 720
        return at.z > 0 and at.x > 170 and at.x < 1320 and at.y > (isLeft and 310 or isRight and 160 or 20) and at.y < (isLeft and 620 or isRight and 620 or 740)
    end
    local function placeOf(object)
        if object:GetComponentInParent(Canvas) then
            local corners = object.Transform:WorldCorners()
            return VantorFramework.Util.GetUICamera():WorldToScreenPoint((corners[0] + corners[2]) / 2)
        end
        local body = object:GetComponent(BoxCollider)
        local at = Camera.Main:WorldToScreenPoint(body and object.Transform:TransformPoint(body.Center) or object.Transform.Position)
        return isFree(at) and at or nil
    end
    local function look()
        local own = SceneObject.Find('OwnPlayer_doll')
        for _, name in ipairs(Wanted) do
            local first, found, farthest = SceneObject.Find(name), nil, -1
            local siblings = first and first.Transform.Parent
            for i = 0, siblings and siblings.ChildCount - 1 or -1 do
                local object = siblings:Child(i).SceneObject
                local at = object.Name == first.Name and object.IsActiveInHierarchy and placeOf(object)
                local distance = at and own and Vector3.Distance(own.Transform.Position, object.Transform.Position) or 0
                if at and distance > farthest then found, farthest = at, distance end
            end
            if found then return name, found end
        end
    end
    StartCoroutine(function()
        local last, still, name, at = Vector3.Zero, 0, nil, nil
        Yield(function()
            if Clock.FrameCount < From or SceneSchedulerNative.IsBusy() then return false end
            name, at = look()
            still, last = at and Vector3.Distance(at, last) < 1 and still + 1 or 0, at or Vector3.Zero
            return still == 5
        end)
        print(('Seen: %s at %d %d'):format(name, at.x, at.y))
    end)
)";

// A player who looks for things on the screen before touching them, and so finds the way wherever things stand and however long loads
// take. For each look, the game is played again from its start. What was done is then a trace of input that works without looking.
class Traveller {
public:
    explicit Traveller(InstalledGame& game) : m_Game(game) {}

    // Plays the whole trace, and saves the pictures that were asked for.
    std::string Play(const std::string& name) { return Play(name, m_Frame, "", InstalledGame::PicturesOf(name, m_Pictures)); }
    const std::map<int, std::string>& Pictures() const { return m_Pictures; }

    void Wait(int frames) { m_Frame += frames; }
    void Keep(const std::string& picture) { m_Pictures[m_Frame] = picture; }

    // Goes on in the frame in which the log has a line that matches this expression. Returns the texts of its groups.
    std::vector<std::string> Await(const std::string& line, const std::string& script = "") {
        const std::regex like("(\\d+)\tinfo\t" + line);
        std::string log;
        for (const int patience : {250, 1500}) {
            log = Play("look", m_Frame + patience, script, "");
            for (auto found = std::sregex_iterator(log.begin(), log.end(), like); found != std::sregex_iterator(); ++found)
                if (const int frame = std::stoi((*found)[1]); frame >= m_Frame) {
                    m_Frame = frame;
                    return {found->begin() + 2, found->end()};
                }
        }
        throw std::runtime_error("From frame " + ToText(m_Frame) + " on, the player waits in vain for \"" + line + "\".\n" + log);
    }
    // Calls deed() again and again until the log has a line that matches this expression. At first, this calls deed() more often than
    // needed, and then takes that input back: so deed() may only tap, drag and wait.
    template <class Deed> void Until(const std::string& line, Deed deed) {
        const std::string before = m_Trace;
        const int begin = m_Frame;
        while (m_Frame < begin + 1500)
            deed();
        m_Frame = begin;
        Await(line);
        const int end = m_Frame;
        m_Trace = before;
        for (m_Frame = begin; m_Frame < end;)
            deed();
    }

    // Taps on the first of these things that is in view, and returns its name.
    std::string TapOn(const std::vector<std::string>& things) {
        std::string names;
        for (const std::string& thing : things)
            names += "'" + thing + "', ";
        const auto seen = Await("Seen: (.*) at (\\d+) (\\d+)", "local From, Wanted = " + ToText(m_Frame) + ", {" + names + "}" + Eyes);
        Wait(1);
        Tap(std::stoi(seen[1]), std::stoi(seen[2]));
        return seen[0];
    }
    // A tap whose finger moves a little, as on a real phone.
    void Tap(int x, int y) { Drag({x, y}, {x + 3, y + 2}, 1); }
    void Drag(std::pair<int, int> from, std::pair<int, int> to, int frames = 10, int rest = 0) {
        m_Trace += InstalledGame::Down(m_Frame, from.first, from.second);
        for (int i = 1; i <= frames + rest; ++i) {
            const int part = std::min(i, frames);
            m_Trace += InstalledGame::Move(++m_Frame, from.first + (to.first - from.first) * part / frames,
                                           from.second + (to.second - from.second) * part / frames + i % 2);
        }
        m_Trace += InstalledGame::Up(++m_Frame);
        Wait(1);
    }
    void Steer(int x, int y, int frames) { Drag({200, 200}, {200 + x, 200 + y}, 3, frames); }

private:
    std::string Play(const std::string& name, int frames, const std::string& script, const std::string& pictures) {
        const std::string file = m_Game.Content() + "/player.lua";
        Files::Write(file, WatchTown + script);
        return m_Game.Play(frames, m_Trace, name + "-" + ToText(++m_Runs), " --script " + file + pictures);
    }

    InstalledGame& m_Game;
    std::string m_Trace = InstalledGame::EnterAsNew(90);
    int m_Frame = 160, m_Runs = 0;
    std::map<int, std::string> m_Pictures;
};

constexpr std::pair ToTown(186, 681);

// Leads the player to the middle of the town. The first visit begins at the home's door instead: so the player goes
// back to the meadow, and comes again.
void ComeToTheSquare(Traveller& player) {
    player.TapOn({"Ways/To town"});
    player.Await("In the town");
    player.TapOn({"Ways/To meadow"});
    player.TapOn({"Ways/To town"});
    player.Await("In the town");
    player.Wait(5);
}

void ExpectSameTownAndSameRun(Traveller& player, const std::string& name) {
    const std::string log = player.Play(name);
    ExpectNoError(log);
    std::set<std::string> towns;
    const std::regex town("In the town.*");
    for (auto found = std::sregex_iterator(log.begin(), log.end(), town); found != std::sregex_iterator(); ++found)
        towns.insert(found->str());
    EXPECT_THAT(towns, testing::SizeIs(1)) << "as near as before, and nobody from elsewhere";

    EXPECT_EQ(player.Play(name + "-again"), log);
    for (const auto& [frame, picture] : player.Pictures())
        EXPECT_EQ(Files::ReadBytes(BuildFolder + "/" + name + "/" + picture + ".png"),
                  Files::ReadBytes(BuildFolder + "/" + name + "-again/" + picture + ".png"))
            << picture;
}

}  // namespace

TEST(SampleJourney, LeadsFromAStoryToTheIsle) {
    InstalledGame game;
    Traveller ada(game);
    ada.Tap(510, 567);
    ada.Await("In the town");
    ada.TapOn({"Npc_4"});
    ada.Await("Alma talks to the player.");
    ada.Wait(14);
    ada.Keep("half a line");
    ada.Wait(1);
    ada.Tap(1000, 385);
    ada.Wait(3);
    ada.Keep("a line");
    ada.Until("Story 1 was told.", [&] {
        ada.Tap(1000, 385);
        ada.Wait(7);
    });
    ada.Wait(25);
    ada.Keep("one button");
    ada.TapOn({"Things/Compass"});
    int arrows = 0;
    do {
        ada.Wait(8);
        ada.Keep("trail " + ToText(++arrows));
    } while (ada.TapOn({"PF_Island", "TrailArrow(Clone)"}) != "PF_Island");
    ada.Await("The player is on the isle.");
    ada.Wait(1);

    ExpectSameTownAndSameRun(ada, "journey-to-the-isle");
}

TEST(SampleJourney, LeadsThroughALevelAndBack) {
    InstalledGame game;
    Traveller ada(game);
    ComeToTheSquare(ada);
    ada.Steer(60, -15, 50);
    ada.TapOn({"PF_Island"});
    ada.Await("The player is on the isle.");
    ada.Wait(20);
    ada.Drag({900, 600}, {400, 200});
    ada.Wait(10);
    ada.Keep("isle");
    ada.TapOn({"To Chart/Touch"});
    ada.Await("The player sees the map.");
    ada.Wait(30);
    for (int i = 0; i < 2; ++i)
        ada.Drag({400, 300}, {1250, 350});
    ada.Wait(10);
    ada.Keep("map");
    ada.TapOn({"Level"});

    ada.Await("The player is in the level.");
    ada.Wait(15);
    ada.Keep("woods");
    ada.Until("The player meets monster 1.", [&] { ada.Steer(70, 0, 20); });
    ada.Keep("monster");
    ada.TapOn({"Below/Way/Go"});
    ada.TapOn({"Speed"});
    ada.Until("The .* won.", [&] {
        ada.Tap(416, 120);
        ada.Wait(20);
    });
    ada.TapOn({"End/Way/Back"});
    ada.Await("The player is in the level.");
    ada.Wait(12);
    ada.Keep("after the fight");
    ada.Tap(ToTown.first, ToTown.second);

    ada.Await("In the town");
    ada.Wait(1);

    ExpectSameTownAndSameRun(ada, "journey-through-a-level");
}

TEST(SampleJourney, LeadsOverTheWorldAndBack) {
    InstalledGame game;
    Traveller ada(game);
    ComeToTheSquare(ada);
    ada.Steer(-60, 15, 50);
    ada.Steer(-10, -60, 15);
    ada.Keep("balloon");

    ada.TapOn({"PF_AirShip"});
    ada.Await("The player sees the world.");
    ada.Wait(20);
    ada.Drag({900, 200}, {400, 200});
    ada.TapOn({"Signs/boss_2"});
    ada.Await("The player stands before boss 2.");
    ada.Wait(20);
    ada.Keep("boss");
    ada.Tap(300, 560);
    ada.Await("The player sees the map again.");
    ada.Wait(20);
    ada.Keep("world");
    ada.Tap(ToTown.first, ToTown.second);
    ada.Await("In the town");
    ada.Wait(1);
    ada.Keep("town");
    ada.Wait(1);

    ExpectSameTownAndSameRun(ada, "journey-over-the-world");
}

TEST(SampleJourney, OneButtonIsBrightOnEveryScreen) {
    InstalledGame game;
    const std::string device = game.Content() + "/device", script = game.Content() + "/lesson.lua";
    Files::Write(script, R"(
        EventManager.Listen('OnTown', function()
            StartCoroutine(function()
                WaitForSeconds(2)
                local corners, eye = SceneObject.Find('Things/Compass').Transform:WorldCorners(), VantorFramework.Util.GetUICamera()
                local low, high = eye:WorldToScreenPoint(corners[0]), eye:WorldToScreenPoint(corners[2])
                print(('The compass: %d %d %d %d'):format(low.x, low.y, high.x - low.x, high.y - low.y))
            end)
        end)
        StartCoroutine(function()
            )" + std::string(InstalledGame::EntryScript) +
                             R"(
            WaitForSeconds(1)
            Player.Remember('Stories', {['1'] = true})
            local Places = require 'Places/Places'
            Places.Go(Places.Town)
        end)
    )");
    for (const auto& [width, height] : {std::pair(854, 480), {1000, 1000}, {2400, 1080}}) {
        const std::string size = ToText(width) + " x " + ToText(height);
        SCOPED_TRACE(size);
        Files::Write(device, "{\"ScreenWidth\": " + ToText(width) + ", \"ScreenHeight\": " + ToText(height) + "}");
        constexpr int End = 430;
        const std::string log = game.Play(
            End, "", ToText(width), " --script " + script + " --device " + device + InstalledGame::PicturesOf("journey", {{End, size}}));
        std::smatch place;
        ASSERT_TRUE(std::regex_search(log, place, std::regex("The compass: (\\d+) (\\d+) (\\d+) (\\d+)"))) << log;
        const Area button{std::stoi(place[1]), std::stoi(place[2]), std::stoi(place[3]), std::stoi(place[4])};
        const Sight picture(BuildFolder + "/journey/" + size + ".png");
        constexpr Color32 Paper{255, 250, 240, 255};
        EXPECT_GT(picture.CountLike(button, Paper), button.Width * button.Height / 2);
        EXPECT_LT(picture.CountLike({0, 0, width, height}, Paper), button.Width * button.Height * 5 / 4) << "the arrow has a white edge";
    }
}
