#include "client/assets/pools/PoolCtrl.h"
#include "client/boot/GameManager.h"
#include "client/login/LoginManager.h"
#include "client/scenes/SceneSchedulerNative.h"
#include "client/sdk/SDKManager.h"
#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/controls/Button.h"
#include "engine/controls/Dropdown.h"
#include "engine/controls/InputField.h"
#include "engine/controls/ScrollRect.h"
#include "engine/controls/Scrollbar.h"
#include "engine/controls/Toggle.h"
#include "engine/object/Class.h"
#include "tests/Fuzz.h"
#include "tests/Logged.h"
#include "tests/sample/RunningGame.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <functional>
#include <stdexcept>
#include <utility>

namespace {

template <class T> T& On(const std::string& path) {
    SceneObject* const object = SceneObject::Find(path);
    if (!object)
        throw std::runtime_error("There is no " + path + ".");
    return *object->GetComponent<T>();
}

// The names of all sounds that are playing.
std::vector<std::string> Playing() {
    std::vector<std::string> names;
    for (Component* const source : SceneObject::FindComponents(Class<AudioSource>::Info()))
        if (static_cast<AudioSource*>(source)->IsPlaying())
            names.push_back(static_cast<AudioSource*>(source)->Clip()->Name());
    return names;
}

class SampleReset : public RunningGame {};

}  // namespace

// From the tenth login and logout to the last one, objects, packs, threads, files and memory don't pile up.
// OMNI_FUZZ_ROUNDS=100 runs a hundred rounds instead of 40.
TEST_F(SampleReset, LoginsAndLogoutsCostNothing) {
    Rest tenth;
    const int rounds = FuzzSetting("OMNI_FUZZ_ROUNDS", 40);
    for (int round = 1; round <= rounds; ++round) {
        Enter();
        LoginManager::Instance()->Logout();
        AwaitLauncher();
        if (round == 10)
            tenth = Count();
    }
    const Rest last = Count(tenth);
    EXPECT_EQ(last.Packs, tenth.Packs);
    EXPECT_EQ(last.Objects, tenth.Objects);
    EXPECT_LE(last.Threads, tenth.Threads + PackReaders);
    EXPECT_LE(last.Files, tenth.Files + KeptConnections);
    EXPECT_LE(last.Memory, tenth.Memory + tenth.Memory / 50);
}

// Each round opens five pages in turn, uses their controls, and closes them. From the tenth round on, nothing piles up.
// OMNI_FUZZ_ROUNDS=1000 runs a thousand rounds instead of 40.
TEST_F(SampleReset, PagesCostNothing) {
    Logged errors(Log::Level::Error);
    Enter();
    Loop.Run(80);  // until the monsters have hatched
    const auto press = [&](const std::string& button, int frames = 1) {
        On<Button>(button).OnClick();
        Loop.Run(frames);
    };
    const auto scroll = [&] {
        for (const float place : {0.0f, 0.5f, 1.0f}) {
            On<ScrollRect>("Page/List").SetNormalizedPosition(RectAxis::Vertical, place);
            Loop.Run(2);
        }
    };
    const std::pair<const char*, std::function<void()>> pages[] = {
        {"Things/Book",
         [&] {
             scroll();
             On<Dropdown>("Page/Kinds").SetValue(1);
             On<Toggle>("Page/List/View/Rows/Row1").SetOn(true);
             auto& name = On<InputField>("Page/Name");
             const std::string before = name.GetText();
             name.SetText("Somebody");
             name.SetText(before);
         }},
        {"Things/Bag",
         [&] {
             scroll();
             On<Toggle>("Page/Kinds/Kind(Clone)").SetOn(true);
             scroll();
             press("Page/List/View/Cells/Cell0");
         }},
        {"Things/Mail",
         [&] {
             press("Sender(Clone)/Front", 2);
             scroll();
             press("Letter(Clone)");
         }},
        {"Things/Chat",
         [&] {
             scroll();
             press("Page/Emoji/Emoji(Clone)");
             On<InputField>("Page/Field").SetText("");
         }},
        {"Things/Today", [&] { press("Page/On", 10); }},
    };
    Rest tenth;
    const int rounds = FuzzSetting("OMNI_FUZZ_ROUNDS", 40);
    for (int round = 1; round <= rounds; ++round) {
        for (const auto& [opener, use] : pages) {
            press(opener, 6);  // until the page has loaded
            use();
            press("Page/Close", 8);
        }
        if (round == 10)
            tenth = Count();
    }
    const Rest last = Count();
    EXPECT_THAT(errors.Lines, testing::IsEmpty());
    LoginManager::Instance()->Logout();
    AwaitLauncher();
    EXPECT_EQ(last.Packs, tenth.Packs);
    EXPECT_EQ(last.Objects, tenth.Objects);
    EXPECT_EQ(last.Assets, tenth.Assets);
    EXPECT_LE(last.Memory, tenth.Memory + tenth.Memory / 50);
}

