/*
 * Checks what Lua scripts get from LuaHelper by running Lua expressions in a started game and
 * comparing the results as text. The fixture supplies a Lua function, two small tables and a C++
 * wrapper that passes an expression to that function and reads back the last printed line. The
 * tests cover returned values and error messages, callbacks that exist or are nil, and log lines
 * that appear on the screen.
 */
#include "engine/controls/ImmediateGui.h"
#include "engine/object/Class.h"
#include "tests/scripting/GameWithScripts.h"

#include <gmock/gmock.h>

namespace {

class LuaHelperTest : public GameWithScripts {
protected:
    // In the script, pcall puts its status first and concat starts at 2, so an error message comes
    // out just like a returned value. ipairs stops at nil, so a single nil result gives an empty
    // text. tostring is needed because table.concat rejects booleans.
    LuaHelperTest()
        : GameWithScripts({
              {"Base/Game_C.lua", R"(
                  function try(code)
                      local results = {pcall(loadstring('return ' .. code))}
                      for i, result in ipairs(results) do results[i] = tostring(result) end
                      print('> ' .. table.concat(results, ' ', 2))
                  end)"},
              {"Config/normal/BadWords.json", R"({"id": [1], "string": ["stinker"]})"},
              {"Config/normal/CodeRanges.json", R"({"id": [1], "from": ["41"], "to": ["7A"]})"},
          }) {
        Begin();
        // Drops what the start has logged, so that a test can count its own lines.
        Logged.clear();
    }

    // The code is put after "return", so it has to be an expression, not a statement such as an
    // assignment. "nothing" tells a missing printout from an empty answer.
    std::string Try(const std::string& code) {
        ScriptState::Current()->Globals().Get<ScriptFunction>("try")(code);
        const std::vector<std::string> printed = Printed();
        return printed.empty() ? "nothing" : printed.back();
    }
};

TEST_F(LuaHelperTest, LeadsScriptsToTheClient) {
    // An empty result stands for nil or an empty text. 45.9 acts as character code 45, so the
    // seven letters of Stinker become seven hyphens. For 0/0, any answer but nil will do.
    const std::pair<const char*, const char*> cases[] = {
        {"LuaHelper.GetGameManager():GetGameModule('PoolModule') ~= nil", "true"},
        {"LuaHelper.GetGameManager():GetGameModule('Pools')", "There is no game module Pools."},
        {"LuaHelper.GetPanelManager() == LuaHelper.GetLuaManager()", "false"},
        {"LuaHelper.GetResManager() ~= nil and LuaHelper.GetPushManager() ~= nil and LuaHelper.GetLoginManager() ~= nil", "true"},
        {"LuaHelper.GetInputManager() ~= nil and LuaHelper.GetDownloadManager() ~= nil and LuaHelper.GetAudioManager() ~= nil", "true"},
        {"LuaHelper.GetFadeInOutControl() ~= nil and LuaHelper.GetNetConnectingControl() ~= nil", "true"},
        {"LuaHelper.GetLuaManager():CallFunction('math.max', {1, 2})[0]", "2"},
        {"LuaHelper.GetLuaManager():CallFunction('math.none')", ""},
        {"LuaHelper.GetType('Camera') == Camera", "true"},
        {"LuaHelper.GetType('Photo')", ""},
        {"LuaHelper.GetPlatformFlag()", "2"},
        {"LuaHelper.GetSystemLanguageName()", "English"},
        {"LuaHelper.GetServerNameByID(7)", "Error"},
        {"LuaHelper.GetServerDebugFileContent()", ""},
        {"LuaHelper.IsValidName('Pip')", "true"},
        {"LuaHelper.IsValidName('Pip 2')", "false"},
        {"LuaHelper.IsValidName('BigStinker')", "false"},
        {"LuaHelper.FilterWord('a Stinker!')", "a *******!"},
        {"LuaHelper.FilterWord('a Stinker!', 45.9)", "a -------!"},
        {"LuaHelper.FilterWord('a Stinker!', 0/0) ~= nil", "true"},
        {"LuaHelper.IsIOSSPMode() == LuaHelper.IsReviewMode()", "true"},
        {"LuaHelper.GetTickCount() - LuaHelper.GetCurTime() * 1000 < 1000", "true"},
    };
    for (const auto& [code, result] : cases)
        EXPECT_EQ(Try(code), result) << code;
}

TEST_F(LuaHelperTest, HandsAnswersOnToFunctionsThatAreThere) {
    // Lua receives \0 as an escape, so the text has three bytes: a, zero and b. The length 3 shows
    // that the zero byte doesn't end it.
    EXPECT_EQ(Try("LuaHelper.OnCallLuaFunc('a\\0b', function(bytes) Bytes = #bytes end)"), "");
    EXPECT_EQ(Try("Bytes"), "3");
    // An error about the nil function would come back as text, so the empty answer also shows that
    // none was raised.
    EXPECT_EQ(Try("LuaHelper.OnJsonCallFunc('{}', nil)"), "");
    ScriptState::Current()->DoString("LuaHelper.OnCallLuaFunc('ab', nil)");
    // Has to stop the test if the log is empty, because front() needs an element.
    ASSERT_EQ(Logged.size(), 1u);
    EXPECT_EQ(Logged.front().Text, "OnCallLuaFunc length:>>2");
}

TEST_F(LuaHelperTest, ShowsGameMastersTheLog) {
    Try("LuaHelper.ShowLogForGM()");
    Try("LuaHelper.ShowLogForGM()");
    // The expected text ends with the first line of this message, so "rises" must not follow it in
    // the same text.
    Log::Warning("the river\nrises");
    Loop.Run();
    EXPECT_THAT(ImmediateGui::Texts(), testing::Contains(testing::EndsWith("the river")));
}

}  // namespace
