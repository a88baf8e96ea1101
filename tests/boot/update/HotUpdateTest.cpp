#include "client/assets/ResourceManager.h"
#include "client/assets/packs/AssetBundleModule.h"
#include "client/assets/packs/TestLoadAllAssetBundle.h"
#include "client/boot/update/BundleLoadManager.h"
#include "client/boot/update/ResourceUpdateModule.h"
#include "client/config/DebugConfig.h"
#include "client/framework/Client.h"
#include "client/login/notices/NoticeMgr.h"
#include "client/scripting/Util.h"
#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/base/Json.h"
#include "engine/codec/Digest.h"
#include "engine/controls/Button.h"
#include "engine/device/Folders.h"
#include "engine/object/SceneObject.h"
#include "engine/pack/Resources.h"
#include "engine/ui/Text.h"
#include "tests/FreshProcess.h"
#include "tests/Fuzz.h"
#include "tests/Logged.h"
#include "tests/boot/StartScreens.h"
#include "tests/boot/VersionedGame.h"
#include "tests/frame/Witness.h"
#include "tests/pack/PackedContent.h"
#include "tests/tools/ServerProcess.h"

#include <gmock/gmock.h>

#include <array>
#include <csignal>
#include <filesystem>
#include <random>
#include <thread>

#include <sys/resource.h>

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

std::map<std::string, std::string> Game(const std::string& version) {
    auto files = VersionedGame(version);
    const std::string box = "resources/UIPrefab/UI_MessageBox_Local.lua";
    files[box] = StartScreens().at(box);
    return files;
}

std::string VersionText(int version) { return "1.0." + ToText(version); }

void CopyFolder(const std::string& from, const std::string& to) {
    Files::DeleteFolder(to);
    std::filesystem::copy(from, to, std::filesystem::copy_options::recursive);
}

struct CacheCleared {};

constexpr const char* Signs = "/Android/signs.vantor3d";
constexpr const char* Scripts = "/Android/lua_64.vantor3d";
constexpr const char* List = "/Android/FileList.json";

// The game on one device, which is started again and again.
class HotUpdate : public testing::Test {
protected:
    // Runs the game from one start to its end, in a process of its own: what it leaves in memory is gone at the next start.
    template <class F> void Play(F play) {
        InFreshProcess([&] {
            Folders::SetPersistent(Device);
            Folders::SetPackaged(Package);
            ASSERT_TRUE(Resources::Open(Package)) << Installed.Messages;
            FrameLoop loop(0.1);
            play();
            MainLoop::Shutdown();
        });
    }

    // Updates and loads the game's packs, as the launcher does once it knows the server and the version that is wanted.
    static void Start(const ServerProcess& server, const std::string& version) {
        if (!ResourceUpdateModule::GetInst())
            SceneObject::Create("ResourceUpdate")->AddComponent<ResourceUpdateModule>();
        RunUntil([] { return SceneObject::Find("Login") != nullptr; });
        ResourceUpdateModule& update = *ResourceUpdateModule::GetInst();
        update.SetUrl(server.Address());
        if (Util::VersionCompare(Client::Version, version, 3) < 0 || update.IsMiniClient())
            update.SetServerNew();
        update.StartRoutine(BundleLoadManager::GetInst()->LoadResource());
        RunUntil([] { return ResourceManager::GetInst()->ResourceLoadOk() && BundleLoadManager::IsBundleInitOk(); });
    }
    // Runs frames until the condition holds. Each question to the player is answered with OK.
    template <class F> static void RunUntil(F condition) {
        for (int frame = 0; frame < 3000 && !condition(); ++frame) {
            MainLoop::RunFrame();
            if (AfterEachFrame)
                AfterEachFrame();
            if (SceneObject* const ok = SceneObject::Find("OK")) {
                See("is asked");
                if (WhenAsked)
                    WhenAsked();
                ok->GetComponent<Button>()->Click();
            }
        }
        ASSERT_TRUE(condition());
    }

