#pragma once

#include "engine/draw/Vertex.h"
#include "engine/math/Matrix.h"

#include <cstdint>
#include <span>

class Camera;
class Material;
class Mesh;
class Texture;

// With this, Renderer::Draw adds a renderer to the picture of a camera. Materials, overrides and sorting are those of the renderer.
class Brush {
public:
    const Camera& GetCamera() const { return m_Camera; }

    // Draws each part of the mesh with the material at the same place in the renderer's list. Parts without a material aren't
    // drawn; further materials draw the last part again. For a skinned mesh, `bones` has a matrix for each bone, which moves
    // vertices from their place at rest to where the bone takes them. `placement` then leads to the world.
    void DrawMesh(const Mesh& mesh, const Matrix& placement, std::span<const Matrix> bones = {});

    // Draws triangles, with three indices each, in world space unless a placement is given. Copies vertices and indices before it
    // returns. `mainTexture` replaces the material's main texture; null: the material's own.
    void DrawTriangles(std::span<const Vertex> vertices, std::span<const std::uint16_t> triangles, const Matrix& placement = {},
                       Texture* mainTexture = nullptr, int materialPlace = 0);

private:
    friend class CameraRender;

    Brush(const Camera& camera, class CameraRender& render) : m_Camera(camera), m_Render(render) {}

    const Camera& m_Camera;
    CameraRender& m_Render;
};
