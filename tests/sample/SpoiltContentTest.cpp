#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "tests/Folders.h"
#include "tests/Fuzz.h"
#include "tests/sample/InstalledGame.h"

#include <gmock/gmock.h>

#include <cstdlib>
#include <optional>
#include <random>

namespace {

// Screens that native code opens, most of them on the way into the game.
constexpr const char* Templates[] = {
    "resources/UIPrefab/UI_BlurBackgroundShot", "resources/UIPrefab/UI_Logo_Panel", "resources/UIPrefab/UI_MessageBox_Local",
    "resources/UIPrefab/UI_ResUpdate_Panel",    "screens/ui_login_panel",           "screens/UI_LoginQueue_Panel",
    "screens/UI_NetConnecting_Panel",           "screens/UI_FadeInOut_Panel",       "screens/UI_Loading_Panel",
};
// Tables that only native code reads.
constexpr const char* Tables[] = {
    "client/ABFileConfigHead",
    "client/ABFileConfigIcon",
    "client/ABFileConfigUI",
    "client/AudioConfig",
    "normal/BadWords",
    "normal/CodeRanges",
    "normal/PrivacyConfig",
    "string.en/StringConfig_Hint",
    "string.en/StringConfig_Interface",
    "ui/UIPanelConfig",
};

// Returns a description of the same template without one of its parts: an object, a component, or a list of these.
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
local thing, place = unpack(places[)" +
           ToText(piece) + R"( % #places + 1])
thing[place] = false  -- to see which part this is, write thing[place](false) instead: omni-pack's error names it, unless it is a list
return made)";
}

// Returns a copy in which one value is missing, or replaced by another one.
Json Spoilt(const Json& json, std::mt19937& random) {
    const Json others[] = {nullptr, -7, 1e300, "", "x", true, Json::Array(), Json::Object()};
    if (json.Count() == 0 || random() % 8 == 0)
        return others[random() % std::size(others)];
    const std::size_t place = random() % json.Count();
    const bool isGone = random() % 4 == 0;
    if (json.IsObject()) {
        const auto& [name, value] = json.Members()[place];
        Json changed = json;
        if (isGone)
            changed.Remove(name);
        else
            changed.Set(name, Spoilt(value, random));
        return changed;
    }
    Json changed = Json::Array();
    for (std::size_t i = 0; i < json.Count(); ++i)
        if (i != place)
            changed.Add(json[i]);
        else if (!isGone)
            changed.Add(Spoilt(json[i], random));
    return changed;
}

// Input of a new player who chooses another server, which is full at first and then has a queue. Every 3 seconds, the player presses
// "enter", answers message boxes and gives a name, and also presses "OK" where it is drawn when the message box lacks a part.
std::string Player(int frames) {
    using Game = InstalledGame;
    std::string trace = Game::Tap(78, 887, 72) + Game::Tap(83, 1047, 437) + Game::Tap(86, 206, 122);
    for (int frame = 90; frame < frames; frame += 60)
        trace += Game::Tap(frame, 667, 150) + Game::Tap(frame + 14, 667, 319) + Game::Tap(frame + 16, 1027, 68) +
                 Game::Tap(frame + 18, 473, 182) + Game::Tap(frame + 20, 667, 204) + Game::Tap(frame + 26, 667, 221) +
                 Game::Tap(frame + 32, 667, 447) + Game::Type(frame + 36, "A") + Game::Tap(frame + 42, 861, 299) +
                 Game::Tap(frame + 48, 206, 122) + Game::Key(frame + 54, "Return");
    return trace;
}

// Spoils files of the sample game's content at random, and plays the game with them. OMNI_FUZZ_ROUNDS says how many
// files each test spoils, one at a time, and OMNI_FUZZ_SEED chooses other ones.
class SpoiltContent : public testing::Test {
protected:
    SpoiltContent() { EXPECT_EQ(std::system(("cp -rL " + Quoted(SourceFolder + "/content") + " " + Quoted(Content)).c_str()), 0); }

    // Plays the game as a new player with this text in place of the file, and returns the log. Returns nothing when
    // omni-pack has refused the text.
    std::optional<std::string> Play(const std::string& file, const std::string& spoiltFile, const std::string& text) {
        const std::string sound = Files::ReadText(file);
        Files::Delete(file);
        Files::Write(spoiltFile, text);
        const std::string pack =
            Quoted(BuildFolder + "/omni-pack") + " " + Quoted(Content) + " " + Quoted(Game.Content()) + " 2> " + Content + ".problems";
        const bool isPacked = std::system(pack.c_str()) == 0;
        Files::Delete(spoiltFile);
        Files::Write(file, sound);
        return isPacked ? std::optional(Game.Play(900, Player(900), "player" + ToText(++m_Players))) : std::nullopt;
    }

    InstalledGame Game{"game/TOKEN_LOGIN_REQ times=1 answer=3\ngame/TOKEN_LOGIN_REQ times=1 queue=3\n"};
    const std::string Content = Game.Content() + ".made";
    std::mt19937 Random{static_cast<unsigned>(FuzzSetting("OMNI_FUZZ_SEED", 1))};
    const int Rounds = FuzzSetting("OMNI_FUZZ_ROUNDS", 4);

private:
    int m_Players = 0;
};

}  // namespace

TEST_F(SpoiltContent, TemplatesLetThePlayerInOrSayWhatIsMissing) {
    for (int round = 0; round < Rounds; ++round) {
        const std::string file = Content + "/" + Templates[Random() % std::size(Templates)] + ".lua";
        const int piece = static_cast<int>(Random() % 100'000);
        SCOPED_TRACE(file + ", piece " + ToText(piece));
        if (const auto log = Play(file, file, WithoutOne(Files::ReadText(file), piece)))
            EXPECT_THAT(*log, testing::ContainsRegex("\t(error|exception)\t|The meadow is there"));
        else
            EXPECT_THAT(Files::ReadText(Content + ".problems"), testing::HasSubstr(".lua:")) << "a maker is told where";
    }
}

TEST_F(SpoiltContent, TablesLetThePlayerIn) {
    for (int round = 0; round < Rounds; ++round) {
        const std::string file = Content + "/lua/Config/" + Tables[Random() % std::size(Tables)] + ".json";
        const std::string text = Spoilt(Json::Parse(Files::ReadText(file)), Random).Write();
        SCOPED_TRACE(file + ": " + text);
        const auto log = Play(file, file + ".bytes", text);  // with the ending .bytes, omni-pack doesn't check the table's contents
        ASSERT_TRUE(log) << Files::ReadText(Content + ".problems");
        EXPECT_THAT(*log, testing::HasSubstr("The meadow is there"));
    }
}