    static std::string SignText() {
        std::string text;
        ResourceManager::LoadPrefabAsync(
            "Sign",
            {nullptr, [&](Object* sign) { text = sign ? dynamic_cast<SceneObject*>(sign)->GetComponent<Text>()->GetText() : "none"; }});
        RunUntil([&] { return !text.empty(); });
        return text;
    }
    static void ExpectGame(const std::string& version) {
        EXPECT_EQ(SignText(), version);
        EXPECT_EQ(Client::Version, version);
        EXPECT_THAT(ResourceManager::LoadConfig("client/words").value_or(""), HasSubstr(version));
        EXPECT_EQ(AssetBundleModule::GetInst()->LoadLua("Main"), "return '" + version + "'");
    }
    static void ClearCache() {
        Logged log(Log::Level::Warning);
        ResourceUpdateModule::GetInst()->DeleteLocalCacheDialog();
        RunUntil([&] {
            return std::ranges::any_of(log.Lines, [](const auto& line) { return line.find("DeleteLocalCache") != line.npos; });
        });
        EXPECT_EQ(VersionOnDisk(), 0);
        EXPECT_FALSE(Files::Exists(Downloaded(Signs)));
        Seen();
    }

    // Ends the process soon after somebody has deleted this file.
    static void KillWhenGone(const std::string& file) {
        std::thread([file] {
            while (Files::Exists(file)) {
            }
            std::_Exit(0);
        }).detach();
    }

    static std::string Downloaded(const std::string& path) { return Folders::Downloads() + "/assets" + path; }
    // Returns the last number of the version to which the device was updated, such as 2 for 1.0.2. 0 if it has no complete update.
    static int VersionOnDisk() {
        const std::string file = Downloaded("/Android/client.json");
        return Files::Exists(file) ? std::stoi(ResourceUpdateModule::ParseClientJsonVersion(Files::ReadText(file)).second.substr(4)) : 0;
    }
    // Expects the list of downloads to be true: each pack in it has the listed digest, either as it was installed or as a downloaded file.
    void ExpectTrueList() const {
        const std::string list = Downloaded("/Android/FileList_verify.json");
        const Json own = Files::Exists(list) ? Json::Parse(Files::ReadBytes(list)) : Json::Object();
        const Json installed = Json::Parse(Files::ReadBytes(Package + List));
        for (const auto& [name, file] : own.Members())
            if (const std::string path = Downloaded("/Android/" + std::string(name)); file["MD5"] != installed[name]["MD5"])
                EXPECT_EQ(Digest::Of(Files::ReadBytes(path)), file["MD5"].Text()) << name;
    }
    // Returns the packs of which the device has the server's version, according to the device's own list.
    static std::vector<std::string> ListedPacks(const std::string& server) {
        const auto read = [](const std::string& file) {
            return Files::Exists(file) ? Json::Parse(Files::ReadBytes(file)) : Json::Object();
        };
        const Json own = read(Downloaded("/Android/FileList_verify.json")), all = read(server + List);
        std::vector<std::string> paths;
        for (const auto& [name, file] : own.Members())
            // Each update downloads these two, even if they are unchanged.
            if (file["MD5"] == all[name]["MD5"] && name != "lua_config_client.vantor3d" && name != "Android")
                paths.push_back("/Android/" + std::string(name));
        return paths;
    }

    static inline std::function<void()> WhenAsked, AfterEachFrame;
    PackedContent Installed{Game("1.0.1")}, Published{Game("1.0.2")};
    std::string Package = Installed.Out();
    const std::string Device = Folders::Persistent();
};

}  // namespace

