/*
 * Measures what a mirror and a pond cost in a picture, against the same scene with a second plain
 * camera. Both bodies of a ratio build a Place around the same kind of surface and differ in where
 * the reflected picture comes from: a component on the surface, or a camera that AddSecond adds
 * and Measure renders. Each body starts the main loop before it creates objects. Measure ends by
 * destroying everything, so a Place serves for one measurement.
 */
#include "bench/Measure.h"
#include "client/looks/Mirror.h"
#include "client/looks/MirrorReflection.h"
#include "client/looks/Water.h"
#include "engine/app/MainLoop.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Light.h"
#include "engine/draw/SkyBox.h"
#include "engine/draw/Texture2D.h"
#include "engine/model/MeshFilter.h"
#include "engine/model/MeshRenderer.h"
#include "engine/object/FieldJson.h"
#include "engine/object/Layers.h"
#include "engine/object/Passes.h"
#include "engine/object/SceneObject.h"

namespace {

SceneObject* Add(Mesh* mesh, const char* shader, const Vector3& position, const Vector3& scale) {
    SceneObject* const object = SceneObject::Create(mesh->Name());
    object->GetTransform().SetPosition(position);
    object->GetTransform().SetLocalScale(scale);
    object->AddComponent<MeshFilter>()->SetMesh(mesh);
    // Each object has a material of its own, so a texture set on the surface's material doesn't
    // reach the spheres.
    object->AddComponent<MeshRenderer>()->SetSharedMaterial(new Material(Shader::Find(shader)));
    return object;
}

// A flat mesh with as many squares as the water of the sample game's pond.
Mesh* MakeSurface() {
    constexpr int Squares = 40;
    std::vector<Vector3> vertices;
    std::vector<int> triangles;
    // A row of 40 squares has 41 corners, hence <=. They lie 0.5 apart, from -10 to 10.
    for (int row = 0; row <= Squares; ++row)
        for (int column = 0; column <= Squares; ++column)
            vertices.push_back({static_cast<float>(column) * 0.5f - 10, 0, static_cast<float>(row) * 0.5f - 10});
    for (int row = 0; row < Squares; ++row)
        for (int column = 0; column < Squares; ++column) {
            // For row 1 and column 2, at is 43 and beyond is 84, the corner one row further. The
            // triangles are 43, 84, 85 and 85, 44, 43, which turn the same way, so both face the
            // same side.
            const int at = row * (Squares + 1) + column, beyond = at + Squares + 1;
            for (const int index : {at, beyond, beyond + 1, beyond + 1, at + 1, at})
                triangles.push_back(index);
        }
    auto* const mesh = new Mesh;
    mesh->SetVertices(vertices);
    mesh->SetTriangles(triangles);
    mesh->RecalculateBounds();
    mesh->RecalculateNormals();
    mesh->SetName("Surface");
    return mesh;
}

// A surface that can mirror, forty spheres with the characters' shader, and a camera. A second, plain camera can be added, whose picture is
// as large as the mirror image.
struct Place {
    // Has to be declared before Eye: members are initialized in the order of their declaration,
    // and Eye draws into this picture.
    RenderTexture* const Picture = new RenderTexture(1334, 750, 24);
    Camera* const Eye = AddEye(Picture);
    SceneObject* const Surface;
    // Stays null without AddSecond, and Measure then renders Eye alone.
    Camera* Second = nullptr;

    explicit Place(SceneObject* surface) : Surface(surface) {
        Surface->SetLayer(Layers::Water);
        SceneObject::Create("Sun")->AddComponent<Light>();
        // Eight columns, 2 apart, and five rows, 1.6 apart, since i / 8 is a whole number before
        // it is multiplied. Sphere 13 is in column 5 of row 1, at x = 3 and z = -2.4.
        for (int i = 0; i < 40; ++i)
            Add(Mesh::Sphere(), "WenkGame/Character/Standard_Toon_light", {i % 8 * 2.0f - 7, 1, i / 8 * 1.6f - 4}, {1.5f, 1.5f, 1.5f});
    }

    // The second camera leaves out the surface, as the camera for mirror images does. The surface shows the second camera's picture.
    void AddSecond(int width, int height) {
        Second = AddEye(new RenderTexture(width, height, 24));
        // Clears the bit of the water layer, which the constructor gave the surface. Otherwise the
        // surface would be drawn into the very texture that it shows.
        Second->SetCullingMask(~Layers::BitOf(Layers::Water));
        Surface->GetComponent<MeshRenderer>()->SharedMaterial()->SetTexture("_ReflectionTex", Second->Target());
    }

    // Static, because the initializer of Eye calls it while the Place is still being built. Both
    // cameras get the same position and angle.
    static Camera* AddEye(RenderTexture* target) {
        auto* const eye = SceneObject::Create("Eye")->AddComponent<Camera>();
        eye->SetEnabled(false);  // only draws when Measure calls Render
        eye->SetTarget(target);
        eye->GetTransform().SetPosition({0, 4, -12});
        eye->GetTransform().SetEulerAngles({15, 0, 0});
        eye->GetSceneObject().AddComponent<SkyBox>()->SetMaterial(new Material(Shader::Find("Sky/Gradient")));
        return eye;
    }

    void Measure(benchmark::State& state) const {
        Texture2D pixel(1, 1);
        RenderTexture::SetActive(Picture);
        for (auto _ : state) {
            MainLoop::RunFrame();
            // Comes before Eye, whose picture shows the surface with the second camera's picture
            // on it. The other way round, the surface would show the picture of the frame before.
            if (Second)
                Second->Render();
            Eye->Render();
            pixel.ReadPixels({0, 0, 1, 1}, 0, 0);  // waits until all is drawn
        }
        // Reset before everything is destroyed, so that this Place's picture doesn't stay the
        // active one.
        RenderTexture::SetActive(nullptr);
        Passes::DestroyEverything();
    }
};

SceneObject* AddGlass() { return Add(Mesh::Quad(), "Surface/Mirror", {0, 3, 6}, {16, 7, 1}); }
SceneObject* AddPond() { return Add(MakeSurface(), "Surface/Water", {}, {1, 1, 1}); }

// The limit of 1.15 lets the mirror's picture take 15 percent more processor time than the one
// with a second camera.
const PictureRatio s_Mirror(
    "A picture with a mirror, to one with a second plain camera", 1.15,
    [](benchmark::State& state) {
        MainLoop::Start();
        const Place place(AddGlass());
        place.Surface->AddComponent<Mirror>();
        place.Measure(state);
    },
    [](benchmark::State& state) {
        MainLoop::Start();
        Place place(AddGlass());
        place.AddSecond(256, 256);
        place.Measure(state);
    });

const PictureRatio s_Pond(
    "A picture with a pond, to one with a second plain camera", 1.15,
    [](benchmark::State& state) {
        MainLoop::Start();
        const Place place(AddPond());
        place.Surface->AddComponent<MirrorReflection>();
        auto* const water = place.Surface->AddComponent<Water>();
        FieldJson::Read(Json::Parse(R"({"waveFrequency": 0.25, "waveHeight": 0.045, "waveLength": 2.6})"), *water);
        place.Eye->AddDepthTexture(DepthTextureMode::Depth);  // Water only asks a main camera for it, and there is none here
        place.Measure(state);
    },
    [](benchmark::State& state) {
        MainLoop::Start();
        Place place(AddPond());
        // Half of the main picture's 1334 by 750 in each direction, so a quarter of its pixels.
        place.AddSecond(667, 375);
        place.Measure(state);
    });

}  // namespace
