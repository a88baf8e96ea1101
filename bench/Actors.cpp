/*
 * Compares frame costs in pairs: 100 monsters with VantorActorCtrl against 100 copies with a bare
 * Animation, and ten skills run by their timelines against the same clips and effects started from
 * a table of times. Both sides of a pair share a fixture, so that they differ in what drives the
 * models and not in the models. Crowd starts the main loop, opens packs and loads the model, so it
 * has to exist before a pool or a copy is made. Brawl holds a Crowd and adds ten pairs of fighters
 * with staggered clocks. In both, Play first applies the changes of a frame and then runs it.
 */
#include "bench/Measure.h"
#include "client/actors/EffectSpawner.h"
#include "client/actors/VantorActorCtrl.h"
#include "client/assets/pools/PoolModule.h"
#include "client/assets/pools/PoolRoots.h"
#include "client/battle/VantorBattleEngine.h"
#include "client/battle/commands/VantorCmtTimeLineCtrl.h"
#include "engine/app/MainLoop.h"
#include "engine/base/Files.h"
#include "engine/frame/Clock.h"
#include "engine/object/Passes.h"
#include "engine/pack/Pack.h"
#include "engine/pack/Resources.h"
#include "tests/pack/PackedContent.h"

#include <algorithm>
#include <cstdlib>
#include <functional>
#include <iterator>
#include <stdexcept>
#include <utility>
#include <vector>

namespace {

// Also the length of the cycle in Crowd::Play, so the vectors that its callbacks index must hold
// this many entries.
constexpr int Count = 100;

// The packed sample game, which all rounds share.
class SampleGame {
public:
    SampleGame() {
        // mkdtemp creates the folder and writes its real name over the six X in place, so Folder
        // has to be a writable string, and from here on it holds the path that the others use.
        if (!mkdtemp(Folder.data()) || !PackSampleGame(Folder))
            throw std::runtime_error("The sample game can't be packed.");
    }
    // The one instance is a static local of Crowd's constructor, so the folder lasts until the
    // program ends and later rounds find it ready.
    ~SampleGame() { Files::DeleteFolder(Folder); }

    std::string Folder = "/tmp/omni-crowd-XXXXXX";
};

// Opens the sample game and loads the model of a monster. Actors and BareAnimations make 100 copies of the model, and Play hurts one copy
// in each frame, in turn. In between, a copy returns to its idle animation.
class Crowd {
public:
    // The clock is fixed at 1/60 second per frame, so animations advance equally on both sides of
    // a ratio, however fast the machine is.
    Crowd() {
        Clock::SetFixedFrameTime(1.0 / 60);
        MainLoop::Start();
        // Packed by the first Crowd of the process and reused by later ones, as packing isn't part
        // of what is measured.
        static const SampleGame game;
        Pack::UnloadAll(true);  // other measurements may have opened the same packs
        Resources::Open(game.Folder);
        m_Folder = game.Folder;
        m_Model = Open("monsters")->Load<SceneObject>("Sproutling");
    }
    // Objects go before the packs that their model came from, and the battle engine is cleared
    // before either. Crowd must therefore outlive whatever uses its model, which is why the
    // functions below declare it first.
    ~Crowd() {
        VantorBattleEngine::Clear();
        Passes::DestroyEverything();
        Pack::UnloadAll(true);
    }

    SceneObject* Model() const { return m_Model.Get(); }
    // Opens one pack by its bare name: "monsters" becomes "/Android/monsters.vantor3d" below the
    // game's folder.
    Pack* Open(const std::string& pack) const { return Pack::Open(m_Folder + "/Android/" + pack + ".vantor3d"); }

