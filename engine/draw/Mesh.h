#pragma once

#include "engine/math/Bounds.h"
#include "engine/math/Color32.h"
#include "engine/math/Matrix.h"
#include "engine/object/Asset.h"

#include <array>
#include <cstdint>
#include <vector>

template <class T> class Class;

// The bones that a vertex follows, up to four, and how much it follows each of them.
struct BoneWeight {
    std::array<std::uint8_t, 4> Bone{};
    std::array<float, 4> Weight{1, 0, 0, 0};
};

// The shape of a thing: corners and triangles, in parts that may each have a material of their own. Shared by everything
// that shows it, so an edit shows everywhere. Triangles go clockwise when seen from the front.
//
// Normals, tangents, colors and texture coordinates are lists with a value for each vertex. A shorter list is filled up
// with zeros, a longer one cut, and an empty one stays empty. Setting a triangle with the number of a vertex that doesn't
// exist throws RangeError. Setting fewer vertices removes the triangles that lose a corner.
class Mesh : public Asset {
public:
    Mesh() = default;
    ~Mesh() override;

    int VertexCount() const { return static_cast<int>(m_Vertices.size()); }
    const std::vector<Vector3>& Vertices() const { return m_Vertices; }
    const std::vector<Vector3>& Normals() const { return m_Normals; }
    const std::vector<Vector4>& Tangents() const { return m_Tangents; }
    const std::vector<Color32>& Colors() const { return m_Colors; }
    const std::vector<Vector2>& Uv(int pair = 0) const { return m_Uv[pair]; }  // 0 to 3
    void SetVertices(std::vector<Vector3> vertices);
    void SetNormals(std::vector<Vector3> normals);
    void SetTangents(std::vector<Vector4> tangents);
    void SetColors(std::vector<Color32> colors);
    void SetUv(int pair, std::vector<Vector2> coordinates);

    // All parts together, three indices a triangle. Setting them makes one part.
    std::vector<int> Triangles() const;
    void SetTriangles(const std::vector<int>& triangles);
    int PartCount() const { return static_cast<int>(m_Parts.size()); }
    void SetPartCount(int count);
    const std::vector<std::uint32_t>& PartTriangles(int part) const { return m_Parts.at(part); }

    // For meshes that follow bones: the weights of each vertex and, for each bone, the matrix from the mesh's space to
    // that of the bone at rest.
    const std::vector<BoneWeight>& BoneWeights() const { return m_BoneWeights; }
    void SetBoneWeights(std::vector<BoneWeight> weights);
    const std::vector<Matrix>& BindPoses() const { return m_BindPoses; }
    void SetBindPoses(std::vector<Matrix> poses) { m_BindPoses = std::move(poses); }

    const Bounds& GetBounds() const { return m_Bounds; }
    void SetBounds(const Bounds& bounds) { m_Bounds = bounds; }
    void RecalculateNormals();  // smooth where triangles share a vertex
    void RecalculateBounds();
    void Clear();
    // Rises with every change of vertices or weights, for code that caches something made of them.
    int EditCount() const { return m_EditCount; }

    static Mesh* Cube();    // of size 1 around the origin
    static Mesh* Quad();    // of size 1 in the x-y plane, seen from -z
    static Mesh* Sphere();  // of diameter 1
    static Mesh* Capsule();  // of diameter 1 and height 2, upright
    static Mesh* Plane();   // 10 x 10 in the x-z plane, seen from above

private:
    friend class GraphicsDevice;

    static const Class<Mesh> s_Class;

    void FitAttributes();

    std::vector<Vector3> m_Vertices, m_Normals;
    std::vector<Vector4> m_Tangents;
    std::vector<Color32> m_Colors;
    std::array<std::vector<Vector2>, 4> m_Uv;
    std::vector<std::vector<std::uint32_t>> m_Parts{1};
    std::vector<BoneWeight> m_BoneWeights;
    std::vector<Matrix> m_BindPoses;
    Bounds m_Bounds;
    int m_EditCount = 0;

    mutable std::uint32_t m_DeviceNumber = 0;  // of its shape on the device
    mutable bool m_IsStale = true;

    // What content files hold in another form, until TakeStored converts it.
    void TakeStored();
    std::vector<Color> m_StoredColors;
    std::vector<Vector2> m_StoredUv, m_StoredUv2;
    std::vector<int> m_StoredBones;
    std::vector<float> m_StoredWeights, m_StoredPoses;
};
