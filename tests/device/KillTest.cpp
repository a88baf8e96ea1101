#include "engine/base/Files.h"
#include "engine/device/CredentialStore.h"
#include "engine/device/Folders.h"
#include "engine/device/Preferences.h"
#include "tests/Fuzz.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <chrono>
#include <random>
#include <thread>

#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

// Plays a client that stores ever higher numbers, each in the preferences, the credentials and a file, and then reports it to the pipe.
// `safe` is the last number that an earlier client has reported. If a store holds neither `safe` nor `safe` + 1, the process ends at once.
[[noreturn]] void StoreNumbers(int safe, int pipe) {
    const int preference = Preferences::GetInt("number"), credential = std::atoi(CredentialStore::Get("number").c_str());
    const std::string file = Folders::Persistent() + "/list.txt";
    const std::string list = Files::Exists(file) ? Files::ReadText(file) : "";
    const auto isRight = [safe](int number) { return number == safe || number == safe + 1; };
    if (!isRight(preference) || !isRight(credential) || !isRight(static_cast<int>(list.size()) / 100))
        std::_Exit(1);
    for (int number = safe + 1;; ++number) {
        Preferences::SetInt("number", number);
        Preferences::Save();
        CredentialStore::Set("number", std::to_string(number));
        CredentialStore::Save();
        Files::Write(file, std::string(static_cast<std::size_t>(number) * 100, 'x'));
        if (write(pipe, &number, sizeof number) != sizeof number)
            std::_Exit(2);
    }
}

}  // namespace

// Kills the client at random moments. OMNI_FUZZ_ROUNDS=10000 does so 10000 times, OMNI_FUZZ_SEED=2 chooses other moments.
TEST(Kills, LoseNothingThatWasStoredAndLeaveNoHeap) {
    const std::string folder = Folders::Persistent();
    std::mt19937 random(static_cast<unsigned>(FuzzSetting("OMNI_FUZZ_SEED", 1)));
    int safe = 0;
    for (int round = FuzzSetting("OMNI_FUZZ_ROUNDS", 25); round; --round) {
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        const pid_t client = fork();
        if (client == 0)
            StoreNumbers(safe, ends[1]);
        close(ends[1]);
        ASSERT_EQ(read(ends[0], &safe, sizeof safe), static_cast<ssize_t>(sizeof safe))
            << "after " << safe << " the client found something else";
        std::this_thread::sleep_for(std::chrono::microseconds(random() % 30'000));
        kill(client, SIGKILL);
        waitpid(client, nullptr, 0);
        while (read(ends[0], &safe, sizeof safe) == sizeof safe) {
        }
        close(ends[0]);
    }
    EXPECT_LE(Files::List(folder).size(), 8u);
}
