#include "engine/app/MainLoop.h"
#include "engine/base/Files.h"
#include "engine/device/Screen.h"
#include "engine/draw/Texture2D.h"
#include "engine/frame/Clock.h"
#include "engine/input/InputFeed.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Scenes.h"
#include "engine/pack/Pack.h"
#include "engine/pack/Resources.h"
#include "tests/Fuzz.h"
#include "tests/pack/OpenedPack.h"
#include "tests/pack/PackedContent.h"

#include <gmock/gmock.h>

#include <cstdlib>

namespace {

// Sends random input, as of an impatient player: a finger, the mouse and a typed letter.
void Meddle(std::mt19937& random) {
    const Vector2 at(static_cast<float>(random() % 160), static_cast<float>(random() % 90));
    if (random() % 2)
        InputFeed::FingerDown(1, at);
    InputFeed::FingerMove(1, at);
    if (random() % 2)
        InputFeed::FingerUp(1, at);
    InputFeed::MouseMove(at);
    InputFeed::MouseWheel({0, 1});
    InputFeed::Text("a");
}

// Shows the scenes and templates of a pack for some frames, with random input.
void Play(std::string bytes, bool draws, std::mt19937& random) {
    Pack* const pack = Pack::OpenBytes(std::move(bytes));
    ASSERT_TRUE(pack);  // opens, as only its blocks are damaged
    for (const std::string& scene : pack->SceneNames())
        Scenes::Replace(scene);
    MainLoop::RunFrame();
    for (Object* asset : pack->LoadAll())
        if (asset->GetClass().IsA(Class<SceneObject>::Info()))
            SceneObject::Copy(static_cast<SceneObject*>(asset));
    for (int frame = 0; frame < 5; ++frame) {
        Meddle(random);
        MainLoop::RunFrame();
    }
    if (draws) {
        const Keep<Texture2D> picture = new Texture2D(Screen::Width(), Screen::Height());
        picture->ReadPixels({0, 0, 1000, 1000}, 0, 0);
    }
    for (SceneObject* root : Scenes::Active()->Roots())
        DestroyNow(root);
    pack->Unload(true);
    MainLoop::RunFrame();
}

}  // namespace

// Damages random bytes in packs of the sample game, with its scenes, models, clips, particles, pictures and sounds. Nothing worse than
// lines in the log may come of that. OMNI_FUZZ_ROUNDS sets how many damaged packs are tried, OMNI_FUZZ_SEED chooses other bytes, and
// OMNI_FUZZ_KEEP names a file that gets the latest damaged pack.
TEST(DamagedContent, NeitherEndsNorStopsTheGame) {
    std::string folder = "/tmp/omni-damaged-XXXXXX";
    ASSERT_TRUE(mkdtemp(folder.data()));
    ASSERT_TRUE(PackSampleGame(folder));
    MainLoop::Start();
    ASSERT_TRUE(Resources::Open(folder));
    std::vector<OpenedPack> packs;
    for (const char* name : {"Android/book.vantor3d", "Android/effects.vantor3d", "Android/meadow.vantor3d", "Android/monsters.vantor3d",
                             "Android/se.vantor3d", "resources.pack"}) {
        packs.emplace_back(Files::ReadBytes(folder + "/" + name));
        ASSERT_TRUE(Pack::OpenBytes(packs.back().Close()));  // stays open, as damaged packs refer to its assets
        packs.back().Contents[1] = '!';                      // renames the copy, as no pack can be open twice
    }
    Files::DeleteFolder(folder);
    Screen::SetResolution(160, 90);
    Clock::SetFixedFrameTime(0.05);  // frames don't wait for real time

    std::mt19937 random(FuzzSetting("OMNI_FUZZ_SEED", 1));
    for (int round = FuzzSetting("OMNI_FUZZ_ROUNDS", 60); round; --round) {
        OpenedPack pack = packs[random() % packs.size()];
        Damage(pack.Blocks[random() % pack.Blocks.size()], random);
        const std::string bytes = pack.Close();
        if (std::getenv("OMNI_FUZZ_KEEP"))
            Files::Write(std::getenv("OMNI_FUZZ_KEEP"), bytes);
        testing::internal::CaptureStdout();
        Play(bytes, round % 4 == 0, random);
        testing::internal::GetCapturedStdout();
    }
}