TEST_F(SampleReset, MayComeWhileAListStillGlides) {
    for (const std::string page : {"Bag", "Book", "Mail", "Chat"}) {
        Enter();
        Loop.Run(80);
        if (page == "Chat")
            Script("local Talk = require 'Neighbors/Talk' for i = 1, 60 do table.insert(Talk.lines, {text = 'Line ' .. i}) end");
        On<Button>("Things/" + page).OnClick();
        Loop.Run(20);
        On<ScrollRect>("Page/List").SetVelocity({0, page == "Chat" ? -9000.0f : 9000.0f});
        Loop.Run();
        const Logged errors(Log::Level::Error);
        LoginManager::Instance()->Logout();
        AwaitLauncher();
        EXPECT_THAT(errors.Lines, testing::IsEmpty()) << page;
    }
}

// A button's function may run a moment after its click, when all screens have been closed already. The screen that it opens may be
// there at once, or only when the scripts are gone.
TEST_F(SampleReset, ClosesWhatIsOpenedOnTheWay) {
    for (const auto& [page, beat] : {std::pair<std::string, std::string>("Book", "UpdateBeat"), {"Bag", "LateUpdateBeat"}}) {
        Enter();
        Script(R"(
            local create, clear = VantorFramework.PanelManager.CreatePanel, Game.Clear
            create('Book', function() end, nil)
            VantorFramework.ResourceManager.LoadPrefabAsync('Bag', function() end)
            function Game.Clear()
                clear()
                local function open()
                    )" +
               beat + R"(:Remove(open)
                    create(')" +
               page + R"(', function() print('Here it is.') end, nil)
                end
                )" +
               beat + R"(:Add(open)
            end
        )");
        RunUntil(IsOpen("Book"));
        Loop.Run(8);
        Logged opened(Log::Level::Info);
        page == "Book" ? LoginManager::Instance()->JumpToCheckUpdate() : LoginManager::Instance()->Logout();
        AwaitLauncher();
        EXPECT_EQ(std::ranges::count(opened.Lines, "info: Here it is."), page == "Book");
        EXPECT_FALSE(SceneObject::Find(page));
    }
}

TEST_F(SampleReset, LetsThePlayerInAgainAfterAnErrorInTheScriptsEnd) {
    Enter();
    Script("function Game.Clear() error('on purpose') end");
    LoginManager::Instance()->JumpToCheckUpdate();
    AwaitLauncher();
    Enter();
}

// Characters come, get an effect at their heads, are hurt and die. After each hundred of them, the player goes to
// another place, while the last ones still lie there. OMNI_FUZZ_ROUNDS=1000 runs a thousand rounds instead of ten.
TEST_F(SampleReset, CharactersCostNothing) {
    Enter();
    Loop.Run(800);  // until the first new letter has come, and the hint about it has gone
    const Logged errors(Log::Level::Error);
    const auto run = [this](const std::string& script, int frames) {
        Script(script);
        Loop.Run(frames);
    };
    run(R"(
        local resources = VantorFramework.ResourceManager
        function live(number)
            local actor = resources.LoadPrefabSyncAndCreateActorCtrl(1, 1, number % 10 - 5, 0, 0, 0, -1, number % 2 == 0 and 'Sproutling' or 'Pebblet')
            -- Half of the effects have no end, and stay until the character goes.
            actor:PlayEffect('Dizzy', RootType.HEAD, true, number % 4 < 2 and 0 or 0.4)
            actor:Hurt()
            WaitForSeconds(0.3)
            actor:Die('BCommon_Die_01')
        end
        function hundred()
            for number = 1, 100 do
                StartCoroutine(live, number)
                if number % 4 == 0 then Yield() end
            end
        end
    )",
        1);
    Rest first;
    const int rounds = FuzzSetting("OMNI_FUZZ_ROUNDS", 10);
    for (int round = 1; round <= rounds; ++round) {
        run("StartCoroutine(hundred)", 50);
        run("require('Places/Places').Go(2)", 50);
        run("require('Places/Places').Go(1)", 250);  // until the last effect is back in its pool
        run("collectgarbage()", 1);
        if (round == 1)
            first = Count();
    }
    const Rest last = Count();
    EXPECT_THAT(errors.Lines, testing::IsEmpty()) << "a spawn that fails says so";
    // Packs that have been idle for long are closed, such as that of the login's music.
    EXPECT_THAT(last.Packs, testing::IsSubsetOf(first.Packs));
    EXPECT_EQ(last.Objects, first.Objects);
    EXPECT_LE(last.AllObjects, first.AllObjects);
    EXPECT_LE(last.Memory, first.Memory + first.Memory / 50);
}

