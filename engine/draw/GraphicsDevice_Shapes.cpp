/*
 * Builds and refills the vertex and index buffers for meshes, draw lists and single passes. A mesh
 * or draw list keeps a number that stands for its Shape in m_Shapes, with 0 for none, and ShapeOf
 * creates or updates that Shape when asked for it. Stream and PictureGrid each use one shared
 * Shape instead. m_VertexArray mirrors the vertex array that is bound in OpenGL, so binding has to
 * go through Bind.
 */
#include "engine/draw/GraphicsDevice.h"

#include <GLES3/gl3.h>

#include <cstddef>
#include <cstring>

// Freed numbers are used again before the list grows. Since 0 means none, m_Shapes must already
// have an entry at index 0, or the first owner would get a number that reads as none.
GraphicsDevice::Shape& GraphicsDevice::NewShape(std::uint32_t& number) {
    if (!number) {
        if (m_FreeShapes.empty()) {
            number = static_cast<std::uint32_t>(m_Shapes.size());
            m_Shapes.emplace_back();
        } else {
            number = m_FreeShapes.back();
            m_FreeShapes.pop_back();
        }
        // Each Shape has its own allocation, so references to it stay good when m_Shapes grows.
        m_Shapes[number] = std::make_unique<Shape>();
    }
    return *m_Shapes[number];
}

// Mesh calls this from its destructor. If there is no device, only the number is cleared.
void GraphicsDevice::ForgetShape(std::uint32_t& number) {
    if (number && s_Device) {
        s_Device->DeleteShape(*s_Device->m_Shapes[number]);
        // The entry stays as an empty slot, so that the numbers of other owners keep their
        // meaning.
        s_Device->m_Shapes[number].reset();
        s_Device->m_FreeShapes.push_back(number);
    }
    number = 0;
}

void GraphicsDevice::DeleteShape(Shape& shape) {
    // OpenGL goes back to vertex array 0 when the bound one is deleted. Without the same step
    // here, a new array that gets the same name would look bound already, and Bind would skip it.
    if (m_VertexArray == shape.VertexArray)
        m_VertexArray = 0;
    glDeleteVertexArrays(1, &shape.VertexArray);
    const GLuint buffers[] = {shape.Vertices, shape.Indices};
    glDeleteBuffers(2, buffers);
}

void GraphicsDevice::Bind(const Shape& shape) {
    if (m_VertexArray != shape.VertexArray) {
        glBindVertexArray(shape.VertexArray);
        m_VertexArray = shape.VertexArray;
    }
}

void GraphicsDevice::MakeBuffers(Shape& shape) {
    glGenVertexArrays(1, &shape.VertexArray);
    glGenBuffers(1, &shape.Vertices);
    glGenBuffers(1, &shape.Indices);
    // The index buffer binding is stored in the vertex array, so the array must be bound first.
    // The vertex buffer must be bound before attributes are set, because glVertexAttribPointer
    // records the buffer bound at that moment.
    Bind(shape);
    glBindBuffer(GL_ARRAY_BUFFER, shape.Vertices);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, shape.Indices);
}

namespace {

constexpr GLuint BonesPlace = 6;  // the one attribute that shaders read as whole numbers

void PointTo(GLuint attribute, int count, GLenum type, bool normalized, int stride, std::size_t offset) {
    glEnableVertexAttribArray(attribute);
    glVertexAttribPointer(attribute, count, type, normalized, stride, reinterpret_cast<const void*>(offset));
}

}  // namespace

// For shapes filled with whole Vertex values. The attributes are set once and stay right when the
// buffers get new contents, since they refer to the buffer and not to its data.
void GraphicsDevice::LayOutVertices(Shape& shape) {
    MakeBuffers(shape);
    constexpr int stride = sizeof(Vertex);
    PointTo(0, 3, GL_FLOAT, false, stride, offsetof(Vertex, Position));
    // Normalized: a byte of 255 reaches the shader as 1.
    PointTo(1, 4, GL_UNSIGNED_BYTE, true, stride, offsetof(Vertex, Color));
    PointTo(2, 4, GL_FLOAT, false, stride, offsetof(Vertex, Uv));
    PointTo(3, 4, GL_FLOAT, false, stride, offsetof(Vertex, Uv) + 2 * sizeof(Vector2));
    PointTo(4, 3, GL_FLOAT, false, stride, offsetof(Vertex, Normal));
    PointTo(5, 4, GL_FLOAT, false, stride, offsetof(Vertex, Tangent));
}

