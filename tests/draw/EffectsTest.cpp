/*
 * Draws squares with the character, shadow and lit shaders and checks how projection, light
 * direction and layers change their pixels. The fixture's camera draws into a target of 32 pixels,
 * eight to a unit. Some inputs are global, in Shader or RenderSettings, and must be set before the
 * Render call that uses them.
 */
#include "engine/draw/Light.h"
#include "engine/draw/Projector.h"
#include "engine/draw/RenderSettings.h"
#include "engine/math/Math.h"
#include "engine/object/Class.h"
#include "engine/object/Layers.h"
#include "tests/draw/Shapes.h"

#include <cmath>

namespace {

constexpr Color32 Black{0, 0, 0, 255}, Red{255, 0, 0, 255}, Green{0, 255, 0, 255}, Blue{0, 0, 255, 255};

}  // namespace

class EffectsTest : public DrawTest {
protected:
    RenderTexture* m_Target = MakeTarget(32);
    Camera* m_Camera = AddCamera(m_Target);
};

// With _ORTHOGRAPHIC, the shader draws a character in perspective although the panel's camera has none: at twice the distance, it has half
// the size.
TEST_F(EffectsTest, CharactersKeepTheirPerspectiveOnPanels) {
    Shape* square = AddSquare({0, 0, 10}, {});
    square->GetTransform().SetLocalScale({2, 2, 2});
    square->SetSharedMaterial(MakeMaterial("WenkGame/Character/Standard_Toon_light", {1, 0, 0, 1}));
    // This test adds no light; white ambient light shows the character in its full color.
    RenderSettings::AmbientColor = Color::White;
    m_Camera->Render();
    EXPECT_EQ(PixelAt(m_Target, 9, 16), Red);
    // Chosen so that both projections agree at a distance of 10. With an orthographic size of 2,
    // the angle is 2 * atan(0.2), about 22.6 degrees. The square is twice as far away and shrinks
    // from two units to one, which uncovers pixel 9 but not pixel 13.
    const float fieldOfView = 2 * std::atan2(m_Camera->OrthographicSize(), 10.0f) * Math::RadiansToDegrees;
    Shader::SetGlobalMatrix("_PerspCamProj", Matrix::Perspective(fieldOfView, 1, m_Camera->Near(), m_Camera->Far()));
    square->SharedMaterial()->EnableKeyword("_ORTHOGRAPHIC");
    m_Camera->Render();
    EXPECT_EQ(PixelAt(m_Target, 9, 16), Black);
    EXPECT_EQ(PixelAt(m_Target, 13, 16), Red);
    // The character's depth is still that of the orthographic projection, so a panel in front of it covers it.
    AddSquare({0, 0, 5}, Color{0, 1, 0}, 3000);
    m_Camera->Render();
    EXPECT_EQ(PixelAt(m_Target, 16, 16), Green);
}

// With _ORTHOGRAPHIC, a character is lit from the direction in _GlobalCharLight, not from that of the scene's light.
TEST_F(EffectsTest, CharactersOnPanelsHaveTheirOwnLight) {
    Shape* square = AddSquare({0, 0, 10}, {});
    square->SetSharedMaterial(MakeMaterial("WenkGame/Character/Standard_Toon_light", {0.5f, 0.5f, 0.5f, 1}));
    square->SharedMaterial()->EnableKeyword("_ORTHOGRAPHIC");
    SceneObject::Create("Sun")->AddComponent<Light>();
    // The scene's light stays the same in both calls, so the difference can come from the global
    // direction alone.
    const auto brightness = [&](float z) {
        Shader::SetGlobalFloatArray("_GlobalCharLight", {0, 0, z});
        m_Camera->Render();
        return PixelAt(m_Target, 16, 16).r;
    };
    EXPECT_GT(brightness(-1), brightness(1) + 50);
}

TEST_F(EffectsTest, ShadowsFallOnTheirLayerOnly) {
    const int receiver = Layers::Number("ShadowReceive"), caster = Layers::Number("ShadowCaster");
    AddSquare({-1, 0, 5}, Color{0, 1, 0}, 2000, receiver)->GetTransform().SetLocalScale({2, 4, 1});
    AddSquare({1, 0, 5}, Color{0, 1, 0})->GetTransform().SetLocalScale({2, 4, 1});
    AddSquare({0, 0, 0}, Color{1, 1, 1}, 2000, caster)->GetTransform().SetLocalScale({2, 2, 1});
    // The caster itself stays out of the picture; the light's camera sees it instead.
    m_Camera->SetCullingMask(~Layers::BitOf(caster));

    RenderTexture* shadow = MakeTarget(64);
    shadow->SetDepthBits(0);
    Camera* light = AddCamera(shadow);
    light->SetBackground(Color::Clear);
    light->SetNear(0);
    light->SetCullingMask(Layers::BitOf(caster));
    light->SetReplacementShader(Shader::Find("Shadow/Caster"), "RenderType");
    light->Render();
    // The projector sits on the light's own object and has to match its camera in projection and
    // size. Otherwise the shadow would not fit the caster's outline.
    auto* projector = light->GetSceneObject().AddComponent<Projector>();
    projector->SetMaterial(new Material(Shader::Find("Shadow/Projector")));
    projector->GetMaterial()->SetTexture("_ShadowTex", shadow);
    projector->GetMaterial()->SetFloat("_shadowfactor", 0.5f);
    projector->SetOrthographic(true);
    projector->SetOrthographicSize(2);
    projector->SetIgnoredLayers(~Layers::BitOf(receiver));
    m_Camera->Render();
    // On the receiving layer, a factor of 0.5 turns 255 into 127. Pixel 20 lies behind the caster,
    // too, but on a layer that the projector ignores.
    EXPECT_EQ(PixelAt(m_Target, 12, 16), (Color32{0, 127, 0, 255}));
    EXPECT_EQ(PixelAt(m_Target, 4, 16), Green);   // beside the shadow
    EXPECT_EQ(PixelAt(m_Target, 20, 16), Green);  // the other layer
}

TEST_F(EffectsTest, LightsShineOnTheirLayers) {
    RenderSettings::AmbientColor = Color::Black;
    AddSquare({-1, 0, 0}, {}, 2000, 5)->SetSharedMaterial(MakeMaterial("Model/Lit", Color::White));
    AddSquare({1, 0, 0}, {})->SetSharedMaterial(MakeMaterial("Model/Lit", Color::White));
    auto* light = SceneObject::Create("Sun")->AddComponent<Light>();
    light->SetColor({0, 0, 1, 1});
    light->SetCullingMask(1u << 5);
    m_Camera->Render();
    // The white square takes on the blue of the light that reaches its layer. Without ambient
    // light, the other one stays black.
    EXPECT_EQ(PixelAt(m_Target, 8, 16), Blue);
    EXPECT_EQ(PixelAt(m_Target, 24, 16), Black);
    light->GetTransform().SetEulerAngles({0, 180, 0});  // from behind
    m_Camera->Render();
    EXPECT_EQ(PixelAt(m_Target, 8, 16), Black);
}