// The player comes back to the launcher again and again, with a panel, a timer, a sound, a load and a change of place
// under way each time. OMNI_FUZZ_ROUNDS=100 runs a hundred rounds instead of eight.
TEST_F(SampleReset, LeavesNothingBehind) {
    Logged errors(Log::Level::Error);
    Rest third;
    const int rounds = FuzzSetting("OMNI_FUZZ_ROUNDS", 8);
    for (int round = 1; round <= rounds; ++round) {
        Enter();
        Loop.Run(round <= 3 ? 80 : round * 7 % 60);
        if (round <= 3)
            EXPECT_THAT(Playing(), testing::Contains("Morning")) << "in round " << round;
        if (round % 2 == 0) {  // while a song is paused
            RunUntil([] { return !SceneSchedulerNative::IsBusy(); });
            Script("require('Places/Clearing').Enter()");
            RunUntil(IsOpen("UI_Clearing_Panel/Song/Pause"));
            SceneObject::Find("UI_Clearing_Panel/Song/Pause")->GetComponent<Button>()->OnClick();
        }
        Script(R"(
            StartCoroutine(function() while true do WaitForSeconds(0.1) end end)
            Audio.PlayAt(Vector3.Zero, Audio.Hatch)
            VantorFramework.PanelManager.CreatePanel('Book', function() end, nil)
            VantorFramework.ResourceManager.LoadPrefabAsync('Sproutling', function() end)
            LuaHelper.GetResManager():PreloadPrefabListAsync({Pebblet = PoolRootType.ACTOR}, function() end)
            local root, show = SceneObject.FindWithTag('GUIRoot').Transform, LuaHelper.GetShowUIModel()
            show:CreateUIModel(1, 'Pebblet', 30, 0, 0, root)
            show:CreateUIModelRT(1, 'Sproutling', true, 100, Vector3(0, -0.7, 3), Vector3(0, 180, 0), nil, 9, 9, nil, true, nil)
            LuaHelper.GetShowCharacterModel():ShowPlayerModel('Sproutling', 100, 'Shown', root)
            UI_Waiting_Panel_Manager.GetInstance():ShowUI(FloatType.NORMALWAITTING)
            LuaHelper.RegesiterTimerCallBack(function() end)
            LuaHelper.RegisterNormalTimePoint(4)
            FingridForLua.AddClick('reset', function() end)
            LuaHelper.GetDownloadManager():HttpDownload(Client.FileServerUrl, 'group.json', function() end, 0)
            require('Places/Places').Go(2)
        )");
        Loop.Run(round % 4);
        if (round % 2)
            GameManager::Instance()->SetTimeScale(0);
        // In the game, the three ways back take turns. While the meadow still loads, only JumpToCheckUpdate is used.
        switch (LoginManager::Instance()->IsInGame() ? round % 3 : 0) {
        case 0: LoginManager::Instance()->JumpToCheckUpdate(); break;
        case 1: SDKManager::Instance().Logout(); break;
        case 2: SDKManager::isSwitchAcc = true; break;
        }
        AwaitLauncher();
        EXPECT_FALSE(PoolCtrl::IsBattlePaused) << "in round " << round;
        if (round == 3)
            third = Count();
    }
    const Rest last = Count(third);
    EXPECT_THAT(errors.Lines, testing::IsEmpty());
    EXPECT_EQ(last.Packs, third.Packs);
    EXPECT_EQ(last.Objects, third.Objects);
    EXPECT_LE(last.Threads, third.Threads + PackReaders);
    EXPECT_LE(last.Files, third.Files + KeptConnections);
    EXPECT_LT(last.Memory, third.Memory + third.Memory / 50 + 1024u * static_cast<unsigned>(rounds));
}
