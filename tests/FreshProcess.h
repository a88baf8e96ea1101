#pragma once

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <iostream>

// Runs a part of a test in a child process: for state that can be set only once per process. If a check fails there, the test fails.
template <class F> void InFreshProcess(F run) {
    const testing::TestResult& result = *testing::UnitTest::GetInstance()->current_test_info()->result();
    const int before = result.total_part_count();
    std::string folder = std::filesystem::temp_directory_path() / "omni-fresh-XXXXXX";
    ASSERT_TRUE(mkdtemp(folder.data()));
    const auto runAndSay = [&] {
        setenv("TMPDIR", folder.c_str(), 1);  // _Exit leaves temporary files behind: the parent process removes them with this folder
        run();
        bool hasFailed = false;
        for (int i = before; i < result.total_part_count(); ++i)
            if (const testing::TestPartResult& part = result.GetTestPartResult(i); part.failed()) {
                std::cerr << part;  // GoogleTest prints nothing in a death test's child process
                hasFailed = true;
            }
        std::cerr.flush();
        return hasFailed;
    };
    EXPECT_EXIT(std::_Exit(runAndSay()), testing::ExitedWithCode(0), "");
    std::filesystem::remove_all(folder);
}
