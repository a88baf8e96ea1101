/*
 * Exercises the script manager on an installed game: scripts are started, run, closed, replaced
 * from within and timed, and a LuaLoader is given packs and folders. Scripts report by printing,
 * and Printed() empties what it returns, so an expectation covers just the output since the one
 * before. Begin is not called here; a test starts the scripts itself with InitStart.
 */
#include "client/scripting/LuaManager.h"

#include "client/framework/AppFacade.h"
#include "client/scripting/LuaLoader.h"
#include "client/scripting/Util.h"
#include "engine/base/Files.h"
#include "tests/scripting/GameWithScripts.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

class LuaManagerTest : public GameWithScripts {
protected:
    LuaManagerTest()
        : GameWithScripts({
              {"Main.lua", "print('> main')"},
              {"Base/Fight.lua", "print('> fight') return {power = 7}"},
              {"Lost.lua", "LuaHelper.GetLuaManager():Close() print('> still here') return {}"},
              {"Again.lua", "LuaHelper.GetLuaManager():InitStart() print('> old')"},
          }) {
        AppFacade::Instance().StartUp();
    }

    // Returns the text of the error that the call throws; empty if it throws none.
    template <class F> static std::string ErrorOf(F&& call) {
        try {
            call();
            return "";
        } catch (const std::exception& error) {
            return error.what();
        }
    }

    // Initialised before the constructor's body, so the manager is looked up before StartUp runs.
    LuaManager& Scripts = *LuaManager::Instance();
};

TEST_F(LuaManagerTest, WithoutScriptsNothingRuns) {
    // The second round shows that Close brings the manager back to where it was before InitStart,
    // and that it can start again.
    for (int time = 0; time < 2; ++time) {
        EXPECT_EQ(Scripts.CallFunction("print"), std::nullopt);
        Scripts.DoString("print('> never')");
        Scripts.DetachProfiler();
        EXPECT_THAT(ErrorOf([&] { Scripts.DoFile("Main"); }), HasSubstr("not been started"));
        EXPECT_THAT(Printed(), IsEmpty());
        Scripts.InitStart();
        EXPECT_EQ(Scripts.CallFunction("math.max", {ScriptValue(2), ScriptValue(3)}), std::vector{ScriptValue(3)});
        EXPECT_EQ(Scripts.CallFunction("math.none"), std::nullopt);
        EXPECT_THAT(Printed(), ElementsAre("main"));
        Scripts.Close();
        Scripts.Close();
    }
}

TEST_F(LuaManagerTest, ReadsScriptsFromPacksButNoneOfTheServers) {
    Scripts.InitStart();
    Scripts.DoFile("Base/Fight");
    Scripts.Require("Base.Fight");
    Scripts.Require("Base.Fight");
    // Three calls print fight twice: DoFile doesn't mark the file as loaded, so the first Require
    // runs it, and the second finds it loaded.
    EXPECT_THAT(Printed(), ElementsAre("main", "fight", "fight"));
    EXPECT_THAT(ErrorOf([&] { Scripts.DoFile("Base/None"); }), HasSubstr("Base/None"));
    // The ending after the underscore decides, even with .lua behind it. Fight_SS and S below pass
    // this check and fail later, in the search.
    for (const char* name : {"Fight_S", "Fight_gs", "Base/Fight_C2S", "_S", "Fight_LS.lua", "Fight_GC"})
        EXPECT_EQ(ErrorOf([&] { Scripts.DoFile(name); }), "can't read " + std::string(name) + ": invalid client file");
    for (const char* name : {"Fight_SS", "S"})
        EXPECT_THAT(ErrorOf([&] { Scripts.DoFile(name); }), HasSubstr("not found")) << name;
}

TEST_F(LuaManagerTest, AScriptMayEndOrReplaceAllScripts) {
    Scripts.InitStart();
    // Lost closes the manager while its own code runs; the rest of that code must still be able to
    // run, or the print after Close would be missing.
    Scripts.Require("Lost");
    EXPECT_EQ(ScriptState::Current(), nullptr);
    EXPECT_THAT(Printed(), ElementsAre("main", "still here"));
    Scripts.InitStart();
    Scripts.DoFile("Again");
    // The first main is from InitStart above, the second from the one within Again, whose
    // remaining line still runs after the scripts were replaced.
    EXPECT_THAT(Printed(), ElementsAre("main", "main", "old"));
    Scripts.DoString("UpdateBeat:Add(function() print('> beat') end)");
    Loop.Run(2);
    EXPECT_THAT(Printed(), ElementsAre("beat", "beat"));
    Scripts.DoString("setmetatable(_G, {__index = function() LuaHelper.GetLuaManager():Close() end})");
    Util::CallNeeded("Main.lua", "Game", "Begin");  // looking for Game calls __index, which closes the scripts
    EXPECT_EQ(ScriptState::Current(), nullptr);
}

TEST_F(LuaManagerTest, TellsWhereScriptsSpendTheirTime) {
    Scripts.InitStart();
    for (int time = 0; time < 2; ++time) {
        Scripts.AttachProfiler();
        Scripts.AttachProfiler();
        Scripts.DoString("function Work() local start = os.clock() while os.clock() - start < 0.1 do tostring(start) end end Work()");
        Logged.clear();
        Scripts.DetachProfiler();
        Scripts.DetachProfiler();
        ASSERT_EQ(Logged.size(), 1u);
        EXPECT_THAT(Logged.front().Text, testing::ContainsRegex("[0-9.]+%  .*Work"));
    }
}

TEST_F(LuaManagerTest, OpensPacksOfScriptsUntilTheStateEnds) {
    Files::MakeFolder(Util::DataPath() + "lua");
    Files::Copy(Content.PackFile("lua_base_64.vantor3d"), Util::DataPath() + "lua/more.vantor3d");
    LuaLoader loader;
    loader.AddBundle("lua/None.vantor3d");
    EXPECT_THAT(ErrorOf([&] { loader.AddBundle("../more"); }), HasSubstr("leads out"));
    loader.ReadsPacks = false;
    Files::Write(Util::DataPath() + "lua/Plain.lua", "return 1");
    // The name takes the place of the question mark and .lua is added: Plain gives lua/Plain.lua.
    loader.AddSearchPath(Util::DataPath() + "lua/?");
    EXPECT_EQ(loader.ReadFile("Plain"), "return 1");
    EXPECT_EQ(loader.ReadFile("None"), std::nullopt);
    loader.Dispose();
    // Dispose forgets the search path, so the file is no longer found though it is still on disk.
    EXPECT_EQ(loader.ReadFile("Plain"), std::nullopt);
}

}  // namespace
