/*
 * Packs small folders of Lua templates and texts, opens the pack files and checks the objects that
 * come out of them: field values, names, references across packs, closing, unloading, scenes and
 * settings. Door, Plank, Wood and Rules play the part of a program's own types, and templates fill
 * their saved fields by name. PackedContent writes and packs the given files; a test then opens
 * the pack made from a folder or file and loads from it. Loads that are spread over frames move on
 * when the test calls Pack::FinishReads. Warnings are caught with Logged where a test compares
 * them.
 */
#include "engine/app/MainLoop.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/frame/Clock.h"
#include "engine/math/Curve.h"
#include "engine/object/Behaviour.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Scenes.h"
#include "engine/pack/Pack.h"
#include "engine/pack/PackManifest.h"
#include "engine/pack/ReadStream.h"
#include "engine/pack/Resources.h"
#include "engine/pack/SettingsAsset.h"
#include "engine/pack/TextAsset.h"
#include "tests/Logged.h"
#include "tests/SecondsOfWork.h"
#include "tests/pack/PackedContent.h"
#include "tests/script/ScriptFixture.h"

#include <gmock/gmock.h>

#include <chrono>
#include <sys/resource.h>
#include <thread>

namespace {

// Pine's number, 4, differs from its position, 1, so a mix-up of the two would show in m_Wood.
enum class Wood : int { Oak, Pine = 4 };

// A record that Door holds as a single field and in a list. A template that leaves Length out gets
// 1.
struct Plank {
    float Length = 1;
    std::vector<std::string> Marks;
};
const Class<Wood> s_Wood("Wood", [](Builder<Wood>& c) {
    c.Value("Oak", Wood::Oak);
    c.Value("Pine", Wood::Pine);
});
const Class<Plank> s_Plank("Plank", [](Builder<Plank>& c) {
    c.Saved("Length", &Plank::Length);
    c.Saved("Marks", &Plank::Marks);
});

// A component with many kinds of saved fields, from plain numbers to references. The defaults of
// m_Keys, m_Width and m_Sign are not zero or empty, so a test can tell a field that was left alone
// from one that was read as nothing.
class Door : public Behaviour {
public:
    bool m_Open = false;
    int m_Keys = 1;
    std::int64_t m_Number = 0;
    float m_Width = 2;
    double m_Weight = 0;
    std::string m_Sign = "none";
    Wood m_Wood = Wood::Oak;
    Vector2 m_Window;
    Vector3 m_Handle;
    Quaternion m_Hinge;
    Color m_Paint;
    Rect m_Frame;
    Curve m_Creak;
    Plank m_Threshold;
    std::vector<Plank> m_Planks;
    std::vector<int> m_Nails;
    Ref<SceneObject> m_House;
    Ref<Door> m_Next;
    Ref<Transform> m_Way;
    Ref<SceneObject> m_Guest;
    Use<TextAsset> m_Poem;

    // Holds what m_Sign was when OnCreated ran. "none" would mean that the hook came before the
    // fields were filled, and an empty text that it has not run at all.
    std::string WhenCreated;
    void OnCreated() override { WhenCreated = m_Sign; }

private:
    static const Class<Door> s_Class;
};

// The texts are the names by which templates and the stored classes refer to the fields, so
// renaming one makes packs written before lose that field, as the last test shows.
const Class<Door> Door::s_Class("Test.Door", [](Builder<Door>& c) {
    c.Base<Behaviour>();
    c.Saved("m_Open", &Door::m_Open);
    c.Saved("m_Keys", &Door::m_Keys);
    c.Saved("m_Number", &Door::m_Number);
    c.Saved("m_Width", &Door::m_Width);
    c.Saved("m_Weight", &Door::m_Weight);
    c.Saved("m_Sign", &Door::m_Sign);
    c.Saved("m_Wood", &Door::m_Wood);
    c.Saved("m_Window", &Door::m_Window);
    c.Saved("m_Handle", &Door::m_Handle);
    c.Saved("m_Hinge", &Door::m_Hinge);
    c.Saved("m_Paint", &Door::m_Paint);
    c.Saved("m_Frame", &Door::m_Frame);
    c.Saved("m_Creak", &Door::m_Creak);
    c.Saved("m_Threshold", &Door::m_Threshold);
    c.Saved("m_Planks", &Door::m_Planks);
    c.Saved("m_Nails", &Door::m_Nails);
    c.Saved("m_House", &Door::m_House);
    c.Saved("m_Next", &Door::m_Next);
    c.Saved("m_Way", &Door::m_Way);
    c.Saved("m_Guest", &Door::m_Guest);
    c.Saved("m_Poem", &Door::m_Poem);
});

class Rules : public SettingsAsset {
public:
    int Lives = 3;
    std::string Greeting = "hello";

private:
    static const Class<Rules> s_Class;
};

const Class<Rules> Rules::s_Class("Test.Rules", [](Builder<Rules>& c) {
    c.Base<SettingsAsset>();
    c.Saved("Lives", &Rules::Lives);
    c.Saved("Greeting", &Rules::Greeting);
});

std::vector<std::string> NamesOf(const std::vector<Object*>& objects) {
    std::vector<std::string> names;
    for (const Object* object : objects)
        names.push_back(object->Name());
    return names;
}

using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;

}  // namespace

