#include "engine/base/Text.h"
#include "tests/Fuzz.h"
#include "tests/sample/InstalledGame.h"

#include <gmock/gmock.h>

#include <map>
#include <random>
#include <set>

namespace {

// For how many frames the player acts at random, and for how many more the player only looks for the way out.
constexpr int Wild = 3000, Patient = 1200;

// Where buttons and other controls are on the screen, from the login to a fight. Each trailing comment names the group before it.
constexpr std::pair<int, int> Controls[] = {
    {667, 190},  {667, 447}, {861, 299},  {473, 299},  {887, 72},  {206, 122},  {667, 221},  {861, 221},
    {473, 183},  // the login and messages
    {186, 680},  {186, 567}, {666, 88},   {808, 88},   {950, 88},  {1092, 88},  {1234, 88},  {1254, 670},  // to places, to pages and back
    {564, 667},  {564, 575}, {196, 450},  {837, 463},  {627, 565}, {1185, 565}, {1050, 400}, {1078, 405},
    {1130, 87},  // the book
    {1219, 375}, {965, 220}, {1078, 577}, {1078, 474}, {950, 360}, {300, 250},  {900, 100},  // today, the chat
    {250, 550},  {250, 450}, {1150, 115}, {1128, 668}, {300, 450}, {842, 560},  {1100, 170},  // the mail, the bag
    {510, 75},   {830, 75},  {667, 75},   {278, 230},  {537, 230}, {796, 230},  // the song, monsters
    {510, 681},  {510, 681}, {868, 90},   {416, 120},  {746, 120}, {1144, 78},  {1253, 78}};  // a fight

class Monkey {
public:
    explicit Monkey(int seed) : m_Random(static_cast<unsigned>(seed)) {}

    std::string Play(int from, int to) {
        static const std::vector<std::string> keys{"Left", "Right", "Up", "Down", "Return", "Escape", "Space", "Tab", "Backspace", "Home"},
            texts{"x", "[hi]", "[", "Pip ", "小红", "😀", "<b>", "<a href=x>", "%s%n", "\\u202eabc", " "};
        std::string trace;
        for (int frame = from; frame < to; frame += 1 + Below(Below(20) + 1)) {
            const auto [x, y] = Place();
            const int what = Below(1000), finger = Below(3);
            if (what < 640)
                trace += InstalledGame::Tap(frame, x, y);
            else if (what < 760)
                trace += Drag(frame, finger, x, y);
            else if (what < 870)
                trace += InstalledGame::Key(frame, keys[static_cast<std::size_t>(Below(static_cast<int>(keys.size())))]);
            else if (what < 990)
                trace += InstalledGame::Type(frame, texts[static_cast<std::size_t>(Below(static_cast<int>(texts.size())))]);
            else
                trace += InstalledGame::Away(frame, what < 998 ? 30 : 700);
        }
        return trace;
    }

private:
    int Below(int count) { return static_cast<int>(m_Random() % static_cast<unsigned>(count)); }
    std::pair<int, int> Place() {
        if (Below(5) == 0)
            return {Below(1344) - 5, Below(760) - 5};
        return Controls[static_cast<std::size_t>(Below(std::size(Controls)))];
    }
    // Moves a finger up to five times, also beyond the edge of the screen. Then it may stay down for up to three seconds.
    std::string Drag(int frame, int finger, int x, int y) {
        std::string trace = InstalledGame::Down(frame, x, y, finger);
        for (int moves = Below(6); moves > 0; --moves)
            trace += InstalledGame::Move(++frame, x += Below(400) - 200, y += Below(400) - 200, finger);
        return trace + InstalledGame::Up(frame + 1 + Below(Below(60) + 1), finger);
    }

    std::mt19937 m_Random;
};

// Presses "OK" or "cancel" and "enter", types a name, closes a page, chooses another server in place of a closed one, and
// goes from the meadow to the pond or back. A fight has to be paused for that, since its ways to other places are hidden
// otherwise. Some of these taps may lead through a door, so the button for the way back is pressed once more at the end.
std::string LookForTheWayOut(int from) {
    std::string trace;
    for (int frame = from; frame < from + Patient; frame += 120)
        trace +=
            InstalledGame::Tap(frame, 667, 221) + InstalledGame::Tap(frame + 5, 473, 183) + InstalledGame::Enter(frame + 10) +
            InstalledGame::Tap(frame + 16, 667, 447) + InstalledGame::Type(frame + 20, "A") + InstalledGame::Tap(frame + 24, 861, 299) +
            InstalledGame::Tap(frame + 26, 1144, 78) + InstalledGame::Tap(frame + 30, 1254, 670) + InstalledGame::Tap(frame + 32, 879, 72) +
            InstalledGame::Tap(frame + 34, 596, 437) + InstalledGame::Tap(frame + 37, 206, 122) + InstalledGame::Tap(frame + 44, 186, 680) +
            InstalledGame::Away(frame + 58, 1) + InstalledGame::Tap(frame + 74, 186, 680) + InstalledGame::Away(frame + 118, 1);
    return trace;
}

int FrameOf(const std::string& log, std::size_t at) { return std::stoi(log.substr(log.rfind('\n', at) + 1)); }

// Returns the scenes in which the player was from this frame on. The client logs the scene whenever the app comes back from a pause.
std::set<std::string> PlacesSince(const std::string& log, int frame) {
    const std::string name = ", scene.name ";
    std::set<std::string> places;
    for (std::size_t at = log.find(name); at != log.npos; at = log.find(name, at + 1))
        if (FrameOf(log, at) >= frame)
            places.insert(log.substr(at + name.size(), log.find('\n', at) - at - name.size()));
    return places;
}

}  // namespace

// The player taps, presses keys and types at random, wherever this leads, while the connection is lost now and then
// and the app is sometimes paused. OMNI_FUZZ_ROUNDS=100 plays a hundred such games instead of one.
TEST(SampleMonkey, FindsNoFaultAndAlwaysAWayOut) {
    const int seed = FuzzSetting("OMNI_FUZZ_SEED", 1);
    for (int round = 0; round < FuzzSetting("OMNI_FUZZ_ROUNDS", 1); ++round) {
        SCOPED_TRACE(seed + round);
        Monkey monkey(seed + round);
        InstalledGame game(
            "game/CLIENT_PING times=3\ngame/CLIENT_PING times=1 cut=0\ngame/CLIENT_PING times=3\ngame/CLIENT_PING times=1 mute=0\n"
            "game/ENTERROLE_REQ times=1\ngame/ENTERROLE_REQ times=1 cut=0\n");
        std::string start = InstalledGame::EnterAsNew(90);
        for (int left = Wild; left > 0; start = InstalledGame::Enter(90)) {
            const int end = 150 + left, frames = end + Patient;
            std::map<int, std::string> pictures;
            for (int frame = 45; frame < frames; frame += 100)
                pictures[frame] = "latest";
            const std::string log = game.Play(
                frames, start + monkey.Play(150, end) + LookForTheWayOut(end), "one", InstalledGame::PicturesOf("monkey", pictures));
            ExpectNoError(log);
            const int last = FrameOf(log, log.size() - 2);
            if (last == frames)
                EXPECT_THAT(PlacesSince(log, end + Patient / 2), testing::IsSupersetOf({"Meadow", "Pond"}));
            // Somebody who has left the game starts it again.
            left = last < frames ? left - last : 0;
            game.IsRemembered = true;
        }
    }
}
