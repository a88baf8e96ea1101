/*
 * Runs particle effects from packed Lua content frame by frame and checks their count, bounds and
 * pixels. The fixture opens the content before a test adds effects, and each effect is a copy of a
 * loaded object. A frame lasts 0.125 seconds, so the bursts and short lifetimes fall on whole
 * frames and the expected counts can be worked out by hand.
 */
#include "engine/draw/ParticleSystem.h"
#include "engine/pack/Resources.h"
#include "tests/draw/Shapes.h"
#include "tests/frame/Witness.h"
#include "tests/pack/PackedContent.h"

#include <stdexcept>

namespace {

constexpr Color32 Black{0, 0, 0, 255}, Red{255, 0, 0, 255}, Yellow{255, 255, 0, 255};

// Runs eight frames a second, with the effects that the content below describes.
class ParticleSystemTest : public DrawTest {
protected:
    // Throws, because ASSERT can't be used in a constructor.
    ParticleSystemTest() {
        if (!Resources::Open(Content.Out()))
            throw std::runtime_error(Content.Messages);
        Loop.Run();
    }

    ParticleSystem* Add(const char* name) { return SceneObject::Copy(Resources::Load<SceneObject>(name))->GetComponent<ParticleSystem>(); }
    // The number of particles after each frame.
    std::vector<int> Counts(ParticleSystem* effect, int frames) {
        std::vector<int> counts;
        for (int i = 0; i < frames; ++i) {
            Loop.Run();
            counts.push_back(effect->ParticleCount());
        }
        return counts;
    }

    // An eighth of a second has an exact binary value, so positions after whole frames can be
    // compared without a tolerance.
    FrameLoop Loop{0.125};
    PackedContent Content{{
        {"resources/Start.lua", "return {}"},
        {"resources/Round.lua", R"(return Object "Round" {ParticleSystem {
            Duration = 0.5, Rate = 8, Bursts = {{Time = 0.25, Count = 5}}, LifeTime = {0.25, 0.25}}})"},
        {"resources/Once.lua", R"(return Object "Once" {ParticleSystem {
            PlaysAutomatically = false, Loop = false, Duration = 0.25, Rate = 0, Bursts = {{Count = 3}}, LifeTime = {0.5, 0.5}}})"},
        {"resources/Still.lua", R"(return Object "Still" {ParticleSystem {
            Shape = "Box", ShapeSize = {0, 0, 0}, Speed = {1, 1}, Rate = 0, Bursts = {{Count = 1}}, LifeTime = {9, 9}, Size = {1, 1}}})"},
        {"resources/Left.lua", R"(return Object "Left" {ParticleSystem {WorldSpace = true,
            Shape = "Box", ShapeSize = {0, 0, 0}, Speed = {0, 0}, Rate = 8, LifeTime = {9, 9}, Size = {0, 0}}})"},
        {"resources/Wild.lua", R"(return Object "Wild" {ParticleSystem {
            Duration = -1, Rate = 1e30, Bursts = {{Count = 2147483647}, {Count = -5}}, MaxParticles = 2147483647,
            LifeTime = {1e30, 1e30}, Speed = {-1e30, 1e30}, Size = {1e30, 1e30}, Angle = 1e30, Gravity = 1e30}})"},
    }};
};

}  // namespace

TEST_F(ParticleSystemTest, EmitsAtItsRateAndInBurstsRoundAfterRound) {
    // In the third frame, two particles from the steady rate and the burst of five make 7. The
    // burst lives 0.25 seconds, which is two frames, and is gone by the end of the fourth.
    ParticleSystem* effect = Add("Round");
    // One new particle at the end of each frame, and five at the beginning of the third and the seventh. Each lives for two frames.
    EXPECT_THAT(Counts(effect, 8), testing::ElementsAre(1, 2, 7, 2, 2, 2, 7, 2));
}

TEST_F(ParticleSystemTest, RunsOutWhenStoppedAndCanStartAgainMeanwhile) {
    ParticleSystem* effect = Add("Once");
    EXPECT_THAT(Counts(effect, 2), testing::ElementsAre(0, 0));
    effect->Play();
    // The burst of three lives for four frames, while emitting ends after two.
    EXPECT_THAT(Counts(effect, 2), testing::ElementsAre(3, 3));
    EXPECT_FALSE(effect->IsEmitting());
    effect->Play();
    // The new burst joins the old one: 3 + 3 = 6. The old one is gone a frame later, the new one
    // after its own fourth frame.
    EXPECT_THAT(Counts(effect, 4), testing::ElementsAre(6, 3, 3, 0));
    effect->Play();
    Loop.Run();
    effect->Play();  // the effect still emits, and goes on undisturbed
    // Stop ends the emission, not the particles; they live out their four frames, the first of
    // which has passed.
    effect->Stop();
    EXPECT_THAT(Counts(effect, 4), testing::ElementsAre(3, 3, 0, 0));
}

