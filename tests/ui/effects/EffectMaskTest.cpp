/*
 * Checks how the mask of an icon scales the particles below it and cuts them off at the edge of
 * the list around it. The fixture packs a small set of resources, copies the list from it and
 * keeps pointers to its parts. The tests then run frames of a quarter second and read scales,
 * stencil values and pixels. Hiding and showing the icon makes the mask undo its work and begin
 * again.
 */
#include "client/ui/effects/EffectMask.h"

#include "engine/draw/Rendering.h"
#include "engine/draw/Texture2D.h"
#include "engine/object/Layers.h"
#include "engine/pack/Resources.h"
#include "engine/ui/UiUpdate.h"
#include "tests/frame/Witness.h"
#include "tests/pack/PackedContent.h"
#include "tests/ui/Screen.h"

#include "engine/draw/ParticleSystem.h"
#include "engine/model/Animator.h"
#include "engine/ui/Image.h"
#include "engine/ui/RectMask.h"

namespace {

// Serves as the path in the pack and as the key for the game's own file, so the test runs with the
// real material.
constexpr char Material[] = "resources/Material/UI_PSMask.lua";

// An icon of 260 units with one large green particle, in a list that shows 100 units around its middle.
class EffectMaskTest : public UiTest {
protected:
    EffectMaskTest() {
        EXPECT_TRUE(Resources::Open(Content.Out())) << Content.Messages;
        List = SceneObject::Copy(Resources::Load<SceneObject>("List"), Root);
        Icon = List->FindChild("Icon");
        Particle = Icon->FindChild("Particle");
    }
    void Step(int frames = 1) { Loop.Run(frames); }
    // The mask scales by the icon's width / 130: a width of 260 gives 2, and 65 gives 0.5.
    float Size() const { return Particle->GetTransform().LocalScale().x; }
    std::string Stencil() const {
        const auto* const look = Particle->GetComponent<ParticleSystem>()->OwnMaterial();
        return ToText(look->GetInt("_StencilComp")) + " " + ToText(look->GetInt("_Stencil"));
    }
    bool IsGreenAt(float x) const {
        // Brings the UI up to date and draws at once, so that the pixel shows the present state
        // without another step of the loop.
        UiUpdate::Run();
        Rendering::DrawFrame();
        const Vector2 pixel = RectTransform::WorldToScreenPoint(Root->TransformPoint({x, 0}), Eye);
        Texture2D picture(1, 1);
        picture.ReadPixels({pixel.x, pixel.y, 1, 1}, 0, 0);
        return picture.GetPixel(0, 0).g > 0.5f;
    }

    FrameLoop Loop{0.25};
    PackedContent Content{{
        {"resources/Start.lua", "return {}"},
        {Material, FilesOfTheGame({Material}).at(Material)},
        {"resources/Glow.lua", R"(return Material {Shader = "Effect/Alpha", Properties = {{Name = "_TintColor", Vector = "#00ff00"}}})"},
        {"resources/Opens.lua", R"(return AnimatorController {States = {{Name = "Open", Clip = "Swing"}}})"},
        {"resources/Swing.lua", "return AnimationClip {Nodes = {{RotationZ = {{0, 0}, {1, 0}}}}}"},
        {"resources/List.lua", R"(return Object "List" {
            Layer = 5, RectTransform {SizeDelta = {100, 100}}, RectMask, Animator {Controller = "Opens"},
            Object "Icon" {
                Layer = 5, RectTransform {SizeDelta = {260, 50}}, EffectMask, Image {Color = "#000000"},
                Object "Particle" {Layer = 5, ParticleSystem {
                    SharedMaterials = {"Glow"}, SortingOrder = 1, Shape = "Box", ShapeSize = {0, 0, 0}, Speed = {0, 0}, Rate = 0,
                    Bursts = {{Count = 1}}, LifeTime = {99, 99}, Size = {150, 150}}},
                Object "Rest" {Active = false, ParticleSystem},
            },
        })"},
    }};
    SceneObject *List = nullptr, *Icon = nullptr, *Particle = nullptr;
};

}  // namespace

TEST_F(EffectMaskTest, KeepsParticlesInsideTheListAndAsLargeAsTheIcon) {
    // The mask waits until the animation with which the list opens is over.
    Step(3);
    EXPECT_EQ(Size(), 1);
    EXPECT_FALSE(List->GetComponent<Image>());
    Step(3);
    EXPECT_EQ(Size(), 2);
    EXPECT_EQ(Stencil(), "4 2");
    EXPECT_EQ(Icon->FindChild("Rest")->GetTransform().LocalScale().x, 2);
    EXPECT_EQ(Icon->GetComponent<Image>()->ClipRect(), List->GetComponent<RectMask>()->CanvasRect());
    // The mask has given the list an Image, which must not catch touches meant for what lies
    // below.
    EXPECT_FALSE(List->GetComponent<Image>()->IsRaycastTarget());
    // The list shows 50 units to each side. The particle reaches at least 75, so at 60 it is
    // missing because it was cut off.
    EXPECT_TRUE(IsGreenAt(40));
    EXPECT_FALSE(IsGreenAt(60));

    Icon->SetActive(false);
    // The size is back at once, without a frame in between, while showing the icon again takes
    // one.
    EXPECT_EQ(Size(), 1);
    Icon->SetActive(true);
    Step();
    EXPECT_EQ(Size(), 2);

    // If no ancestor of the icon has a RectMask, nothing is cut off.
    Icon->SetActive(false);
    Icon->SetParent(&Root->GetSceneObject(), false);
    RectTransform::OfOrMake(*Icon).SetSizeDelta({130, 50});
    Icon->SetActive(true);
    Step();
    EXPECT_EQ(Size(), 1);
    EXPECT_EQ(Stencil(), "8 0");
    EXPECT_FALSE(Icon->GetComponent<Image>()->ClipRect());
    EXPECT_TRUE(IsGreenAt(60));
}

TEST_F(EffectMaskTest, WaitsForAWidth) {
    RectTransform& rect = RectTransform::OfOrMake(*Icon);
    rect.SetSizeDelta({0, 50});
    // Without a running animation the mask needn't wait a second, so here the missing width alone
    // holds it back.
    List->GetComponent<Animator>()->SetEnabled(false);
    Step(2);
    EXPECT_EQ(Stencil(), "8 0");
    rect.SetSizeDelta({65, 50});
    Step();
    EXPECT_EQ(Size(), 0.5f);
    EXPECT_EQ(Stencil(), "4 2");
    // When the icon is hidden, the particles that still exist get their own size back.
    DestroyNow(Particle);
    Icon->SetActive(false);
    EXPECT_EQ(Icon->FindChild("Rest")->GetTransform().LocalScale().x, 1);
    // The icon goes with its list while hidden, and a frame must still run after that.
    DestroyNow(List);
    Step();
}
