#include "client/boot/GameManager.h"
#include "client/boot/TestGame.h"
#include "client/login/LoginManager.h"
#include "engine/object/Class.h"
#include "engine/script/ScriptState.h"
#include "tests/scripting/GameWithScripts.h"

namespace {

class HostileScripts : public GameWithScripts {
protected:
    HostileScripts()
        : GameWithScripts({{"Config/string.en/StringConfig_Hint.json",
                            R"({"id": [1], "string": ["This text is long enough for memory of its own, {0}."]})"}}) {
        Begin();
    }

    // Runs a chunk, and some frames after it. Returns the chunk's result as text.
    std::string Run(const std::string& chunk) {
        ScriptState& scripts = *ScriptState::Current();
        scripts.DoString("function Chunk() " + chunk + "\nend");
        const std::string result = ToText(scripts.Find("Chunk").As<ScriptFunction>().Call<ScriptValue>());
        Loop.Run(3);
        return result;
    }
};

}  // namespace

TEST_F(HostileScripts, LeaveTheGameWhatItIsUsing) {
    const struct {
        const char *Chunk, *Result;
    } cases[] = {
        // Scripts add a second GameManager and LoginManager, and destroy these. The game keeps its own.
        {"other = SceneObject.New('other') other:AddComponent('VantorFramework.GameManager') other:AddComponent('LoginManager')", ""},
        {"other:DestroyNow()", ""},
        {"return LoginManager.Instance.SceneObject.Name .. LuaHelper.GetGameManager().SceneObject.Name", "GameManagerGameManager"},
        // A parameter that removes, in its __tostring, the text into which it is to be put.
        {"local texts = LanguageService.Instance "
         "return texts:GetFromFileWithParam(TextType.HINT, 1, setmetatable({}, {__tostring = function() texts.Language = 'Chinese' "
         "return 'friend' end}))",
         "This text is long enough for memory of its own, friend."},
        // Scripts replace the global Debug. Native code must not call that when it logs, as it may be in the middle of something.
        {"local heard Debug = {LogWarning = function() heard = true end} LuaHelper.GetResManager().ReleaseResource('none') return heard",
         ""},
    };
    for (const auto& one : cases)
        EXPECT_EQ(Run(one.Chunk), one.Result) << one.Chunk;
    EXPECT_TRUE(GameManager::Instance() && LoginManager::Instance());
}

TEST_F(HostileScripts, MayLeaveAGameManagerThatDrivesNothing) {
    SceneObject* const other = SceneObject::Create("other");
    other->AddComponent<GameManager>();
    DestroyNow(GameManager::Instance().Get());
    other->AddComponent<TestGame>();  // makes the GameManager of `other` that of the game
    Loop.Run();
    LoginManager::Instance()->JumpToCheckUpdate();
    Loop.Run(10);
    EXPECT_TRUE(GameManager::Instance());
}
