/*
 * Compares a change of place through the scene scheduler with merely switching the objects of two
 * scenes on and off. Both measurements build the same content from packed scripts and visit both
 * places beforehand, so no loading falls into the timed rounds. Each round then swaps the places
 * and runs one frame.
 */
#include "bench/Measure.h"

#include "client/scenes/SceneSchedulerNative.h"
#include "engine/app/MainLoop.h"
#include "engine/frame/Clock.h"
#include "engine/object/Passes.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Scenes.h"
#include "engine/pack/Resources.h"
#include "engine/script/ScriptReference.h"
#include "tests/pack/PackedContent.h"

#include <stdexcept>
#include <vector>

namespace {

// 100 houses with nine windows each give 1,000 objects, of which the 100 houses are the roots.
const std::string Town = R"(
    local function window(i) return Object('Window ' .. i) {SpriteRenderer} end
    return {Repeat(100, function(i) return Object('House ' .. i) {SpriteRenderer, Repeat(9, window)} end)})";

void Goto(int place) { SceneSchedulerNative::Goto(place, {}, {}, {}, 0); }

// Two scenes of a thousand objects each. Both are loaded, and the second one is the current one.
class TwoPlaces {
public:
    TwoPlaces() {
        Clock::SetFixedFrameTime(1.0 / 60);
        MainLoop::Start();
        if (!Resources::Open(m_Content.Out()))
            throw std::runtime_error(m_Content.Messages);
        SceneObject::Create("GameManager")->AddComponent<SceneSchedulerNative>();
        SceneSchedulerNative::SetNeedLoading(false, false);
        // Visits the places in order and runs frames until the scheduler is done with each, which
        // leaves the second one current. The measurements rely on this for their first swap.
        for (const int place : {1, 2}) {
            const char* const name = place == 1 ? "First" : "Second";
            SceneSchedulerNative::AddScene(place, name);
            SceneSchedulerNative::SetMainScene(place, name);
            Goto(place);
            while (SceneSchedulerNative::IsBusy())
                MainLoop::RunFrame();
        }
    }
    ~TwoPlaces() { Passes::DestroyEverything(); }

private:
    const PackedContent m_Content{
        {{"resources/ClientConfig.lua", "return ClientConfig {}"}, {"resources/First.lua", Town}, {"resources/Second.lua", Town}}};
};

void Show(const char* scene, bool show) {
    // Switches just the roots, so a scene takes 100 calls, not 1,000.
    for (SceneObject* const root : Scenes::Find(scene)->Roots())
        root->SetActive(show);
}

const Ratio s_Change(
    "The way to a place that is loaded, of 1000 objects, to switching its objects on", 2,
    [](benchmark::State& state) {
        const TwoPlaces places;
        int place = 2;
        for (auto _ : state) {
            // Alternates between 1 and 2: from 2 it gives 3 - 2 = 1, then 3 - 1 = 2. Starting at
            // 2, the first round already changes the place.
            place = 3 - place;
            Goto(place);
            MainLoop::RunFrame();
        }
    },
    [](benchmark::State& state) {
        const TwoPlaces places;
        // False matches the second scene being current, so the first round hides that one and
        // shows the first.
        bool isFirst = false;
        for (auto _ : state) {
            isFirst = !isFirst;
            Show(isFirst ? "Second" : "First", false);
            Show(isFirst ? "First" : "Second", true);
            MainLoop::RunFrame();
        }
    });

}  // namespace
