/*
 * Runs a game on small made-up packs and checks which of them are open after many orders of loads,
 * releases and scene changes. A request only begins a load; its callback usually comes while the
 * loop runs, so the tests go from request to FinishLoads, then to release and ChangeScenesForLong,
 * before they look at OpenPacks. Errors hands over what was logged since it was last called, so an
 * earlier call also clears the way for a later check. One test takes random steps and keeps its
 * own list of users to compare with what is really there.
 */
#include "client/assets/packs/AssetBundleModule.h"

#include "client/assets/ResourceManager.h"
#include "client/assets/packs/UIABConfigClass.h"
#include "client/assets/packs/UIConfig.h"
#include "client/assets/pools/PoolCtrl.h"
#include "client/assets/pools/PoolModule.h"
#include "client/assets/pools/PoolRoots.h"
#include "client/battle/VantorBattleEngine.h"
#include "client/boot/update/BundleLoadManager.h"
#include "client/boot/update/ResourceUpdateModule.h"
#include "client/framework/Client.h"
#include "client/ui/panels/PanelManager.h"
#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/draw/Sprite.h"
#include "engine/object/SceneObject.h"
#include "engine/pack/Pack.h"
#include "engine/picture/Picture.h"
#include "engine/ui/Image.h"
#include "tests/Fuzz.h"
#include "tests/assets/packs/GameWithPacks.h"
#include "tests/pack/OpenedPack.h"
#include "tests/tools/ServerProcess.h"

#include <array>
#include <filesystem>
#include <functional>
#include <random>

#include <sys/resource.h>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// All pictures are the same single pixel, because the tests tell them apart by name alone.
std::string Dot() { return Picture::EncodePng(1, 1, std::array{Color32{255, 0, 0, 255}}); }

// The part of `sprite` before the slash is the pack it lies in. If that is another pack than the
// object's own, the object's pack needs it: Shop shows frames/Frame, which uses pictures/Red, so
// loading Shop opens three packs.
std::string Shows(const std::string& name, const std::string& sprite) {
    return "return Object '" + name + "' {RectTransform, Image {Sprite = '" + sprite + "'}}";
}

// Packs that need packs that need packs; two pairs that need each other; some with templates and pictures; one that will be missing,
// and two that will be damaged.
std::map<std::string, std::string> Shops() {
    // The folder of a path becomes the name of the pack. In the table of icons the three columns
    // run in step: id 2 is Coin in Shops, whose capital letter must not matter; id 3 lies in the
    // pack that gets lost; id 4 names a picture that its pack lacks; and there is no id 5. Twin is
    // both a template and a picture of one pack.
    return {
        {"pictures/Red.png", Dot()},
        {"pictures/Blue.png", Dot()},
        {"frames/Frame.lua", "return Sprite {Texture = 'pictures/Red'}"},
        {"shops/Shop.lua", Shows("Shop", "frames/Frame")},
        {"shops/Stall.lua", Shows("Stall", "pictures/Blue")},
        {"shops/Coin.png", Dot()},
        {"left/Left.lua", Shows("Left", "right/Ring")},
        {"left/Leaf.png", Dot()},
        {"right/Right.lua", Shows("Right", "left/Leaf")},
        {"right/Ring.png", Dot()},
        {"lost/Lost.png", Dot()},
        {"broken/Broken.lua", "return Sprite {Texture = 'pictures/Red'}"},
        {"orphans/Orphan.lua", "return Object 'Orphan' {Image {Sprite = 'lost/Lost'}, Object 'Child' {Image {Sprite = 'frames/Frame'}}}"},
        {"halves/Half.lua", Shows("Half", "broken/Broken")},
        {"curses/Curse.lua", Shows("Curse", "hexes/Hex")},
        {"curses/Smoke.png", Dot()},
        {"hexes/Hex.lua", "return Sprite {Texture = 'curses/Smoke'}"},
        {"hexes/Witch.lua", "return Object 'Witch'"},
        {"twins/Twin.lua", Shows("Twin", "twins/Twin")},
        {"twins/Twin.png", Dot()},
        {"se/Note.png", Dot()},
        {"scenes/Town.lua", "return {Object 'Well'}"},
        {"lua/Config/client/ABFileConfigIcon.json",
         R"({"id": [1, 2, 3, 4, 6, 7, 8], "ab_name": ["pictures", "Shops", "lost", "pictures", "twins", "se", "frames"],
             "asset_name": ["Red", "Coin", "Lost", "None", "Twin", "Note", "Frame"]})"},
    };
}

class LoadedPacks : public GameWithPacks {
protected:
    explicit LoadedPacks(int memoryMegabytes = 4096) : GameWithPacks(Shops(), memoryMegabytes) {
        // This has to come after the base class has packed everything: the manifest then still
        // lists these packs, and the game tries to load them and fails.
        Files::Delete(Content.PackFile("lost.vantor3d"));
        for (const char* pack : {"broken.vantor3d", "hexes.vantor3d"})
            Files::Write(Content.PackFile(pack), "omnipack, but not really");
        Run("Res = VantorFramework.ResourceManager");
    }

