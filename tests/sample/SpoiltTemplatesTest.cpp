#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "tests/Folders.h"
#include "tests/Fuzz.h"
#include "tests/sample/InstalledGame.h"

#include <gmock/gmock.h>

#include <cstdlib>
#include <random>

namespace {

// Screens that native code opens and fills on the way into the game.
constexpr const char* Templates[] = {
    "resources/UIPrefab/UI_BlurBackgroundShot", "resources/UIPrefab/UI_Logo_Panel",  "resources/UIPrefab/UI_MessageBox_Local",
    "resources/UIPrefab/UI_ResUpdate_Panel",    "screens/ui_login_panel",            "screens/UI_LoginQueue_Panel",
    "screens/UI_NetConnecting_Panel",           "screens/UI_FadeInOut_Panel",        "screens/UI_Loading_Panel",
};

// The template as it is, but for one of its objects or components.
std::string WithoutOne(const std::string& description, int piece) {
    return "local function make() " + description + R"(
end
local made, places = make(), {}
local function gather(thing)
    for place, part in pairs(thing) do
        if type(place) == "number" and type(part) == "table" then
            places[#places + 1] = {thing, place}
            gather(part)
        end
    end
end
gather(made)
local thing, place = unpack(places[)" + ToText(piece) + R"( % #places + 1])
thing[place] = false  -- thing[place](false) gives an error with its name
return made)";
}

// Looks at the servers, is told that one is full, stands in a queue, is new, and tries all of it again and again.
std::string Player(int frames) {
    using Game = InstalledGame;
    std::string trace = Game::Tap(78, 887, 72) + Game::Tap(83, 1047, 437) + Game::Tap(86, 206, 122);
    for (int frame = 90; frame < frames; frame += 60)
        trace += Game::Enter(frame) + Game::Tap(frame + 20, 667, 204) + Game::Tap(frame + 26, 667, 221) + Game::Tap(frame + 32, 667, 447) +
                 Game::Type(frame + 36, "A") + Game::Tap(frame + 42, 861, 299) + Game::Tap(frame + 48, 206, 122) + Game::Key(frame + 54, "Return");
    return trace;
}

}  // namespace

// What a template lacks costs no more than what that was for. OMNI_FUZZ_ROUNDS and OMNI_FUZZ_SEED look elsewhere.
TEST(SpoiltTemplates, LetThePlayerInOrSayWhatIsMissing) {
    InstalledGame game("game/TOKEN_LOGIN_REQ times=1 answer=3\ngame/TOKEN_LOGIN_REQ times=1 queue=3\n");
    const std::string content = game.Content() + ".made";
    ASSERT_EQ(std::system(("cp -rL " + Quoted(SourceFolder + "/content") + " " + Quoted(content)).c_str()), 0);
    std::mt19937 random(static_cast<unsigned>(FuzzSetting("OMNI_FUZZ_SEED", 1)));
    for (int round = FuzzSetting("OMNI_FUZZ_ROUNDS", 4); round; --round) {
        const std::string file = content + "/" + Templates[random() % std::size(Templates)] + ".lua", sound = Files::ReadText(file);
        const int piece = static_cast<int>(random() % 100'000);
        SCOPED_TRACE(file + ", piece " + ToText(piece));
        Files::Write(file, WithoutOne(sound, piece));
        const std::string pack = Quoted(BuildFolder + "/omni-pack") + " " + Quoted(content) + " " + Quoted(game.Content()) + " 2> " + content + ".problems";
        const bool isPacked = std::system(pack.c_str()) == 0;
        Files::Write(file, sound);
        if (!isPacked) {
            EXPECT_THAT(Files::ReadText(content + ".problems"), testing::HasSubstr(".lua:")) << "a maker is told where";
            continue;
        }
        const std::string log = game.Play(900, Player(900), "player" + ToText(round));
        EXPECT_THAT(log, testing::ContainsRegex("\t(error|exception)\t|The meadow is there"));
    }
}
