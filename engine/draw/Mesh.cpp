#include "engine/draw/Mesh.h"

#include "engine/base/Errors.h"
#include "engine/draw/GraphicsDevice.h"
#include "engine/math/Math.h"
#include "engine/object/BuiltIn.h"
#include "engine/object/Class.h"

#include <algorithm>
#include <cmath>
#include <span>

namespace {

void CheckIndices(std::span<const std::uint32_t> triangles, std::size_t vertices) {
    if (triangles.size() % 3 != 0)
        throw RangeError("Triangles have three corners each; " + std::to_string(triangles.size()) + " indices don't.");
    for (const std::uint32_t index : triangles)
        if (index >= vertices)
            throw RangeError("There is no vertex " + std::to_string(index) + "; the mesh has " + std::to_string(vertices) + ".");
}

// Removes triangles with a corner that is no longer there.
void DropBeyond(std::vector<std::uint32_t>& triangles, std::size_t vertices) {
    std::size_t kept = 0;
    for (std::size_t i = 0; i < triangles.size(); i += 3)
        if (triangles[i] < vertices && triangles[i + 1] < vertices && triangles[i + 2] < vertices) {
            std::copy_n(&triangles[i], 3, &triangles[kept]);
            kept += 3;
        }
    triangles.resize(kept);
}

template <class T> void Fit(std::vector<T>& attribute, std::size_t vertices, const T& zero) {
    if (!attribute.empty())
        attribute.resize(vertices, zero);
}

Mesh* Finish(Mesh* mesh, const char* name) {
    mesh->RecalculateBounds();
    mesh->SetName(name);
    return mesh;
}

// Returns a sphere of diameter 1 or, with a wall between its lower and upper half, a capsule.
Mesh* Round(float wallHeight) {
    constexpr int Rings = 16, Sectors = 24;
    std::vector<Vector3> vertices, normals;
    std::vector<Vector2> uv;
    std::vector<int> triangles;
    // With a wall, the ring in the middle is there twice.
    const int rows = wallHeight > 0 ? Rings + 2 : Rings + 1;
    for (int row = 0; row < rows; ++row) {
        const bool isUpper = row > Rings / 2;
        const int ring = isUpper ? row - (rows - 1 - Rings) : row;
        const float pitch = (static_cast<float>(ring) / Rings - 0.5f) * Math::Pi;
        const float rise = isUpper ? wallHeight / 2 : wallHeight / -2;
        for (int sector = 0; sector <= Sectors; ++sector) {
            const float u = static_cast<float>(sector) / Sectors, yaw = u * 2 * Math::Pi;
            const Vector3 out{std::cos(pitch) * std::sin(yaw), std::sin(pitch), -std::cos(pitch) * std::cos(yaw)};
            vertices.push_back(out * 0.5f + Vector3{0, rise, 0});
            normals.push_back(out);
            uv.push_back({u, static_cast<float>(row) / static_cast<float>(rows - 1)});
        }
    }
    for (int row = 0; row < rows - 1; ++row)
        for (int sector = 0; sector < Sectors; ++sector) {
            const int first = row * (Sectors + 1) + sector, above = first + Sectors + 1;
            for (const int index : {first, above, above + 1, above + 1, first + 1, first})
                triangles.push_back(index);
        }
    auto* mesh = new Mesh;
    mesh->SetVertices(std::move(vertices));
    mesh->SetNormals(std::move(normals));
    mesh->SetUv(0, std::move(uv));
    mesh->SetTriangles(triangles);
    return mesh;
}

}  // namespace

Mesh::~Mesh() { GraphicsDevice::ForgetShape(m_DeviceNumber); }

void Mesh::SetVertices(std::vector<Vector3> vertices) {
    const std::size_t count = vertices.size();
    if (count < m_Vertices.size())
        for (auto& part : m_Parts)
            DropBeyond(part, count);
    m_Vertices = std::move(vertices);
    FitAttributes();
}

void Mesh::FitAttributes() {
    const std::size_t count = m_Vertices.size();
    Fit(m_Normals, count, {});
    Fit(m_Tangents, count, {});
    Fit(m_Colors, count, {0, 0, 0, 0});
    for (auto& pair : m_Uv)
        Fit(pair, count, {});
    Fit(m_BoneWeights, count, {});
    ++m_EditCount;
    m_IsStale = true;
}

void Mesh::SetNormals(std::vector<Vector3> normals) {
    m_Normals = std::move(normals);
    FitAttributes();
}

void Mesh::SetTangents(std::vector<Vector4> tangents) {
    m_Tangents = std::move(tangents);
    FitAttributes();
}

void Mesh::SetColors(std::vector<Color32> colors) {
    m_Colors = std::move(colors);
    FitAttributes();
}

