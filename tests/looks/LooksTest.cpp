/*
 * Checks water waves, underwater fog, soft shores and ambient light, partly by the numbers that
 * the components leave behind and partly by pixels of small pictures. `Add` sets up a component
 * from JSON while its object is inactive, so that it starts with its final settings. The tests
 * then step a FrameLoop or render a camera by hand. Several of the results are global, such as
 * shader keywords and RenderSettings, so the order in which components are added and run matters.
 */
#include "client/looks/EnvLightingUpdater.h"
#include "client/looks/FogControl.h"
#include "client/looks/UnderWaterFog.h"
#include "client/looks/Water.h"
#include "engine/draw/RenderSettings.h"
#include "engine/model/MeshFilter.h"
#include "engine/object/FieldJson.h"
#include "tests/Print.h"
#include "tests/draw/Shapes.h"
#include "tests/frame/Witness.h"

#include <cmath>

namespace {

constexpr Color32 Red{255, 0, 0, 255};

// The object is switched off first because a component on an active object could start with its
// defaults before the fields are read. Afterwards the object is active, whatever it was before.
template <class T> T* Add(SceneObject* object, const std::string& fields = "{}") {
    object->SetActive(false);
    auto* const look = object->AddComponent<T>();
    FieldJson::Read(Json::Parse(fields), *look);
    object->SetActive(true);
    return look;
}

}  // namespace

TEST(Waves, RunToTheMiddleOfTheWater) {
    FrameLoop loop(0.5);
    auto* const eye = SceneObject::Create("Eye")->AddComponent<Camera>();
    eye->SetMain(true);
    // The water must add its own depth texture to this setting rather than replace it, which the
    // check for 3 at the end shows.
    eye->SetDepthTextures(static_cast<int>(DepthTextureMode::DepthNormals));
    const auto make = [](Mesh* mesh, const char* fields) {
        SceneObject* const object = SceneObject::Create("Pond");
        object->AddComponent<MeshFilter>()->SetMesh(mesh);
        return Add<Water>(object, fields);
    };
    Mesh mesh;
    mesh.SetVertices({{2.1775f, 5, 2}, {2, 5, 2}, {7, 0, 2}, {2, 0, -3}});
    // The triangles share vertices 1 and 2. The water has to give each triangle its own three
    // vertices, so 4 become 6 and the indices simply run from 0 to 5.
    mesh.SetTriangles({0, 1, 2, 2, 1, 3});
    make(&mesh, "{}");
    Mesh flat;
    flat.SetVertices({{0, 1, 0}, {0, 1, 9}, {9, 1, 0}});
    flat.SetTriangles({0, 1, 2});
    // A wave length of 0 must not end in a division by zero: the surface is expected to lie flat
    // at height 0.
    make(&flat, R"({"waveLength": 0, "edgeBlend": false})");
    // Without a MeshFilter there is nothing to move, but the component still has to run without
    // harm.
    Add<Water>(SceneObject::Create("Dry"));

    const auto expectWaves = [&] {
        const float time = Clock::Time();
        // Horizontal distances of the six new vertices from x = 2, z = 2; their old heights don't
        // count. The first is a quarter of the wave length, 0.1775 / 0.71 = 0.25, so at time 0 it
        // is at the crest, 0.48. Time is added to the distance, which makes the crests move
        // inwards.
        const float places[] = {0.1775f, 0, 5, 5, 0, 5};
        for (std::size_t i = 0; i < 6; ++i)
            EXPECT_NEAR(mesh.Vertices().at(i).y, 0.48f * std::sin(2 * M_PI * (places[i] / 0.71f + 0.53f * time)), 1e-4) << i;
        EXPECT_EQ(mesh.Triangles(), (std::vector{0, 1, 2, 3, 4, 5}));
        EXPECT_TRUE(Exactly(mesh.Normals()[0], mesh.Normals()[2])) << "a flat facet";
        // Both come from the old vertex 2, but belong to different facets and so have different
        // normals.
        EXPECT_FALSE(mesh.Normals()[2] == mesh.Normals()[3]);
        EXPECT_TRUE(Exactly(flat.Vertices()[1], {0, 0, 9}));
    };
    loop.Run();
    expectWaves();
    loop.Run(3);
    expectWaves();
    EXPECT_EQ(eye->DepthTextures(), 3) << "beside what it left already";
    // The keyword is global. The second water turns edge blending off, but the dry one comes after
    // it with the default.
    EXPECT_TRUE(Shader::IsKeywordEnabled("WATER_EDGEBLEND_ON")) << "the last one decides";
}