TEST_F(HotUpdate, BringsWhatChangedAndKeepsItForTheNextStart) {
    Published.Write("who? 100%25/Who.lua", "return Object 'Who'");
    ASSERT_TRUE(Published.Pack()) << Published.Messages;
    ServerProcess server({Published.Out()});
    for (const char* const start : {"first", "second"}) {
        SCOPED_TRACE(start);
        Play([&] {
            const Logged errors(Log::Level::Error);
            Start(server, "1.0.2");
            ExpectGame("1.0.2");
            EXPECT_THAT(errors.Lines, IsEmpty());
            EXPECT_THAT(Happened(), IsEmpty());
            EXPECT_FALSE(Files::Exists(Downloaded("/Android/stones.vantor3d"))) << "has not changed";
            EXPECT_TRUE(Files::Exists(Downloaded("/Android/who? 100%25.vantor3d")));
            Ref<Object> who;
            ResourceManager::LoadPrefabAsync("Who", {nullptr, [&](Object* loaded) { who = loaded; }});
            RunUntil([&] { return who != nullptr; });
        });
        const std::vector<std::string> asked = server.Asked();
        EXPECT_EQ(std::ranges::count(asked, Signs), start == std::string("first"));
        EXPECT_THAT(asked, Not(Contains("/Android/stones.vantor3d")));
        if (start == std::string("second"))
            EXPECT_THAT(asked, IsEmpty());
    }
}

TEST_F(HotUpdate, BringsAPackThatIsThereForOtherLanguagesOnly) {
    for (const char* const language : {"de", "kr"})
        Published.Write(std::string("flags.") + language + "/Flag.lua", "return Object 'Flag'");
    ASSERT_TRUE(Published.Pack()) << Published.Messages;
    ServerProcess server({Published.Out()});
    Play([&] {
        const std::string switches = Folders::Persistent() + "/debug.json";
        Files::Write(switches, R"({"config_type": "main"})");
        ASSERT_TRUE(DebugConfig::Instance().Load(switches));
        Start(server, "1.0.2");
        Ref<Object> flag;
        ResourceManager::LoadPrefabAsync("Flag", {nullptr, [&](Object* loaded) { flag = loaded; }});
        RunUntil([&] { return flag != nullptr; });
    });
    EXPECT_THAT(server.Asked(), Not(Contains("/Android/flags.vantor3d.kr")));
}

