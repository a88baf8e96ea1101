#include "bench/Measure.h"
#include "client/actors/VantorActorCtrl.h"
#include "client/assets/pools/PoolModule.h"
#include "client/battle/VantorBattleEngine.h"
#include "engine/app/MainLoop.h"
#include "engine/base/Files.h"
#include "engine/frame/Clock.h"
#include "engine/object/Passes.h"
#include "engine/pack/Pack.h"
#include "engine/pack/Resources.h"
#include "tests/pack/PackedContent.h"

#include <cstdlib>
#include <stdexcept>
#include <vector>

namespace {

constexpr int Count = 100;

// Packed once for all rounds.
class SampleGame {
public:
    SampleGame() {
        if (!mkdtemp(Folder.data()) || !PackSampleGame(Folder))
            throw std::runtime_error("The sample game can't be packed.");
    }
    ~SampleGame() { Files::DeleteFolder(Folder); }

    std::string Folder = "/tmp/omni-crowd-XXXXXX";
};

// A monster of the sample game, many times. Each is hurt again and again, one after the other, and stands idle meanwhile.
class Crowd {
public:
    Crowd() {
        Clock::SetFixedFrameTime(1.0 / 60);
        MainLoop::Start();
        static const SampleGame game;
        Pack::UnloadAll(true);  // other measurements had the same ones
        Resources::Open(game.Folder);
        m_Model = Pack::Open(game.Folder + "/Android/monsters.vantor3d")->Load<SceneObject>("Sproutling");
    }
    ~Crowd() {
        PoolModule::Instance().Clear(true);
        Passes::DestroyEverything();
        Pack::UnloadAll(true);
    }

    SceneObject* Model() const { return m_Model.Get(); }

    template <class Hurt> static void Play(benchmark::State& state, Hurt hurt) {
        std::size_t next = 0;
        for (auto _ : state) {
            hurt(next = (next + 1) % Count);
            MainLoop::RunFrame();
        }
    }

private:
    Ref<SceneObject> m_Model;
};

void Actors(benchmark::State& state) {
    const Crowd crowd;
    const auto pool = PoolModule::Instance().CreatePool("Sproutling", crowd.Model(), Count, false, VantorBattleEngine::GetActorRoot(), {});
    std::vector<VantorActorCtrl*> actors;
    for (int i = 0; i < Count; ++i) {
        actors.push_back(pool->Spawn({static_cast<float>(i), 0, 0}, {})->AddComponent<VantorActorCtrl>());
        actors.back()->Initialize(i, 1);
    }
    Crowd::Play(state, [&](std::size_t number) { actors[number]->Hurt(); });
}

void BareAnimations(benchmark::State& state) {
    const Crowd crowd;
    std::vector<Animation*> players;
    for (int i = 0; i < Count; ++i)
        players.push_back(SceneObject::Copy(crowd.Model(), {static_cast<float>(i), 0, 0}, {})->GetComponent<Animation>());
    Crowd::Play(state, [&](std::size_t number) {
        players[number]->CrossFade("Ani_Sproutling_Hurt_01", 0.12f);
        players[number]->CrossFadeQueued("Ani_Sproutling_Idle_01", 0.12f);
    });
}

const Ratio s_Actors("A frame of 100 characters, to the same models with a bare Animation", 1.2, Actors, BareAnimations);

}  // namespace