TEST(UnderWaterFogs, FadeWhenTheCameraDives) {
    const struct {
        const char* What;
        float Speed;
        std::vector<float> Diving, Rising;  // the fog's strength in each frame
    } cases[] = {
        {"at once", 10, {1, 1}, {0, 0}},
        {"never", 0, {0, 0}, {0, 0}},
        {"bit by bit", 0.25f, {0.25f, 0.4375f, 0.578125f}, {0.2890625f, 0.14453125f, 0.07226563f, 0.03613281f, 0.01806641f, 0.0090332f}},
    };
    // Diving closes the given share of the gap to 1 in each frame: 0.25, then 0.25 + 0.75 * 0.25 =
    // 0.4375. Rising works at double speed, so 0.578125 halves to 0.2890625. A speed of 10 must
    // stop at the goal instead of passing it.
    for (const auto& [what, speed, diving, rising] : cases) {
        SCOPED_TRACE(what);
        FrameLoop loop;
        SceneObject* const eye = SceneObject::Create("Eye");
        eye->GetTransform().SetPosition({0, 1, 0});  // just at the top of the fog
        eye->AddComponent<Camera>();
        auto* const fog = eye->AddComponent<UnderWaterFog>();
        Add<FogControl>(eye, "{\"FadeSpeed\": " + std::to_string(speed) + "}");
        EXPECT_EQ(fog->fogColor.a, 0);
        // Switched off by hand to show that the control turns the fog on again under water, even
        // while its strength is still 0.
        fog->SetEnabled(false);
        for (const float strength : diving) {
            loop.Run();
            EXPECT_FLOAT_EQ(fog->fogColor.a, strength);
            EXPECT_TRUE(fog->IsEnabled());
        }
        // A height of exactly 1 counts as under water, anything above it does not. The fog
        // component stays on until its strength has faded to 0.01 or less.
        eye->GetTransform().SetPosition({0, 1.01f, 0});
        for (const float strength : rising) {
            loop.Run();
            EXPECT_NEAR(fog->fogColor.a, strength, 1e-6);
            EXPECT_EQ(fog->IsEnabled(), strength > 0.01f);
        }
        // Otherwise the next case would start with two cameras.
        DestroyNow(eye);
    }
}

class LookPictures : public DrawTest {
protected:
    RenderTexture* m_Picture = MakeTarget(32);
    Camera* m_Eye = AddCamera(m_Picture);
};

TEST_F(LookPictures, HaveFogOverWhatIsFarBelowItsTop) {
    m_Eye->SetOrthographic(false);
    m_Eye->SetFar(100);
    AddSquare({-0.6f, 0, -9}, Color{1, 0, 0});
    // This wall fills the right half of the view at a distance of 30 from the camera, while the
    // small square on the left is only 1 away.
    AddSquare({10, 0, 20}, Color{1, 0, 0})->GetTransform().SetLocalScale({20, 60, 1});
    auto* const fog = Add<UnderWaterFog>(
        &m_Eye->GetSceneObject(), R"({"height": 100, "heightDensity": 0.1, "fogColor": {"r": 0, "g": 0, "b": 1, "a": 1}})");
    // The squares are red and the fog is blue, so the red that is left is the share of light that
    // gets through the fog.
    const auto redAt = [&](int x) {
        m_Eye->Render();
        return Color(PixelAt(m_Picture, x, 16)).r;
    };
    RenderSettings::FogKind = FogMode::Exponential;
    EXPECT_NEAR(redAt(8), std::exp(-0.1f), 0.02f);
    // The ray to this pixel is slanted and about 1.05 times as long as the straight distance of
    // 30.
    EXPECT_NEAR(redAt(24), std::exp(-0.1f * 30 * 1.05f), 0.02f);
    RenderSettings::FogKind = FogMode::Linear;
    // Linear fog reaches half its strength at 30 * 1.05 = 31.5 of 63. With a start distance of
    // 31.5, as set next, nothing of that way is left to count.
    RenderSettings::FogStart = 0, RenderSettings::FogEnd = 63;
    EXPECT_NEAR(redAt(24), 0.5f, 0.02f);
    FieldJson::Read(Json::Parse(R"({"startDistance": 31.5})"), *fog);
    EXPECT_NEAR(redAt(24), 1, 0.02f);
    FieldJson::Read(Json::Parse(R"({"startDistance": 0, "height": -30})"), *fog);  // everything in view is above the fog
    m_Eye->Render();
    EXPECT_EQ(PixelAt(m_Picture, 24, 16), Red);
}