void Mesh::SetUv(int pair, std::vector<Vector2> coordinates) {
    m_Uv.at(pair) = std::move(coordinates);
    FitAttributes();
}

void Mesh::SetBoneWeights(std::vector<BoneWeight> weights) {
    m_BoneWeights = std::move(weights);
    FitAttributes();
}

std::vector<int> Mesh::Triangles() const {
    std::vector<int> all;
    for (const auto& part : m_Parts)
        all.insert(all.end(), part.begin(), part.end());
    return all;
}

void Mesh::SetTriangles(const std::vector<int>& triangles) {
    std::vector<std::uint32_t> indices(triangles.begin(), triangles.end());  // a negative one becomes too large
    CheckIndices(indices, m_Vertices.size());
    m_Parts.resize(1);
    m_Parts[0] = std::move(indices);
    m_IsStale = true;
}

void Mesh::SetPartCount(int count) {
    if (count < 1 || count > 256)
        throw RangeError("A mesh can't have " + std::to_string(count) + " parts.");
    m_Parts.resize(count);
    m_IsStale = true;
}

void Mesh::RecalculateNormals() {
    m_Normals.assign(m_Vertices.size(), {});
    for (const auto& part : m_Parts)
        for (std::size_t i = 0; i < part.size(); i += 3) {
            const Vector3 &a = m_Vertices[part[i]], &b = m_Vertices[part[i + 1]], &c = m_Vertices[part[i + 2]];
            // Not of length 1: larger triangles count for more.
            const Vector3 normal = Cross(b - a, c - a);
            for (int corner = 0; corner < 3; ++corner)
                m_Normals[part[i + corner]] += normal;
        }
    for (Vector3& normal : m_Normals) {
        const float length = normal.Length();
        normal = length > 0 ? normal / length : Vector3{0, 1, 0};
    }
    m_IsStale = true;
}

void Mesh::RecalculateBounds() {
    if (m_Vertices.empty()) {
        m_Bounds = {};
        return;
    }
    Vector3 low = m_Vertices.front(), high = low;
    for (const Vector3& v : m_Vertices) {
        low = {std::fmin(low.x, v.x), std::fmin(low.y, v.y), std::fmin(low.z, v.z)};
        high = {std::fmax(high.x, v.x), std::fmax(high.y, v.y), std::fmax(high.z, v.z)};
    }
    m_Bounds = Bounds::FromCorners(low, high);
}

void Mesh::Clear() {
    m_Vertices.clear();
    m_Normals.clear();
    m_Tangents.clear();
    m_Colors.clear();
    for (auto& pair : m_Uv)
        pair.clear();
    m_BoneWeights.clear();
    m_Parts.assign(1, {});
    m_Bounds = {};
    ++m_EditCount;
    m_IsStale = true;
}

Mesh* Mesh::Quad() {
    static BuiltIn<Mesh> mesh([] {
        auto* quad = new Mesh;
        quad->SetVertices({{-0.5f, -0.5f, 0}, {-0.5f, 0.5f, 0}, {0.5f, 0.5f, 0}, {0.5f, -0.5f, 0}});
        quad->SetNormals(std::vector<Vector3>(4, {0, 0, -1}));
        quad->SetTangents(std::vector<Vector4>(4, {1, 0, 0, -1}));
        quad->SetUv(0, {{0, 0}, {0, 1}, {1, 1}, {1, 0}});
        quad->SetTriangles({0, 1, 2, 2, 3, 0});
        return Finish(quad, "Quad");
    });
    return mesh.Get();
}

Mesh* Mesh::Cube() {
    static BuiltIn<Mesh> mesh([] {
        std::vector<Vector3> vertices, normals;
        std::vector<Vector2> uv;
        std::vector<int> triangles;
        for (const Vector3& out :
             {Vector3{0, 0, -1}, Vector3{0, 0, 1}, Vector3{-1, 0, 0}, Vector3{1, 0, 0}, Vector3{0, 1, 0}, Vector3{0, -1, 0}}) {
            // The directions up and right on this side of the cube, seen from outside.
            const Vector3 up = out.y != 0 ? Vector3{0, 0, out.y} : Vector3{0, 1, 0};
            const Vector3 right = Cross(up, -out);
            const int first = static_cast<int>(vertices.size());
            for (const Vector2& corner : {Vector2{0, 0}, Vector2{0, 1}, Vector2{1, 1}, Vector2{1, 0}}) {
                vertices.push_back(out * 0.5f + right * (corner.x - 0.5f) + up * (corner.y - 0.5f));
                normals.push_back(out);
                uv.push_back(corner);
            }
            for (const int index : {0, 1, 2, 2, 3, 0})
                triangles.push_back(first + index);
        }
        auto* cube = new Mesh;
        cube->SetVertices(std::move(vertices));
        cube->SetNormals(std::move(normals));
        cube->SetUv(0, std::move(uv));
        cube->SetTriangles(triangles);
        return Finish(cube, "Cube");
    });
    return mesh.Get();
}