    // Calls `hurt` with an index from 0 to Count - 1 and then runs the frame in which the change
    // shows. The index is advanced before its use, so the order is 1, 2, ... 99, 0, 1. At 60
    // frames per second, a copy's turn comes again after 100 frames, about 1.67 seconds.
    template <class Hurt> static void Play(benchmark::State& state, Hurt hurt) {
        std::size_t next = 0;
        for (auto _ : state) {
            hurt(next = (next + 1) % Count);
            MainLoop::RunFrame();
        }
    }

private:
    std::string m_Folder;
    Ref<SceneObject> m_Model;
};

void Actors(benchmark::State& state) {
    const Crowd crowd;
    // The pool is made for exactly as many copies as are spawned below.
    const auto pool = PoolModule::Instance().CreatePool("Sproutling", crowd.Model(), Count, false, PoolRoots::GetActorRoot(), {});
    std::vector<VantorActorCtrl*> actors;
    for (int i = 0; i < Count; ++i) {
        // The controller is added to the spawned copy here, and Initialize follows before the
        // first Hurt. The index serves as the first argument, so it differs from actor to actor.
        actors.push_back(pool->Spawn({static_cast<float>(i), 0, 0}, {})->AddComponent<VantorActorCtrl>());
        actors.back()->Initialize(i, 1);
    }
    Crowd::Play(state, [&](std::size_t number) { actors[number]->Hurt(); });
}

// The counterpart of Actors: the same model at the same places, but copied without a pool and
// without a VantorActorCtrl.
void BareAnimations(benchmark::State& state) {
    const Crowd crowd;
    std::vector<Animation*> players;
    for (int i = 0; i < Count; ++i)
        players.push_back(SceneObject::Copy(crowd.Model(), {static_cast<float>(i), 0, 0}, {})->GetComponent<Animation>());
    Crowd::Play(state, [&](std::size_t number) {
        players[number]->CrossFade("Ani_Sproutling_Hurt_01", 0.12f);
        // With no controller to bring the copy back to idle, the idle clip is queued behind the
        // hurt clip at once.
        players[number]->CrossFadeQueued("Ani_Sproutling_Idle_01", 0.12f);
    });
}

const Ratio s_Actors("A frame of 100 characters, to the same models with a bare Animation", 1.2, Actors, BareAnimations);

// --- Skills ---

// Ten monsters strike ten others, again and again. No two pairs begin in the same frame.
class Brawl {
    // Must stay the first member. The pack references below are initialized by calls to it, and
    // members are initialized in the order of their declaration.
    const Crowd m_Crowd;

public:
    static constexpr int Pairs = 10;

    // Each pack is opened after the packs that it needs.
    Pack &Effects = *m_Crowd.Open("effects"), &Sounds = *m_Crowd.Open("se"), &Skills = *m_Crowd.Open("skills");

    // One attacker and its target, with the progress of the current strike. Skills uses Timeline
    // and SkillsByHand uses Next, while Seconds is advanced by Play for both.
    struct Pair {
        VantorActorCtrl *Owner, *Target;
        float Seconds;  // since its last strike began
        // Stays null until the pair's first strike begins, so users have to check it.
        VantorCmtTimeLineCtrl* Timeline = nullptr;
        std::size_t Next = 0;  // index of the next step in SkillsByHand
    };

    Brawl() {
        // Two fighters per pair, 20 in all, come from one pool.
        const auto pool = PoolModule::Instance().CreatePool("Sproutling", m_Crowd.Model(), 2 * Pairs, false, PoolRoots::GetActorRoot(), {});
        // The row is both the z coordinate and the first argument of Initialize, so the two
        // fighters of a pair share it. They stand at x = -2 and x = 2.
        const auto bring = [&](float x, int row) {
            auto* const actor = pool->Spawn({x, 0, static_cast<float>(row)}, {})->AddComponent<VantorActorCtrl>();
            actor->Initialize(row, 1);
            return actor;
        };
        // Spreads the starting clocks evenly over one strike: pair 3 starts at 1.9 * 3 / 10 = 0.57
        // seconds, pair 9 at 1.71. Neighbours are 0.19 seconds apart, more than eleven frames.
        for (int i = 0; i < Pairs; ++i)
            m_Pairs.push_back({bring(-2, i), bring(2, i), StrikeSeconds * static_cast<float>(i) / Pairs});
    }

    // For each pair, advances its clock, calls `begin` if a new strike is due, and then calls
    // `goOn`, also in the frame of the beginning. The game's own frame runs after all pairs are
    // updated.
    template <class Begin, class GoOn> void Play(benchmark::State& state, Begin begin, GoOn goOn) {
        for (auto _ : state) {
            for (Pair& pair : m_Pairs) {
                pair.Seconds += Clock::DeltaTime();
                if (pair.Seconds >= StrikeSeconds) {
                    // Keeps the remainder instead of setting zero, so strikes don't drift: a clock
                    // at 1.91 goes on from 0.01.
                    pair.Seconds -= StrikeSeconds;
                    begin(pair);
                }
                goOn(pair);
            }
            MainLoop::RunFrame();
        }
    }

private:
    // Has to be longer than the last step in SkillsByHand, at 1.65 seconds, or that step would
    // never come and the owner wouldn't get back to its place.
    static constexpr float StrikeSeconds = 1.9f;

