/*
 * Checks that numbers and texts stored under names reach a JSON file and come back in a later run,
 * also when saving is delayed, threads run out, another client writes or the file is damaged. A
 * process keeps its values in memory, so tests that need a fresh start do their work through
 * InAnotherRun, in a child process with the same folder.
 */
#include "engine/device/Preferences.h"

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/device/Folders.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <pthread.h>
#include <system_error>
#include <thread>

using testing::HasSubstr;

namespace {

std::string StoredFile() { return Folders::Persistent() + "/preferences.json"; }

// Runs the function in a child process, which stands for another run of the program.
void InAnotherRun(const std::function<void()>& run) {
    Folders::Persistent();
    EXPECT_EXIT((run(), std::_Exit(0)), testing::ExitedWithCode(0), "");
}

}  // namespace

TEST(Preferences, OutliveARunWithAllTheirKinds) {
    // Line break, quotes, a character of several bytes and a control character: JSON has to escape
    // some of them and keep the others as they are.
    const std::string odd = "line\nbreak \"quoted\" \xE4\xB8\xAD \x01";
    InAnotherRun([&] {
        Preferences::SetInt("LastServer", -7);
        Preferences::SetText("User", odd);
        Preferences::SetText("", "");
        Preferences::SetText("Gone", "x");
        Preferences::Delete("Gone");
        Preferences::Delete("never there");
        Preferences::Save();
    });
    EXPECT_EQ(Preferences::GetInt("LastServer"), -7);
    EXPECT_EQ(Preferences::GetText("User"), odd);
    EXPECT_TRUE(Preferences::Has(""));
    EXPECT_FALSE(Preferences::Has("Gone"));

    // A value of the other kind counts as missing, so the caller's default comes back. Setting a
    // text replaces the number under that name.
    EXPECT_EQ(Preferences::GetText("LastServer", "other kind"), "other kind");
    EXPECT_EQ(Preferences::GetInt("User", 5), 5);
    EXPECT_EQ(Preferences::GetInt("missing"), 0);
    EXPECT_EQ(Preferences::GetText("missing"), "");
    Preferences::SetText("LastServer", "now a text");
    EXPECT_EQ(Preferences::GetInt("LastServer"), 0);
}

TEST(Preferences, AreSavedShortlyAfterAChange) {
    Preferences::SetInt("a", 1);
    Preferences::SaveIfDue();
    EXPECT_FALSE(Files::Exists(StoredFile())) << "not with every change";
    std::this_thread::sleep_for(std::chrono::milliseconds(1100));
    Preferences::SaveIfDue();
    for (int tries = 0; tries < 1000 && !Files::Exists(StoredFile()); ++tries)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));  // another thread writes the file
    EXPECT_THAT(Files::ReadText(StoredFile()), HasSubstr("\"a\": 1"));
}

// Scripts can start so many host lookups at once, each on a thread of its own, that the system allows no more threads.
TEST(Preferences, AreSavedWithoutAThreadOfTheirOwn) {
    pthread_attr_t wish;
    pthread_attr_init(&wish);
    // 2^46 bytes are 64 TiB of stack for each thread that asks for no size of its own, so starting
    // one fails. The EXPECT_THROW makes sure of that before Save has to manage without a thread.
    pthread_attr_setstacksize(&wish, std::size_t(1) << 46);
    pthread_setattr_default_np(&wish);
    EXPECT_THROW(std::thread([] {}), std::system_error);
    Preferences::SetInt("a", 1);
    Preferences::Save();
    EXPECT_THAT(Files::ReadText(StoredFile()), HasSubstr("\"a\": 1"));
}

TEST(Preferences, TwoClientsOnOneFolderKeepEachOthersValues) {
    Preferences::SetInt("mine", 1);
    Preferences::SetInt("ours", 1);
    Preferences::SetInt("gone", 1);
    Preferences::Save();
    InAnotherRun([] {
        Preferences::SetInt("theirs", 2);
        Preferences::SetInt("ours", 2);
        Preferences::Delete("gone");
        Preferences::Save();
    });
    // Only "mine" has changed here since the last Save. The 1 that this process remembers for
    // "ours" must not replace the other client's 2, nor may "gone" come back.
    Preferences::SetInt("mine", 3);
    Files::MakeFolder(StoredFile() + ".new");  // in place of the temporary file, so that the next Save fails
    Preferences::Save();
    Files::DeleteFolder(StoredFile() + ".new");
    // The failed Save must not have marked "mine" as stored, or the 3 would be missing now.
    Preferences::Save();
    const Json stored = Json::Parse(Files::ReadText(StoredFile()));
    EXPECT_EQ(stored.Write(), R"({"mine":3,"ours":2,"theirs":2})");
}

TEST(Preferences, ADamagedFileIsReportedAndKeptAside) {
    Files::Write(StoredFile(), "{\"User\": \"cut o");
    testing::internal::CaptureStdout();
    // The first access reads the file, so the error appears here. The damaged text must still be
    // found under another name after the next Save.
    EXPECT_FALSE(Preferences::Has("User"));
    EXPECT_THAT(testing::internal::GetCapturedStdout(), HasSubstr("\terror\tThe stored preferences are damaged"));
    Preferences::SetInt("a", 1);
    Preferences::Save();
    EXPECT_THAT(Files::ReadText(StoredFile()), HasSubstr("\"a\": 1"));
    EXPECT_EQ(Files::ReadText(StoredFile() + ".damaged"), "{\"User\": \"cut o");
}

TEST(Preferences, StartAnewWhateverHasTheirPlace) {
    const auto start = [] {
        Preferences::SetInt("a", 1);
        Preferences::Save();
    };
    // This is valid JSON, but no object with names and values.
    Files::Write(StoredFile(), "[]");
    InAnotherRun(start);
    EXPECT_THAT(Files::ReadText(StoredFile()), HasSubstr("\"a\": 1"));
    Files::Delete(StoredFile());
    Files::Delete(StoredFile() + ".damaged");
    // A folder cannot be overwritten like a file, so Save has to get it out of the way first.
    Files::MakeFolder(StoredFile());
    InAnotherRun(start);
    EXPECT_THAT(Files::ReadText(StoredFile()), HasSubstr("\"a\": 1"));
}
