/*
 * Lists a real folder through the script class, called both on the class and on an instance, and
 * deletes the folder at the end.
 */
#include "engine/base/Files.h"
#include "engine/device/Folders.h"
#include "tests/script/ScriptFixture.h"

TEST_F(ScriptFixture, TellsWhatFilesAFolderHolds) {
    const std::string folder = Folders::Downloads() + "/list";
    Files::MakeFolder(folder + "/more");
    Files::Write(folder + "/more/hidden", "");
    State->Globals().Set("folder", folder);
    // Only files directly in the folder count: more/hidden lies one level deeper, so the list is
    // still empty.
    EXPECT_EQ(Run("return #VantorBattleVersion.GetPathFileList(folder)"), "0");
    Files::Write(folder + "/rules", "");
    EXPECT_EQ(Run("return VantorBattleVersion.New().GetPathFileList(folder)[0] == folder .. '/rules'"), "True");
    EXPECT_EQ(Run("return (pcall(VantorBattleVersion.GetPathFileList, folder .. '/rules'))"), "False");
    Files::DeleteFolder(folder);
}
