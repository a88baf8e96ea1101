/*
 * Changes packs at chosen or random places and checks that opening and loading them ends in a
 * refusal or a log line. PackedContent makes sound packs from small content files. OpenedPack
 * takes one apart into Contents and Blocks, which a test alters, and Close puts the parts together
 * again. That step matters, because a pack changed in its finished bytes is already refused on
 * opening, and the readers behind that check would never see the damage. UseAllOf then drives what
 * did open through loading, copying, scenes and unloading.
 */
#include "engine/base/Files.h"
#include "engine/draw/Mesh.h"
#include "engine/frame/Clock.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Scenes.h"
#include "engine/pack/Format.h"
#include "engine/pack/Pack.h"
#include "engine/pack/TextAsset.h"
#include "tests/Fuzz.h"
#include "tests/Logged.h"
#include "tests/pack/OpenedPack.h"
#include "tests/pack/PackedContent.h"

#include <gmock/gmock.h>

#include <random>

// Packs are downloaded, so their bytes can't be trusted. A damaged or hostile pack may fail to open or leave lines in the log, and do
// nothing worse.

namespace {

void UseAllOf(std::string bytes) {
    if (Pack* pack = Pack::OpenBytes(std::move(bytes))) {
        Clock::SetFixedFrameTime(0.1);  // makes FinishReads wait for the workers
        // Reads in the background first and then by LoadAll, so that damaged assets pass through
        // both ways of loading.
        const auto read = pack->LoadAllLater();
        Pack::FinishReads();
        EXPECT_TRUE(read->IsDone());
        for (Object* asset : pack->LoadAll())
            if (asset->GetClass().IsA(Class<SceneObject>::Info()))
                SceneObject::Copy(static_cast<SceneObject*>(asset));
        // A damaged scene may be refused here, and then there is no load to run.
        for (const std::string& scene : pack->SceneNames())
            if (Scenes::ReplaceLater(scene)) {
                Clock::CountFrame();
                Clock::CountFrame();
                Pack::FinishReads();
                Scenes::RunReplacingLoads();
            }
        pack->Unload(true);
    }
    for (SceneObject* root : Scenes::Active()->Roots())
        DestroyNow(root);
    // Many packs are used in one process, so what a round made has to be gone before the next.
    ObjectTable::FreeDestroyed();
}

}  // namespace

TEST(HostilePack, DamagedAndCutFilesAreNoPacks) {
    PackedContent content({{"lua/A.txt", std::string(2000, 'a')}, {"lua/B.txt", "b"}});
    const std::string sound = Files::ReadBytes(content.PackFile("lua_64.vantor3d"));
    for (std::size_t i = 0; i < sound.size(); ++i) {
        std::string bytes = sound;
        // XOR with 16 flips one bit, so the byte is different whatever its value was. Together
        // with the cut below, each position is tried both ways, down to an empty file.
        bytes[i] = static_cast<char>(bytes[i] ^ 16);
        EXPECT_FALSE(Pack::OpenBytes(bytes)) << i;
        EXPECT_FALSE(Pack::OpenBytes(sound.substr(0, i))) << i;
    }
    EXPECT_FALSE(Pack::OpenBytes(sound + "x"));
    // Shows that the refusals above come from the damage and not from the pack itself.
    EXPECT_TRUE(Pack::OpenBytes(sound));
}

TEST(HostilePack, AManifestCannotLeadOutOfItsFolder) {
    PackedContent content({{"lua/A.txt", "a"}});
    OpenedPack pack(Files::ReadBytes(content.PackFile("Android")));
    const std::string name = "lua_64.vantor3d";
    const std::size_t at = pack.Blocks[0].find(name);
    ASSERT_NE(at, std::string::npos);
    // Both names have 15 characters, so a length stored before the text stays right and only the
    // name is wrong.
    pack.Blocks[0].replace(at, name.size(), "../../../secret");
    const Logged log(Log::Level::Warning);
    EXPECT_FALSE(Pack::OpenBytes(pack.Close())->Load("AssetBundleManifest"));
    EXPECT_THAT(log.Lines, testing::ElementsAre(testing::HasSubstr("\"../../../secret\" leads out of its folder")));
}

// Native code that loads a text casts the asset to TextAsset without another check.
TEST(HostilePack, NoAssetIsOfAnotherClassThanItsPackSays) {
    PackedContent content({{"props/Note.txt", "a"}, {"props/Tile.lua", "return Mesh {Vertices = {{1, 2, 3}}}"}});
    OpenedPack pack(Files::ReadBytes(content.PackFile("props.vantor3d")));
    // Finds a name together with the length byte before it, 8 for "Note.txt" and 4 for "Tile", and
    // returns a reference to the byte in front, which holds the class.
    const auto classOf = [&](const std::string& name) -> char& { return pack.Contents[pack.Contents.find(name) - 1]; };
    std::swap(classOf("\x08Note.txt"), classOf("\x04Tile"));
    Pack* const opened = Pack::OpenBytes(pack.Close());
    ASSERT_TRUE(opened);
    const Logged log(Log::Level::Error);
    // Asks for the class that the swapped list now claims. The asset's own data disagree, so each
    // load gives null and one error.
    EXPECT_FALSE(opened->Load<TextAsset>("Tile"));
    EXPECT_FALSE(opened->Load<Mesh>("Note.txt"));
    EXPECT_EQ(log.Lines.size(), 2u);
}

