#pragma once

#include <gtest/gtest.h>

#include <cstdlib>

// Runs a part of a test in a process of its own, for what is settled once for the whole run. Nothing that it does is left.
template <class F> void InFreshProcess(F run) {
    EXPECT_EXIT((run(), std::_Exit(testing::Test::HasFailure())), testing::ExitedWithCode(0), "");
}
