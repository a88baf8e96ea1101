/*
 * Drives the file cache from Lua and checks the results on disk. One test follows texts and
 * folders from creation to deletion; the other tries paths that the cache has to refuse and then
 * checks that the files are unchanged.
 */
#include "client/scripting/FileCacheManager.h"

#include "engine/base/Files.h"
#include "engine/device/Folders.h"
#include "tests/script/ScriptFixture.h"

using testing::HasSubstr;

namespace {

class FileCacheManagerTest : public ScriptFixture {
protected:
    FileCacheManagerTest() {
        Run("cache = FileCacheManager.Instance");
        State->Globals().Set("root", Root);
    }
    // Initialized before the constructor's body runs, although it is declared below it, so the
    // body can already pass it to Lua.
    const std::string Root = Folders::Persistent();
};

}  // namespace

TEST_F(FileCacheManagerTest, KeepsTextsInFolders) {
    // Asking for a path also creates an empty file and its folders, which is why the next read
    // gives an empty text and no error.
    EXPECT_EQ(Run("path = cache:GetFilePath('chat/7', 'friends') return path"), Root + "/chat/7/friends.txt");
    EXPECT_EQ(Run("return '[' .. cache:GetContent(path) .. ']'"), "[]");
    Run("cache:WriteContent(path, 'a\\nb\\r\\n火')");
    // Reading drops the line breaks, but the bytes on disk keep them, as the next check shows.
    EXPECT_EQ(Run("return cache:GetContent(cache:GetFilePath('chat/7', 'friends'))"), "ab火");
    EXPECT_EQ(Files::ReadBytes(Root + "/chat/7/friends.txt"), "a\nb\r\n火");
    // A byte order mark at the start and lone carriage returns are dropped as well.
    Files::Write(Root + "/chat/7/friends.txt", "\xEF\xBB\xBFold\rMac\r");
    EXPECT_EQ(Run("return cache:GetContent(path)"), "oldMac");
    Run("cache:WriteContent(path, '')");
    EXPECT_EQ(Files::Size(Root + "/chat/7/friends.txt"), 0);

    // A slash in the file name makes a folder too. The count 3 and the names 10, 7 and guild,
    // sorted as text and without their path, join to 3107guild.
    EXPECT_EQ(Run("cache:GetFilePath('chat', 'guild/a') cache:GetFilePath('chat/10', 'x')"
                  " local names = cache:GetChildFolders('chat') return names.Count .. names[0] .. names[1] .. names[2]"),
              "3107guild");
    EXPECT_EQ(Run("return cache:GetChildFolders('chat/10').Count"), "0");
    // A folder that doesn't exist gives nil, unlike an empty one, which gives a list of 0.
    EXPECT_EQ(Run("return tostring(cache:GetChildFolders('shop'))"), "nil");

    Run("cache:DeleteFile('chat/7', 'friends') cache:DeleteFile('chat/7', 'friends')");
    EXPECT_THAT(Run("return cache:GetContent(path)"), HasSubstr("friends.txt"));
    Run("cache:DeleteFolder('chat') cache:DeleteFolder('chat')");
    EXPECT_FALSE(Files::FolderExists(Root + "/chat"));
    // Writing doesn't bring back the deleted folder: only GetFilePath creates it, so the old path
    // now fails.
    EXPECT_THAT(Run("cache:WriteContent(path, 'a')"), HasSubstr("friends.txt"));
}

TEST_F(FileCacheManagerTest, ReachesNothingElse) {
    Files::Write(Root + "/credentials", "secret");
    Run("cache:GetFilePath('chat', 'a')");
    // A refused call raises an error, whose text Run returns. One that went through would return
    // 'done' and fail the check.
    for (const char* call : {
             "DeleteFolder('')",
             "DeleteFolder('.')",
             "DeleteFolder('./')",
             "DeleteFolder('/')",
             "DeleteFolder('..')",
             "DeleteFolder(' ')",
             "DeleteFolder('chat/..')",
             "DeleteFolder('/tmp')",
             "GetChildFolders('')",
             "GetFilePath('', 'a')",
             "GetFilePath('.', 'a')",
             "GetFilePath('chat', '../a')",
             "DeleteFile('chat/../..', 'a')",
             "GetContent('/etc/hostname')",
             "GetContent('')",
             "GetContent(root)",
             "GetContent(root .. '/credentials')",
             "GetContent(root .. '/./credentials')",
             "GetContent(root .. '//credentials')",
             "GetContent(root .. '/chat/../credentials')",
             "WriteContent(root .. '/credentials', '')",
             "WriteContent(root .. '/programs/Water', '')",
             "WriteContent(root .. '/./omniprj//assets/Android/lua_64.vantor3d', '')",
             "GetFilePath('programs/new', 'a')",
             "DeleteFolder('omniprj')",
             "DeleteFolder('credentials')",
             "GetFilePath('credentials', 'a')",
             "GetFilePath('./credentials.new/folder', 'a')",
             "GetFilePath('preferences.json', 'a')",
         })
        EXPECT_THAT(Run(std::string("cache:") + call + " return 'done'"), testing::AnyOf(HasSubstr("is no f"), HasSubstr("leads out")))
            << call;
    // The refusals alone don't prove that nothing happened first, so the contents and the file in
    // chat are checked too.
    EXPECT_EQ(Files::ReadBytes(Root + "/credentials"), "secret");
    EXPECT_TRUE(Files::Exists(Root + "/chat/a.txt"));
}