// 60 damaged assets, each with two references to the next one: reading them again for each reference would take 2^60 steps.
TEST(HostilePack, ADamagedAssetIsReadOnce) {
    std::map<std::string, std::string> files;
    constexpr int count = 60;
    for (int i = 0; i < count; ++i) {
        // The last asset refers to the first again, so the references form a ring.
        const std::string next = "Test.Door {m_Guest = 'Way" + std::to_string((i + 1) % count) + "'}, ";
        files["props/Way" + std::to_string(i) + ".lua"] =
            "return Object 'Way" + std::to_string(i) + "' {" + next + next + "Test.Door {m_Sign = 'cut off'}}";
    }
    PackedContent content(files);
    OpenedPack pack(Files::ReadBytes(content.PackFile("props.vantor3d")));
    int damaged = 0;
    // The octal \7 is the length of "cut off". Written in hex, the escape would swallow the c as
    // another digit. The new length 127 runs past the text, and the search can't find the same
    // place again.
    for (std::string& block : pack.Blocks)
        for (std::size_t at = 0; (at = block.find("\7cut off", at)) != block.npos; ++damaged)
            block[at] = '\x7f';
    ASSERT_EQ(damaged, count);
    Pack* const opened = Pack::OpenBytes(pack.Close());
    const Logged log(Log::Level::Error);
    EXPECT_TRUE(opened->LoadAll().empty());
    // One line for each asset shows that a failed read is remembered.
    EXPECT_EQ(log.Lines.size(), std::size_t(count));
}

TEST(HostilePack, AListOfListsWithoutEndIsDamage) {
    PackedContent content({{"props/Box.lua", "return Object 'Box' {Test.Door {m_Planks = {{Length = 1}}}}"}});
    OpenedPack pack(Files::ReadBytes(content.PackFile("props.vantor3d")));
    const std::string type = "\x02[{";
    const std::size_t at = pack.Contents.find(type);
    ASSERT_NE(at, pack.Contents.npos);
    PackWriter endless;
    // A reader that calls itself for each bracket would run out of stack. Text writes a length
    // that fits the new type, so only the nesting is wrong.
    endless.Text(std::string(5'000'000, '['));
    pack.Contents.replace(at, type.size(), endless.Data);
    EXPECT_FALSE(Pack::OpenBytes(pack.Close()));
}

// Uses packs with random damage. OMNI_FUZZ_ROUNDS sets how many, and OMNI_FUZZ_SEED chooses other damage.
TEST(HostilePack, NothingInAPackBringsTheProgramDown) {
    PackedContent content({{"props/Note.lua", "return Object 'Note' {Test.Door {m_Guest = 'Box'}}"},
                           {"props/Box.lua", R"(return Object 'Box' {Tag = 'a', Layer = 4, Test.Door {
        m_Open = true, m_Keys = 3, m_Number = 7, m_Width = 1, m_Weight = 2, m_Sign = 'abc', m_Wood = 'Pine', m_Window = 1,
        m_Handle = 2, m_Hinge = {1, 2, 3}, m_Paint = '#123456', m_Frame = {1, 2, 3, 4}, m_Creak = {{0, 1}, {1, 2}},
        m_Threshold = {Marks = {'x', 'y'}}, m_Planks = {{Length = 1}, {Marks = {'z'}}}, m_Nails = {1, 2, 3},
        m_House = 'Box', m_Way = 'Lid', m_Guest = 'Note', m_Poem = 'lua/A'}, Object 'Lid' {Active = false, Test.Door}})"},
                           {"scenes/Town.lua", R"(return {Object 'A' {Test.Door {m_Next = 'C'}, Object 'B' {LocalPosition = 1}},
        Object 'C' {Test.Door, Test.Door {m_Way = 'B'}}})"},
                           {"lua/A.txt", "a"}});
    std::vector<OpenedPack> packs;
    for (const char* name : {"props.vantor3d", "town.vantor3d", "Android", "lua_64.vantor3d"})
        packs.emplace_back(Files::ReadBytes(content.PackFile(name)));
    std::mt19937 random(FuzzSetting("OMNI_FUZZ_SEED", 1));
    for (int round = FuzzSetting("OMNI_FUZZ_ROUNDS", 500); round; --round) {
        testing::internal::CaptureStdout();
        // A copy, since the damage must not add up over the rounds.
        OpenedPack pack = packs[random() % packs.size()];
        Damage(random() % 2 ? pack.Contents : pack.Blocks[random() % pack.Blocks.size()], random);
        UseAllOf(pack.Close());
        testing::internal::GetCapturedStdout();
    }
}