    // Returns the name of the picture; "none" when its pack lacks it or can't be loaded, "nothing" when no picture has this id.
    std::string LoadIcon(int id) {
        // The callback writes to this local variable, so the loads have to be finished before the
        // method returns. If no callback comes at all, the first value stays.
        std::string name = "nothing";
        Packs().LoadSprite(UIConfigTypeEnum::Icon, id, [&](Sprite* sprite) { name = sprite ? sprite->Name() : "none"; }, true);
        FinishLoads();
        return name;
    }
    void DoAnything(int rounds);
};

// With 2048 instead of 4096 megabytes, packs that nobody uses are closed at once while the scene
// is changing, and not only some time later.
class PacksOfSmallPhone : public LoadedPacks {
protected:
    PacksOfSmallPhone() : LoadedPacks(2048) {}
};

}  // namespace

TEST_F(LoadedPacks, StayWhileSomebodyUsesThem) {
    // The letters are the steps of a second load of the same template: b(egin), a(rrive), c(ancel), r(elease). In none of these orders may
    // it take the template from the first one.
    for (const std::string order : {"bar", "bra", "bacr", "bcar", "bcra", "brca"}) {
        Run("Res.LoadPrefabAsync('Shop', function(shop) Mine = shop end)");
        FinishLoads();
        // Each order has exactly one release, since a load that is called off still counts as a
        // user until it is released. In "bcar" the second load is called off before it arrives, so
        // its callback never runs, and its release must take away only its own use.
        for (const char step : order)
            switch (step) {
            case 'b': Run("Called = false Id = Res.LoadPrefabAsync('Shop', function() Called = true end)"); break;
            case 'a': FinishLoads(); break;
            case 'c': Run("Res.CloseCallBack(Id)"); break;
            case 'r': Run("Res.ReleaseResource('Shop')"); break;
            }
        ChangeScenesForLong();
        EXPECT_EQ(Run("return Mine.Name"), "Shop") << order;
        EXPECT_THAT(OpenPacks(), ElementsAre("frames", "pictures", "shops")) << order;
        // Now the first load lets go as well. Nothing closes yet; only the scene changes below
        // close shops, and with it the two packs that it needed.
        Run("Res.ReleaseResource('Shop')");
        EXPECT_THAT(OpenPacks(), ElementsAre("frames", "pictures", "shops")) << "for a while";
        ChangeScenesForLong();
        EXPECT_THAT(OpenPacks(), IsEmpty()) << order;
    }
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(LoadedPacks, AreNotTakenFromWhereTheProgramWasStarted) {
    // The packed files now lie in the working folder, so a path that came out relative would find
    // the picture there and give Red instead of none.
    std::filesystem::current_path(Content.Out());
    Packs().SetManifest(nullptr);  // as when scripts have destroyed it
    EXPECT_EQ(LoadIcon(1), "none");
}

TEST_F(LoadedPacks, AreSharedByLoadsThatOverlap) {
    // Four requests overlap, one in other letters and one without a callback. The callbacks come
    // in the order of the requests, and the listener for the end of all loads comes last.
    EXPECT_EQ(Run(R"(
        Got = {}
        local function note(number) return function(object) Got[#Got + 1] = number .. object.Name end end
        Res.LoadPrefabAsync('Shop', note(1))
        Res.LoadPrefabAsync('SHOP', note(2))
        Res.LoadPrefabAsync('Stall', note(3))
        Res.LoadPrefabAsync('Shop')
        return Res.CheckAndListenLoadFinish(function() Got[#Got + 1] = 'all' end))"),
              "True");
    FinishLoads();
    EXPECT_EQ(Run("return table.concat(Got, ' ')"), "1Shop 2Shop 3Stall all");
    // With nothing under way the answer is False and the function is dropped, not called at once.
    EXPECT_EQ(Run("return Res.CheckAndListenLoadFinish(function() error('called') end)"), "False");
    EXPECT_EQ(Run("return Res.LoadPrefabSync('stall').Name"), "Stall");
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(LoadedPacks, ReachEverybodyAlthoughAScriptFails) {
    State->Globals().Set("Manager", ResourceManager::GetInst());
    Run(R"(
        Got = 0
        function fail() Got = Got + 1 error('oops') end
        for _ = 1, 3 do Res.LoadPrefabAsync('Shop', fail) end)");
    FinishLoads();
    EXPECT_EQ(Run("return Got"), "3");
    for (const char* when : {"later", "at once"}) {
        // The first time, the callbacks come while the loads finish. The second time everything is
        // there already and they may run within this call. Either way the failure for one name
        // must not keep the other from its callback.
        Run("Got = 0 Manager:PreloadPrefabListAsync({Shop = PoolRootType.ACTOR, Stall = PoolRootType.ACTOR}, fail)");
        FinishLoads();
        EXPECT_EQ(Run("return Got"), "2") << when;
    }
    EXPECT_THAT(Errors(), testing::Each(HasSubstr("oops\nstack traceback")));  // shows makers of content where their script failed
}

TEST_F(LoadedPacks, ThatAreMissingOrDamagedEndTheLoadsThatNeedThem) {
    Run(R"(
        Got = {}
        for _, name in ipairs {'Orphan', 'Half', 'Shop'} do
            Res.LoadPrefabAsync(name, function(object) Got[#Got + 1] = name .. ':' .. tostring(object ~= nil) end)
        end)");
    FinishLoads();
    EXPECT_EQ(Run("table.sort(Got) return table.concat(Got, ' ')"), "Half:false Orphan:false Shop:true");
    EXPECT_THAT(Errors(), testing::IsSupersetOf({HasSubstr("could not load lost.vantor3d"), HasSubstr("could not load broken.vantor3d"),
                                                 HasSubstr("orphans.vantor3d needs lost.vantor3d, which could not be loaded")}));
    // Failed loads are released like good ones. Orphan shows this best: its pack also needs
    // frames, which did load and would stay open if the failure had left its use behind.
    Run("for _, name in ipairs {'Orphan', 'Half', 'Shop'} do Res.ReleaseResource(name) end");
    ChangeScenesForLong();
    EXPECT_THAT(OpenPacks(), IsEmpty()) << "what the broken ones needed is let go";

    // A pack and a damaged one need each other, so both loads fail. The callback of the second load repeats its request at once.
    Run(R"(
        Got = ''
        Res.LoadPrefabAsync('Curse', function(curse) Got = Got .. 'curse ' .. tostring(curse) end)
        Res.LoadPrefabAsync('Witch', function()
            Res.LoadPrefabAsync('Witch', function(witch) Got = Got .. ' witch ' .. tostring(witch) end)
        end))");
    // The repeated request is made while the failure of the first is still being told to its
    // callers. It has to get an answer of its own and must not get lost with the load that is
    // ending.
    FinishLoads();
    EXPECT_EQ(Run("return Got"), "curse nil witch nil");
}

TEST_F(LoadedPacks, ThatArriveWhileTheGameBeginsAnewAreClosed) {
    // Lets only the first callback reset the module, at a moment when other loads may still be
    // under way. Packs that arrive after that belong to the game before and have to be closed, not
    // kept.
    bool isNew = false;
    for (const char* name : {"lost.vantor3d", "frames.vantor3d", "pictures.vantor3d"})
        Packs().LoadAssetBundleAsync(name, "test", LoadedABType::UNLOAD_BY_DEPENDENCES, {nullptr, [&](LoadedAB*) {
                                                                                             if (!std::exchange(isNew, true))
                                                                                                 Packs().AssetBundleModuleReset();
                                                                                         }});
    RunUntil([&] { return isNew; });
    Start();
    EXPECT_THAT(OpenPacks(), IsEmpty());
    EXPECT_THAT(Errors(), ElementsAre(HasSubstr("lost.vantor3d"), HasSubstr("lost.vantor3d")));
}

TEST_F(LoadedPacks, ThatNeedEachOtherComeAndGoTogether) {
    // Left shows a picture from the pack of Right, and the other way round. Both orders are tried,
    // because either pack may be the one that brings in the other.
    for (const auto& [first, second] : {std::pair("Left", "Right"), std::pair("Right", "Left")}) {
        for (const std::string name : {first, second}) {
            Run("Res.LoadPrefabAsync('" + name + "', function(object) Got = object.Name end)");
            FinishLoads();
            EXPECT_EQ(Run("return Got"), name);
        }
        EXPECT_THAT(Errors(), ElementsAre(HasSubstr("need each other")));
        // After the first release both packs have to stay, as the other template needs both. After
        // the second, only the two packs still hold each other, so counting users alone would
        // never close them.
        for (const std::string name : {first, second}) {
            EXPECT_THAT(OpenPacks(), ElementsAre("left", "right"));
            Run("Res.ReleaseResource('" + name + "')");
            ChangeScenesForLong();
        }
        EXPECT_THAT(OpenPacks(), IsEmpty());
    }
    EXPECT_THAT(Errors(), IsEmpty());
}

// Each of 3,000 packs needs the next one. Neither loading nor closing them may overflow the stack.
TEST_F(LoadedPacks, ThatNeedEachOtherInALongRowLeaveRoomOnTheStack) {
    constexpr int Length = 3'000;
    // One megabyte for 3,000 packs is about 350 bytes for each, so a chain of nested calls, one or
    // more for each pack, would run out of it.
    const rlimit small{1 << 20, RLIM_INFINITY};
    setrlimit(RLIMIT_STACK, &small);
    const Keep<PackManifest> manifest = new PackManifest;
    // Writes a field of the manifest by its name. The type of `value` has to be exactly that of
    // the field, since the cast isn't checked. The value is taken as a copy, so `names` can still
    // be used after it was set.
    const auto set = [&](const char* field, auto value) {
        *static_cast<decltype(value)*>(Class<PackManifest>::Info().FindField(field)->In(*manifest.Get())) = std::move(value);
    };
    std::vector<std::string> names;
    std::vector<std::vector<int>> needs;
    const OpenedPack town(Files::ReadBytes(Content.PackFile("town.vantor3d")));
    for (int i = 0; i < Length; ++i) {
        names.push_back(Format("{0:x4}.vantor3d", i));
        // Pack 0 needs 1, pack 1 needs 2 and so on. The last one, 2999, gets itself as its need,
        // which ends the row within the list.
        needs.push_back({std::min(i + 1, Length - 1)});
        OpenedPack next = town;
        // The new name has four characters like the old one, for example 0bb7 for 2999, so nothing
        // else in the contents moves.
        next.Contents.replace(next.Contents.find("town."), 4, names.back(), 0, 4);
        Files::Write(Content.PackFile(names.back()), next.Close());
    }
    set("m_Packs", names);
    set("m_Needs", needs);
    Packs().SetManifest(manifest.Get());
    // A single load follows at most 100 packs of which each needs the next one. So loading the first pack fails. Then the packs are
    // loaded 50 at a time, from the end of the row.
    for (int i = 0; i < Length; i += 50) {
        std::optional<bool> isLoaded;
        // For i = 0 this is pack 0, with the whole row before it. Then come 2950, 2900 and so on
        // down to 50. Each finds the pack 50 places further on already loaded, so only 50 new ones
        // are left to follow.
        const std::string& name = names[i ? Length - i : 0];
        Packs().LoadAssetBundleAsync(
            name, name + "'s user", LoadedABType::UNLOAD_BY_DEPENDENCES, {nullptr, [&](LoadedAB* pack) { isLoaded = pack != nullptr; }});
        RunUntil([&] { return isLoaded.has_value(); });
        EXPECT_EQ(*isLoaded, i != 0) << name;
    }
    // The first packs to lose their user stay open, as those before them in the row still need
    // them. Only when the user of pack 50 goes do all 2,950 packs close in one sweep, which is the
    // hard case for the stack. The user's name has to be the one given when loading.
    for (int i = 50; i < Length; i += 50)
        Packs().GetLoadedAssetBundle(names[Length - i])->RemoveDependenciesBy(names[Length - i] + "'s user");
    EXPECT_THAT(OpenPacks(), IsEmpty());
}

TEST_F(LoadedPacks, WithPicturesOfASceneGoWithItUnlessSomethingElseUsesThem) {
    EXPECT_EQ(LoadIcon(1), "Red");
    EXPECT_EQ(LoadIcon(2), "Coin");
    Run("Res.LoadPrefabAsync('Stall', function(stall) Stall = stall end)");  // is in the same pack as the coin
    FinishLoads();
    ChangeScenesForLong();
    // The scene of the two icons is over, but Stall still holds shops, and shops needs the other
    // two.
    EXPECT_THAT(OpenPacks(), ElementsAre("frames", "pictures", "shops"));
    EXPECT_EQ(Run("return Stall.Name"), "Stall");
    EXPECT_EQ(LoadIcon(2), "Coin");
    Run("Res.ReleaseResource('Stall')");
    ChangeScenesForLong();
    EXPECT_THAT(OpenPacks(), IsEmpty());

    // The picture is requested while its pack is still loading for a template.
    Run("Res.LoadPrefabAsync('Stall')");
    EXPECT_EQ(LoadIcon(2), "Coin");
    Run("Res.ReleaseResource('Stall')");
    ChangeScenesForLong();
    EXPECT_THAT(OpenPacks(), IsEmpty());
    EXPECT_THAT(Errors(), IsEmpty());

    EXPECT_EQ(LoadIcon(3), "none");
    EXPECT_EQ(LoadIcon(4), "none");
    EXPECT_EQ(LoadIcon(5), "nothing");
    EXPECT_THAT(
        Errors(), testing::IsSupersetOf({"[LoadSprite] sprite load error:lost.vantor3d,Lost",
                                         "[LoadSprite] sprite load error:pictures.vantor3d,None", "dic not ContainsKey type[Icon],id[5]"}));
}

TEST_F(LoadedPacks, ThatGoWithTheirSceneLeaveThePicturesThatAreStillSeen) {
    auto* const image = SceneObject::Create("Image")->AddComponent<Image>();
    // Frame lies in one pack and its texture in another. Both have to outlive the closing of their
    // packs for as long as the image shows them.
    Packs().LoadSprite(UIConfigTypeEnum::Icon, 8, [&](Sprite* sprite) { image->SetSprite(sprite); }, true);
    FinishLoads();
    const auto collect = [this] {
        ChangeScenesForLong();
        Pack::UnloadUnused();
        Loop.Run();
    };
    collect();
    EXPECT_THAT(OpenPacks(), IsEmpty());
    // A Ref doesn't keep its object alive, so it can tell here that the sprite still exists and,
    // at the end, that it is gone.
    const Ref<Sprite> sprite = image->GetSprite();
    ASSERT_TRUE(sprite);
    EXPECT_TRUE(sprite->GetTexture()) << "it lies in another pack";
    Destroy(&image->GetSceneObject());
    // Lets the loop run before collecting, so that the destroyed image no longer counts as a user
    // of the sprite.
    Loop.Run();
    collect();
    EXPECT_FALSE(sprite);
}

TEST_F(LoadedPacks, HaveAPictureAndATemplateOfOneName) {
    for (const bool isPictureFirst : {true, false}) {
        if (isPictureFirst)
            EXPECT_EQ(LoadIcon(6), "Twin");
        // Template and picture share both pack and name, so only the kind that is asked for tells
        // them apart. Neither may be handed out for the other, whichever was loaded first.
        Run("Res.LoadPrefabAsync('Twin', function(twin) Twin = twin end)");
        EXPECT_EQ(LoadIcon(6), "Twin");
        EXPECT_EQ(Run("return Twin:GetComponent(Image).Sprite.Name .. tostring(Res.LoadPrefabSync('Twin') == Twin)"), "Twintrue");
        Run("Res.ReleaseResource('Twin') Res.ReleaseResource('Twin')");
        ChangeScenesForLong();
        EXPECT_THAT(OpenPacks(), IsEmpty());
    }
}

TEST_F(LoadedPacks, ThatTheGameAlwaysNeedsStayAlthoughSomebodyShowsAPictureOfThem) {
    EXPECT_EQ(LoadIcon(7), "Note");
    ChangeScenesForLong();
    // Nothing in this test has loaded Click before, so it has to be there still after the scene
    // that showed Note.
    EXPECT_EQ(Run("return Res.LoadPrefabSync('Click').Name"), "Click");
}

// Takes random steps: loads, releases, pools, panels, pictures, scenes and resets. After each step, all that is in use has to be there;
// after each round, when nothing is in use, all packs have to be closed.
void LoadedPacks::DoAnything(int rounds) {
    // The failure messages name the seed, so that a failing run can be repeated with the same
    // setting.
    const int seed = FuzzSetting("OMNI_FUZZ_SEED", 1);
    std::mt19937 random(static_cast<unsigned>(seed));
    const auto below = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
    struct User {
        std::string Name;
        int Id;
        bool IsCalledOff = false;
        // Shared with the callback, which may come after the entry was moved or erased from
        // `users`. The Ref inside tells whether the object that came is still there.
        std::shared_ptr<Ref<Object>> Got = std::make_shared<Ref<Object>>();
    };
    const std::array<std::string, 6> templates{"Shop", "Stall", "Left", "Right", "Orphan", "Half"};
    std::vector<User> users;
    std::vector<Ref<SceneObject>> copies, panels;
    // Counts the loads of Town that have arrived. Each of them has to be released once.
    int towns = 0;
    PoolModule& pools = PoolModule::Instance();

    const auto release = [&](std::size_t user) {
        ResourceManager::ReleaseResource(users[user].Name);
        users.erase(users.begin() + static_cast<std::ptrdiff_t>(user));
    };
    const auto closePanels = [&] {
        for (const Ref<SceneObject>& panel : std::exchange(panels, {}))
            PanelManager::ClosePanelUI(panel.Get());
    };
    const auto leaveTown = [&] {
        for (; towns > 0; --towns)
            Packs().ReleaseResource("town", "", false);
    };
    // Each turn picks one entry at random. Release stands in the list twice, so it comes up twice
    // as often as a step listed once.
    const std::vector<std::function<void()>> steps{
        [&] {
            User& user = users.emplace_back(templates[random() % templates.size()]);
            user.Id = ResourceManager::LoadPrefabAsync(user.Name, {nullptr, [got = user.Got](Object* object) { *got = object; }});
        },
        [&] {
            User& user = users.emplace_back(templates[random() % templates.size()]);
            user.Id = ResourceManager::LoadPrefabAsyncAndCreatePool(
                user.Name, {nullptr, [got = user.Got](std::shared_ptr<GameObjectPool> pool) { *got = pool ? pool->Prefab() : nullptr; }});
        },
        [&] {
            if (users.empty())
                return;
            // The entry stays in the list, as a load that is called off still has to be released.
            // It is only left out of the check for objects that have gone.
            User& user = users[random() % users.size()];
            ResourceManager::CloseCallBack(user.Id);
            user.IsCalledOff = true;
        },
        [&] {
            if (!users.empty())
                release(random() % users.size());
        },
        [&] {
            if (!users.empty())
                release(random() % users.size());
        },
        [&] {
            for (const auto& [name, pool] : PoolModule::Pools(pools.GetPools()))
                copies.emplace_back(pools.CreateObject(name, nullptr, false, {}, Quaternion::Identity, nullptr));
        },
        [&] {
            for (const Ref<SceneObject>& copy : std::exchange(copies, {}))
                if (copy)
                    copy->GetComponent<PoolCtrl>()->Release(static_cast<float>(below(3)));
        },
        [&] {
            PanelManager::CreatePanel(
                templates[random() % templates.size()], {nullptr, [&](SceneObject* panel) { panels.emplace_back(panel); }}, false);
        },
        [&] { closePanels(); },
        [&] { Packs().LoadSprite(UIConfigTypeEnum::Icon, 1 + below(4), nullptr, below(4) != 0); },
        [&] { Packs().LoadSceneAsync("Town", [&] { ++towns; }); },
        [&] { leaveTown(); },
        [&] { Loop.Run(1 + below(3)); },
        [&] { Loop.Run(40); },
        [&] { SetChangingScene(below(2) != 0); },
        [&] { ChangeScene(); },
        [&] { pools.GCNow(); },
        [&] {
            // Nine picks out of ten do nothing. With 18 steps in the list that makes about one
            // reset in 180 steps, or one in roughly two rounds.
            if (below(10))
                return;
            // Resets everything, as when the game starts anew; sometimes while loads are under way.
            if (below(2))
                FinishLoads();
            pools.Clear(below(2) != 0);
            PanelManager::Clear();
            ResourceManager::Reset();
            // The lists are emptied without releasing anything, because the reset has already
            // forgotten these users. Releasing them later would be one release too many.
            users.clear();
            panels.clear();
            towns = 0;
            Start();
        },
    };
    for (int round = 1; round <= rounds; ++round) {
        for (int step = 0; step < 100; ++step) {
            steps[random() % steps.size()]();
            // Half of the time loads stay under way, so that the next step meets them unfinished.
            if (below(2))
                FinishLoads();
            // An Id without a living object means that the object had arrived and was destroyed
            // while its user still counted on it. Loads that are still under way or have failed
            // have no Id and are passed over.
            for (const User& user : users)
                if (!user.IsCalledOff && user.Got->Id())
                    ASSERT_TRUE(*user.Got) << user.Name << " is gone in step " << step << " of round " << round << ", seed " << seed;
            for (const Ref<SceneObject>& panel : panels)
                ASSERT_TRUE(panel->GetComponent<Image>()->GetSprite())
                    << panel->Name() << " has no picture in step " << step << " of round " << round << ", seed " << seed;
        }
        // Loads come first, so that late panels and towns are in the lists before these are
        // cleared. Then every kind of user lets go, and only after that may the scene changes be
        // expected to close all packs.
        FinishLoads();
        while (!users.empty())
            release(0);
        closePanels();
        leaveTown();
        pools.Clear(true);
        ChangeScenesForLong();
        ASSERT_THAT(OpenPacks(), IsEmpty()) << "in round " << round << ", seed " << seed;
    }
    // Errors about missing and damaged packs are expected here. These four would mean that the
    // bookkeeping of users and open packs had lost count.
    for (const std::string& error : Errors())
        EXPECT_THAT(error, testing::Not(testing::AnyOf(HasSubstr("no this dependencies by"), HasSubstr("no this loaded bundle"),
                                                       HasSubstr("open already"), HasSubstr("isn't there"))));
}

// By default 30 rounds of 100 steps. The phone with less memory takes the same steps, but there
// packs may close in the middle of a scene change.
TEST_F(LoadedPacks, AreThereForTheirUsersWhateverHappens) { DoAnything(FuzzSetting("OMNI_FUZZ_ROUNDS", 30)); }
TEST_F(PacksOfSmallPhone, AreThereForTheirUsersWhateverHappens) { DoAnything(FuzzSetting("OMNI_FUZZ_ROUNDS", 30)); }

TEST_F(LoadedPacks, StayForThePoolsThatScriptsMakeOfThem) {
    State->Globals().Set("Manager", ResourceManager::GetInst());
    // The callback comes three times, twice for the list and once more for Stall, but there are
    // only two pools: Shop under the root of actors and Stall under that of skills.
    Run(R"(
        Pools = 0
        function count(pool) if pool then Pools = Pools + 1 end end
        Manager:PreloadPrefabListAsync({Shop = PoolRootType.ACTOR, Stall = PoolRootType.IntToEnum(1)}, count)
        Res.LoadPrefabAsyncAndCreatePool('Stall', count))");
    FinishLoads();
    EXPECT_EQ(Run("return Pools"), "3");
    EXPECT_EQ(PoolRoots::GetActorRoot()->ChildCount(), 1);
    EXPECT_EQ(PoolRoots::GetSkillRoot()->ChildCount(), 1);
    // Takes back one use of each name and passes over None, which has no pool. Shop had one use
    // and loses its pool; Stall had two, so its pool stays and keeps shops open with all that
    // shops needs.
    Run("Manager:ClearPoolByList({Shop = 1, Stall = 1, None = 1})");
    EXPECT_FALSE(PoolModule::Instance().CheckPoolExist("Shop"));
    ChangeScenesForLong();
    EXPECT_TRUE(PoolModule::Instance().CheckPoolExist("Stall")) << "it was asked for twice";
    EXPECT_THAT(OpenPacks(), ElementsAre("frames", "pictures", "shops"));
    Run("Res.ReleaseResource('Stall')");
    ChangeScenesForLong();
    EXPECT_THAT(OpenPacks(), IsEmpty());
    EXPECT_EQ(PoolRoots::GetSkillRoot()->ChildCount(), 0);
    EXPECT_THAT(Errors(), IsEmpty());
    Run("Res.ReleaseResource('Stall')");
    EXPECT_THAT(Errors(), ElementsAre("[ReleaseResource]not preload this assetbundle:Stall"));

    // ClearPoolByList also releases the packs of pools that the end of a battle has removed already, and of pools that still load.
    Run("Manager:PreloadPrefabListAsync({Shop = PoolRootType.ACTOR}, count)");
    FinishLoads();
    Run("VantorBattleEngine.Clear() Manager:ClearPoolByList({Shop = 1})");
    // Clears the list before its load has arrived. The load must then neither make the pool
    // afterwards nor keep its packs open.
    Run("Manager:PreloadPrefabListAsync({Stall = PoolRootType.ACTOR}, count) Manager:ClearPoolByList({Stall = 1})");
    FinishLoads();
    ChangeScenesForLong();
    EXPECT_THAT(OpenPacks(), IsEmpty());
    EXPECT_FALSE(PoolModule::Instance().CheckPoolExist("Stall"));
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(LoadedPacks, GiveScriptsTheirTablesAndScripts) {
    const struct {
        const char *Expression, *Result;
    } cases[] = {
        {"Res.LoadConfig('client/words')", R"({"id": [1], "word": ["1.0.0"]})"},
        {"Res.LoadConfig('client/words.json') == Res.LoadFile('client/words')", "True"},
        {"Res.LoadMultiLngConfig('client/words') == Res.LoadMultiVersionConfig('client/words')", "True"},
        {"Res.LoadFile('client/client', '.json')", R"({"id": [1], "version": ["1.0.0"]})"},
        {"Res.LoadConfigBytes('ui/none').Count", "10"},
        {"Res.LoadConfig('client/None')", ""},
        {"Res.LoadConfigBytes('client/None')", ""},
        {"#Res.GetConfigFileMD5('client/words')", "32"},
        {"Res.LoadLuaFile('Main') ~= nil", "True"},
        {"Res.LoadLuaFile('Base/Main')", ""},
        {"Res.GetResourceSaveLastVersion()", "0"},
        {"Res.GetConfigVariantName()", ""},
    };
    for (const auto& [expression, result] : cases)
        EXPECT_EQ(Run("return " + std::string(expression)), result) << expression;
    // These scripts return nothing, so the text can only be the error that they raised. LoadConfig
    // above gives an empty result for the same missing table.
    EXPECT_THAT(Run("Res.LoadFile('client/None')"), HasSubstr("client/None"));
    EXPECT_THAT(Run("Res.GetConfigFileMD5('client/None')"), HasSubstr("client/None"));
    // Throws away what was logged so far, so that the next check sees one message only.
    Errors();
    Run("Res.LoadMultiVersionConfig('client/None')");
    EXPECT_THAT(Errors(), ElementsAre("LoadMultiVersionConfigBytes找不到配置：client/None"));
}

TEST_F(LoadedPacks, HaveTheirPicturesInTablesByKind) {
    using enum UIConfigTypeEnum;
    EXPECT_EQ(UIConfig::GetUIConfigName(1, 2), "Coin");
    EXPECT_EQ(UIConfig::GetUIConfig("Red")->ID(), 1) << "the first of that name";
    EXPECT_EQ(UIConfig::GetUIConfig("Nobody"), nullptr);
    EXPECT_THAT(Errors(), IsEmpty());
    // A lookup by name that finds nothing is silent, as Nobody showed. A lookup by kind and id
    // logs why it failed: here no such id in Head, then three kinds outside the four tables that
    // are loaded.
    EXPECT_EQ(UIConfig::GetUIConfigName(0, 2), "");
    EXPECT_EQ(UIConfig::GetUIConfig(Review, 1), nullptr);
    EXPECT_EQ(UIConfig::GetUIConfig(Num, 1), nullptr);
    EXPECT_EQ(UIConfig::GetUIConfig(-1, 1), nullptr);
    EXPECT_THAT(Errors(), ElementsAre("dic not ContainsKey type[Head],id[2]", "GetUIConfig error: type [Review] < configDicList.Count[4]",
                                      "GetUIConfig error: type [Num] < UIConfigTypeEnum.Num[Num]",
                                      "GetUIConfig error: type [-1] < configDicList.Count[4]"));

    Client::IsIOSSPMode = true;  // adds the table Review, which is missing here
    UIConfig::LoadUIConfig();
    EXPECT_EQ(UIConfig::GetUIConfig(Review, 1), nullptr);
    EXPECT_THAT(Errors(), testing::Contains("LoadUIConfigByName error,[client/ABFileConfigReview] Can't find !"));
    // The missing table doesn't keep the others from being loaded again.
    EXPECT_EQ(UIConfig::GetUIConfigName(1, 2), "Coin");
}

TEST_F(PacksOfSmallPhone, GoAtOnceWhenTheNextSceneNeedsTheMemory) {
    const auto load = [&](const char* name) {
        std::string got = "nothing";
        ResourceManager::LoadPrefabAsync(name, {nullptr, [&](Object* object) { got = object ? object->Name() : "none"; }});
        FinishLoads();
        return got;
    };
    EXPECT_EQ(load("Shop"), "Shop");
    SetChangingScene(true);
    // No scene change follows, as the release itself has to close the packs while the scene is
    // changing.
    Run("Res.ReleaseResource('Shop')");
    EXPECT_THAT(OpenPacks(), IsEmpty());

    // A load from a pack that is closed meanwhile gives nothing, and the next load opens the pack again.
    EXPECT_EQ(load("Shop"), "Shop");
    std::vector<std::string> got;
    const auto note = [&](Object* object) { got.push_back(object ? object->Name() : "none"); };
    // This load is still waiting when both releases close its pack. Its callback then gets
    // nothing, while the second request opens the pack again and gets the template. The first must
    // not be served by the pack that was opened for the second.
    ResourceManager::LoadPrefabAsync("Stall", {nullptr, note});
    Packs().ReleaseResource("Shop", "", true);
    Packs().ReleaseResource("Stall", "", true);
    EXPECT_THAT(OpenPacks(), IsEmpty());
    ResourceManager::LoadPrefabAsync("Stall", {nullptr, note});
    SetChangingScene(false);
    FinishLoads();
    EXPECT_THAT(got, ElementsAre("none", "Stall"));
    EXPECT_THAT(Errors(), IsEmpty());
}

// The ending of a folder, de or en, makes it a variant of the pack boards. The German picture
// needs glue and the English one paint, so the list of open packs shows which variant was taken.
// Wall names boards without an ending and has to get the same one.
class PacksInVariants : public GameWithPacks {
protected:
    PacksInVariants()
        : GameWithPacks({{"paint/Red.png", Dot()},
                         {"glue/Blue.png", Dot()},
                         {"boards.de/Mark.lua", "return Sprite {Texture = 'glue/Blue'}"},
                         {"boards.en/Mark.lua", "return Sprite {Texture = 'paint/Red'}"},
                         {"boards.de/Board.lua", "return Object 'Board' {Object 'Schild'}"},
                         {"boards.en/Board.lua", "return Object 'Board' {Object 'Plank'}"},
                         {"walls/Wall.lua", Shows("Wall", "boards/Mark")}}) {}
};

TEST_F(PacksInVariants, AreChosenByTheLanguageWithWhatTheyNeed) {
    Run(R"(
        Res = VantorFramework.ResourceManager
        Res.LoadPrefabAsync('Wall', function(wall) Wall = wall end)
        Res.LoadPrefabAsync('Board', function(board) Board = board end))");
    FinishLoads();
    EXPECT_THAT(OpenPacks(), ElementsAre("boards", "paint", "walls"));
    EXPECT_EQ(Run("return Board.Transform:Child(0).Name"), "Plank");
    EXPECT_EQ(Run("return Res.LoadPrefabSync('Wall') == Wall"), "True");
    Run("Res.ReleaseResource('Wall') Res.ReleaseResource('Board')");
    ChangeScenesForLong();
    EXPECT_THAT(OpenPacks(), IsEmpty());
    EXPECT_THAT(Errors(), IsEmpty());

    // The variant from the config goes before the language, so de with en gives de. An ending that
    // is already there is replaced, and capital letters are made small. A pack without variants
    // keeps its plain name, and so does one with an ending that isn't just a variant.
    const struct {
        const char *Config, *Language, *Name, *Chosen;
    } cases[] = {
        {"", "en", "Boards.vantor3d", "boards.vantor3d.en"},   {"", "en", "boards.vantor3d.de", "boards.vantor3d.en"},
        {"de", "en", "boards.vantor3d", "boards.vantor3d.de"}, {"", "DE", "boards.vantor3d", "boards.vantor3d.de"},
        {"de", "en", "Paint.vantor3d", "paint.vantor3d"},      {"", "en", "boards.vantor3d.de.old", "boards.vantor3d.de.old"},
    };
    for (const auto& [config, language, name, chosen] : cases) {
        // Begins anew for each case, so that no variant chosen in the case before is left. The
        // manifest has to be given again before names can be mapped.
        Packs().AssetBundleModuleReset();
        AssetBundleModule::Initialize();
        Packs().SetManifest(ResourceUpdateModule::GetMainBundleManifest());
        Packs().SetConfigVariantName(config);
        Packs().SetLanguageVariantName(language);
        EXPECT_EQ(Packs().RemapVariantName(name), chosen) << config << " " << language;
        // The language DE is understood, but its capital letters are logged once.
        EXPECT_THAT(Errors(), testing::SizeIs(std::string(language) == "DE" ? 1 : 0));
    }
}

class SmallGame : public GameWithPacks {
protected:
    SmallGame() : GameWithPacks({}) {}
};

TEST_F(SmallGame, StartsWithoutThePicturesOfATableThatRepeatsAnId) {
    Content.Remove("lua/Config/client/ABFileConfigIcon.json");  // with this ending, omni-pack would refuse the table below
    Content.Write(
        "lua/Config/client/ABFileConfigIcon.json.bytes", R"({"id": [7, 7], "ab_name": ["a", "b"], "asset_name": ["Egg", "Nest"]})");
    EXPECT_TRUE(Content.Pack()) << Content.Messages;
    const ServerProcess server({Content.Out()});
    ResourceUpdateModule::GetInst()->SetUrl(server.Address());
    const RoutineHandle loads = ResourceUpdateModule::GetInst()->StartRoutine(BundleLoadManager::GetInst()->LoadResource());
    // The repeated id must only be logged; the loading still has to come to its end, or the game
    // would never start.
    RunUntil([&] { return loads.HasEnded(); });
    EXPECT_THAT(Errors(), testing::Contains("client/ABFileConfigIcon has two pictures with the id 7"));
    // The first row with the id stays in use, although the second was refused.
    EXPECT_EQ(UIConfig::GetUIConfig("Egg")->ID(), 7);
}