// However the server fails, the client gets the new version in the end, and the player is asked at most once.
TEST_F(HotUpdate, OnlyWhatTheListSaysIsOpenedWhateverTheServerGives) {
    // Large enough to be stored on another thread.
    std::string noise(600'000, ' ');
    std::mt19937 random(1);
    std::ranges::generate(noise, [&] { return static_cast<char>('0' + random() % 64); });
    Published.Write("signs/Noise.txt", noise);
    ASSERT_TRUE(Published.Pack()) << Published.Messages;

    std::map<std::string, std::string> sound;
    for (const std::string& file : Files::List(Published.Out() + "/Android"))
        sound[file] = Files::ReadBytes(file);
    const auto mend = [&] {
        for (const auto& [file, bytes] : sound)
            Files::Write(file, bytes);
    };
    const auto damage = [&](const std::string& path) {
        return [=, this] {
            std::string bytes = Files::ReadBytes(Published.Out() + path);
            bytes[bytes.size() / 2] ^= 1;
            Files::Write(Published.Out() + path, bytes);
        };
    };
    const auto breakList = [this] {
        Files::Write(Published.Out() + List, "{]");
        Files::Write(Published.Out() + List + ".md5", Digest::Of("{]"));
    };
    const auto sayNoSizes = [this] {
        Json list = Json::Parse(Files::ReadBytes(Published.Out() + List)), odd = Json::Object();
        for (const auto& [name, file] : list.Members())
            odd.Set(name, Json(file).Set("size", INT64_MIN));
        Files::Write(Published.Out() + List, odd.Write());
        Files::Write(Published.Out() + List + ".md5", Digest::Of(odd.Write()));
    };
    const struct {
        const char* What;
        std::string Rules;
        std::function<void()> Break;
        int Questions;
    } cases[] = {
        {"503", "signs* times=4 status=503", {}, 0},
        {"503 for long", "signs* times=5 status=503", {}, 1},
        {"silence", "signs* times=1 delay=1000", {}, 0},
        {"a cut body", "lua_64* times=1 cut=100", {}, 0},
        {"a cut list", "FileList.json times=1 cut=100", {}, 0},
        {"no list for long", "FileList.json times=5 status=404", {}, 1},
        {"wrong bytes", "", damage(Signs), 1},
        {"wrong bytes in scripts", "", damage(Scripts), 1},
        {"a wrong manifest", "", damage("/Android/Android"), 1},
        {"a wrong version file", "", damage("/Android/lua_config_client.vantor3d"), 1},
        {"a list that isn't the one of its digest", "", damage(List), 1},
        {"a list that can't be read", "", breakList, 1},
        {"a list of sizes that can't be added up", "", sayNoSizes, 0},
    };
    for (const auto& trouble : cases) {
        SCOPED_TRACE(trouble.What);
        Files::DeleteFolder(Folders::Persistent());
        Files::Write(Published.Folder + "/rules", trouble.Rules.empty() ? "" : "/Android/" + trouble.Rules);
        const ServerProcess server({"--rules", Published.Folder + "/rules", Published.Out()});
        if (trouble.Break)
            trouble.Break();
        Play([&] {
            const Logged log(Log::Level::Warning);
            WhenAsked = mend;
            Start(server, "1.0.2");
            ExpectGame("1.0.2");
            EXPECT_EQ(Happened().size(), trouble.Questions) << testing::PrintToString(log.Lines);
        });
        mend();
    }
}

// Damages the list of the installed packs, or an installed pack that each start loads. The client takes what it needs from the server. The
// player isn't asked, neither at this start nor at the next one.
TEST_F(HotUpdate, TakesDamagedInstalledPacksFromTheServer) {
    const std::string copy = Installed.Folder + "/copy";
    CopyFolder(Installed.Out(), copy);
    const ServerProcess server({copy});
    for (const std::string& damaged :
         {std::string(Scripts), std::string(List), "/Android/" + ResourceUpdateModule::m_sClientVersionABName()}) {
        SCOPED_TRACE(damaged);
        CopyFolder(copy, Installed.Out());
        Files::DeleteFolder(Folders::Persistent());
        Files::Write(Installed.Out() + damaged, "x");
        for (int start = 0; start < 2; ++start)
            Play([&] {
                Start(server, "1.0.1");
                ExpectGame("1.0.1");
                EXPECT_THAT(Happened(), IsEmpty());
            });
    }
}

// When the cache is cleared, a start that has met a damaged pack has to end. Else it would begin an update beside that of the next start.
TEST_F(HotUpdate, HearsNoMoreOfADamagedPackOnceTheCacheIsCleared) {
    const ServerProcess server({Published.Out()});
    Files::Write(Installed.Out() + Scripts, "x");
    for (int moment = 1; moment <= 8; ++moment) {
        SCOPED_TRACE(moment);
        Files::DeleteFolder(Folders::Persistent());
        Play([&] {
            AfterEachFrame = [&] {
                if (Clock::FrameCount() == moment)
                    throw CacheCleared();
            };
            EXPECT_THROW(Start(server, "1.0.1"), CacheCleared);
            ClearCache();
            for (int frame = 0; frame < 3; ++frame)
                MainLoop::RunFrame();
            EXPECT_FALSE(ResourceUpdateModule::IsServerNew());
        });
    }
}

// If downloaded packs are missing, or the list of the installed packs can't be read, the next start downloads what it needs. The player
// isn't asked.
TEST_F(HotUpdate, FetchesAgainWhatIsTakenFromIt) {
    const ServerProcess server({Published.Out()});
    const std::string updated = Installed.Folder + "/updated", pack = Downloaded(Signs);
    Play([&] { Start(server, "1.0.2"); });
    CopyFolder(Device, updated);
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"a pack is gone", [&] { Files::Delete(pack); }},
        {"scripts are gone", [&] { Files::Delete(Downloaded(Scripts)); }},
        {"a folder has its place",
         [&] {
             Files::Delete(pack);
             Files::MakeFolder(pack);
         }},
        {"nobody knows what is installed", [&] { Files::Write(Package + List, "x"); }},
    };
    for (const auto& [what, take] : cases) {
        SCOPED_TRACE(what);
        CopyFolder(updated, Device);
        take();
        Play([&] {
            Start(server, "1.0.2");
            ExpectGame("1.0.2");
            Ref<Object> stone;  // came with the application
            ResourceManager::LoadPrefabAsync("Stone", {nullptr, [&](Object* loaded) { stone = loaded; }});
            RunUntil([&] { return stone != nullptr; });
            EXPECT_THAT(Happened(), IsEmpty());
        });
    }
}

