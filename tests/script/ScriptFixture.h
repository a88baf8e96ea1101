#pragma once

#include "engine/log/Log.h"
#include "engine/script/ScriptState.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <vector>

// A started ScriptState with all registered classes, and what was logged.
class ScriptFixture : public testing::Test {
protected:
    ScriptFixture();
    ~ScriptFixture() override;

    // Runs a chunk of Lua code and returns its first result as text ("True" for true, "" for nil), or the text of its error.
    std::string Run(const std::string& chunk);

    std::unique_ptr<ScriptState> State;
    std::vector<Log::Entry> Logged;

private:
    int m_Listener;
};
