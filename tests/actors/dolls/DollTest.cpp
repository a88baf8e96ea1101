/*
 * Sets up the small world that doll tests share: packs with two models, their clips and a picture
 * material, and two pools of death effects, all on frames of fixed length. Add starts dolls that
 * load in the background and gathers them in Told as their callbacks run. InUse and Count look at
 * the result from outside, in the pools and in the scene, so a test can tell whether a doll left
 * anything behind.
 */
#include "tests/actors/dolls/DollTest.h"

#include "client/assets/pools/PoolRoots.h"
#include "engine/frame/Clock.h"
#include "engine/object/Class.h"
#include "engine/pack/Resources.h"

DollTest::DollTest()
    : GameWithPacks({
          {"resources/Material/UI_NoAlpha.lua", "return Material {Shader = 'UI/Rendered'}"},
          {"resources/Sparks.lua", "return Object 'Sparks' {ParticleSystem {}}"},
          {"heroes/Hero.lua", R"(return Object "Hero" {
              Layer = "Character",
              Animation {Clips = {"Clips/Ani_M01_Idle_01", "Clips/Ani_M01_Death_01", "Clips/Ani_M01_Idle_Spe_01", "Clips/Ani_M01_DrawCard_Jump_01"}},
              Object "Shadow" {Active = false}, Object "Body" {Object "Box" {Active = false, BoxCollider}},
          })"},
          {"heroes/Clips.lua", R"(
              local function clip(name, length, wrap)
                  return AnimationClip("Ani_M01_" .. name) {Wrap = wrap, Nodes = {{Node = "Body", PositionX = {{0, 0}, {length, length}}}}}
              end
              return {clip("Idle_01", 1, "Loop"), clip("Death_01", 2), clip("Idle_Spe_01", 1), clip("DrawCard_Jump_01", 1)}
          )"},
          {"eggs/Egg.lua", "return Object 'Egg' {Object 'Body' {}}"},
      }) {
    // An eighth is exact in binary, so frame times add up without rounding: the Death_01 clip of
    // length 2 takes exactly 16 frames.
    Clock::SetFixedFrameTime(0.125);
    for (const char* const effect : {"BCommon_Die_01", "BCommon_Box_Gold"})
        Pools.CreatePool(effect, Resources::Load<SceneObject>("Sparks"), 0, false, PoolRoots::GetPSRoot(), nullptr);
}

DollControl* DollTest::Add(const std::string& model, DollTypeEnum type, bool isUIShow, Transform* parent, bool withAgent) {
    const bool hasPicture = type == DollTypeEnum::UIShowRt;
    return DollControl::CreateDollAsync(
        model, 200, "Doll", parent, {1, 2, 3}, {0, 90, 0}, type, withAgent, isUIShow, withAgent,
        [this](DollControl* doll) { Told.emplace_back(doll); }, hasPicture, 64, 32);
}

// A model without a pool counts as 0, so a test may ask before anything was loaded.
int DollTest::InUse(const std::string& model) {
    const auto pool = Pools.GetPools().find(model);
    return pool == Pools.GetPools().end() ? 0 : pool->second->GetActiveCount();
}

int DollTest::Count(const char* name) {
    int count = 0;
    for (const Component* const transform : SceneObject::FindComponents(Class<Transform>::Info()))
        count += transform->Name() == name;
    return count;
}