TEST_F(LookPictures, HaveSoftShoresIfTheCameraKnowsTheDepth) {
    auto* const water = SceneObject::Create("Pond")->AddComponent<Shape>();
    water->Drawn = Mesh::Plane();
    water->SetSharedMaterial(MakeMaterial("Surface/Water", {0, 0, 1, 1}));
    Shape* const ground = AddSquare({0, -0.001f, 0}, Color{1, 0, 0});
    ground->GetTransform().SetEulerAngles({90, 0, 0});
    Shader::EnableKeyword("WATER_EDGEBLEND_ON");
    m_Eye->SetOrthographic(false);
    m_Eye->GetTransform().SetPosition({0, 1, 0});
    m_Eye->GetTransform().SetEulerAngles({90, 0, 0});
    // There is no Water component here that would ask for the depth, so the test does it.
    m_Eye->AddDepthTexture(DepthTextureMode::Depth);
    // The view now starts at pixel 16, 16. The shader has to look up the depth at the matching
    // place for the ground to show through at 18, 18.
    m_Eye->SetViewport({0.5f, 0.5f, 0.5f, 0.5f});
    m_Eye->Render();
    EXPECT_GT(PixelAt(m_Picture, 18, 18).r, 240) << "in a part of the picture";
    m_Eye->SetViewport({0, 0, 1, 1});
    m_Eye->Render();
    EXPECT_GT(PixelAt(m_Picture, 16, 16).r, 240);
    // Without a depth texture the water can't tell how deep it is and must cover the ground,
    // although the keyword is still on.
    m_Eye->SetDepthTextures(0);
    m_Eye->Render();
    EXPECT_LT(PixelAt(m_Picture, 16, 16).r, 100);

    // With either projection, the ground shows through shallow water, but not through deep water.
    for (const bool isOrthographic : {true, false}) {
        m_Eye->SetOrthographic(isOrthographic);
        for (const float depth : {0.001f, 1.0f}) {
            ground->GetTransform().SetPosition({0, -depth, 0});
            m_Eye->AddDepthTexture(DepthTextureMode::Depth);
            m_Eye->Render();
            EXPECT_EQ(PixelAt(m_Picture, 16, 16).r > 240, depth < 0.5f) << isOrthographic;
        }
    }
}

// Two cameras draw side by side into one render texture, as for a split screen.
TEST_F(LookPictures, LeaveAloneWhatOtherCamerasDraw) {
    AddSquare({0, 0, 0}, Color{1, 0, 0})->GetTransform().SetLocalScale({60, 60, 1});
    // Covers the left half of the second camera's view at a distance of 2, nearer than the fog's
    // start at 4. The wall behind is 10 away and gets the full fog.
    AddSquare({-3, 0, -8}, Color{1, 0, 0})->GetTransform().SetLocalScale({6, 60, 1});
    Camera* const other = AddCamera(m_Picture);
    other->SetViewport({0, 0, 0.5f, 1});
    // The wall lies just before this far plane, so its stored depth is almost the greatest
    // possible. If the fog spilled into this half, it would take the wall for something far away.
    other->SetFar(10.1f);
    m_Eye->SetViewport({0.5f, 0, 0.5f, 1});
    m_Eye->SetOrthographic(false);
    m_Eye->SetFar(100);
    Add<UnderWaterFog>(&m_Eye->GetSceneObject(),
                       R"({"height": 100, "startDistance": 4, "heightDensity": 9, "fogColor": {"r": 0, "g": 0, "b": 1, "a": 1}})");
    RenderSettings::FogKind = FogMode::Exponential;
    other->Render();
    m_Eye->Render();
    const Color32 blue{0, 0, 255, 255};
    EXPECT_THAT(
        (std::vector{PixelAt(m_Picture, 4, 16), PixelAt(m_Picture, 12, 16), PixelAt(m_Picture, 20, 16), PixelAt(m_Picture, 28, 16)}),
        testing::ElementsAre(Red, Red, Red, blue))
        << "only what is far away from its own camera";
}

// The colour is applied in a frame, not on creation, and the earlier one comes back only if
// ResetWhenDisable is set. Both ways of switching off are tried: the whole object first, then the
// component alone.
TEST(EnvLightingUpdaters, ColourTheLightOfAllScenesWhileTheyAreOn) {
    FrameLoop loop;
    const Color before = RenderSettings::AmbientColor, evening{0.5f, 0.25f, 0.75f, 1};
    const auto add = [](const char* reset) {
        return Add<EnvLightingUpdater>(
            SceneObject::Create("Evening"),
            std::string(R"({"AmbientColor": {"r": 0.5, "g": 0.25, "b": 0.75, "a": 1}, "ResetWhenDisable": )") + reset + "}");
    };
    auto* const light = add("true");
    EXPECT_EQ(RenderSettings::AmbientColor, before) << "not before a frame";
    loop.Run();
    EXPECT_EQ(RenderSettings::AmbientColor, evening);
    light->GetSceneObject().SetActive(false);
    EXPECT_EQ(RenderSettings::AmbientColor, before);
    auto* const lasting = add("false");
    loop.Run();
    lasting->SetEnabled(false);
    EXPECT_EQ(RenderSettings::AmbientColor, evening);
}
