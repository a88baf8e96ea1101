#include "client/boot/DownloadManager.h"

#include "client/framework/AppFacade.h"
#include "client/ui/boxes/UI_MessageBox_Manager.h"
#include "engine/base/Files.h"
#include "engine/base/Random.h"
#include "engine/controls/Button.h"
#include "engine/device/Folders.h"
#include "engine/ui/Text.h"
#include "tests/Fuzz.h"
#include "tests/assets/packs/GameWithPacks.h"
#include "tests/tools/ServerProcess.h"

using testing::Contains;
using testing::HasSubstr;
using testing::Not;

namespace {

// Scripts have `get(file, hint)`, which notes the text that it downloads. Frames last half a second. When a download keeps failing, the
// player is asked after some 15 s.
class DownloadManagerTest : public GameWithPacks {
protected:
    DownloadManagerTest()
        : GameWithPacks({
              {"lua/Config/string.en/StringConfig_Hint.json", R"({"id": [1, 2], "string": ["Again?", "Really?"]})"},
              {"screens/UI_NetConnecting_Panel.lua", R"(return Object "UI_NetConnecting_Panel" {
                  RectTransform, FloatDelayCtrl, Object "Button_Recover", Object "Image_BG" {Object "Image" {Object "Text"}}})"},
          }) {
        AppFacade::Instance().AddManager<DownloadManager>("DownloadManager");
        Files::MakeFolder(Site);
        Files::Write(Site + "/news.txt", "新闻");
        Run("UI_Waiting_Panel_Manager.GetInstance()");
        FinishLoads();
        State->Globals().Set("site", Site + "/");
        Run(R"(
            manager, got = LuaHelper.GetDownloadManager(), {}
            function get(file, hint) return manager:HttpDownload(site, file, function(text) got[#got + 1] = text end, hint or 1) end
        )");
        Errors();
    }

    std::string Got() { return Run("local all = table.concat(got, ',') got = {} return all"); }
    static bool IsWaiting() { return SceneObject::Find("UI_NetConnecting_Panel") != nullptr; }
    static std::string Question() {
        const SceneObject* const text = SceneObject::Find("Question");
        return text ? text->GetComponent<Text>()->GetText() : "";
    }
    void Answer(const char* button) {
        RunUntil([] { return !Question().empty(); });
        Button& pressed = *SceneObject::Find(button)->GetComponent<Button>();
        pressed.Click();
        pressed.Click();  // a second tap in the same frame
        Loop.Run();
    }

    const std::string Site = Folders::Downloads() + "/site";
};

}  // namespace

TEST_F(DownloadManagerTest, HandsTextsToScripts) {
    const ServerProcess server({Site});
    State->Globals().Set("site", server.Address());  // address and file are joined without a slash
    EXPECT_EQ(Run("return get('/news.txt') .. get('/news.txt') .. manager:HttpDownload(site, '/news.txt', nil, 1)"), "123");
    EXPECT_EQ(Got(), "");
    EXPECT_TRUE(IsWaiting());
    Run("manager:CloseCallBack(1) manager:CloseCallBack(1) manager:CloseCallBack(99)");
    RunUntil([] { return !IsWaiting(); });
    EXPECT_EQ(Got(), "新闻");
    EXPECT_THAT(Run("manager:HttpDownload(site, '/news.txt', 5, 1)"), HasSubstr("HttpDownload"));
    EXPECT_EQ(Run("return get('/news.txt')"), "4");

    // A callback that throws ends no other download.
    Run("manager:HttpDownload(site, '/news.txt', function() get('/news.txt') error('torn') end, 1)");
    RunUntil([] { return !IsWaiting(); });
    EXPECT_EQ(Got(), "新闻,新闻");
    EXPECT_THAT(Errors(), Contains(HasSubstr("torn")));
}

TEST_F(DownloadManagerTest, PlayersDecideWhetherToTryAgain) {
    Run("get('a') get('b') get('c', 2)");
    RunUntil([] { return !Question().empty(); });
    EXPECT_THAT(Errors(), Contains(HasSubstr("[DownloadManager]")));
    for (const char* file : {"/a", "/b", "/c"})
        Files::Write(Site + file, file);
    // a and b ask the same question. That of c came later, and lies over theirs.
    EXPECT_EQ(Question(), "Really?");
    Answer("No");
    EXPECT_EQ(Question(), "Again?");
    Answer("No");
    Answer("OK");
    RunUntil([] { return !IsWaiting(); });
    EXPECT_EQ(Got(), "/b");
    EXPECT_EQ(Question(), "");
    Loop.Run(100);
    EXPECT_EQ(Question(), "");

    // ClearAll closes the question without an answer, so it comes again.
    Run("get('d')");
    RunUntil([] { return !Question().empty(); });
    UI_MessageBox_Manager::GetInst()->ClearAll();
    Answer("No");
    Loop.Run();
    EXPECT_FALSE(IsWaiting());
}

TEST_F(DownloadManagerTest, NobodyIsAskedForScriptsThatAreGone) {
    Run("get('a')");
    RunUntil([] { return !Question().empty(); });
    Run("get('b', 2)");
    State = nullptr;
    Answer("OK");
    Loop.Run(100);
    EXPECT_EQ(Question(), "");
    EXPECT_FALSE(IsWaiting());
}

// Scripts request downloads, cancel callbacks and throw errors at random, and the player presses any button. Each callback is called at
// most once, and in the end, no question and no overlay is left.
TEST_F(DownloadManagerTest, EndsWellWhateverHappens) {
    Random::Seed(FuzzSetting("OMNI_FUZZ_SEED", 1));
    Run(R"(
        calls, last = {}, 0
        function act()
            local what = math.random(5)
            if what == 1 then error('torn') end
            if what == 2 then manager:CloseCallBack(math.random(last + 1)) end
            if what == 3 then ask('news.txt') end
        end
        function ask(file)
            local id
            id = manager:HttpDownload(site, file, function() calls[id] = (calls[id] or 0) + 1 act() end, math.random(2))
            last = id
        end
    )");
    const int rounds = FuzzSetting("OMNI_FUZZ_ROUNDS", 1500);
    for (int round = 0; round < rounds; ++round) {
        switch (Random::Integer(0, 12)) {
        case 0: Run("ask('news.txt')"); break;
        case 1: Run("ask('nothing')"); break;
        case 2: Run("manager:CloseCallBack(math.random(last + 1))"); break;
        case 3: UI_MessageBox_Manager::GetInst()->ClearAll(); break;
        case 4:
        case 5:
            if (!Question().empty())
                Answer(Random::Integer(0, 3) ? "No" : "OK");
            break;
        default: Loop.Run();
        }
    }
    for (int frame = 0; frame < 20000 && IsWaiting(); ++frame) {
        Loop.Run();
        if (!Question().empty())
            Answer("No");
    }
    EXPECT_FALSE(IsWaiting());
    EXPECT_EQ(Question(), "");
    EXPECT_EQ(Run("for id, count in pairs(calls) do if count > 1 then return id end end return 'once each'"), "once each");
    EXPECT_THAT(Errors(), Not(Contains(HasSubstr("MissingReference"))));
}