// The update goes on, whichever of its steps a full disk has stopped. A limit to the length of files stands for the full disk.
TEST_F(HotUpdate, GoesOnOnceTheDiskHasRoom) {
    const ServerProcess server({Published.Out()});
    const auto limit = [](rlim_t bytes) {
        const rlimit both{bytes, RLIM_INFINITY};
        setrlimit(RLIMIT_FSIZE, &both);
    };
    for (const rlim_t bytes : {0, 50, 200, 500, 1000}) {
        SCOPED_TRACE(bytes);
        Files::DeleteFolder(Folders::Persistent());
        Play([&] {
            std::signal(SIGXFSZ, SIG_IGN);
            WhenAsked = [&] { limit(RLIM_INFINITY); };
            limit(bytes);
            Start(server, "1.0.2");
            ExpectGame("1.0.2");
            EXPECT_THAT(Happened(), ElementsAre(HasSubstr("is asked")));
        });
    }
}

// A pack is replaced only after the stored list of downloads has stopped naming the old one. Otherwise, the list would be wrong if the
// client was killed in between.
TEST_F(HotUpdate, ReplacesNothingThatItsListStillNames) {
    const ServerProcess server({Published.Out()});
    Play([&] { Start(server, "1.0.2"); });
    for (const auto& [name, text] : Game("1.0.3"))
        Published.Write(name, text);
    ASSERT_TRUE(Published.Pack()) << Published.Messages;

    const std::string inTheWay = Downloaded("/Android/FileList_verify.json.new");
    Files::MakeFolder(inTheWay);
    Play([&] {
        WhenAsked = [&] {
            ExpectTrueList();
            Files::DeleteFolder(inTheWay);
        };
        Start(server, "1.0.3");
        ExpectGame("1.0.3");
        EXPECT_THAT(Happened(), ElementsAre(HasSubstr("is asked")));
    });
    ExpectTrueList();
}

TEST_F(HotUpdate, KeepsNoPackThatTheServerHasNoMore) {
    const std::string feast = "/Android/feast.vantor3d";
    Published.Write("feast/Lantern.lua", "return Object 'Lantern'");
    ASSERT_TRUE(Published.Pack()) << Published.Messages;
    PackedContent next{Game("1.0.3")};
    for (const auto& [content, version, isThere] : {std::tuple(&Published, "1.0.2", true), {&next, "1.0.3", false}}) {
        const ServerProcess server({content->Out()});
        Play([&, version = version] {
            const Logged errors(Log::Level::Error);
            Start(server, version);
            ExpectGame(version);
            EXPECT_THAT(errors.Lines, IsEmpty());
        });
        EXPECT_EQ(Files::Exists(Downloaded(feast)), isThere);
        ExpectTrueList();
    }
}

// The client must not delete a file outside of its folder, neither when a script loads that as a pack, nor when the stored list of
// downloads names it.
TEST_F(HotUpdate, DeletesNoFileOutsideOfItsFolder) {
    const std::string precious = Device + "/precious.vantor3d", list = Downloaded("/Android/FileList_verify.json");
    PackedContent next{Game("1.0.3")};
    for (const auto& [content, version] : {std::pair(&Published, "1.0.2"), {&next, "1.0.3"}}) {
        const ServerProcess server({content->Out()});
        Play([&, version = version] {
            Files::Write(precious, "mine");
            Start(server, version);
            bool isDone = false;
            AssetBundleModule::GetInst()->LoadSceneAsync("../../../precious", {nullptr, [&] { isDone = true; }});
            RunUntil([&] { return isDone; });
            ExpectGame(version);
        });
        EXPECT_TRUE(Files::Exists(precious)) << version;
        Json packs = Json::Parse(Files::ReadBytes(list));
        packs.Set("../../../precious.vantor3d", Json(packs["signs.vantor3d"]));
        Files::Write(list, packs.Write());
    }
}

