/*
 * Writes input as lines of JSON, runs the built game as a separate process with them, and checks
 * the log it leaves. The constructor makes a temporary folder and packs a game into it; Play
 * starts the servers through Serve, writes the trace there and returns the log. Traces are plain
 * strings, so the results of Tap, Drag and the like are joined with +. With IsRemembered set, Play
 * needs a server from an earlier Serve or Play.
 */
#include "tests/sample/InstalledGame.h"

#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "tests/Folders.h"

#include <gmock/gmock.h>

#include <cstdlib>
#include <utility>

// For frame 90 this presses at 90, taps at 110, types at 114 and confirms at 120.
std::string InstalledGame::EnterAsNew(int frame) {
    return Enter(frame) + Tap(frame + 20, 667, 447) + Type(frame + 24, "Ada") + Tap(frame + 30, 861, 299);
}

namespace {

std::string Touch(int frame, int finger, const std::string& what) {
    return "{\"frame\": " + ToText(frame) + ", \"touch\": " + ToText(finger) + ", " + what + "}\n";
}
std::string At(const char* what, int x, int y) { return "\"" + std::string(what) + "\": [" + ToText(x) + ", " + ToText(y) + "]"; }

}  // namespace

std::string InstalledGame::Tap(int frame, int x, int y) { return Touch(frame, 0, At("down", x, y) + ", \"up\": true"); }
std::string InstalledGame::Down(int frame, int x, int y, int finger) { return Touch(frame, finger, At("down", x, y)); }
std::string InstalledGame::Move(int frame, int x, int y, int finger) { return Touch(frame, finger, At("move", x, y)); }
std::string InstalledGame::Up(int frame, int finger) { return Touch(frame, finger, "\"up\": true"); }

// Three places from frame 300 give a touch at 300, moves at 301 and 302, and the lift at 303. The
// finger is passed explicitly because default arguments don't apply through a function pointer.
std::string InstalledGame::Drag(int frame, std::initializer_list<std::pair<int, int>> way) {
    std::string trace;
    for (const auto& [x, y] : way)
        trace += (trace.empty() ? Down : Move)(frame++, x, y, 0);
    return trace + Up(frame);
}

// The text goes into the JSON as it stands, so quotes and backslashes must already be escaped.
std::string InstalledGame::Type(int frame, const std::string& text) {
    return "{\"frame\": " + ToText(frame) + ", \"text\": \"" + text + "\"}\n";
}
std::string InstalledGame::Key(int frame, const std::string& key) {
    return "{\"frame\": " + ToText(frame) + ", \"key\": \"" + key + "\"}\n";
}

std::string InstalledGame::Away(int frame, int seconds) {
    return "{\"frame\": " + ToText(frame) + ", \"pause\": " + ToText(seconds) + "}\n";
}

std::string InstalledGame::PicturesOf(const std::string& folder, const std::map<int, std::string>& names) {
    Files::MakeFolder(BuildFolder + "/" + folder);
    std::string options;
    for (const auto& [frame, name] : names)
        options += " --picture " + ToText(frame) + "=" + Quoted(BuildFolder + "/" + folder + "/" + name + ".png");
    return options;
}

void ExpectInOrder(const std::string& log, const std::vector<std::string>& lines) {
    std::size_t at = 0;
    for (const std::string& line : lines) {
        at = log.find("\tinfo\t" + line, at);
        ASSERT_NE(at, log.npos) << line << "\n" << log;
        // The next search begins one character on, so a text listed twice needs two messages.
        ++at;
    }
    ExpectNoError(log);
}

void ExpectNoError(const std::string& log) { EXPECT_THAT(log, testing::Not(testing::ContainsRegex("\t(error|exception)\t"))); }

InstalledGame::InstalledGame(std::string rules, const std::function<bool(const std::string&)>& pack) : m_Rules(std::move(rules)) {
    // mkdtemp writes the real name over the Xs in m_Folder, so it has to run before Content() is
    // used.
    EXPECT_TRUE(mkdtemp(m_Folder.data()));
    EXPECT_TRUE(pack(Content()));
    Files::Write(m_Folder + "/rules", m_Rules);
}

InstalledGame::~InstalledGame() { Files::DeleteFolder(m_Folder); }

void InstalledGame::Serve() {
    m_Server = std::make_unique<ServerProcess>(std::vector<std::string>{
        "--game", "0", "--key", "dewdrops", "--date", "2024-03-09T15:07:42", "--rules", m_Folder + "/rules", Content() + "/server",
        "meadow/assets=" + Content()});
    // The address is known only once the server runs. The text comes from the source folder, since
    // the packed copy no longer has the default address after a first Serve.
    Files::Write(Content() + "/extra.json",
                 Replace(Files::ReadText(SourceFolder + "/content/extra.json"), "http://127.0.0.1:8010", m_Server->Address()));
}

std::string InstalledGame::Play(int frames, const std::string& trace, const std::string& player, const std::string& options) {
    if (!IsRemembered)
        Serve();
    const std::string data = m_Folder + "/" + player;
    Files::Write(m_Folder + "/trace", trace);
    const std::string command =
        Quoted(BuildFolder + "/omni") + " --headless --frames " + ToText(frames) + " --frame-time 0.05 --seed 1 --content " + Content() +
        " --data " + data + " --input " + m_Folder + "/trace" + (HasAccounts ? " --accounts " + m_Server->Address() + "/accounts" : "") +
        options + " > " + m_Folder + "/log";
    EXPECT_EQ(std::system(command.c_str()), 0);
    const std::string log = Replace(Replace(Files::ReadText(m_Folder + "/log"), data, ""), m_Server->Address(), "SERVER");
    return Replace(log, "127.0.0.1:" + ToText(m_Server->GamePort), "GAMESERVER");
}