Mesh* Mesh::Sphere() {
    static BuiltIn<Mesh> mesh([] { return Finish(Round(0), "Sphere"); });
    return mesh.Get();
}

Mesh* Mesh::Capsule() {
    static BuiltIn<Mesh> mesh([] { return Finish(Round(1), "Capsule"); });
    return mesh.Get();
}

Mesh* Mesh::Plane() {
    static BuiltIn<Mesh> mesh([] {
        auto* plane = new Mesh;
        plane->SetVertices({{-5, 0, -5}, {-5, 0, 5}, {5, 0, 5}, {5, 0, -5}});
        plane->SetNormals(std::vector<Vector3>(4, {0, 1, 0}));
        plane->SetUv(0, {{0, 0}, {0, 1}, {1, 1}, {1, 0}});
        plane->SetTriangles({0, 1, 2, 2, 3, 0});
        return Finish(plane, "Plane");
    });
    return mesh.Get();
}

void Mesh::TakeStored() {
    const std::size_t count = m_Vertices.size();
    for (const auto& part : m_Parts)
        CheckIndices(part, count);
    if (m_Parts.empty())
        m_Parts.resize(1);
    m_Colors.assign(m_StoredColors.begin(), m_StoredColors.end());
    m_BoneWeights.resize(m_StoredBones.size() / 4);
    for (std::size_t i = 0; i < m_BoneWeights.size() * 4; ++i) {
        m_BoneWeights[i / 4].Bone[i % 4] = static_cast<std::uint8_t>(Math::Clamp(m_StoredBones[i], 0, 255));
        m_BoneWeights[i / 4].Weight[i % 4] = i < m_StoredWeights.size() ? m_StoredWeights[i] : 0;
    }
    m_BindPoses.resize(m_StoredPoses.size() / 16);
    for (std::size_t i = 0; i < m_BindPoses.size() * 16; ++i)
        m_BindPoses[i / 16].m[i % 16] = m_StoredPoses[i];
    m_Uv[0] = std::move(m_StoredUv);
    m_Uv[1] = std::move(m_StoredUv2);
    m_StoredColors = {};
    m_StoredBones = {};
    m_StoredWeights = m_StoredPoses = {};
    FitAttributes();
    if (m_Normals.empty())
        RecalculateNormals();
    RecalculateBounds();
}

const Class<Mesh> Mesh::s_Class("Mesh", [](Builder<Mesh>& c) {
    c.Base<Asset>();
    // The places of the corners, in the space of the object that shows the mesh.
    c.Field("Vertices", &Mesh::m_Vertices, &Mesh::SetVertices);
    c.Field("Normals", &Mesh::m_Normals, &Mesh::SetNormals);  // if a file has none, they are computed from the triangles
    c.Saved("Tangents", &Mesh::m_Tangents);                   // one for each vertex, for shaders with normal maps
    c.Saved("Colors", &Mesh::m_StoredColors);                 // one for each vertex
    c.Saved("Uv", &Mesh::m_StoredUv);                         // texture coordinates, one pair for each vertex
    c.Saved("Uv2", &Mesh::m_StoredUv2);                       // a second pair for each vertex; shaders for models don't read it
    // Three numbers for each triangle: places in Vertices, from 0. Content has a list for each part, scripts get a single list for
    // all parts. Setting it makes a single part.
    c.Field("Triangles", &Mesh::m_Parts, &Mesh::Triangles, &Mesh::SetTriangles);
    c.Saved("BoneIndices", &Mesh::m_StoredBones);  // four for each vertex: places in the Bones of the SkinnedMeshRenderer, from 0
    c.Saved("BoneWeights", &Mesh::m_StoredWeights);  // how much each vertex follows each of its four bones
    // For each bone, the matrix from the mesh's space to the space of the bone at rest: sixteen numbers, column by column.
    c.Saved("BindPoses", &Mesh::m_StoredPoses);
    c.AfterRead<&Mesh::TakeStored>();
    c.New<>();
    // The box around the mesh. A MeshRenderer whose box is out of view isn't drawn. For a mesh that follows bones, it has no effect.
    c.Property("Bounds", &Mesh::GetBounds, &Mesh::SetBounds);
    c.Property("VertexCount", &Mesh::VertexCount);
    c.Property("PartCount", &Mesh::PartCount, &Mesh::SetPartCount);  // 1 to 256
    c.Function("RecalculateNormals", &Mesh::RecalculateNormals);
    c.Function("RecalculateBounds", &Mesh::RecalculateBounds);  // makes Bounds fit again after a change of Vertices
    c.Function("Clear", &Mesh::Clear);
});
