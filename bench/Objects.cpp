/*
 * Measures basic work on scene objects: updates, moves in a tree, copies of a template and the
 * removal of children. The first three are ratios, whose plain bodies do comparable work with bare
 * calls, matrices or allocations. The last is a time for each child. Bodies that create scene
 * objects start the main loop first and end with Clear, so that the next one finds no objects of
 * theirs.
 */
#include "bench/Measure.h"

#include "engine/app/MainLoop.h"
#include "engine/frame/Clock.h"
#include "engine/math/Matrix.h"
#include "engine/object/Behaviour.h"
#include "engine/object/Class.h"
#include "engine/object/Passes.h"
#include "engine/object/SceneBuilder.h"
#include "engine/object/SceneObject.h"

#include <memory>
#include <vector>

namespace {

constexpr int Count = 10'000;

class Counter : public Behaviour {
public:
    int Frames = 0;
    void OnFrame() override { ++Frames; }

private:
    static const Class<Counter> s_Class;
};
// Describes the class under the name BenchCounter, with its base and its saved field. The copying
// benchmark adds the component through this description.
const Class<Counter> Counter::s_Class("BenchCounter", [](Builder<Counter>& c) {
    c.Base<Behaviour>();
    c.Saved("Frames", &Counter::Frames);
});

std::vector<Behaviour*> MakeCounters() {
    Clock::SetFixedFrameTime(1.0 / 60);
    MainLoop::Start();
    std::vector<Behaviour*> counters;
    for (int i = 0; i < Count; ++i)
        counters.push_back(SceneObject::Create("Counter")->AddComponent<Counter>());
    // One frame runs before the measurement, so that work done only for new objects isn't part of
    // it.
    MainLoop::RunFrame();
    return counters;
}

void Clear() { Passes::DestroyEverything(); }

const Ratio s_Frame(
    "A frame with 10,000 updates, to bare virtual calls", 3,
    [](benchmark::State& state) {
        MakeCounters();
        for (auto _ : state)
            MainLoop::RunFrame();
        Clear();
    },
    [](benchmark::State& state) {
        // The same objects as in the other body, called through pointers to the base class, so
        // that what remains is the cost of the virtual calls.
        const std::vector<Behaviour*> counters = MakeCounters();
        for (auto _ : state)
            for (Behaviour* counter : counters)
                counter->OnFrame();
        Clear();
    });

// Returns the index of a node's parent, in a tree whose nodes have ten children each. So 10,000 nodes have four levels below the root.
int ParentOf(int i) { return (i - 1) / 10; }

const Ratio s_Move(
    "Moving 10,000 objects in a tree and reading where they are, to matrix products", 2,
    [](benchmark::State& state) {
        MainLoop::Start();
        std::vector<Transform*> transforms;
        for (int i = 0; i < Count; ++i) {
            transforms.push_back(&SceneObject::Create("Node")->GetTransform());
            // Node 57 hangs on node 5, which is already in the list. Node 0 is left out, since
            // ParentOf(0) is 0 and it would become its own parent.
            if (i > 0)
                transforms[i]->SetParent(transforms[ParentOf(i)]);
            transforms[i]->SetLocalEulerAngles({0, float(i), 0});
        }
        float x = 0;
        for (auto _ : state) {
            // Another value in each pass, so that no position is set to what it already was.
            x += 0.001f;
            // All nodes move before the first position is read, so the reads have to take in the
            // changes of every level above.
            for (Transform* transform : transforms)
                transform->SetLocalPosition({x, 1, 2});
            Vector3 sum;
            for (const Transform* transform : transforms)
                sum += transform->Position();
            benchmark::DoNotOptimize(sum);
        }
        Clear();
    },
    [](benchmark::State& state) {
        // The local matrices are made once, outside the loop. A pass is then 9,999 products, one
        // for each node but the root.
        std::vector<Matrix> local, world(Count);
        for (int i = 0; i < Count; ++i)
            local.push_back(Matrix::Placement({0, 1, 2}, Quaternion::Euler(0, float(i), 0)));
        for (auto _ : state) {
            world[0] = local[0];
            for (int i = 1; i < Count; ++i)
                world[i] = world[ParentOf(i)] * local[i];
            benchmark::DoNotOptimize(world.data());
        }
    });

// Has members like those of a scene object, but only the functions that every Object needs.
struct PlainObject : Object {
    explicit PlainObject(const char* name) : Text(name) {}
    const std::string& Name() const override { return Text; }
    void SetName(std::string) override {}
    std::string Text, Tag;
    void* Pointers[3] = {};
    std::vector<void*> Children, Components;
    int Numbers[2] = {};
};

constexpr int Parts = 100;

const Ratio s_Copy(
    "Copying a template of 100 objects, to making its parts by hand", 3,
    [](benchmark::State& state) {
        MainLoop::Start();
        SceneBuilder builder;
        std::vector<SceneObject*> parts;
        // Part 0 is the root, 1 to 10 are its children, and the other 89 hang on those.
        for (int i = 0; i < Parts; ++i) {
            parts.push_back(builder.AddObject("Part", i ? parts[ParentOf(i)] : nullptr));
            builder.AddComponent(*parts[i], Class<Counter>::Info());
        }
        SceneObject* const original = builder.Finish();
        for (auto _ : state) {
            SceneObject* const copy = SceneObject::Copy(original);
            // Only the copying counts. The copy is still removed in each pass, or the scene would
            // grow with the number of passes.
            state.PauseTiming();
            DestroyNow(copy);
            Passes::RemoveDestroyed();
            state.ResumeTiming();
        }
        Clear();
    },
    [](benchmark::State& state) {
        std::vector<std::unique_ptr<PlainObject>> objects(Parts);
        std::vector<std::unique_ptr<Transform>> transforms(Parts);
        std::vector<std::unique_ptr<Counter>> counters(Parts);
        for (auto _ : state) {
            // The slots are empty here, since the end of the pass before cleared them. So reset
            // frees nothing while the time runs.
            for (int i = 0; i < Parts; ++i) {
                objects[i].reset(new PlainObject("Part"));
                transforms[i].reset(new Transform);
                counters[i].reset(new Counter);
            }
            state.PauseTiming();
            for (int i = 0; i < Parts; ++i) {
                objects[i] = nullptr;
                transforms[i] = nullptr;
                counters[i] = nullptr;
            }
            state.ResumeTiming();
        }
    });

constexpr int RowLength = 30'000;

// One pass takes away the whole row, so 300 ns for a child allow 9 ms for a pass. Oldest first
// means from the front: if each removal moved up all that follow, it would shift about 15,000
// entries on average.
const Each s_Leave("Taking away one of 30,000 children in a row, oldest first", 300, RowLength, [](benchmark::State& state) {
    MainLoop::Start();
    SceneObject* const row = SceneObject::Create("Row");
    std::vector<SceneObject*> children;
    for (auto _ : state) {
        state.PauseTiming();
        // Finishes off the children destroyed in the pass before, while the time stands still.
        // Their pointers are dropped right after it.
        Passes::RemoveDestroyed();
        children.clear();
        for (int i = 0; i < RowLength; ++i) {
            children.push_back(SceneObject::Create("Child"));
            children.back()->SetParent(row);
        }
        state.ResumeTiming();
        for (SceneObject* const child : children)
            DestroyNow(child);
    }
    Clear();
});

}  // namespace
