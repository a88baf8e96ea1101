#pragma once

#include "engine/draw/Brush.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Mesh.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Texture2D.h"
#include "engine/object/SceneObject.h"

#include <gmock/gmock.h>

#include <functional>

// The plainest renderer: a mesh at its object's place.
class Shape : public Renderer {
public:
    Use<Mesh> Drawn = Mesh::Quad();

    Bounds WorldBounds() const override { return Drawn->GetBounds().Transformed(GetTransform().LocalToWorld()); }

protected:
    void Draw(Brush& brush) override { brush.DrawMesh(*Drawn, GetTransform().LocalToWorld()); }

private:
    static const Class<Shape> s_Class;
};

// Base of tests that draw plain shapes into a small render texture and read its pixels.
class DrawTest : public testing::Test {
protected:
    DrawTest();

    // Adds a square of size 1 that faces the cameras which AddCamera makes.
    static Shape* AddSquare(const Vector3& position, const Color& color, int queue = 2000, int layer = 0);
    static Material* MakeMaterial(const char* shader, const Color& color, int queue = -1);
    // Adds a camera at z = -10 that looks along z, shows 4 units in height, and clears to black.
    static Camera* AddCamera(RenderTexture* target);
    static RenderTexture* MakeTarget(int size = 16) { return new RenderTexture(size, size, 24); }

    // Returns a copy of the target's present pixels.
    static Texture2D* Read(RenderTexture* target);
    static Color32 PixelAt(RenderTexture* target, int x, int y) { return Read(target)->GetPixel(x, y); }
};

void PrintTo(const Color32& color, std::ostream* out);