// Scripts may still run during an update. They can add a TestLoadAllAssetBundle, which closes all packs and so destroys the manifest.
TEST_F(HotUpdate, GoesOnWhenScriptsDestroyItsManifest) {
    const ServerProcess server({Published.Out()});
    Play([&] {
        AfterEachFrame = [] {
            const Ref packs = AssetBundleModule::GetInst();
            if (packs && packs->AssetBundleManifestObject() && !SceneObject::Find("Script"))
                SceneObject::Create("Script")->AddComponent<TestLoadAllAssetBundle>();
        };
        Start(server, "1.0.2");
        ExpectGame("1.0.2");
    });
}

// When the player is asked before an update, packs that the new version no longer has are deleted only after consent.
TEST_F(HotUpdate, KeepsNoneEitherWhenThePlayerLeavesAtTheQuestion) {
    const std::string feast = "/Android/feast.vantor3d", notices = Installed.Folder + "/notice.json";
    Published.Write("feast/Lantern.lua", "return Object 'Lantern'");
    ASSERT_TRUE(Published.Pack()) << Published.Messages;
    {
        const ServerProcess server({Published.Out()});
        Play([&] { Start(server, "1.0.2"); });
    }
    std::string noise(2'000'000, ' ');
    std::mt19937 random(1);
    std::ranges::generate(noise, [&] { return static_cast<char>('0' + random() % 64); });
    auto large = Game("1.0.3");
    large["noise/Noise.txt"] = noise;
    PackedContent next{large};
    Files::Write(notices, R"([{"type": 2, "show": 1, "messagebox": 1, "content": "Update?"}])");
    const ServerProcess server({next.Out()});
    for (const bool leaves : {true, false}) {
        Play([&] {
            NoticeMgr::Instance().Load(notices);
            WhenAsked = [&] {
                while (!ResourceUpdateModule::IsVerifyListWritten()) {
                }
                if (leaves)
                    std::_Exit(0);
            };
            Start(server, "1.0.3");
            EXPECT_THAT(Happened(), ElementsAre(HasSubstr("is asked")));
        });
        EXPECT_EQ(Files::Exists(Downloaded(feast)), leaves);
        ExpectTrueList();
    }
}

// Installed packs may be masked or renamed, or all but one may be left to the server. In each case, the game starts and is updated.
TEST_F(HotUpdate, StartsFromMaskedPacksAndFromNone) {
    const std::string plain = Installed.Folder + "/plain";
    Installed.Options = "--server " + plain;
    for (const char* const config :
         {"IncludeAssetBundle = true, XORKey = 77", "IncludeAssetBundle = true, DESKey = 'k'", "XORKey = 77, DESKey = 'k'"}) {
        SCOPED_TRACE(config);
        Installed.Write("resources/ClientConfig.lua", std::string("return ClientConfig {") + config + "}");
        ASSERT_TRUE(Installed.Pack()) << Installed.Messages;
        Files::DeleteFolder(Folders::Persistent());
        ServerProcess own({plain}), next({Published.Out()});
        for (const auto& [server, version] : {std::pair(&own, "1.0.1"), {&next, "1.0.2"}, {&next, "1.0.2"}})
            Play([&, server = server, version = version] {
                const Logged errors(Log::Level::Error);
                Start(*server, version);
                ExpectGame(version);
                EXPECT_THAT(errors.Lines, IsEmpty());
                EXPECT_THAT(Happened(), IsEmpty());
            });
        const bool isMini = std::string_view(config).find("Include") == std::string_view::npos;
        EXPECT_EQ(std::ranges::count(own.Asked(), "/Android/stones.vantor3d"), isMini);
        EXPECT_EQ(std::ranges::count(next.Asked(), Signs), 1);
    }
}