const GraphicsDevice::Shape& GraphicsDevice::ShapeOf(const Mesh& mesh) {
    // Has to be read before NewShape, which fills the number in.
    const bool isNew = !mesh.m_DeviceNumber;
    Shape& shape = NewShape(mesh.m_DeviceNumber);
    if (!mesh.m_IsStale && !isNew)
        return shape;
    // A stale mesh is built anew under the same number. The old vertex array would keep attributes
    // switched on that the mesh may no longer have, and the old PartStarts would stay in front of
    // the new ones.
    if (!isNew)
        DeleteShape(shape);
    shape = {};
    MakeBuffers(shape);
    FillVertices(mesh);
    FillTriangles(shape, mesh);
    mesh.m_IsStale = false;
    return shape;
}

namespace {

// Something that each vertex of a mesh has.
struct Attribute {
    GLuint Place;
    int Count;
    GLenum Type;
    const void* From;
    int Bytes;
    int Stride;
};

// Sends the attributes to the device interleaved: one vertex after the other, each with all its attributes.
void SendVertices(std::span<const Attribute> attributes, std::size_t vertexCount) {
    // With positions (12 bytes), texture coordinates (16) and normals (12), the stride is 40 and
    // the offsets are 0, 12 and 28. The texture coordinates of vertex 2 then land at byte 2 * 40 +
    // 12 = 92.
    int stride = 0;
    for (const Attribute& attribute : attributes)
        stride += attribute.Bytes;
    std::vector<char> bytes(vertexCount * stride);
    int offset = 0;
    for (const Attribute& attribute : attributes) {
        for (std::size_t i = 0; i < vertexCount; ++i)
            std::memcpy(&bytes[i * stride + offset], static_cast<const char*>(attribute.From) + i * attribute.Stride, attribute.Bytes);
        if (attribute.Place == BonesPlace) {
            glEnableVertexAttribArray(BonesPlace);
            glVertexAttribIPointer(BonesPlace, 4, GL_UNSIGNED_BYTE, stride, reinterpret_cast<const void*>(std::size_t(offset)));
        } else {
            PointTo(attribute.Place, attribute.Count, attribute.Type, attribute.Type != GL_FLOAT, stride, offset);
        }
        offset += attribute.Bytes;
    }
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(bytes.size()), bytes.data(), GL_STATIC_DRAW);
}

}  // namespace

// Sends only the attributes that the mesh has.
void GraphicsDevice::FillVertices(const Mesh& mesh) {
    // Points into the lists of the mesh and into uvPairs, so none of them may change before
    // SendVertices has copied them. Each list that isn't empty must be as long as m_Vertices,
    // which Mesh sees to in FitAttributes.
    std::vector<Attribute> attributes;
    const auto add = [&](GLuint place, int count, GLenum type, const auto& values, int bytes) {
        if (!values.empty())
            attributes.push_back({place, count, type, values.data(), bytes, static_cast<int>(sizeof values[0])});
    };
    std::vector<Vector4> uvPairs;
    // Both pairs travel in one attribute of four floats. Without a first pair nothing is sent,
    // even if there is a second; without a second, zeros take its place.
    for (std::size_t i = 0; i < mesh.m_Vertices.size() && !mesh.m_Uv[0].empty(); ++i) {
        const Vector2 second = mesh.m_Uv[1].empty() ? Vector2{} : mesh.m_Uv[1][i];
        uvPairs.push_back({mesh.m_Uv[0][i].x, mesh.m_Uv[0][i].y, second.x, second.y});
    }
    add(0, 3, GL_FLOAT, mesh.m_Vertices, 12);
    add(1, 4, GL_UNSIGNED_BYTE, mesh.m_Colors, 4);
    add(2, 4, GL_FLOAT, uvPairs, 16);
    add(4, 3, GL_FLOAT, mesh.m_Normals, 12);
    add(5, 4, GL_FLOAT, mesh.m_Tangents, 16);
    if (!mesh.m_BoneWeights.empty()) {
        attributes.push_back({BonesPlace, 4, GL_UNSIGNED_INT, &mesh.m_BoneWeights[0].Bone, 4, sizeof(BoneWeight)});
        attributes.push_back({7, 4, GL_FLOAT, &mesh.m_BoneWeights[0].Weight, 16, sizeof(BoneWeight)});
    }
    SendVertices(attributes, mesh.m_Vertices.size());
}

