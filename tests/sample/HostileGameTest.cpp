#include "engine/input/InputFeed.h"
#include "engine/script/ScriptState.h"
#include "tests/Fuzz.h"
#include "tests/sample/RunningGame.h"
#include "tests/script/ScriptStorm.h"

#include <random>
#include <string>

namespace {

// Hostile scripts, as an update could bring them. Now and then, each function of the game's own modules first calls ScriptStorm's Meddle,
// which may do anything to its arguments and the game. ScriptStorm also calls the functions in Deeds, which press buttons, travel to other
// places and raise events.
constexpr const char* Update = R"lua(
local random = math.random
for name, module in pairs(package.loaded) do
    if type(module) == 'table' and (name:find '/' or name:find '^%u') and not getmetatable(module) then
        for key, value in pairs(module) do
            if type(value) == 'function' then
                module[key] = function(...)
                    if random(30) == 1 then Meddle(...) end
                    return value(...)
                end
            end
        end
    end
end
local function found(class)
    local there = SceneObject.FindComponents(class)
    return there[random(#there) - 1]
end
local Places = require 'Places/Places'
Spared = { GameManager = true }
Deeds = {
    function() found(Button).OnClick:Raise() end,
    function() found(Button).OnClick:Raise() end,
    function() found(Toggle).IsOn = random(2) == 1 end,
    function() found(ScrollRect).VerticalPosition = random() end,
    function() Places.Go(random(12)) end,
    function() Places.Unload(random(12)) end,
    function() EventManager.OnGlobalEvent(({ 'OnPlace', 'OnLeave', 'OnArrive' })[random(3)], random(12)) end,
}
)lua";

class HostileGame : public RunningGame {};

}  // namespace

TEST_F(HostileGame, TheProgramGoesOn) {
    Enter();
    const ScriptStorm storm(*ScriptState::Current(), {}, 20);
    Script(Update);
    std::mt19937 random(static_cast<unsigned>(FuzzSetting("OMNI_FUZZ_SEED", 1)));
    for (int round = FuzzSetting("OMNI_FUZZ_ROUNDS", 30); round > 0 && !storm.IsOver(); --round) {
        storm.Call(10);
        const Vector2 place(static_cast<float>(random() % 1334), static_cast<float>(random() % 750));
        InputFeed::FingerDown(0, place);
        Loop.Run();
        InputFeed::FingerUp(0);
        Loop.Run(1 + static_cast<int>(random() % 5));
    }
}

TEST_F(HostileGame, BeginsAnewWhateverElseScriptsHaveDestroyed) {
    for (const char* const deed : {
             "SceneObject.Find('AssetBundleModule'):SetActive(false) require('Places/Places').Go(2)",
             "",  // destroys nothing: loads from the case before mustn't hinder this one
             "for i = 0, #all - 1 do\n"
             "    pcall(function() if all[i].Name ~= 'GameManager' then all[i].SceneObject:DestroyNow() end end)\n"
             "end",
             "SceneObject.Find('AssetBundleModule'):DestroyNow()",
         }) {
        Enter();
        Loop.Run(40);  // until the player can go elsewhere
        Script("local all = SceneObject.FindComponents(Transform, true) " + std::string(deed));
        Loop.Run(3);
        Script("LoginManager.Instance:JumpToCheckUpdate()");
        AwaitLauncher();
    }
    Enter();
}
