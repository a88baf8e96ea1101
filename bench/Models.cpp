/*
 * Compares a frame of 1,000 animated models with the matrix products that their bones need at
 * least. Advance builds the models once, all with the same clip, then moves the clock and the
 * clips on and reads the matrix of each bone. BareMatrices does the products for equally many
 * bones in the same tree, with fixed rotations. Both go through the bones in ascending order, so a
 * parent comes before its children.
 */
#include "bench/Measure.h"
#include "engine/app/MainLoop.h"
#include "engine/frame/Clock.h"
#include "engine/model/Animation.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

namespace {

constexpr int ModelCount = 1000, BoneCount = 30;

// Two children for each bone: 1 and 2 hang on 0, and 29 hangs on 14. For bone 0 the division gives
// 0 again, so callers have to treat it as the top.
int ParentOf(int bone) { return (bone - 1) / 2; }

// Turns every bone, and lets the body bounce.
AnimationClip* MakeWalk() {
    std::vector<NodeMotion> bones(BoneCount);
    for (int i = 0; i < BoneCount; ++i) {
        // Advance gives the scene objects the same names, which ties each motion to its bone.
        bones[i].Node = "Bone " + std::to_string(i);
        bones[i].RotationX = Curve({{0, 0, 0, 0}, {0.5f, 30, 0, 0}, {1, 0, 0, 0}});
        bones[i].RotationZ = Curve({{0, 5, 0, 0}, {0.5f, -5, 0, 0}, {1, 5, 0, 0}});
    }
    bones[0].PositionY = Curve({{0, 0, 0, 0}, {0.5f, 1, 0, 0}, {1, 0, 0, 0}});
    return new AnimationClip(std::move(bones), WrapMode::Loop);
}

// In each round, all clips advance by a frame. Then the placement of every bone is computed, as drawing the models needs it.
void Advance(benchmark::State& state) {
    MainLoop::Start();
    Clock::SetFixedFrameTime(1 / 60.0);
    AnimationClip* walk = MakeWalk();
    SceneObject* all = SceneObject::Create("All");
    std::vector<Transform*> bones;
    for (int model = 0; model < ModelCount; ++model) {
        SceneObject* top = SceneObject::Create("Model");
        top->SetParent(all);
        // Place of this model's bone 0 in the list of all bones. Bone 7 of model 2 has bone 3 as
        // its parent, at 60 + 3 = 63.
        const std::size_t first = bones.size();
        for (int i = 0; i < BoneCount; ++i) {
            bones.push_back(&SceneObject::Create("Bone " + std::to_string(i))->GetTransform());
            bones.back()->SetParent(i == 0 ? &top->GetTransform() : bones[first + static_cast<std::size_t>(ParentOf(i))]);
            bones.back()->SetLocalPosition({0, 0.1f, 0});
        }
        auto* player = top->AddComponent<Animation>();
        player->AddClip(walk, "Walk");
        player->Play();
        // Spreads the models over the walk, which repeats after one second: model 250 starts at
        // 2.5 s, in the middle of it.
        player->GetState("Walk")->SetTime(static_cast<float>(model) * 0.01f);
    }
    for (auto _ : state) {
        // The clock is moved by hand instead of running a whole frame, so that only the clips and
        // the matrices are measured.
        Clock::CountFrame();
        Clock::BeginFrame();
        ClipPlayer::AdvanceAll();
        for (const Transform* bone : bones)
            benchmark::DoNotOptimize(&bone->LocalToWorld());
    }
    DestroyNow(all);
}

// Every bone's matrix from its position, rotation and scale, times that of its parent.
void BareMatrices(benchmark::State& state) {
    struct Bone {
        Vector3 Position{0, 0.1f, 0};
        Quaternion Rotation;
        Vector3 Scale{1, 1, 1};
    };
    std::vector<Bone> bones(ModelCount * BoneCount);
    for (std::size_t i = 0; i < bones.size(); ++i)
        bones[i].Rotation = Quaternion::Euler(static_cast<float>(i % 30), 0, 5);
    std::vector<Matrix> world(bones.size());
    for (auto _ : state) {
        for (std::size_t first = 0; first < bones.size(); first += BoneCount)
            for (int i = 0; i < BoneCount; ++i) {
                const Bone& bone = bones[first + static_cast<std::size_t>(i)];
                const Matrix local = Matrix::Placement(bone.Position, bone.Rotation, bone.Scale);
                // The parent's matrix is already the one of this pass, because its index is
                // smaller.
                world[first + static_cast<std::size_t>(i)] = i == 0 ? local : world[first + static_cast<std::size_t>(ParentOf(i))] * local;
            }
        benchmark::DoNotOptimize(world.data());
    }
}

const Ratio s_Models("1,000 animated models of 30 bones, to their bare matrices", 2.0, Advance, BareMatrices);

}  // namespace
