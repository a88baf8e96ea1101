/*
 * Joins the meshes of many pieces into one vertex buffer and one index buffer, split into batches
 * of equal look. The setters of a piece only mark what became stale: its vertices, or the order,
 * which stands for whatever can change batches or places in the buffer. BringUpToDate does the
 * work later: a stale order leads to a full Rebuild, otherwise only the stale vertices are copied.
 * A piece's box, batch and first vertex are results of the last Rebuild, so code that reads them
 * calls BringUpToDate first.
 */
#include "engine/draw/DrawList.h"

#include "engine/draw/CameraRender.h"
#include "engine/draw/GraphicsDevice.h"
#include "engine/math/Areas.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <span>
#include <utility>

namespace {

// Compares bits, without tolerance: even the smallest move counts as a change. Zero and minus zero
// differ here, which costs no more than a needless copy.
bool IsSame(const Matrix& a, const Matrix& b) { return std::memcmp(a.m, b.m, sizeof a.m) == 0; }

bool Exactly(const Bounds& a, const Bounds& b) { return std::memcmp(&a, &b, sizeof a) == 0; }

Color32 Times(Color32 color, const Color& tint) { return static_cast<Color>(color) * tint; }

Bounds BoundsOf(std::span<const Vertex> vertices) {
    if (vertices.empty())
        return {};
    Vector3 low = vertices[0].Position, high = low;
    for (const Vertex& vertex : vertices) {
        const Vector3& p = vertex.Position;
        low = {std::min(low.x, p.x), std::min(low.y, p.y), std::min(low.z, p.z)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y), std::max(high.z, p.z)};
    }
    return Bounds::FromCorners(low, high);
}

Rect Around(const Rect& a, const Rect& b) {
    return Rect::FromCorners({std::min(a.x, b.x), std::min(a.y, b.y)}, {std::max(a.Right(), b.Right()), std::max(a.Top(), b.Top())});
}

}  // namespace

// Decides whether pieces can share a batch, so everything that a draw call sets for all its
// triangles has to be compared here.
bool DrawLook::operator==(const DrawLook& other) const {
    return DrawnWith.IsSame(other.DrawnWith) && Shows.IsSame(other.Shows) && Clip == other.Clip && Stencil == other.Stencil;
}

// Pieces

DrawPiece::~DrawPiece() {
    if (!m_List)
        return;
    // The list's buffers still hold this piece's vertices and indices, so they have to be rebuilt
    // without it. Both vectors must forget the pointer too, or the next update would follow it
    // into freed memory.
    MarkOrder();
    std::erase(m_List->m_Pieces, this);
    std::erase(m_List->m_StalePieces, this);
}

void DrawPiece::MarkVertices() {
    // The flag keeps a piece from entering m_StalePieces twice. It may also be set on a piece that
    // isn't in there: one without a list or one that isn't drawn. Those are copied by the Rebuild
    // that first draws them.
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
    // An index out of range would refer to vertices of another piece. So a mesh that has one isn't drawn at all.
    for (const std::uint16_t index : triangles)
        if (index >= vertices.size()) {
            triangles.clear();
            break;
        }
    // Drops an incomplete last triangle: 8 indices become 6.
    triangles.resize(triangles.size() / 3 * 3);
    const Bounds bounds = BoundsOf(vertices);
    // Must compare before the new data is moved in. A different vertex count shifts all later
    // pieces in the buffer, and different bounds may change what overlaps. If only colours or
    // texture coordinates differ, the batches stay and a copy of the vertices is enough.
    if (vertices.size() != m_Vertices.size() || triangles != m_Triangles || !Exactly(bounds, m_Bounds))
        MarkOrder();
    m_Vertices = std::move(vertices);
    m_Triangles = std::move(triangles);
    m_Bounds = bounds;
    m_BoxIsStale = true;
    MarkVertices();
}

void DrawPiece::SetPlacement(const Matrix& toList) {
    if (IsSame(m_Placement, toList))
        return;
    m_Placement = toList;
    m_BoxIsStale = true;
    // Needs both marks: the buffer holds positions that are already transformed, and the moved box
    // may overlap other pieces or leave its clip area.
    MarkVertices();
    MarkOrder();
}

void DrawPiece::SetTint(const Color& tint) {
    if (std::memcmp(&m_Tint, &tint, sizeof tint) == 0)
        return;
    m_Tint = tint;
    // The tint goes into the copied vertex colours and not into the look, so pieces of different
    // tints still share a batch.
    MarkVertices();
}

void DrawPiece::SetLook(const DrawLook& look) {
    if (m_Look == look)
        return;
    m_Look = look;
    // Vertices don't depend on the look, so none are copied unless the new order moves them.
    MarkOrder();
}