void GraphicsDevice::FillTriangles(Shape& shape, const Mesh& mesh) {
    // 0x10000 is 65536: with that many vertices, the highest index is 65535, which still fits in
    // 16 bits.
    shape.ShortIndices = mesh.m_Vertices.size() <= 0x10000;
    std::vector<std::uint32_t> all;
    for (const auto& part : mesh.m_Parts) {
        // Starts are offsets in bytes. Parts of 6 and 3 indices start at 0 and 12 if short, at 0
        // and 24 if not.
        shape.PartStarts.push_back(static_cast<std::uint32_t>(all.size() * (shape.ShortIndices ? 2 : 4)));
        all.insert(all.end(), part.begin(), part.end());
    }
    if (shape.ShortIndices) {
        const std::vector<std::uint16_t> narrow(all.begin(), all.end());
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(narrow.size() * 2), narrow.data(), GL_STATIC_DRAW);
    } else {
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(all.size() * 4), all.data(), GL_STATIC_DRAW);
    }
}

const GraphicsDevice::Shape& GraphicsDevice::ShapeOf(DrawList& list) {
    const bool isNew = !list.m_DeviceNumber;
    Shape& shape = NewShape(list.m_DeviceNumber);
    if (isNew)
        LayOutVertices(shape);
    const std::size_t vertexBytes = list.m_Vertices.size() * sizeof(Vertex), indexBytes = list.m_Triangles.size() * 4;

    if (vertexBytes > shape.VertexBytes) {
        // Some room, since canvases grow element by element.
        shape.VertexBytes = vertexBytes + vertexBytes / 2;
        glBindBuffer(GL_ARRAY_BUFFER, shape.Vertices);
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(shape.VertexBytes), nullptr, GL_DYNAMIC_DRAW);
        // The new store has no contents yet, so the whole list has to be sent, not just the range
        // that changed.
        list.m_StaleFrom = 0;
        list.m_StaleTo = static_cast<std::uint32_t>(list.m_Vertices.size());
    }
    if (list.m_StaleFrom < list.m_StaleTo) {
        glBindBuffer(GL_ARRAY_BUFFER, shape.Vertices);
        glBufferSubData(GL_ARRAY_BUFFER, static_cast<GLintptr>(list.m_StaleFrom * sizeof(Vertex)),
                        static_cast<GLsizeiptr>((list.m_StaleTo - list.m_StaleFrom) * sizeof(Vertex)), &list.m_Vertices[list.m_StaleFrom]);
        SentBytes += (list.m_StaleTo - list.m_StaleFrom) * sizeof(Vertex);
    }
    list.m_StaleFrom = list.m_StaleTo = 0;
    if (list.m_TrianglesAreStale) {
        list.m_TrianglesAreStale = false;
        // The index buffer binding belongs to the bound vertex array. Without this, the indices
        // would go into the buffer of whichever shape was bound last.
        Bind(shape);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indexBytes), list.m_Triangles.data(), GL_DYNAMIC_DRAW);
        SentBytes += indexBytes;
    }
    return shape;
}

// One Shape serves all calls, and each call replaces its contents, so draw the result before
// streaming again.
const GraphicsDevice::Shape& GraphicsDevice::Stream(std::span<const Vertex> vertices, std::span<const std::uint32_t> indices) {
    if (!m_Stream.VertexArray)
        LayOutVertices(m_Stream);
    Bind(m_Stream);
    glBindBuffer(GL_ARRAY_BUFFER, m_Stream.Vertices);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(vertices.size_bytes()), vertices.data(), GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size_bytes()), indices.data(), GL_STREAM_DRAW);
    SentBytes += vertices.size_bytes() + indices.size_bytes();
    return m_Stream;
}

const GraphicsDevice::Shape& GraphicsDevice::PictureGrid() {
    constexpr int Size = GridSize;
    // Built at the first call and kept, as its contents don't depend on anything that changes.
    if (!m_Grid.VertexArray) {
        LayOutVertices(m_Grid);
        std::vector<Vertex> corners;
        std::vector<std::uint32_t> indices;
        for (std::uint32_t y = 0; y <= Size; ++y)
            for (std::uint32_t x = 0; x <= Size; ++x) {
                Vertex& corner = corners.emplace_back();
                corner.Position = {static_cast<float>(x) / Size, static_cast<float>(y) / Size};
                // Corners are numbered row by row, Size + 1 to a row. If Size were 2, the cell at
                // x = 1, y = 0 would have first = 1 and above = 4, which gives the triangles 1, 4,
                // 5 and 5, 2, 1. Corners on the right and top edges start no cell.
                const std::uint32_t first = y * (Size + 1) + x, above = first + Size + 1;
                if (x < Size && y < Size)
                    indices.insert(indices.end(), {first, above, above + 1, above + 1, first + 1, first});
            }
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(corners.size() * sizeof(Vertex)), corners.data(), GL_STATIC_DRAW);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * 4), indices.data(), GL_STATIC_DRAW);
    }
    return m_Grid;
}
