#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "tests/Folders.h"
#include "tests/sample/InstalledGame.h"
#include "tests/sample/Sight.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <string>

namespace {

// What "Making a game" says under "Begin", done word for word: its commands, then its files.
bool PackGameOfTheDocument(const std::string& packed) {
    const std::string folder = Files::FolderOf(packed) + "/tree";
    Files::MakeFolder(folder);
    std::string commands = "set -e; cd " + folder + "; ln -s " + Quoted(SourceFolder + "/content") + " content\n", file;
    bool isInBegin = false, isCode = false;
    for (const std::string& line : Split(Files::ReadText(SourceFolder + "/docs/making-a-game.md"), '\n')) {
        if (line.starts_with("## "))
            isInBegin = line == "## Begin";
        if (!isInBegin)
            continue;
        if (line.starts_with("    ") && !isCode && line.find("./play") == line.npos)
            commands += line + "\n";
        else if (line.starts_with("```"))
            isCode = !isCode;
        else if (isCode && line.starts_with("-- ") && line.ends_with(".lua"))
            commands += (file.empty() ? "" : "END\n") + ("mkdir -p mygame/" + Files::FolderOf(file = line.substr(3))) + "\ncat > mygame/" +
                        file + " <<'END'\n";
        else if (isCode)
            commands += line + "\n";
    }
    commands += "END\n" + Quoted(BuildFolder + "/omni-pack") + " mygame " + packed;
    Files::Write(folder + "/commands", commands);
    return std::system(("bash " + folder + "/commands 2> " + folder + "/messages").c_str()) == 0;
}

}  // namespace

TEST(FirstGame, OfTheDocumentCanBePlayedAndBeginsAnewAfterAnAbsence) {
    InstalledGame game("", PackGameOfTheDocument);
    const std::string trace = InstalledGame::Enter(90) + InstalledGame::Away(200, 700) + InstalledGame::Enter(330);
    const std::string pictures = InstalledGame::PicturesOf("first-game", {{180, "first"}, {420, "second"}});
    ExpectInOrder(game.Play(421, trace, "one", pictures), {"创建角色成功", "Here we are.", "Here we are."});
    const Sight first(BuildFolder + "/first-game/first.png"), second(BuildFolder + "/first-game/second.png");
    EXPECT_GT(first.CountLike({0, 0, 1334, 750}, {159, 212, 232, 255}), 900'000);  // the sky
    EXPECT_EQ(first.Difference(second), 0);                                      // and the same box before it
}