void DrawPiece::SetVisible(bool visible) {
    if (m_Visible == visible)
        return;
    m_Visible = visible;
    MarkOrder();
}

void DrawPiece::Measure() {
    if (!std::exchange(m_BoxIsStale, false))
        return;
    const Bounds box = m_Bounds.Transformed(m_Placement);
    const Vector3 &c = box.Center, &e = box.Extents;
    // Allows for the rounding error of an element that was moved from one parent to another.
    const float size = std::fabs(c.x) + std::fabs(c.y) + e.x + e.y;
    // The permitted depth grows with the size: a box with centre (300, 200) and extents (100, 50)
    // has size 650 and may reach 0.0065 out of the plane. Infinite or undefined numbers fail the
    // comparison, so such a piece gets no box.
    const bool isFlat = size < 1e30f && std::fabs(c.z) + e.z <= 1e-5f * size;
    m_Box = isFlat ? std::optional(Rect::FromCorners(static_cast<Vector2>(box.Min()), static_cast<Vector2>(box.Max()))) : std::nullopt;
}

// A piece without a box is never cut off, since its place in the plane isn't known.
bool DrawPiece::IsCutOff() const { return m_Look.Clip && m_Box && !m_Look.Clip->Overlaps(*m_Box); }

// Returns the largest one of the piece's rectangles that are certain to be opaque, in the list's space and as far as its clip
// area shows it; empty when there is none.
Rect DrawPiece::SolidPart() const {
    const Material* const material = m_Look.DrawnWith.Get();
    const bool isPlain = !material || (material->GetShader() == Shader::Find("UI/Default") && material->Properties().IsEmpty());
    // A stencil test may hide any part of the piece, and a turned rectangle no longer has its
    // sides along the axes.
    if (!isPlain || m_Look.Stencil || m_Placement(0, 1) != 0 || m_Placement(1, 0) != 0)
        return {};
    const auto* const picture = dynamic_cast<const Texture2D*>(m_Look.Shows ? m_Look.Shows.Get() : Texture2D::White());
    Rect largest;
    for (std::size_t i = 0; picture && i + 6 <= m_Triangles.size(); i += 6) {
        const std::uint16_t* const corner = &m_Triangles[i];
        const int first = corner[0];
        // Accepts only two triangles with the indices 0 1 2, 2 3 0, counted from the first. As
        // SetGeometry has checked all indices, the four vertices read below exist.
        if (first + 3 != corner[4] || first + 1 != corner[1] || first + 2 != corner[2] || first + 2 != corner[3] || first != corner[5])
            continue;
        const Vertex *const v = &m_Vertices[first], &low = v[0], &high = v[2];
        const Rect area = Rect::FromCorners(static_cast<Vector2>(low.Position), static_cast<Vector2>(high.Position));
        const auto isCorner = [](const Vertex& vertex, const Vertex& column, const Vertex& row) {
            return vertex.Position.x == column.Position.x && vertex.Position.y == row.Position.y && vertex.Uv[0].x == column.Uv[0].x &&
                   vertex.Uv[0].y == row.Uv[0].y;
        };
        // The second vertex must lie at the low x and high y, the fourth at the high x and low y,
        // both in position and in texture coordinates. Only then does the rectangle between the
        // first and third vertex show exactly the part of the picture that is tested for being
        // solid.
        if (area.width > 0 && AreaOf(area) > AreaOf(largest) && isCorner(v[1], low, high) && isCorner(v[3], high, low) &&
            std::all_of(v, v + 4, [this](const Vertex& vertex) { return Times(vertex.Color, m_Tint).a == 255; }) &&
            picture->IsSolid(Rect::FromCorners(low.Uv[0], high.Uv[0])))
            largest = area;
    }
    const Vector3 low = m_Placement.Point(largest.Position()), high = m_Placement.Point({largest.Right(), largest.Top()});
    const Rect inList = Rect::FromCorners(static_cast<Vector2>(low), static_cast<Vector2>(high));
    const Rect seen = m_Look.Clip ? Intersection(*m_Look.Clip, inList) : inList;
    return seen.width > 0 && seen.height > 0 ? seen : Rect();
}

// The list

DrawList::DrawList() { CameraRender::Add(*this); }

float DrawList::DistanceFrom(const Matrix& worldToView) const { return CameraRender::DistanceAlong(worldToView, Placement.Point(Middle)); }

DrawList::~DrawList() {
    // Detaches the pieces, which may outlive the list and would otherwise reach into it when they
    // change or are deleted.
    SetPieces({});
    CameraRender::Remove(*this);
    GraphicsDevice::ForgetShape(m_DeviceNumber);
}

