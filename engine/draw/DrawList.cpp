#include "engine/draw/DrawList.h"

#include "engine/draw/CameraRender.h"
#include "engine/draw/GraphicsDevice.h"

#include <algorithm>
#include <cstring>

namespace {

bool IsSame(const Matrix& a, const Matrix& b) { return std::memcmp(a.m, b.m, sizeof a.m) == 0; }

Color32 Times(Color32 color, const Color& tint) { return static_cast<Color>(color) * tint; }

}  // namespace

bool DrawLook::operator==(const DrawLook& other) const {
    return DrawnWith.IsSame(other.DrawnWith) && Shows.IsSame(other.Shows) && Clip == other.Clip && Stencil == other.Stencil;
}

// Pieces

void DrawPiece::MarkVertices() {
    if (m_VerticesAreStale)
        return;
    m_VerticesAreStale = true;
    if (m_List)
        m_List->m_StalePieces.push_back(this);
}

void DrawPiece::MarkOrder() {
    if (m_List)
        m_List->m_OrderIsStale = true;
}

void DrawPiece::SetGeometry(std::vector<Vertex> vertices, std::vector<std::uint16_t> triangles) {
    // Corners that don't exist are no corners: what comes from outside may not reach beyond its own vertices.
    for (const std::uint16_t index : triangles)
        if (index >= vertices.size()) {
            triangles.clear();
            break;
        }
    triangles.resize(triangles.size() / 3 * 3);
    if (vertices.size() != m_Vertices.size() || triangles != m_Triangles)
        MarkOrder();
    m_Vertices = std::move(vertices);
    m_Triangles = std::move(triangles);
    MarkVertices();
}

void DrawPiece::SetPlacement(const Matrix& toList) {
    if (IsSame(m_Placement, toList))
        return;
    m_Placement = toList;
    MarkVertices();
}

void DrawPiece::SetTint(const Color& tint) {
    if (std::memcmp(&m_Tint, &tint, sizeof tint) == 0)
        return;
    m_Tint = tint;
    MarkVertices();
}

void DrawPiece::SetLook(const DrawLook& look) {
    if (m_Look == look)
        return;
    m_Look = look;
    MarkOrder();
}

void DrawPiece::SetVisible(bool visible) {
    if (m_Visible == visible)
        return;
    m_Visible = visible;
    MarkOrder();
}

// The list

DrawList::DrawList() { CameraRender::Add(*this); }

DrawList::~DrawList() {
    SetPieces({});
    CameraRender::Remove(*this);
    GraphicsDevice::ForgetShape(m_DeviceNumber);
}

void DrawList::SetPieces(std::vector<DrawPiece*> lowestFirst) {
    for (DrawPiece* piece : m_Pieces)
        piece->m_List = nullptr;
    for (DrawPiece* piece : lowestFirst)
        piece->m_List = this;
    m_Pieces.swap(lowestFirst);
    for (DrawPiece* left : lowestFirst)
        if (!left->m_List)
            left->m_VerticesAreStale = true;
    m_StalePieces.clear();
    m_OrderIsStale = true;
}

void DrawList::SetOrderOfEquals(const std::vector<DrawList*>& lowestFirst) {
    for (DrawList* list : lowestFirst) {
        CameraRender::Remove(*list);
        CameraRender::Add(*list);
    }
}

int DrawList::BatchCount() {
    BringUpToDate();
    return static_cast<int>(m_Batches.size());
}

void DrawList::BringUpToDate() {
    if (m_OrderIsStale)
        Rebuild();
    for (DrawPiece* piece : m_StalePieces)
        if (piece->m_Visible)
            CopyVertices(*piece);
    m_StalePieces.clear();
}

// Places all pieces one behind the other, and joins neighbours of the same look. Vertices that stay where they are, are
// not touched.
void DrawList::Rebuild() {
    m_OrderIsStale = false;
    m_StalePieces.clear();
    std::size_t vertices = 0, indices = 0;
    for (const DrawPiece* piece : m_Pieces)
        if (piece->m_Visible) {
            vertices += piece->m_Vertices.size();
            indices += piece->m_Triangles.size();
        }
    m_Vertices.resize(vertices);
    m_StaleTo = std::min(m_StaleTo, static_cast<std::uint32_t>(vertices));
    m_StaleFrom = std::min(m_StaleFrom, m_StaleTo);
    m_Triangles.clear();
    m_Triangles.reserve(indices);
    m_TrianglesAreStale = true;
    m_Batches.clear();

    std::uint32_t first = 0;
    for (DrawPiece* piece : m_Pieces) {
        if (!piece->m_Visible) {
            piece->m_VerticesAreStale = true;
            continue;
        }
        if (piece->m_FirstVertex != first || piece->m_VerticesAreStale) {
            piece->m_FirstVertex = first;
            CopyVertices(*piece);
        }
        if (!piece->m_Triangles.empty()) {
            if (m_Batches.empty() || !(m_Batches.back().Look == piece->m_Look))
                m_Batches.push_back({piece->m_Look, static_cast<std::uint32_t>(m_Triangles.size()), 0});
            for (const std::uint16_t index : piece->m_Triangles)
                m_Triangles.push_back(first + index);
            m_Batches.back().IndexCount += static_cast<std::uint32_t>(piece->m_Triangles.size());
        }
        first += static_cast<std::uint32_t>(piece->m_Vertices.size());
    }
}

void DrawList::CopyVertices(DrawPiece& piece) {
    piece.m_VerticesAreStale = false;
    if (piece.m_Vertices.empty())
        return;
    ++m_CopiedPieces;
    const Matrix& placement = piece.m_Placement;
    const bool isTinted = !(piece.m_Tint == Color::White);
    Vertex* to = &m_Vertices[piece.m_FirstVertex];
    for (const Vertex& vertex : piece.m_Vertices) {
        *to = vertex;
        to->Position = placement.Point(vertex.Position);
        to->Normal = placement.Vector(vertex.Normal);
        if (isTinted)
            to->Color = Times(vertex.Color, piece.m_Tint);
        ++to;
    }
    const std::uint32_t end = piece.m_FirstVertex + static_cast<std::uint32_t>(piece.m_Vertices.size());
    m_StaleFrom = m_StaleFrom == m_StaleTo ? piece.m_FirstVertex : std::min(m_StaleFrom, piece.m_FirstVertex);
    m_StaleTo = std::max(m_StaleTo, end);
}
