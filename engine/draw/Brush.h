#pragma once

#include "engine/draw/Vertex.h"
#include "engine/math/Matrix.h"

#include <cstdint>
#include <span>

class Camera;
class Material;
class Mesh;
class Texture;

// What a renderer draws with while a camera looks at it. Materials, overrides and sorting are those of the renderer.
class Brush {
public:
    const Camera& GetCamera() const { return m_Camera; }

    // Draws each part of the mesh with the material at the same place in the renderer's list; further materials draw the last
    // part again. `bones` has the place of each of the mesh's bones, in the space from which `placement` leads to the world.
    void DrawMesh(const Mesh& mesh, const Matrix& placement, std::span<const Matrix> bones = {});

    // Triangles made for this picture, three indices each; copied before the call returns. In world space unless a
    // placement is given. The texture stands in for the material's main one.
    void DrawTriangles(std::span<const Vertex> vertices, std::span<const std::uint16_t> triangles, const Matrix& placement = {},
                       Texture* mainTexture = nullptr, int materialPlace = 0);

private:
    friend class CameraRender;

    Brush(const Camera& camera, class CameraRender& render) : m_Camera(camera), m_Render(render) {}

    const Camera& m_Camera;
    CameraRender& m_Render;
};