// The client is killed, the server publishes a newer version or takes one back, the player clears the cache, a file goes bad: at
// whatever moment of an update, this start or the next one has the server's version, whole.
TEST_F(HotUpdate, GetsToTheServersVersionWhateverHappensMeanwhile) {
    constexpr int Newest = 3;
    std::vector<std::unique_ptr<PackedContent>> versions;
    for (int version = 1; version <= Newest; ++version) {
        auto files = Game(VersionText(version));
        for (int i = version; i < 30; ++i)  // each version has one crate less than the one before
            files["crate" + ToText(i) + "/Crate" + ToText(i) + ".lua"] = Format("return Object 'Crate {0}' {{Object '{1}'}}", i, version);
        versions.push_back(std::make_unique<PackedContent>(files));
        ASSERT_TRUE(Files::Exists(versions.back()->Out() + List)) << versions.back()->Messages;
    }
    Package = versions.front()->Out();
    const std::string server = Installed.Folder + "/server", rules = Installed.Folder + "/rules", saved = Installed.Folder + "/saved";
    Files::MakeFolder(server);
    const auto publish = [&](int version) { CopyFolder(versions[version - 1]->Out() + "/Android", server + "/Android"); };
    Files::Write(rules, "* delay=0.15");
    ServerProcess peer({"--rules", rules, server});

    // Devices that have the first version, as it was installed, and the second one, as an update.
    for (const int version : {1, 2}) {
        publish(version);
        Play([&] { Start(peer, VersionText(version)); });
        CopyFolder(Folders::Persistent(), saved + ToText(version));
    }

    std::mt19937 random(FuzzSetting("OMNI_FUZZ_SEED", 1));
    const auto from = [&](int lowest, int highest) { return std::uniform_int_distribution(lowest, highest)(random); };
    for (int round = 0; round < FuzzSetting("OMNI_FUZZ_ROUNDS", 12); ++round) {
        const int before = from(1, 2), wanted = from(before + 1, Newest), later = from(before, Newest), moment = from(1, 90);
        const std::string what = std::array{"kill", "kill", "publish", "clear", "kill while clearing", "damage"}[from(0, 5)];
        SCOPED_TRACE(Format("round {0}: from {1} to {2}, {3} in frame {4}, then {5}", round, before, wanted, what, moment, later));
        CopyFolder(saved + ToText(before), Folders::Persistent());
        publish(wanted);
        Play([&] {
            AfterEachFrame = [&] {
                if (Clock::FrameCount() != moment || BundleLoadManager::IsBundleInitOk())
                    return;
                if (what == "kill")
                    std::_Exit(0);
                if (what == "publish")
                    publish(later);
                if (what == "kill while clearing") {
                    const std::vector<std::string> files = Files::List(Downloaded("/Android"));
                    KillWhenGone(files[static_cast<std::size_t>(from(0, static_cast<int>(files.size()) - 1))]);
                }
                if (what == "clear" || what == "kill while clearing")
                    throw CacheCleared();
                if (what == "damage")
                    Files::Write(Downloaded(Signs), "x");
            };
            try {
                Start(peer, VersionText(wanted));
            } catch (const CacheCleared&) {
                ClearCache();
                Start(peer, VersionText(wanted));
            }
            if (what == "damage")
                SignText();  // opens the pack with the sign: if it is damaged, the next start downloads it again
            else
                ExpectGame(Client::Version);
            EXPECT_LE(Happened().size(), 1);
        });

        ExpectTrueList();

        // The next version is never older than the one that the client has: it wouldn't go back.
        const int complete = std::max(before, VersionOnDisk());
        const int last = std::max(complete, later);
        publish(last);
        ServerProcess nextDay({server});
        const std::vector<std::string> listed = ListedPacks(server);
        Play([&] {
            const Logged errors(Log::Level::Error);
            Start(nextDay, VersionText(last));
            ExpectGame(VersionText(last));
            EXPECT_THAT(errors.Lines, IsEmpty());
            EXPECT_THAT(Happened(), IsEmpty());
        });
        for (const std::string& path : nextDay.Asked())
            EXPECT_THAT(listed, Not(Contains(path))) << "is loaded again";
    }
}
