#include "tests/sample/InstalledGame.h"

#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "tests/Folders.h"
#include "tests/pack/PackedContent.h"

#include <gtest/gtest.h>

#include <cstdlib>

InstalledGame::InstalledGame() {
    EXPECT_TRUE(mkdtemp(m_Folder.data()));
    const std::string content = m_Folder + "/content";
    EXPECT_TRUE(PackSampleGame(content));
    m_Server = std::make_unique<ServerProcess>(std::vector<std::string>{content + "/server", "meadow/assets=" + content});
    Files::Write(content + "/extra.json", R"({"FileServerUrl": ")" + m_Server->Address() + R"(/"})");
}

InstalledGame::~InstalledGame() { Files::DeleteFolder(m_Folder); }

std::string InstalledGame::Play(int frames, const std::string& trace, const std::string& player, const std::string& options) {
    const std::string data = m_Folder + "/" + player;
    Files::Write(m_Folder + "/trace", trace);
    const std::string command = Quoted(BuildFolder + "/omni") + " --headless --frames " + ToText(frames) + " --frame-time 0.05 --seed 1 --content " +
                                m_Folder + "/content --data " + data + " --input " + m_Folder + "/trace" + options + " > " + m_Folder + "/log";
    EXPECT_EQ(std::system(command.c_str()), 0);
    return Replace(Files::ReadText(m_Folder + "/log"), data, "");
}