TEST(Pack, AllKindsOfFieldsComeFromATemplate) {
    PackedContent content({{"lua/Poem.txt", "Roses"}, {"people/Guest.lua", "return Object 'Guest' {}"}, {"houses/House.lua", R"(
local Door = Test.Door
return Object "House" {
    LocalPosition = {1, 2, 3}, LocalRotation = {0, 90, 0}, LocalScale = 2, Tag = "Home", Layer = "Water",
    Door {
        m_Open = true, m_Keys = -3, m_Number = 2^40, m_Width = 0.5, m_Weight = 0.1, m_Sign = "grün\0!",
        m_Wood = "Pine", m_Window = {1, 2}, m_Handle = {z = 3}, m_Hinge = {0, 180, 0}, m_Paint = "#ff000080",
        m_Frame = {1, 2, 3, 4}, m_Creak = {{0, 1}, {2, 5}, After = "Loop"}, m_Threshold = {Marks = {"x"}},
        m_Planks = {{Length = 2}, {}, {Marks = {"a", "b"}}}, m_Nails = {5, 6, 7},
        m_House = "House", m_Next = "Back", m_Way = "Back", m_Guest = "people/Guest", m_Poem = "lua/Poem",
    },
    Object "Back" { Active = false, Door },
})"}});
    ASSERT_EQ(content.Messages, "4 of 4 packs written\n");
    // House refers to people/Guest and lua/Poem, so the packs of both are opened before it is
    // loaded.
    Pack::Open(content.PackFile("lua_64.vantor3d"));
    Pack::Open(content.PackFile("people.vantor3d"));
    Pack* pack = Pack::Open(content.PackFile("houses.vantor3d"));
    ASSERT_TRUE(pack);
    EXPECT_EQ(pack->Name(), "houses.vantor3d");
    // Names are found whatever their case, and a second load by path gives the same object instead
    // of another one.
    SceneObject* house = pack->Load<SceneObject>("HOUSE");
    ASSERT_TRUE(house);
    EXPECT_EQ(pack->Load("houses/house.lua"), house);

    const SceneObject* copy = SceneObject::Copy(house);
    EXPECT_EQ(copy->Tag(), "Home");
    EXPECT_EQ(copy->Layer(), 4);
    EXPECT_EQ(copy->GetTransform().LocalPosition(), Vector3(1, 2, 3));
    EXPECT_EQ(copy->GetTransform().LocalScale(), Vector3(2, 2, 2));
    // A turn of 90 degrees about y carries the z axis, (0, 0, 1), onto x.
    EXPECT_EQ(copy->GetTransform().Forward(), Vector3(1, 0, 0));

    const Door& door = *copy->GetComponent<Door>();
    // Door inside the braces is a component and not a child, so Back is child 0.
    SceneObject* back = copy->Child(0);
    EXPECT_FALSE(back->IsActive());
    // The length is given because of the zero byte inside: g, r, two bytes for ü, n, the zero and
    // ! make 7. It also shows that the fields are filled before OnCreated runs.
    EXPECT_EQ(door.WhenCreated, std::string("grün\0!", 7));
    EXPECT_TRUE(door.m_Open);
    EXPECT_EQ(door.m_Keys, -3);
    // Too large for 32 bits, so this fails if the number is cut anywhere on its way.
    EXPECT_EQ(door.m_Number, 1ll << 40);
    EXPECT_EQ(door.m_Width, 0.5f);
    // Compared as a double: 0.1 that went through a float would differ.
    EXPECT_EQ(door.m_Weight, 0.1);
    EXPECT_EQ(door.m_Wood, Wood::Pine);
    EXPECT_EQ(door.m_Window.y, 2);
    EXPECT_EQ(door.m_Handle, Vector3(0, 0, 3));
    EXPECT_EQ(door.m_Hinge, Quaternion::Euler(0, 180, 0));
    EXPECT_EQ(door.m_Paint.r, 1);
    EXPECT_EQ(door.m_Paint.a, 128 / 255.0f);
    EXPECT_EQ(door.m_Frame.height, 4);
    // Time 1 lies halfway between the keys (0, 1) and (2, 5), and so does the value: (1 + 5) / 2 =
    // 3.
    EXPECT_EQ(door.m_Creak.Evaluate(1), 3);
    EXPECT_EQ(door.m_Creak.After, WrapMode::Loop);
    EXPECT_EQ(door.m_Threshold.Length, 1);
    EXPECT_THAT(door.m_Threshold.Marks, testing::ElementsAre("x"));
    ASSERT_EQ(door.m_Planks.size(), 3u);
    EXPECT_EQ(door.m_Planks[0].Length, 2);
    EXPECT_THAT(door.m_Planks[2].Marks, testing::ElementsAre("a", "b"));
    EXPECT_THAT(door.m_Nails, testing::ElementsAre(5, 6, 7));
    // References within the template have to lead to the copied objects; one that still pointed at
    // house or its child would fail here and in the next two lines.
    EXPECT_EQ(door.m_House.Get(), copy);
    EXPECT_EQ(door.m_Next.Get(), back->GetComponent<Door>());
    EXPECT_EQ(door.m_Way.Get(), &back->GetTransform());
    EXPECT_EQ(door.m_Guest->Name(), "Guest");
    EXPECT_EQ(door.m_Poem->Text(), "Roses");
    EXPECT_EQ(back->GetComponent<Door>()->m_Sign, "none");
}

// Closing a pack with its assets destroys its templates, and can happen at any time. A template in a scene would then run hooks of
// scripts in the middle of other work.
TEST(Pack, NoTemplateComesIntoAScene) {
    PackedContent content({{"houses/House.lua", "return Object 'House' {Object 'Door' {}}"}});
    Pack* pack = Pack::Open(content.PackFile("houses.vantor3d"));
    auto* const house = pack->Load<SceneObject>("House");
    SceneObject* const door = house->Child(0);
    SceneObject* const village = SceneObject::Create("Village");
    SceneObject* const person = SceneObject::Create("Person");
    Logged log(Log::Level::Warning);
    // Four moves are refused: the root of a template into a scene, its child into a scene, the
    // child out of its template, and an object from outside into it. Each warning names the root
    // House, even where Door was to move.
    house->SetParent(village);
    door->SetParent(village);
    door->SetParent(nullptr);
    person->SetParent(door);
    EXPECT_THAT(log.Take(), AllOf(testing::SizeIs(4), Each(HasSubstr("House is a template"))));
    EXPECT_EQ(village->ChildCount(), 0);
    EXPECT_EQ(door->Parent(), house);
    EXPECT_EQ(person->Parent(), nullptr);

    SceneObject::Copy(house)->SetParent(village);
    EXPECT_EQ(village->ChildCount(), 1);
    EXPECT_THAT(log.Take(), IsEmpty());
}

TEST(Pack, AssetsAnswerToTheirNameTheirFileAndTheirPath) {
    PackedContent content(
        {{"lua/config/client/client.json.bytes", R"({"id": [1], "version": ["1.0.0"]})"},
         {"lua/config/client/Names.txt", std::string("\xFF\xFE"
                                                     "a\0",
                                                     4)},
         {"lua/config/client/Door.lua", "print(1)"},
         {"people/Guest.lua", "return Object 'Baker' {}"}});
    Pack* pack = Pack::Open(content.PackFile("lua_config_client.vantor3d"));
    ASSERT_TRUE(pack);
    Object* table = pack->Load("CLIENT.json");
    ASSERT_TRUE(table);
    EXPECT_EQ(table->Name(), "client.json");
    for (const char* name : {"client.json.bytes", "lua/config/client/client.json.bytes", "lua/Config/client/client.json"})
        EXPECT_EQ(pack->Load(name), table) << name;
    // Just the last ending can be left out: client.json.bytes answers to client.json, not to
    // client.
    EXPECT_FALSE(pack->Load("client"));
    EXPECT_FALSE(pack->Load<SceneObject>("client.json"));
    // The file holds a byte order mark and one letter in UTF-16, four bytes in all; Text turns
    // them into one.
    EXPECT_EQ(pack->Load<TextAsset>("names.txt")->Text(), "a");
    EXPECT_FALSE(pack->Contains("config/client/Names.txt"));
    EXPECT_THAT(NamesOf(pack->LoadAll()), ElementsAre("PrefabDict.json", "Door.lua", "Names.txt", "client.json"));
    // omni-pack adds this table, which says in which pack each template is.
    EXPECT_EQ(pack->Load<TextAsset>("PrefabDict.json")->Text(), R"({"baker":"people.vantor3d"})");
}

// A file's list of assets may shrink to a single one, or grow: "looks/One/Glass" stays the name of the same asset.
TEST(Pack, OneAssetOfAListIsFoundLikeOneOfSeveral) {
    PackedContent content({{"looks/One.lua", "return {Material 'Glass' {Shader = 'UI/Default'}}"},
                           {"looks/Two.lua", "return {Material 'Wood' {Shader = 'UI/Default'}, Material 'Iron' {Shader = 'UI/Default'}}"},
                           {"looks/Panes.lua", R"(return Object 'Panes' {
                               Image {Material = 'One'}, Object 'Other' {Image {Material = 'One/Glass'}}, Object 'Frame' {Image {Material = 'Two/Wood'}}})"}});
    Pack* pack = Pack::Open(content.PackFile("looks.vantor3d"));
    ASSERT_TRUE(pack) << content.Messages;
    Object* const glass = pack->Load("Glass");
    ASSERT_TRUE(glass);
    for (const char* name : {"looks/One", "looks/One/Glass", "LOOKS/one/glass"})
        EXPECT_EQ(pack->Load(name), glass) << name;
    // A file with several assets has none that answers to the file's own name, so each needs its
    // own name behind it. Wood is not in One, so that path fails too.
    for (const char* name : {"Two", "looks/Two", "looks/One/Wood"})
        EXPECT_FALSE(pack->Load(name)) << name;
    EXPECT_EQ(pack->Load("looks/Two/Wood")->Name(), "Wood");
}

TEST(Pack, ReadsOnAWorkerAreDoneBetweenFrames) {
    // Reads a masked pack and unmasks it, as the client's stream does with installed packs.
    class Masked : public ReadStream {
    public:
        explicit Masked(std::string bytes) : m_Bytes(std::move(bytes)) {}
        std::int64_t Length() override { return static_cast<std::int64_t>(m_Bytes.size()); }
        void Seek(std::int64_t position) override { m_At = static_cast<std::size_t>(position); }
        // Gives 0 at the end of the bytes, and m_At moves on by what was given, so a caller can go
        // on until it has enough.
        std::size_t Read(void* buffer, std::size_t count) override {
            count = std::min({count, m_Bytes.size() - m_At, std::size_t{100}});  // less than was asked for is fine
            for (std::size_t i = 0; i < count; ++i)
                static_cast<char*>(buffer)[i] = static_cast<char>(m_Bytes[m_At++] ^ 42);
            return count;
        }

    private:
        std::string m_Bytes;
        std::size_t m_At = 0;
    };

    PackedContent content({{"lua/A.txt", "a"}, {"lua/B.txt", std::string(100'000, 'b')}, {"lua/C.txt", "c"}});
    std::string bytes = Files::ReadBytes(content.PackFile("lua_64.vantor3d"));
    // XOR with 42 undoes itself, so this masks the bytes that Read unmasks.
    for (char& byte : bytes)
        byte = static_cast<char>(byte ^ 42);
    Clock::SetFixedFrameTime(0.1);  // makes FinishReads wait for all reads
    const auto read = Pack::OpenLater(std::make_shared<Masked>(bytes));
    const auto missing = Pack::OpenLater(content.PackFile("none"));
    // False however fast the worker was, because results are handed over in FinishReads.
    EXPECT_FALSE(read->IsDone());
    Pack::FinishReads();
    ASSERT_TRUE(read->IsDone() && missing->IsDone());
    EXPECT_FALSE(missing->Result());
    Pack* pack = read->Result();
    ASSERT_TRUE(pack);

    const auto one = pack->LoadLater("b.txt"), none = pack->LoadLater("x"), all = pack->LoadAllLater();
    EXPECT_FALSE(one->IsDone());
    EXPECT_THAT(one->Results(), IsEmpty());
    Pack::FinishReads();
    EXPECT_EQ(static_cast<TextAsset*>(one->Results().at(0))->Bytes().size(), 100'000u);
    // A name the pack lacks is no endless wait: the read gets done with an empty list.
    EXPECT_TRUE(none->IsDone());
    EXPECT_THAT(none->Results(), IsEmpty());
    EXPECT_EQ(all->Results(), pack->LoadAll());
    EXPECT_EQ(all->Progress(), 1);
}

TEST(Pack, WhatAnAssetRefersToComesWithItPieceByPiece) {
    // Guest and the 20 books of Poet refer to each other, so the load has to cope with a circle,
    // and it pulls in all 20 poems.
    std::map<std::string, std::string> files{{"people/Guest.lua", "return Object 'Guest' {Test.Door {m_Guest = 'poets/Poet'}}"},
                                             {"poets/Poet.lua", R"(return Object 'Poet' {Repeat(20, function(i)
                                                  return Object('Book ' .. i) {Test.Door {m_Poem = 'lua/Poem' .. i, m_Guest = 'people/Guest'}}
                                              end)})"}};
    for (int i = 1; i <= 20; ++i)
        for (int line = 0; line < 100'000; ++line)
            files["lua/Poem" + ToText(i) + ".txt"] += "Rose " + ToText(line * 7919 % 100'003) + "\n";
    PackedContent content(files);
    // Closes all packs with their assets first, so that both measurements start with nothing
    // loaded. The people pack is opened last because back() has to return the one with Guest.
    const auto open = [&] {
        Pack::UnloadAll(true);
        for (const char* name : {"lua_64.vantor3d", "poets.vantor3d", "people.vantor3d"})
            Pack::Open(content.PackFile(name));
        return Pack::All().back();
    };
    // open() runs when the lambda is made, so its time is not part of the measurement.
    const double atOnce = SecondsOfWork([pack = open()] { EXPECT_TRUE(pack->Load("Guest")); });
    const auto read = open()->LoadLater("Guest");
    double longest = 0;
    while (!read->IsDone()) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        longest = std::max(longest, SecondsOfWork([] { Pack::FinishReads(); }));
    }
    // No single call may take a third of the time that loading at once takes, which holds only if
    // the work is split over several calls.
    EXPECT_LT(longest, atOnce / 3);
    const auto* const guest = static_cast<SceneObject*>(read->Results().at(0));
    EXPECT_THAT(guest->GetComponent<Door>()->m_Guest->Child(19)->GetComponent<Door>()->m_Poem->Text(), StartsWith("Rose 0\n"));
}

TEST(Pack, OneIsOpenOnlyOnce) {
    PackedContent content({{"lua/A.txt", "a"}});
    const std::string file = content.PackFile("lua_64.vantor3d");
    Pack* const pack = Pack::Open(file);
    const Logged log(Log::Level::Warning);
    EXPECT_FALSE(Pack::Open(file));
    const auto later = Pack::OpenLater(file);
    while (!later->IsDone())
        Pack::FinishReads();
    EXPECT_FALSE(later->Result());
    EXPECT_THAT(log.Lines, Each(HasSubstr("lua_64.vantor3d is open already")));
    EXPECT_THAT(Pack::All(), ElementsAre(pack));
    pack->Unload(true);
    EXPECT_TRUE(Pack::Open(file));
}

TEST(Pack, MoreCanBeOpenThanAProcessMayHaveFiles) {
    std::map<std::string, std::string> scenes;
    for (int i = 0; i < 60; ++i)
        scenes["music/Song" + std::to_string(i) + ".txt"] = "la";
    PackedContent content(scenes);
    rlimit limit;
    getrlimit(RLIMIT_NOFILE, &limit);
    // With 60 packs and a limit of 40, the loop below fails if each open pack holds on to its
    // file.
    limit.rlim_cur = 40;
    setrlimit(RLIMIT_NOFILE, &limit);
    for (int i = 0; i < 60; ++i)
        ASSERT_TRUE(Pack::Open(content.PackFile("song" + std::to_string(i) + ".vantor3d"))) << i;
    EXPECT_EQ(Pack::All()[0]->Load<TextAsset>("Song0.txt")->Text(), "la");

    // Replaces the file of a pack that is open: its assets can't be read any more.
    content.Write("music/Song1.txt", "lalala");
    content.Pack();
    const Logged log(Log::Level::Warning);
    EXPECT_FALSE(Pack::All()[1]->Load("Song1.txt"));
    const auto read = Pack::All()[1]->LoadAllLater();
    while (!read->IsDone())
        Pack::FinishReads();
    EXPECT_THAT(read->Results(), IsEmpty());
    // One line for both loads: the second failure is not logged again.
    EXPECT_THAT(log.Lines, ElementsAre(HasSubstr("the file was replaced while its pack was open")));
}

TEST(Pack, ClosedWithItsAssetsOrWithoutThem) {
    PackedContent content({{"lua/A.txt", "a"}, {"people/Guest.lua", "return Object 'Guest' {Test.Door {m_Poem = 'lua/A'}}"}});
    Ref<TextAsset> text = Pack::Open(content.PackFile("lua_64.vantor3d"))->Load<TextAsset>("A.txt");
    Ref<Pack> pack = Pack::All().front();
    // Unload(false) destroys the pack but not its assets: the Ref to the pack turns empty, while
    // text lives on without it.
    pack->Unload(false);
    EXPECT_FALSE(pack);
    EXPECT_EQ(text->Text(), "a");

    pack = Pack::Open(content.PackFile("lua_64.vantor3d"));
    const Ref<TextAsset> second = pack->Load<TextAsset>("A.txt");
    // The asset left over from the closed pack is not taken up again; the new pack makes its own,
    // and only that one goes with UnloadAll(true).
    EXPECT_NE(second, text);
    Pack::UnloadAll(true);
    EXPECT_FALSE(second);
    EXPECT_TRUE(text);
    EXPECT_THAT(Pack::All(), IsEmpty());
    DestroyNow(Pack::Open(content.PackFile("lua_64.vantor3d")));  // as a script may
    MainLoop::RunFrame();
    EXPECT_THAT(Pack::All(), IsEmpty());
}

TEST(Pack, WhatNothingNeedsGoes) {
    PackedContent content({{"lua/Used.txt", "a"},
                           {"lua/Held.txt", "b"},
                           {"lua/Spare.txt", "c"},
                           {"people/Guest.lua", "return Object 'Guest' {Test.Door {m_Poem = 'lua/Used', m_Guest = 'people/Friend'}}"},
                           {"people/Friend.lua", "return Object 'Friend' {Test.Door {m_Guest = 'people/Guest'}}"}});
    Pack* scripts = Pack::Open(content.PackFile("lua_64.vantor3d"));
    Pack* people = Pack::Open(content.PackFile("people.vantor3d"));
    // A Use keeps its asset needed, while a Ref only watches and turns empty when the asset goes.
    const Use<TextAsset> held = scripts->Load<TextAsset>("Held.txt");
    const Ref<TextAsset> used = scripts->Load<TextAsset>("Used.txt"), spare = scripts->Load<TextAsset>("Spare.txt");
    const Ref<SceneObject> guest = people->Load<SceneObject>("Guest"), other = people->Load<SceneObject>("Friend");
    const auto unload = [] {
        const auto operation = Pack::UnloadUnused();
        Pack::FinishReads();
        return operation->IsDone();
    };
    SceneObject* copy = SceneObject::Copy(other.Get());
    EXPECT_TRUE(unload());
    EXPECT_TRUE(held);
    EXPECT_FALSE(spare);
    // The copy's door needs the guest, whose door needs the text and the friend.
    EXPECT_TRUE(guest && used && other);

    // Guest and Friend still refer to each other, so they can only go if need is traced from
    // outside and not counted by references.
    DestroyNow(copy);
    unload();
    EXPECT_FALSE(guest || used || other);
    EXPECT_TRUE(people->Load<SceneObject>("Guest"));
}

TEST_F(ScriptFixture, AssetsThatScriptsHoldAreNotUnused) {
    PackedContent content({{"lua/Held.txt", "a"}, {"lua/Spare.txt", "b"}});
    Pack* pack = Pack::Open(content.PackFile("lua_64.vantor3d"));
    const Ref<TextAsset> held = pack->Load<TextAsset>("Held.txt"), spare = pack->Load<TextAsset>("Spare.txt");
    State->Globals().Set("held", held);
    Pack::UnloadUnused();
    Pack::FinishReads();
    EXPECT_TRUE(held);
    EXPECT_FALSE(spare);
    State->DoString("held = nil");
    // Setting the global to nil is not enough; the hold ends when the collector frees the value.
    State->CollectGarbage();
    Pack::UnloadUnused();
    Pack::FinishReads();
    EXPECT_FALSE(held);
}

TEST(Pack, ScenesComeFromOpenPacks) {
    PackedContent content({{"scenes/Town.lua", R"(
return {
    Object "Gate" {Test.Door {m_Sign = "Town", m_Next = "Mill"}},
    Repeat(3, function(i) return Object("House " .. i) {LocalPosition = {i, 0, 0}} end),
    Object "Hill" {Active = false, Object "Mill" {Test.Door}},
})"}});
    EXPECT_FALSE(Scenes::CanLoad("Town"));
    Pack* pack = Pack::Open(content.PackFile("town.vantor3d"));
    ASSERT_TRUE(pack);
    EXPECT_TRUE(pack->HoldsScenes());
    EXPECT_TRUE(Scenes::Replace("Town"));
    // Replace only asks for the scene. RunReplacingLoads brings it in over the next frames, and
    // the limit of 3 lets a failed load end in the assertion below instead of a loop without end.
    for (int i = 0; i < 3 && !Scenes::IsLoaded("Town"); ++i) {
        Clock::CountFrame();
        Scenes::RunReplacingLoads();
    }
    ASSERT_TRUE(Scenes::IsLoaded("Town"));
    const std::vector<SceneObject*>& roots = Scenes::Active()->Roots();
    // Repeat's objects join the list itself: Gate, three houses and Hill make 5, and index 3 is
    // House 3.
    ASSERT_EQ(roots.size(), 5u);
    EXPECT_EQ(roots[3]->Name(), "House 3");
    Door& gate = *roots[0]->GetComponent<Door>();
    EXPECT_EQ(gate.WhenCreated, "Town");
    EXPECT_EQ(gate.m_Next->GetSceneObject().Name(), "Mill");
    EXPECT_EQ(gate.m_Next->WhenCreated, "");  // it is not active yet

    pack->Unload(true);
    EXPECT_FALSE(Scenes::CanLoad("Town"));
    // Objects made for the scene do not belong to the pack and outlive its closing.
    EXPECT_TRUE(gate.m_Next);
}

TEST(Pack, BuiltInResourcesAreFoundByPath) {
    PackedContent content({{"resources/UIPrefab/Box.lua", "return Object 'Box' {}"},
                           {"resources/Texts/b.txt", "b"},
                           {"resources/Texts/a.txt", "a"},
                           {"resources/Texts/more/c.txt", "c"},
                           {"resources/Textsfoo/d.txt", "d"}});
    EXPECT_FALSE(Resources::Load("Texts/a"));
    ASSERT_TRUE(Resources::Open(content.Out()));
    const Logged log(Log::Level::Warning);
    const Ref<Object> box = Resources::Load<SceneObject>("uiprefab/Box");
    EXPECT_TRUE(box);
    EXPECT_FALSE(Resources::Load("Box"));
    EXPECT_FALSE(Resources::Load("Texts/x"));
    // Takes in folders below, such as more/c.txt, but not Textsfoo, which only begins alike.
    EXPECT_THAT(NamesOf(Resources::LoadAll("Texts")), ElementsAre("a.txt", "b.txt", "c.txt"));
    EXPECT_THAT(NamesOf(Resources::LoadAll("texts/a")), ElementsAre("a.txt"));
    EXPECT_THAT(Resources::LoadAll("none"), IsEmpty());
    Resources::Unload(box.Get());
    EXPECT_FALSE(box);
    EXPECT_TRUE(Resources::Load("UIPrefab/Box"));
    EXPECT_THAT(log.Lines, IsEmpty());
}

TEST(Pack, SettingsAreOneObjectForTheWholeRun) {
    PackedContent content({{"resources/Rules.lua", "return Test.Rules {Lives = 5}"}});
    ASSERT_TRUE(Resources::Open(content.Out()));
    Rules* rules = Resources::Load<Rules>("Rules");
    ASSERT_TRUE(rules);
    EXPECT_EQ(rules->Lives, 5);
    EXPECT_EQ(rules->Greeting, "hello");
    // rules is a plain pointer and holds nothing, yet the changed object must survive
    // UnloadUnused; loaded anew, Lives would be 5 again.
    rules->Lives = 7;
    Pack::UnloadUnused();
    Pack::FinishReads();
    EXPECT_EQ(Resources::Load<Rules>("Rules")->Lives, 7);
}

TEST(Pack, TheManifestTellsWhatOtherPacksNeed) {
    PackedContent content({{"ui/main.cn/Title.lua", "return Object 'Title' {}"},
                           {"ui/main.en/Title.lua", "return Object 'Title' {Tag = 'en'}"},
                           {"frames/Frame.lua", "return Object 'Frame' {Test.Door {m_Guest = 'ui/main/Title'}}"},
                           {"scenes/Town.lua", "return {Object 'A' {Test.Door {m_Guest = 'frames/Frame'}}}"}});
    Pack* own = Pack::Open(content.PackFile("Android"));
    ASSERT_TRUE(own);
    EXPECT_EQ(own->Name(), "Android");
    const auto* manifest = own->Load<PackManifest>("AssetBundleManifest");
    ASSERT_TRUE(manifest);
    // Closed without its assets, or the manifest would go too and the checks below would use a
    // dangling pointer.
    own->Unload(false);
    EXPECT_THAT(
        manifest->AllPacks(),
        ElementsAre("frames.vantor3d", "lua_config_client.vantor3d", "town.vantor3d", "ui_main.vantor3d.cn", "ui_main.vantor3d.en"));
    EXPECT_THAT(manifest->PacksWithVariant(), ElementsAre("ui_main.vantor3d.cn", "ui_main.vantor3d.en"));
    EXPECT_THAT(manifest->DirectDependencies("town.vantor3d"), ElementsAre("frames.vantor3d"));
    // Goes on from frames to what that needs. Frame names ui/main without a variant, and cn, the
    // first in the list, stands for both.
    EXPECT_THAT(manifest->AllDependencies("town.vantor3d"), ElementsAre("frames.vantor3d", "ui_main.vantor3d.cn"));
    EXPECT_THAT(manifest->AllDependencies("none"), IsEmpty());

    // A reference to an asset of a pack with variants leads to the variant that is open.
    Pack::Open(content.PackFile("ui_main.vantor3d.en"));
    Pack* frames = Pack::Open(content.PackFile("frames.vantor3d"));
    EXPECT_EQ(frames->Load<SceneObject>("Frame")->GetComponent<Door>()->m_Guest->Tag(), "en");
}

TEST(Pack, FieldsOfAnOlderOrNewerProgramKeepTheirDefaults) {
    PackedContent content({{"people/Guest.lua", "return Object 'Guest' {}"}});
    // classes tells the packer what the program's classes look like. The changes make it pack for
    // a program that differs from this one in three ways: m_Width has another type, m_Keys another
    // name, and Lost is a class unknown here.
    std::string classes = Files::ReadText(content.Folder + "/classes");
    classes = Replace(classes, R"("m_Width","type":"float")", R"("m_Width","type":"list record","class":"Plank")");
    classes = Replace(classes, R"("m_Keys")", R"("m_Locks")");
    classes = Replace(classes, "\n]}", R"(,{"name":"Lost","base":"Behaviour","isMade":true,"fields":[{"name":"x","type":"list text"}]}]})");
    Files::Write(content.Folder + "/classes", classes);
    content.Write("people/Guest.lua", R"(return Object 'Guest' {
        Lost {x = {"a", "b"}}, Test.Door {m_Width = {{Marks = {"a"}}, {Length = 1}}, m_Locks = 4, m_Sign = "yes"}})");
    ASSERT_TRUE(content.Pack()) << content.Messages;

    const Logged log(Log::Level::Warning);
    const SceneObject* guest = Pack::Open(content.PackFile("people.vantor3d"))->Load<SceneObject>("Guest");
    ASSERT_TRUE(guest);
    const Door& door = *guest->GetComponent<Door>();
    EXPECT_EQ(door.m_Width, 2);
    EXPECT_EQ(door.m_Keys, 1);
    // m_Sign comes after the fields that do not fit, so its value shows that these were skipped at
    // their full length.
    EXPECT_EQ(door.m_Sign, "yes");
    // One warning for each difference; m_Keys, which the pack lacks, keeps its default without
    // one.
    EXPECT_THAT(log.Lines, ElementsAre(HasSubstr("has no class Lost"), HasSubstr("no field Test.Door.m_Locks"),
                                       HasSubstr("Test.Door.m_Width is stored as list of record, this program wants number")));
}
