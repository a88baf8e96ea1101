/*
 * Checks that named texts outlast the process that stored them, stay unreadable in the folder and
 * survive other writers, a busy disk and damaged files. Most tests store in a child process and
 * read in the parent, whose own store has not been used until then, so that its first Get has to
 * take the texts from the disk.
 */
#include "engine/device/CredentialStore.h"

#include "engine/base/Files.h"
#include "engine/device/Folders.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <optional>

#include <sys/wait.h>
#include <unistd.h>

using testing::HasSubstr;
using testing::Not;

namespace {

void StoreInAnotherRun() {
    // Asked for before the child starts, so that both processes work in the same folder.
    Folders::Persistent();
    EXPECT_EXIT((CredentialStore::Set("Password", "correct horse"), CredentialStore::Set("Gone", "x"), CredentialStore::Delete("Gone"),
                 CredentialStore::Save(), std::_Exit(0)),
                testing::ExitedWithCode(0), "");
}

std::string StoredFile() { return Folders::Persistent() + "/credentials"; }

}  // namespace

TEST(CredentialStore, KeepsTextsUnreadableForOthers) {
    StoreInAnotherRun();
    EXPECT_EQ(CredentialStore::Get("Password"), "correct horse");
    EXPECT_EQ(CredentialStore::Get("Gone"), "");
    // Looks at whatever lies in the folder, not just at StoredFile(), so that a name or text left
    // in a second file is noticed too.
    for (const auto& file : std::filesystem::directory_iterator(Folders::Persistent())) {
        EXPECT_EQ(file.status().permissions(), std::filesystem::perms::owner_read | std::filesystem::perms::owner_write) << file.path();
        const std::string bytes = Files::ReadBytes(file.path().string());
        EXPECT_THAT(bytes, Not(HasSubstr("correct horse")));
        EXPECT_THAT(bytes, Not(HasSubstr("Password")));
    }
}

TEST(CredentialStore, TheProgramMayEndWhileTheDiskStillTakesAText) {
    const auto end = [] {
        CredentialStore::Set("Password", "correct horse");
        CredentialStore::Save();
        CredentialStore::Set("Password", "battery");
        CredentialStore::SaveIfDue();
        // Unlike std::_Exit, this destroys static objects, possibly while a text is still being
        // written. The outcome depends on timing, hence the ten tries below.
        std::exit(0);
    };
    for (int i = 0; i < 10; ++i)
        EXPECT_EXIT(end(), testing::ExitedWithCode(0), "");
}

TEST(CredentialStore, TwoClientsOnOneFolderKeepEachOthersTexts) {
    Folders::Persistent();
    const auto runBoth = [] {
        CredentialStore::Get("Password");  // before the fork: both processes know of nothing that is stored
        if (fork() == 0) {
            CredentialStore::Set("Password", "correct horse");
            CredentialStore::Save();
            std::_Exit(0);
        }
        // The other process has finished its Save by now, while this one still remembers an empty
        // store. Its own Save must add "Token" without dropping "Password".
        wait(nullptr);
        CredentialStore::Set("Token", "own");
        CredentialStore::Save();
        std::_Exit(0);
    };
    EXPECT_EXIT(runBoth(), testing::ExitedWithCode(0), "");
    EXPECT_EQ(CredentialStore::Get("Password"), "correct horse");
    EXPECT_EQ(CredentialStore::Get("Token"), "own");
}

TEST(CredentialStore, NoFrameWaitsForTheDisk) {
    const auto runFrames = [] {
        // The lock is released by this same thread further down. If SaveIfDue waited for it, the
        // child would hang until alarm(10) ends it with a signal, and the expected exit code 0
        // would not come.
        std::optional<Files::FolderLock> disk(Folders::Persistent());  // as if another process were writing, until the reset
        CredentialStore::Set("Password", "horse");
        CredentialStore::SaveIfDue();
        CredentialStore::Set("Password", "correct horse");
        CredentialStore::SaveIfDue();
        disk.reset();
        CredentialStore::Save();
        std::_Exit(0);
    };
    Folders::Persistent();
    EXPECT_EXIT((alarm(10), runFrames()), testing::ExitedWithCode(0), "");
    EXPECT_EQ(CredentialStore::Get("Password"), "correct horse");
}

TEST(CredentialStore, FoldersInItsPlaceKeepNothingFromBeingStored) {
    for (const char* const ending : {"", ".key"})
        Files::MakeFolder(StoredFile() + ending);
    StoreInAnotherRun();
    EXPECT_EQ(CredentialStore::Get("Password"), "correct horse");
}

TEST(CredentialStore, AChangedFileIsNotBelieved) {
    StoreInAnotherRun();
    std::string bytes = Files::ReadBytes(StoredFile());
    // One flipped bit has to make the whole file count as unreadable. The index lies within the
    // file only if that has more than 20 bytes: with 100 bytes it is 60.
    bytes[bytes.size() / 2 + 10] ^= 1;
    Files::Write(StoredFile(), bytes);
    testing::internal::CaptureStdout();
    EXPECT_EQ(CredentialStore::Get("Password"), "");
    EXPECT_THAT(testing::internal::GetCapturedStdout(), HasSubstr("\terror\tThe stored credentials cannot be read"));
    CredentialStore::Set("Password", "new");
    EXPECT_EQ(CredentialStore::Get("Password"), "new");
}
