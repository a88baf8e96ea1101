/*
 * Checks what the engine tells a game about its device, and how it deals with the system around
 * it: language, home folder, main thread and browser. The profile set with Device::SetProfile is
 * shared by the whole process, and Screen and IsReachable answer from it. Several tests also
 * change environment variables, so the order of the steps within a test matters.
 */
#include "engine/device/Device.h"

#include "engine/base/Files.h"
#include "engine/device/Folders.h"
#include "engine/device/MainThread.h"
#include "engine/device/OpenAddress.h"
#include "engine/device/Screen.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <pwd.h>
#include <sys/stat.h>
#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <thread>
#include <utility>

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

std::string Write(const std::string& text) {
    const std::string file = Folders::Persistent() + "/file";
    Files::Write(file, text);
    return file;
}

}  // namespace

TEST(Device, IsWhatItsProfileSays) {
    // These defaults hold only as long as nobody has set another profile.
    EXPECT_EQ(Device::Profile().Kind, Platform::Android);
    EXPECT_EQ(Screen::Width(), 1334);
    EXPECT_EQ(Device::Profile().UniqueId.size(), 32u);

    Device::SetProfile(Device::ReadProfile(Write(
        R"({"Language": "ChineseSimplified", "MemoryMegabytes": 1024, "Network": "None", "ScreenWidth": 2340,
            "ScreenDpi": 440, "Kind": "IPhone", "UniqueId": "me"})")));
    EXPECT_EQ(Device::Profile().Language, "ChineseSimplified");
    EXPECT_EQ(Device::Profile().MemoryMegabytes, 1024);
    EXPECT_EQ(Device::Profile().Kind, Platform::IPhone);
    EXPECT_EQ(Device::Profile().UniqueId, "me");
    EXPECT_EQ(Device::Profile().ApiLevel, 30) << "left out";
    EXPECT_FALSE(Device::IsReachable());
    EXPECT_EQ(Screen::Width(), 2340);
    // The JSON gives no height, so the default of 750 stays, just as ApiLevel does.
    EXPECT_EQ(Screen::Height(), 750);
    EXPECT_EQ(Screen::Dpi(), 440);

    Screen::SetResolution(1625, 750);
    EXPECT_EQ(Screen::Width(), 1625);
    // Both calls are ignored, one for a size that is far too large, the other for a width of 0.
    // The last usable resolution stays.
    Screen::SetResolution(1'000'000, 1'000'000);
    Screen::SetResolution(0, 750);
    EXPECT_EQ(Screen::Width(), 1625) << "it would be black from then on";
}

TEST(Device, SpeaksTheSystemsLanguage) {
    const auto speaks = [](const char* all, const char* messages, const char* general) {
        setenv("LC_ALL", all, 1);
        setenv("LC_MESSAGES", messages, 1);
        setenv("LANG", general, 1);
        // An empty profile makes the device look up the language again. LC_ALL goes before
        // LC_MESSAGES and that before LANG, and an empty variable counts as not set.
        Device::SetProfile({});
        return Device::Profile().Language;
    };
    EXPECT_EQ(speaks("", "", "de_AT.UTF-8"), "German");
    EXPECT_EQ(speaks("", "ko", "de_AT.UTF-8"), "Korean");
    EXPECT_EQ(speaks("C.UTF-8", "ko_KR", "th"), "English");
    EXPECT_EQ(speaks("", "", "zh_TW.UTF-8"), "ChineseTraditional");
    EXPECT_EQ(speaks("", "", "zh_CN.UTF-8"), "ChineseSimplified");
    // The code begins with "de", so comparing just two letters would wrongly give German.
    EXPECT_EQ(speaks("", "", "den_CA"), "English") << "Slavey, which it doesn't know";
    EXPECT_EQ(speaks("", "", ""), "English");
}

// Services and minimal shells may start programs without HOME and XDG_DATA_HOME.
TEST(Device, KeepsWhatThePlayerHasInHisHome) {
    ::unsetenv("XDG_DATA_HOME");
    ::setenv("HOME", "/home/ada", 1);
    EXPECT_EQ(Folders::OfUser(), "/home/ada/.local/share/omni");
    const std::string known = ::getpwuid(::getuid())->pw_dir + std::string("/.local/share/omni");
    ::setenv("HOME", "", 1);
    // An empty HOME must count as a missing one, or the folder would be /.local/share/omni at the
    // root. The user database then names the home.
    EXPECT_EQ(Folders::OfUser(), known);
    ::unsetenv("HOME");
    EXPECT_EQ(Folders::OfUser(), known);
}

TEST(Device, TurnsThePictureOfGamesThatAreHeldSideways) {
    const auto size = [](const char* type) {
        DeviceProfile device;
        device.Type = type;
        device.ScreenWidth = 1080;
        device.ScreenHeight = 2340;
        Device::SetProfile(device);
        return std::pair(Screen::Width(), Screen::Height());
    };
    EXPECT_EQ(size("Handheld"), std::pair(1080, 2340));
    // This outlasts the change of profile in size(), so the unturned handheld has to be checked
    // before it. From here on, 1080 x 2340 becomes 2340 x 1080 on a handheld.
    Screen::KeepSideways();
    EXPECT_EQ(size("Handheld"), std::pair(2340, 1080));
    EXPECT_EQ(size("Desktop"), std::pair(1080, 2340)) << "nobody turns it";
}

TEST(Device, AWrongProfileIsRefusedWithItsFault) {
    // Each fault is a part of the expected message, which must also name the file. For the cut-off
    // JSON, "file:" is just the end of the path that Write returns, followed by a colon.
    const struct {
        std::string Json, Fault;
    } cases[] = {
        {R"({"Langauge": "English"})", "Langauge is not known"},
        {R"({"Language": 1})", "Language"},
        {R"({"ScreenWidth": -1})", "ScreenWidth must not be negative"},
        {R"({"ScreenWidth": "wide"})", "ScreenWidth"},
        {R"({"ScreenHeight": 0})", "ScreenHeight is no size"},
        {R"({"Network": "local"})", "Network must be one of None, Mobile, Local"},
        {"[]", "is not a JSON object"},
        {"{", "file:"},
    };
    for (const auto& one : cases) {
        const std::string file = Write(one.Json);
        try {
            Device::ReadProfile(file);
            ADD_FAILURE() << one.Json;
        } catch (const std::runtime_error& error) {
            EXPECT_THAT(error.what(), AllOf(HasSubstr(file), HasSubstr(one.Fault)));
        }
    }
}

TEST(MainThread, RunsPostedCallsInOrderWhateverOneOfThemDoes) {
    std::vector<int> ran;
    MainThread::Post([&] { ran.push_back(1); });
    std::thread([&] {
        MainThread::Post([&] {
            ran.push_back(2);
            // Posted while RunPosted is at work, this call waits for the next RunPosted. So a call
            // that posts itself again and again cannot keep one run from ending.
            MainThread::Post([&] { ran.push_back(5); });
        });
        MainThread::Post([] { throw std::runtime_error("went wrong"); });
        MainThread::Post([&] { ran.push_back(4); });
    }).join();
    // The thread has been joined, so its calls are queued behind the first one, but Post itself
    // runs nothing.
    EXPECT_THAT(ran, ElementsAre());
    testing::internal::CaptureStdout();
    MainThread::RunPosted();
    EXPECT_THAT(testing::internal::GetCapturedStdout(), HasSubstr("\texception\twent wrong\n"));
    EXPECT_THAT(ran, ElementsAre(1, 2, 4));
    MainThread::RunPosted();
    EXPECT_THAT(ran, ElementsAre(1, 2, 4, 5));
}

TEST(OpenAddress, HandsOnlyWebAddressesToTheBrowserAsTheyAre) {
    const std::string folder = Folders::Persistent(), heard = folder + "/heard";
    Files::Write(
        folder + "/xdg-open", "#!/bin/sh\nprintf '%s|' \"$#\" \"$@\" > '" + heard + ".new'\nmv '" + heard + ".new' '" + heard + "'\n");
    chmod((folder + "/xdg-open").c_str(), 0700);
    setenv("PATH", (folder + ":" + getenv("PATH")).c_str(), 1);

    // A shell would take the quote, the semicolon and $(...) as its own. The expected "1|" and the
    // unchanged address show that it arrives as a single argument.
    const std::string address = "https://example.com/a?b=c&d='; touch x; $(touch y)#e";
    EXPECT_TRUE(OpenAddress("HTTP://example.com"));
    SetBrowserAvailable(true);
    EXPECT_TRUE(OpenAddress(address));
    for (const char* refused :
         {"file:///etc/passwd", "javascript:alert(1)", "--help", "", "https://", "ftp://x", "http://x\nhttp://y", "http"})
        EXPECT_FALSE(OpenAddress(refused)) << refused;
    EXPECT_THAT(OpenedAddresses(), ElementsAre("HTTP://example.com", address));

    // The browser starter runs as a process of its own, so the test waits up to 5 seconds for its
    // file.
    for (int tries = 0; tries < 500 && !Files::Exists(heard); ++tries)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_EQ(Files::ReadText(heard), "1|" + address + "|");
}
