#include "tests/sample/InstalledGame.h"

#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "tests/Folders.h"
#include "tests/pack/PackedContent.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <utility>

std::string InstalledGame::EnterAsNew(int frame) {
    return Enter(frame) + Tap(frame + 20, 667, 447) + Type(frame + 24, "Ada") + Tap(frame + 30, 861, 299);
}

std::string InstalledGame::Tap(int frame, int x, int y) {
    return "{\"frame\": " + ToText(frame) + ", \"touch\": 0, \"down\": [" + ToText(x) + ", " + ToText(y) + "], \"up\": true}\n";
}

std::string InstalledGame::Type(int frame, const std::string& text) {
    return "{\"frame\": " + ToText(frame) + ", \"text\": \"" + text + "\"}\n";
}

InstalledGame::InstalledGame(std::string rules) : m_Rules(std::move(rules)) {
    EXPECT_TRUE(mkdtemp(m_Folder.data()));
    EXPECT_TRUE(PackSampleGame(Content()));
    Files::Write(m_Folder + "/rules", m_Rules);
}

InstalledGame::~InstalledGame() { Files::DeleteFolder(m_Folder); }

void InstalledGame::Serve() {
    m_Server = std::make_unique<ServerProcess>(std::vector<std::string>{
        "--game", "0", "--key", "dewdrops", "--date", "2024-03-09T15:07:42", "--rules", m_Folder + "/rules", Content() + "/server", "meadow/assets=" + Content()});
    Files::Write(Content() + "/extra.json", Replace(Files::ReadText(SourceFolder + "/content/extra.json"), "http://127.0.0.1:8010", m_Server->Address()));
}

std::string InstalledGame::Play(int frames, const std::string& trace, const std::string& player, const std::string& options) {
    if (!IsRemembered)
        Serve();
    const std::string data = m_Folder + "/" + player;
    Files::Write(m_Folder + "/trace", trace);
    const std::string command = Quoted(BuildFolder + "/omni") + " --headless --frames " + ToText(frames) + " --frame-time 0.05 --seed 1 --content " +
                                Content() + " --data " + data + " --input " + m_Folder + "/trace" +
                                (HasAccounts ? " --accounts " + m_Server->Address() + "/accounts" : "") +
                                options + " > " + m_Folder + "/log";
    EXPECT_EQ(std::system(command.c_str()), 0);
    const std::string log = Replace(Replace(Files::ReadText(m_Folder + "/log"), data, ""), m_Server->Address(), "SERVER");
    return Replace(log, "127.0.0.1:" + ToText(m_Server->GamePort), "GAMESERVER");
}
