/*
 * Calls FriendChatTools from Lua and compares the results with the files and folders under the
 * persistent folder. Asking for a file's path also makes its folder, which writing needs, so the
 * tests ask for a path first. Further tests expect that names and paths which lead elsewhere are
 * refused, that GetGmFilePath() depends on the device, and that an object's children go when a
 * frame runs.
 */
#include "client/ui/text/FriendChatTools.h"

#include "engine/base/Files.h"
#include "engine/device/Device.h"
#include "engine/device/Folders.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "tests/frame/Witness.h"
#include "tests/script/ScriptFixture.h"

using testing::HasSubstr;

namespace {

class FriendChatTools_ : public ScriptFixture {
protected:
    FriendChatTools_() {
        State->Globals().Set("root", Root);
        Run("tools = FriendChatTools");
    }
    // The names of all cache folders, in order.
    std::string CacheFolders() {
        // The list counts from 0, unlike a Lua table. The names are sorted, so it doesn't matter
        // in which order the folders are found.
        return Run(
            "local all, names = tools.GetAllChatFolder(), {} if not all then return 'none' end"
            " for i = 0, all.Count - 1 do names[#names + 1] = all[i] end table.sort(names) return table.concat(names, ' ')");
    }
    const std::string Root = Folders::Persistent();
};

}  // namespace

TEST_F(FriendChatTools_, KeepsChatsInFolders) {
    EXPECT_EQ(CacheFolders(), "none");
    EXPECT_EQ(Run("return tools.GetListFileName('all')"), Root + "/chatcache/all/listcache.txt");
    EXPECT_EQ(Run("path = tools.GetChatFileName('1.txt', 'Ada', 'player 7') return path"), Root + "/chatcache/player 7/Ada/1.txt");
    // Only paths have been asked for, yet both folders exist: "all" and "player 7".
    EXPECT_EQ(CacheFolders(), "all player 7");
    EXPECT_EQ(Run("return '[' .. tools.ReadChatHistory(path) .. ']'"), "[]");

    Run("tools.WriteChatHistory(path, 'ab\\r\\ncd\\n火')");
    // Line breaks of both kinds are gone when the text is read.
    EXPECT_EQ(Run("return tools.ReadChatHistory(tools.GetChatFileName('1.txt', 'Ada', 'player 7'))"), "abcd火");
    Run("tools.WriteChatHistory(path, 'xyz')");
    EXPECT_EQ(Files::ReadBytes(Root + "/chatcache/player 7/Ada/1.txt"), "xyz");
    EXPECT_NE(Run("tools.WriteChatHistory(path, nil)"), "");
    EXPECT_EQ(Run("return tools.ReadChatHistory(path)"), "xyz");

    // "All" differs from "all" in its case, so that folder stays.
    Run("tools.DeleteFolderByName('All') tools.DeleteFolderByName('player 7')");
    EXPECT_EQ(CacheFolders(), "all");
    EXPECT_THAT(Run("return tools.ReadChatHistory(path)"), HasSubstr("1.txt"));
    EXPECT_THAT(Run("tools.WriteChatHistory(path, 'x')"), HasSubstr("1.txt")) << "its folder has gone";
    Run("tools.DeleteFolderByName('all')");
    EXPECT_EQ(CacheFolders(), "none");
    Run("tools.GetListFileName('new')");
    EXPECT_EQ(CacheFolders(), "new");
}

TEST_F(FriendChatTools_, NamesNeverLeaveTheirFolder) {
    Run("tools.GetListFileName('a')");
    Files::Write(Root + "/credentials", "secret");
    // Run() returns the error, or "done" if the call went through. The last two names contain a
    // zero character: if the first of them were cut there, two dots would be left.
    for (const char* name : {"''", "'.'", "'..'", "'../a'", "'a/b'", "'a\\\\b'", "'..\\0x'", "'a\\0'"})
        for (const char* call : {"DeleteFolderByName(%)", "GetListFileName(%)", "GetGmFilePath(%)", "GetChatFileName(%, 'a', 'b')",
                                 "GetChatFileName('a', %, 'b')", "GetChatFileName('a', 'b', %)"}) {
            std::string code = call;
            code.replace(code.find('%'), 1, name);
            EXPECT_THAT(Run("tools." + code + " return 'done'"), HasSubstr("is no name")) << code;
        }
    // The last three calls aim at the file beside the chat folder, one of them by way of that
    // folder. Writing an empty text would erase it, so its content is compared at the end.
    for (const char* call : {"GetListFileName(nil)", "DeleteFolderByName()", "ReadChatHistory(nil)", "ReadChatHistory('/etc/hostname')",
                             "ReadChatHistory(root .. '/credentials')", "WriteChatHistory(root .. '/credentials', '')",
                             "ReadChatHistory(root .. '/chatcache/../credentials')"})
        EXPECT_NE(Run(std::string("tools.") + call + " return 'done'"), "done") << call;
    EXPECT_EQ(CacheFolders(), "a");
    EXPECT_EQ(Files::ReadBytes(Root + "/credentials"), "secret");
}

TEST_F(FriendChatTools_, KnowsWhereTheGameIsMade) {
    Folders::SetData(Root + "/project");
    struct Case {
        Platform Kind;
        bool IsEditor;
        std::string Expected, Path;
    };
    const std::string onDevice = Root + "/gm/Config/a.json", inProject = Root + "/project/VantorFramework/Config//client/a.json";
    // An editor counts as one only on Windows and macOS here: Android with IsEditor set still
    // gives false and the path on the device.
    for (const Case& c :
         {Case{Platform::Android, false, "false", onDevice},
          {Platform::Windows, false, "false", onDevice},
          {Platform::Android, true, "false", onDevice},
          {Platform::Windows, true, "true", inProject},
          {Platform::MacOs, true, "true", inProject}}) {
        DeviceProfile device;
        device.Kind = c.Kind;
        device.IsEditor = c.IsEditor;
        Device::SetProfile(device);
        EXPECT_EQ(Run("return tostring(tools.IsEditor)"), c.Expected);
        EXPECT_EQ(Run("gm = tools.GetGmFilePath('a.json') return gm"), c.Path);
        // Writing fails where there is no folder, as the first test shows, so GetGmFilePath() must
        // have made this one.
        EXPECT_EQ(Run("tools.WriteChatHistory(gm, '{\\n}') return tools.ReadChatHistory(gm)"), "{}");
    }
    // The path starts with a permitted one, but the steps upwards in it are refused.
    EXPECT_THAT(Run("return tools.ReadChatHistory(gm .. '/../../../../credentials')"), HasSubstr("is no name"));
    EXPECT_NE(Run("tools.IsEditor = false return 'done'"), "done");
}

TEST_F(FriendChatTools_, EmptiesAnObject) {
    FrameLoop loop;
    SceneObject* const parent = SceneObject::Create("parent");
    Run("tools.DeleteAllChilds(SceneObject.Find('parent'))");
    for (int i = 0; i < 3; ++i)
        SceneObject::Create("child")->SetParent(parent, false);
    EXPECT_NE(Run("tools.DeleteAllChilds(nil) return 'done'"), "done");
    // The children are still counted in the chunk that deletes them. They have gone only after the
    // frame below.
    EXPECT_EQ(Run("tools.DeleteAllChilds(SceneObject.Find('parent')) return SceneObject.Find('parent').Transform.ChildCount"), "3");
    loop.Run();
    EXPECT_EQ(parent->GetTransform().ChildCount(), 0);
}