    std::vector<Pair> m_Pairs;
};

void Skills(benchmark::State& state) {
    Brawl brawl;
    // The pool has the name that PlayTimeLine is given below, and room for one running strike per
    // pair. It is created before the measured loop starts.
    PoolModule::Instance().CreatePool("Strike", brawl.Skills.Load<SceneObject>("Strike"), Brawl::Pairs, false, PoolRoots::GetSkillRoot(),
                                      [](SceneObject* copy) { copy->GetComponent<VantorCmtTimeLineCtrl>()->PreloadSync(); });
    // Each strike replaces the pair's timeline, so the pointer always belongs to the latest one.
    const auto begin = [](Brawl::Pair& pair) {
        pair.Timeline = VantorBattleEngine::PlayTimeLine("Strike", &pair.Owner->GetSceneObject(), &pair.Target->GetSceneObject(),
                                                         PlayTimeLineMode::DEFAULT_MODE, false, CameraAnimMode::PLAY);
    };
    brawl.Play(state, begin, [](const Brawl::Pair& pair) {
        // Advances the timeline by at most one step per frame, and only while its frame number is
        // behind the pair's clock. Pairs that start in the middle of a strike have no timeline
        // until their first one begins.
        if (pair.Timeline && pair.Timeline->GetCurrentFrame() < pair.Seconds * VantorCmtTimeLineCtrl::FRAME_RATE)
            pair.Timeline->UpdateFrame();
    });
}

// Plays the clips and effects of the skill "Strike" at the same times as its timeline, and moves the owner to the target and back. Leaves
// out the rest, such as the skill's sound and camera.
void SkillsByHand(benchmark::State& state) {
    Brawl brawl;
    // Both effects are loaded once, ahead of the loop, so that the frames contain their creation
    // but not their loading.
    SceneObject* const dust = brawl.Effects.Load<SceneObject>("Dust");
    SceneObject* const stars = brawl.Effects.Load<SceneObject>("Hit");
    // The effect is created without a parent and then put where the actor stands at that moment;
    // it doesn't follow the actor.
    const auto show = [](SceneObject* effect, const VantorActorCtrl& actor) {
        EffectSpawner::CreateEffect(effect->Name(), nullptr, false, 0.8f, false, effect)
            ->GetTransform()
            .SetPosition(actor.GetTransform().Position());
    };
    using Pair = Brawl::Pair;
    // Times in seconds since the strike began, with what happens then. They must ascend, because
    // the loop below stops at the first step that isn't due yet.
    const std::pair<float, std::function<void(const Pair&)>> steps[] = {
        {0.0f, [](const Pair& pair) { pair.Owner->PlayAnim(AnimType::WALK); }},
        {0.1f, [&](const Pair& pair) { show(dust, *pair.Owner); }},
        {0.5f, [](const Pair& pair) { pair.Owner->PlayAnim(AnimType::ATTACK); }},
        {0.85f, [&](const Pair& pair) { show(stars, *pair.Target); }},
        {1.2f, [](const Pair& pair) { pair.Owner->PlayAnim(AnimType::WALK); }},
        {1.65f, [](const Pair& pair) { pair.Owner->PlayAnim(AnimType::NONE); }},
    };
    // Starting over at step 0 is all that a new strike needs, as Play has already set the clock
    // back.
    brawl.Play(
        state, [](Pair& pair) { pair.Next = 0; },
        [&](Pair& pair) {
            // Runs whatever has become due, which can be several steps at once: pair 3 starts at
            // 0.57 seconds, so its first frame runs the steps of 0, 0.1 and 0.5 seconds. Next
            // keeps a step from running twice in a strike.
            for (; pair.Next < std::size(steps) && pair.Seconds >= steps[pair.Next].first; ++pair.Next)
                steps[pair.Next].second(pair);
            // The share of the way covered: rising until 0.5 seconds, 1 until 1.2, then falling to
            // 0 at 1.65. At 0.25 seconds it is 0.5, which puts the owner at x = -2 + 1.375 =
            // -0.625. The inner max keeps it from going below 0 after 1.65.
            const float way = std::min({pair.Seconds / 0.5f, 1.0f, std::max(1.65f - pair.Seconds, 0.0f) / 0.45f});
            // Only x is replaced, so the owner stays in its row. At most it reaches x = 0.75,
            // short of the target at 2.
            Vector3 place = pair.Owner->GetTransform().Position();
            place.x = -2 + 2.75f * way;
            pair.Owner->GetTransform().SetPosition(place);
            // The direction from x = -2 to x = 2. It is set in each frame, so the owner faces the
            // target on the way back too.
            pair.Owner->GetTransform().SetForward({4, 0, 0});
        });
}

const Ratio s_Skills("A frame of ten skills, to the same clips and effects started by hand", 1.2, Skills, SkillsByHand);

}  // namespace