void DrawList::SetPieces(std::vector<DrawPiece*> lowestFirst) {
    // This loop has to come first: pieces that are in both the old and the new order lose their
    // list here and get it back in the next loop.
    for (DrawPiece* piece : m_Pieces)
        piece->m_List = nullptr;
    for (DrawPiece* piece : lowestFirst)
        piece->m_List = this;
    m_Pieces.swap(lowestFirst);
    // After the swap, this holds the former pieces. Those that left lose their place in the
    // buffer. Without the flag, one that returns to the same first vertex would be taken for
    // already copied.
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

std::optional<DrawList::Solid> DrawList::FindSolid(float leastArea) {
    BringUpToDate();
    std::optional<Solid> largest;
    for (const DrawPiece* const piece : m_Pieces) {
        // The solid part lies within the box, so a box that is too small spares the costlier
        // search. The limit rises with each find: after a solid part of 3000, a box of 2500 is
        // skipped.
        if (!piece->m_IsDrawn || !piece->m_Box || AreaOf(*piece->m_Box) <= leastArea)
            continue;
        const Rect part = piece->SolidPart();
        if (AreaOf(part) <= leastArea)
            continue;
        largest = {part, piece->m_Batch};
        leastArea = AreaOf(part);
    }
    return largest;
}

void DrawList::BringUpToDate() {
    if (m_OrderIsStale)
        Rebuild();
    // Empty after a Rebuild, which has copied whatever was stale. Without one, each piece still
    // has its place and vertex count, so its vertices can be overwritten where they are.
    for (DrawPiece* piece : m_StalePieces)
        if (piece->m_IsDrawn)
            CopyVertices(*piece);
    m_StalePieces.clear();
}

// Puts the vertices of all visible pieces into one buffer, one piece after the other. Doesn't copy those that are already there.
void DrawList::Rebuild() {
    m_OrderIsStale = false;
    m_StalePieces.clear();
    std::size_t vertices = 0;
    for (DrawPiece* piece : m_Pieces) {
        piece->Measure();
        piece->m_IsDrawn = piece->m_Visible && !piece->m_Triangles.empty() && !piece->IsCutOff();
        if (piece->m_IsDrawn)
            vertices += piece->m_Vertices.size();
        else
            piece->m_VerticesAreStale = true;
    }
    // Keeps the front of the buffer, on which pieces that didn't move rely. The stale range is
    // then cut to the new size: 80 to 120 becomes 80 to 100 if 100 vertices remain.
    m_Vertices.resize(vertices);
    m_StaleTo = std::min(m_StaleTo, static_cast<std::uint32_t>(vertices));
    m_StaleFrom = std::min(m_StaleFrom, m_StaleTo);

    std::uint32_t first = 0;
    for (DrawPiece* piece : m_Pieces)
        if (piece->m_IsDrawn) {
            // With three pieces of 4 vertices, hiding the second moves the third from 8 to 4: only
            // the third is copied. Copies come from the piece's own vertices, so it doesn't matter
            // what they overwrite in the buffer.
            if (piece->m_FirstVertex != first || piece->m_VerticesAreStale) {
                piece->m_FirstVertex = first;
                CopyVertices(*piece);
            }
            first += static_cast<std::uint32_t>(piece->m_Vertices.size());
        }
    // Sets each piece's batch and the index counts, from which FillTriangles works out the places
    // of the indices.
    FormBatches();
    FillTriangles();
}

// Remembers where pieces lie and in which batch they are, to find out whether a later batch has drawn over an area.
class DrawList::Coverage {
public:
    // The whole is divided into 16 by 16 cells. Each cell starts a chain of areas, from the newest
    // to the oldest, and -1 ends it.
    Coverage(const Rect& whole, std::size_t pieces) : m_Whole(whole) {
        m_Newest.fill(-1);
        m_Areas.reserve(pieces);
    }

    void Add(const Rect& box, int batch) {
        VisitCells(box, [&](int& newest) {
            m_Areas.push_back({box, batch, newest});
            newest = static_cast<int>(m_Areas.size()) - 1;
            return true;
        });
    }
    bool HasLater(const Rect& box, int batch) {
        return !VisitCells(box, [&](int newest) {
            // Follows the chain to its end, as batch numbers in it aren't sorted: a newer piece
            // may have joined an older batch. Sharing a cell doesn't prove an overlap, so the
            // boxes are compared too.
            for (int i = newest; i >= 0; i = m_Areas[i].Older)
                if (m_Areas[i].Batch > batch && m_Areas[i].Box.Overlaps(box))
                    return false;
            return true;
        });
    }

private:
    static constexpr int Side = 16;
    struct Area {
        Rect Box;
        int Batch;
        int Older;  // the index of the area before this one in the same cell
    };

    static int CellOf(float at, float low, float size) {
        // In a whole that is 800 wide and starts at 0, 130 lies in cell 2. The far edge, 800,
        // would give 16 and is clamped to 15.
        return size > 0 ? std::clamp(static_cast<int>((at - low) / size * Side), 0, Side - 1) : 0;
    }
    // Returns false as soon as the visitor does.
    template <class F> bool VisitCells(const Rect& box, F visit) {
        const int left = CellOf(box.x, m_Whole.x, m_Whole.width), right = CellOf(box.Right(), m_Whole.x, m_Whole.width);
        const int low = CellOf(box.y, m_Whole.y, m_Whole.height), high = CellOf(box.Top(), m_Whole.y, m_Whole.height);
        for (int row = low; row <= high; ++row)
            for (int column = left; column <= right; ++column)
                if (!visit(m_Newest[row * Side + column]))
                    return false;
        return true;
    }

    Rect m_Whole;
    std::array<int, Side * Side> m_Newest;
    std::vector<Area> m_Areas;
};

void DrawList::FormBatches() {
    m_Batches.clear();
    std::optional<Rect> whole;
    for (const DrawPiece* piece : m_Pieces)
        if (piece->m_IsDrawn && piece->m_Box)
            whole = whole ? Around(*whole, *piece->m_Box) : *piece->m_Box;
    Coverage coverage(whole.value_or(Rect()), m_Pieces.size());

    int first = 0;  // the first batch to which pieces may still be added
    for (DrawPiece* piece : m_Pieces) {
        if (!piece->m_IsDrawn)
            continue;
        piece->m_Batch = FindBatch(*piece, first, coverage);
        m_Batches[piece->m_Batch].IndexCount += static_cast<std::uint32_t>(piece->m_Triangles.size());
        if (piece->m_Box)
            coverage.Add(*piece->m_Box, piece->m_Batch);
        else
            first = piece->m_Batch;
    }
}

// Returns the latest batch with the piece's look, unless that is too far back, or something that was drawn since lies under
// the piece; else a new batch. A piece that sticks out of the list's plane may cover anything: it is drawn after all that
// is below it, and before all that is above it.
int DrawList::FindBatch(const DrawPiece& piece, int first, Coverage& coverage) {
    constexpr int MostLookedAt = 32;
    const int last = static_cast<int>(m_Batches.size()) - 1;
    // A piece without a box can only join the last batch, so its missing box is never read below.
    // With no batches yet, last is -1, the loop doesn't run and the new batch gets index 0.
    const int lowest = std::max(piece.m_Box ? std::max(first, last - MostLookedAt) : last, 0);
    for (int i = last; i >= lowest; --i)
        if (m_Batches[i].Look == piece.m_Look) {
            if (i == last || !coverage.HasLater(*piece.m_Box, i))
                return i;
            // Whatever blocks this batch is also later than all batches before it, so looking
            // further back is useless.
            break;
        }
    m_Batches.push_back({piece.m_Look, 0, 0});
    return last + 1;
}

void DrawList::FillTriangles() {
    std::vector<std::uint32_t> next;  // place of each batch's next index
    std::uint32_t count = 0;
    for (Batch& batch : m_Batches) {
        // Batches lie one after the other: with 12 and 6 indices they start at 0 and 12.
        batch.FirstIndex = count;
        next.push_back(count);
        count += batch.IndexCount;
    }
    std::vector<std::uint32_t> triangles(count);
    for (const DrawPiece* piece : m_Pieces)
        if (piece->m_IsDrawn)
            for (const std::uint16_t index : piece->m_Triangles)
                triangles[next[piece->m_Batch]++] = piece->m_FirstVertex + index;
    // Equal indices leave the flag as it is: an earlier change may still be waiting for the
    // device.
    if (triangles == m_Triangles)
        return;
    m_Triangles = std::move(triangles);
    m_TrianglesAreStale = true;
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
    // Equal ends mean an empty range, whose start must not count: from 0 to 0, a piece at 8 to 12
    // gives 8 to 12. Another at 20 to 24 widens this to 8 to 24, including the vertices between
    // them.
    m_StaleFrom = m_StaleFrom == m_StaleTo ? piece.m_FirstVertex : std::min(m_StaleFrom, piece.m_FirstVertex);
    m_StaleTo = std::max(m_StaleTo, end);
}
