/*
 * Measures drawing at two levels. Unchanged, Rebuilt and OneMoved ask a DrawList of 2,000 pieces
 * for its batches after nothing, everything or one piece has changed, without a picture being
 * drawn. Town renders a whole scene with two cameras into one texture, with the same kind of
 * panels in front, and reads a pixel back to include the work of the graphics device. Panels
 * supplies the pieces to both.
 */
#include "bench/Measure.h"
#include "engine/app/MainLoop.h"
#include "engine/draw/Brush.h"
#include "engine/draw/Camera.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/Light.h"
#include "engine/draw/Mesh.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/SkyBox.h"
#include "engine/draw/Texture2D.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <deque>

namespace {

constexpr int PieceCount = 2000;

// Returns the corners in the order (0,0), (0,1), (1,1), (1,0), so that the indices 0 1 2 and 2 3 0
// used in Fill cut the square into two triangles. The corner doubles as the texture coordinate.
std::vector<Vertex> Quad(float x, float y, float size) {
    std::vector<Vertex> vertices(4);
    for (int i = 0; i < 4; ++i) {
        const Vector2 corner{i / 2 ? 1.0f : 0.0f, i == 1 || i == 2 ? 1.0f : 0.0f};
        vertices[i].Position = Vector2{x, y} + corner * size;
        vertices[i].Uv[0] = corner;
        vertices[i].Color = {200, 220, 255, 200};
    }
    return vertices;
}

// A screen full of panels: pieces side by side, none on top of another.
struct Panels {
    // The list is given pointers to the pieces, so they must not move, and the number of pieces
    // stays as it is. Being declared before List, they also outlive it.
    std::deque<DrawPiece> Pieces{PieceCount};
    DrawList List;

    Panels() {
        std::vector<DrawPiece*> all;
        for (DrawPiece& piece : Pieces)
            all.push_back(&piece);
        List.SetPieces(all);
        Fill();
    }
    // Lays the pieces out in 40 rows of 50: piece 123 is at x = 23, y = 2. The size of 0.9 leaves
    // a gap, so neighbours don't touch. Called again, it sets the same geometry anew, which is
    // what Rebuilt measures.
    void Fill() {
        for (int i = 0; i < PieceCount; ++i)
            Pieces[i].SetGeometry(Quad(static_cast<float>(i % 50), static_cast<float>(i / 50), 0.9f), {0, 1, 2, 2, 3, 0});
    }
};

void Unchanged(benchmark::State& state) {
    Panels panels;
    for (auto _ : state)
        benchmark::DoNotOptimize(panels.List.BatchCount());
}

void Rebuilt(benchmark::State& state) {
    Panels panels;
    for (auto _ : state) {
        panels.Fill();
        benchmark::DoNotOptimize(panels.List.BatchCount());
    }
}

void OneMoved(benchmark::State& state) {
    Panels panels;
    float x = 0;
    for (auto _ : state) {
        // x grows in each round, so the placement really differs from the last one. The other
        // 1,999 pieces stay untouched.
        panels.Pieces[PieceCount / 2].SetPlacement(Matrix::Placement({x += 0.01f, 0, 0}, {}));
        benchmark::DoNotOptimize(panels.List.BatchCount());
    }
}

const Ratio s_OneMoved("The same, when one of them moves", 0.75, OneMoved, Rebuilt);
const Ratio s_Panels("2,000 panel pieces that stay as they are, to building them anew", 0.05, Unchanged, Rebuilt);

// A minimal renderer that draws one mesh at the place of its object. Shape has to be set before
// bounds or drawing are asked for, as both use it unchecked; Add does so right after adding the
// component.
class Model : public Renderer {
public:
    Use<Mesh> Shape;
    Bounds WorldBounds() const override { return Shape->GetBounds().Transformed(GetTransform().LocalToWorld()); }

protected:
    void Draw(Brush& brush) override { brush.DrawMesh(*Shape, GetTransform().LocalToWorld()); }

private:
    static const Class<Model> s_Class;
};
const Class<Model> Model::s_Class("BenchModel", [](Builder<Model>& c) { c.Base<Renderer>(); });

// Hangs the new object below its parent, so that destroying the town takes it along.
SceneObject* Make(SceneObject* parent, const char* name) {
    SceneObject* const object = SceneObject::Create(name);
    object->SetParent(parent, false);
    return object;
}

Model* Add(SceneObject* parent, Mesh* shape, const char* shader, const Vector3& position, float size) {
    SceneObject* object = Make(parent, "Model");
    object->GetTransform().SetPosition(position);
    object->GetTransform().SetLocalScale({size, size, size});
    auto* model = object->AddComponent<Model>();
    model->Shape = shape;
    // Each call makes a new material, so the forty spheres share a mesh and a shader but no
    // material.
    model->SetSharedMaterial(new Material(Shader::Find(shader)));
    return model;
}

// What the graphics device has to draw for a town: sky, ground, forty spheres with the characters' shader, and in front of them a third of
// the panel pieces.
struct TownScene {
    // The order of these members matters: Town is created before the two cameras, whose objects
    // are made as its children.
    RenderTexture* Target = new RenderTexture(1334, 750, 24);
    SceneObject* Town = SceneObject::Create("Town");
    Camera* Scene = Make(Town, "Camera")->AddComponent<Camera>();
    Camera* Front = Make(Town, "Panels")->AddComponent<Camera>();
    Panels InFront;