TEST_F(ParticleSystemTest, StandsStillAtSpeedZeroAndGoesWithItsObject) {
    ParticleSystem* effect = Add("Still");
    Loop.Run(4);
    const float z = effect->WorldBounds().Center.z;
    EXPECT_GT(z, 0);
    // At speed zero the particles halt, though the effect still counts as emitting. Disabling
    // halts them, too, and they go on from the same place. Making the object inactive drops them,
    // and the effect starts anew afterwards.
    effect->SetPlaybackSpeed(0);
    Loop.Run(2);
    EXPECT_EQ(effect->WorldBounds().Center.z, z);
    EXPECT_TRUE(effect->IsEmitting());
    effect->SetPlaybackSpeed(1);
    effect->SetEnabled(false);
    Loop.Run(2);
    effect->SetEnabled(true);
    EXPECT_EQ(effect->WorldBounds().Center.z, z);
    Loop.Run(1);
    EXPECT_EQ(effect->WorldBounds().Center.z, z + 0.125f);
    effect->GetSceneObject().SetActive(false);
    EXPECT_EQ(effect->ParticleCount(), 0);
    EXPECT_FALSE(effect->IsEmitting());
    effect->GetSceneObject().SetActive(true);
    EXPECT_THAT(Counts(effect, 1), testing::ElementsAre(1));
}

TEST_F(ParticleSystemTest, GrowsWithItsObject) {
    ParticleSystem* effect = Add("Still");
    Loop.Run(4);
    const Bounds before = effect->WorldBounds();
    effect->GetTransform().SetLocalScale({2, 2, -2});
    // The particle flies along z, so a scale of -2 puts it behind the object. Its size follows x
    // and y and doesn't turn negative.
    EXPECT_EQ(effect->WorldBounds().Center, before.Center * -2);
    EXPECT_EQ(effect->WorldBounds().Extents, before.Extents * 2);
    effect->GetTransform().SetLocalScale({1, 1, 7});  // a beam that is stretched keeps its width
    EXPECT_EQ(effect->WorldBounds().Extents, before.Extents);
}

TEST_F(ParticleSystemTest, LeavesAnEvenLineBehindItInTheWorld) {
    ParticleSystem* effect = Add("Left");
    // One particle appears in each frame, and with size 0 the bounds span the bare positions: two
    // at 0 and one at 8 give a center of 4.
    Loop.Run(2);
    effect->GetTransform().SetPosition({8, 0, 0});
    Loop.Run(1);
    EXPECT_EQ(effect->WorldBounds().Center.x, 4);
    effect->GetTransform().SetPosition({100, 0, 0});
    Loop.Run(1);
    EXPECT_EQ(effect->WorldBounds().Max().x, 100);
    EXPECT_EQ(effect->WorldBounds().Min().x, 0);
}

TEST_F(ParticleSystemTest, HasItsLimitsWhateverContentAsksFor) {
    Camera* camera = AddCamera(MakeTarget());
    // The content asks for 2147483647 particles, and the count stops at 16000. Drawing them with
    // sizes and speeds of 1e30 must not fail.
    EXPECT_THAT(Counts(Add("Wild"), 3), testing::ElementsAre(16000, 16000, 16000));
    camera->Render();
}

// A mask marks its area in the stencil buffer. An effect whose material tests for that mark is seen only there.
TEST_F(ParticleSystemTest, IsDrawnInsideTheMarkedAreaOnly) {
    RenderTexture* target = MakeTarget(32);
    Camera* camera = AddCamera(target);
    Shape* mask = AddSquare({-1, 0, -5}, {1, 0, 0, 1}, 3000);
    mask->GetTransform().SetLocalScale({2, 4, 1});
    mask->SetSharedMaterial(MakeMaterial("UI/Mask", {1, 0, 0, 1}));
    Material* look = MakeMaterial("Effect/Add", {0, 1, 0, 1});
    ParticleSystem* effect = Add("Still");
    effect->SetSharedMaterial(look);
    effect->SetSortingOrder(1);
    effect->GetTransform().SetLocalScale({2, 2, 2});
    Loop.Run(2);
    AddSquare({0, 0, 9}, {1, 0, 0, 1});
    const auto colors = [&] {
        camera->Render();
        return std::vector{PixelAt(target, 13, 16), PixelAt(target, 19, 16), PixelAt(target, 2, 2)};
    };
    // The first two points lie on the red square, where added green makes yellow. The mask covers
    // the first and the third, but leaves no color of its own.
    EXPECT_THAT(colors(), testing::ElementsAre(Yellow, Yellow, Black));
    effect->OwnMaterial()->SetInt("_StencilComp", 4);
    effect->OwnMaterial()->SetInt("_Stencil", 2);
    // The second point, right of the mask, has now lost the green.
    EXPECT_THAT(colors(), testing::ElementsAre(Yellow, Red, Black));
    EXPECT_EQ(look->GetInt("_Stencil"), 0);
}
