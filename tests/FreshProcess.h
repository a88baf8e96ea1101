#pragma once

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <iostream>

// Runs a part of a test in a process of its own, for what is settled once for the whole run. Nothing that it does is left.
template <class F> void InFreshProcess(F run) {
    const testing::TestResult& result = *testing::UnitTest::GetInstance()->current_test_info()->result();
    const int before = result.total_part_count();
    std::string folder = std::filesystem::temp_directory_path() / "omni-fresh-XXXXXX";
    ASSERT_TRUE(mkdtemp(folder.data()));
    const auto runAndSay = [&] {
        setenv("TMPDIR", folder.c_str(), 1);  // nobody tidies up at such an end
        run();
        bool hasFailed = false;
        for (int i = before; i < result.total_part_count(); ++i)
            if (const testing::TestPartResult& part = result.GetTestPartResult(i); part.failed()) {
                std::cerr << part;  // nobody else does
                hasFailed = true;
            }
        std::cerr.flush();
        return hasFailed;
    };
    EXPECT_EXIT(std::_Exit(runAndSay()), testing::ExitedWithCode(0), "");
    std::filesystem::remove_all(folder);
}