    TownScene() {
        Scene->SetTarget(Target);
        Scene->GetTransform().SetPosition({0, 4, -10});
        Scene->GetTransform().SetEulerAngles({20, 0, 0});
        Scene->GetSceneObject().AddComponent<SkyBox>()->SetMaterial(new Material(Shader::Find("Sky/Gradient")));
        Make(Town, "Sun")->AddComponent<Light>();
        Add(Town, Mesh::Plane(), "Model/Lit", {0, 0, 0}, 10);
        // Eight columns by five rows: sphere 39 has x = 7 * 2 - 7 = 7 and, as 39 / 8 is cut to 4,
        // z = 12.
        for (int i = 0; i < 40; ++i)
            Add(Town, Mesh::Sphere(), "WenkGame/Character/Standard_Toon_light", {i % 8 * 2.0f - 7, 1, i / 8 * 3.0f}, 1.5f);

        Front->SetTarget(Target);
        // Both cameras draw into the same target. Clearing only the depth keeps the town's colours
        // and still lets the panels appear in front of it.
        Front->SetClearing(ClearMode::DepthOnly);
        // Bit 5 matches the layer that the panels' list is given below. The two have to change
        // together, or this camera won't see the panels.
        Front->SetCullingMask(1u << 5);
        Front->SetOrthographic(true);
        Front->SetOrthographicSize(25);
        // The middle of the panels, which reach from 0 to about 50 in x and to about 40 in y.
        Front->GetTransform().SetPosition({25, 20, -10});
        InFront.List.Layer = 5;
        // Leaves 667 of the 2,000 pieces visible.
        for (int i = 0; i < PieceCount; ++i)
            InFront.Pieces[i].SetVisible(i % 3 == 0);
    }
    // The target goes last, since the cameras in the town draw into it.
    ~TownScene() {
        DestroyNow(Town);
        DestroyNow(Target);
    }
};

void Town(benchmark::State& state) {
    MainLoop::Start();
    TownScene town;
    Texture2D pixel(1, 1);
    // ReadPixels reads from the active target, so the town's texture must be active during the
    // loop. It is released afterwards, before the destructor of `town` destroys it.
    RenderTexture::SetActive(town.Target);
    for (auto _ : state) {
        // The town comes first, because the panels are drawn over its colours.
        town.Scene->Render();
        town.Front->Render();
        pixel.ReadPixels({0, 0, 1, 1}, 0, 0);  // waits until all is drawn
    }
    RenderTexture::SetActive(nullptr);
}

const Whole s_Town("A picture of a town with panels, 1334 x 750", 16.6, Town);

}  // namespace
