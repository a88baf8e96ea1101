// Static variables outlive a test, so if several tests are chosen, each runs in a process of its own. A single one runs in this
// process, where a debugger sees it.

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>
#include <string>
#include <utility>
#include <vector>

#include <sys/wait.h>
#include <unistd.h>

namespace {

std::vector<std::string> FindChosen() {
    const int repeat = GTEST_FLAG_GET(repeat);
    GTEST_FLAG_SET(repeat, 0);  // RUN_ALL_TESTS then only finds out which tests are chosen, and runs none
    std::ignore = RUN_ALL_TESTS();
    GTEST_FLAG_SET(repeat, repeat);
    std::vector<std::string> chosen;
    const testing::UnitTest& all = *testing::UnitTest::GetInstance();
    for (int i = 0; i < all.total_test_suite_count(); ++i)
        for (int j = 0; j < all.GetTestSuite(i)->total_test_count(); ++j)
            if (const testing::TestInfo& test = *all.GetTestSuite(i)->GetTestInfo(j); test.should_run())
                chosen.push_back(std::string(test.test_suite_name()) + "." + test.name());
    return chosen;
}

bool Passes(const std::string& test) {
    std::fflush(nullptr);
    const pid_t process = fork();
    if (process == 0) {
        GTEST_FLAG_SET(filter, test);
        std::exit(RUN_ALL_TESTS());
    }
    int status = -1;
    return process > 0 && waitpid(process, &status, 0) == process && status == 0;
}

}  // namespace

int main(int argc, char** argv) {
    testing::InitGoogleMock(&argc, argv);
    const std::vector<std::string> chosen = GTEST_FLAG_GET(list_tests) ? std::vector<std::string>() : FindChosen();
    if (chosen.size() < 2)
        return RUN_ALL_TESTS();
    std::string failed;
    for (const std::string& test : chosen)
        if (!Passes(test))
            failed += "\n" + test;
    std::printf("%s%s\n", failed.empty() ? "All passed." : "These failed:", failed.c_str());
    return !failed.empty();
}
