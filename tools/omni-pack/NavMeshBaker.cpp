/*
 * Turns collision shapes into a navigation mesh with the Recast library. The Add functions gather
 * triangles in world space and note which ranges of them are closed solids, and which boxes are
 * obstacles that come and go. Bake rasterizes the triangles into cells, closes the inside of
 * solids, pulls the ground back from its edges by a character's radius, gives ground under
 * obstacles areas of its own, and makes polygons of the rest. Settings are read both when an
 * obstacle is added and when baking, so they must not change in between.
 */
#include "tools/omni-pack/NavMeshBaker.h"

#include "engine/base/Freed.h"
#include "engine/math/Bounds.h"
#include "engine/math/Math.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <memory>
#include <stdexcept>

#include <recastnavigation/Recast.h>

namespace {

constexpr int MostCells = 4096;       // on a side
constexpr int MostLevels = 8000;      // in height; the library allows 8191
constexpr int MostPolygonCorners = 6;
// SetAreas stores these numbers one higher, so the highest stored is 63, the library's
// RC_WALKABLE_AREA.
constexpr int MostAreas = 62;

template <class T, void (*Free)(T*)> using Record = std::unique_ptr<T, Freed<Free>>;

void Check(bool isDone) {
    if (!isDone)
        throw std::runtime_error("the ground can't be baked: it takes too much memory");
}

Vector3 At(const float* v) { return {v[0], v[1], v[2]}; }

// The middle of a cell, at the floor of one of its spans. With cells of 0.1, x = 4 lies 0.45 from
// bmin.
Vector3 PlaceOf(const rcCompactHeightfield& open, int x, int z, unsigned span) {
    return At(open.bmin) +
           Vector3((static_cast<float>(x) + 0.5f) * open.cs, open.spans[span].y * open.ch, (static_cast<float>(z) + 0.5f) * open.cs);
}

}  // namespace

void NavMeshBaker::AddTriangles(const Matrix& placement, const std::vector<Vector3>& corners, const std::vector<int>& triangles) {
    // The given indices count from this shape's own corners, while m_Triangles counts through the
    // corners of all shapes: after 8 earlier corners, index 2 becomes 10.
    const int first = static_cast<int>(m_Corners.size());
    for (const Vector3& corner : corners)
        m_Corners.push_back(placement.Point(corner));
    // Mirroring turns triangles inside out, so their corners are swapped back.
    const Vector3 x = placement.Vector(Vector3::Right), y = placement.Vector(Vector3::Up), z = placement.Vector(Vector3::Forward);
    // Negative if an odd number of axes is flipped. The facing matters later: walkable ground and
    // HeightNear need triangles that face up, and CloseSolids needs faces that point outwards.
    const bool isMirrored = Dot(Cross(x, y), z) < 0;
    for (std::size_t i = 0; i + 2 < triangles.size(); i += 3)
        for (const std::size_t corner : {i, i + (isMirrored ? 2 : 1), i + (isMirrored ? 1 : 2)})
            m_Triangles.push_back(first + triangles[corner]);
}

void NavMeshBaker::AddBox(const Matrix& placement, const Vector3& center, const Vector3& size) {
    std::vector<Vector3> corners;
    // The bits of i choose the side: 1 for x, 2 for y, 4 for z, so corner 5 is at +x, -y, +z. The
    // triangles below rely on this order to face outwards.
    for (int i = 0; i < 8; ++i)
        corners.push_back(center + Scale(size, {i & 1 ? 0.5f : -0.5f, i & 2 ? 0.5f : -0.5f, i & 4 ? 0.5f : -0.5f}));
    const std::size_t first = m_Triangles.size();
    AddTriangles(
        placement, corners, {0, 2, 3, 0, 3, 1, 5, 7, 6, 5, 6, 4, 4, 6, 2, 4, 2, 0, 1, 3, 7, 1, 7, 5, 2, 6, 7, 2, 7, 3, 4, 0, 1, 4, 1, 5});
    // Lets CloseSolids test this shape on its own. Its test needs convex shapes, so AddTriangles
    // records no solid.
    m_Solids.push_back({first, m_Triangles.size()});
}

void NavMeshBaker::AddRound(const Matrix& placement, const Vector3& center, float radius, float halfLine) {
    // The rings rise from the lower pole to the upper one. Rings 0 to 3 move down by halfLine and
    // rings 4 to 7 up, so the band between rings 3 and 4 becomes the capsule's side, at about
    // 0.975 of the radius.
    constexpr int Sides = 16, Rings = 8;
    std::vector<Vector3> corners;
    std::vector<int> triangles;
    for (int ring = 0; ring < Rings; ++ring)
        for (int side = 0; side < Sides; ++side) {
            const float up = Math::Pi * (static_cast<float>(ring) / (Rings - 1) - 0.5f),
                        turn = 2 * Math::Pi * static_cast<float>(side) / Sides;
            corners.push_back(
                center + Vector3(radius * std::cos(up) * std::cos(turn), radius * std::sin(up) + (ring < Rings / 2 ? -halfLine : halfLine),
                                 radius * std::cos(up) * std::sin(turn)));
            if (ring + 1 == Rings)
                continue;
            // Side 15 joins side 0 again. At the poles a ring shrinks to a point, so one triangle
            // of each pair there has no area.
            const int here = ring * Sides + side, next = ring * Sides + (side + 1) % Sides;
            triangles.insert(triangles.end(), {here, here + Sides, next, next, here + Sides, next + Sides});
        }
    const std::size_t first = m_Triangles.size();
    AddTriangles(placement, corners, triangles);
    m_Solids.push_back({first, m_Triangles.size()});
}

void NavMeshBaker::AddObstacle(const Matrix& placement, const Vector3& center, const Vector3& size) {
    // Divides by the scale along the axis: on an object scaled by 2, a radius of 0.3 is 0.15 in
    // the box. The lower limit avoids a division by 0 when an axis is squashed flat.
    const auto inBox = [&](float length, const Vector3& axis) { return length / std::max(placement.Vector(axis).Length(), 1e-6f); };
    // ToBox also moves the box's centre to the origin, so IsAt can compare with half sizes. The
    // radius is added here because the erosion in Bake keeps its distance from closed cells, not
    // from obstacles.
    m_Obstacles.push_back({Matrix::Placement(-center, Quaternion::Identity) * placement.Inverse(),
                           {std::fabs(size.x) / 2 + inBox(Radius, Vector3::Right), std::fabs(size.y) / 2,
                            std::fabs(size.z) / 2 + inBox(Radius, Vector3::Forward)},
                           inBox(Height, Vector3::Up)});
}

bool NavMeshBaker::Obstacle::IsAt(const Vector3& ground) const {
    const Vector3 place = ToBox.Point(ground);
    // Closed where the body, from place.y to place.y + Headroom, meets the box. With a box 2 high
    // and a headroom of 1.7, ground at -2.5 is closed, since the head reaches -0.8; at -2.8 it is
    // open. Ground level with the top counts as closed.
    return std::fabs(place.x) < Reach.x && std::fabs(place.z) < Reach.z && place.y <= Reach.y && place.y + Headroom > -Reach.y;
}

// The height of the nearest surface that faces up, above or below a place; the place's own height when there is none within a step.
float NavMeshBaker::HeightNear(const Vector3& place) const {
    float nearest = place.y, least = StepHeight;
    for (std::size_t i = 0; i < m_Triangles.size(); i += 3) {
        const auto corner = [&](std::size_t k) { return m_Corners[static_cast<std::size_t>(m_Triangles[i + k])] - place; };
        const Vector3 a = corner(0), b = corner(1), c = corner(2);
        // Barycentric coordinates of the place, seen from above.
        const float ofA = b.z * c.x - b.x * c.z, ofB = c.z * a.x - c.x * a.z, ofC = a.z * b.x - a.x * b.z, all = ofA + ofB + ofC;
        // `all` is twice the area seen from above, and positive if the triangle faces up. This
        // skips triangles that face down or stand upright, and so prevents a division by 0. A
        // place on an edge still counts.
        if (all <= 0 || ofA < 0 || ofB < 0 || ofC < 0)
            continue;
        const float height = (a.y * ofA + b.y * ofB + c.y * ofC) / all;
        if (std::fabs(height) < least) {
            least = std::fabs(height);
            nearest = place.y + height;
        }
    }
    return nearest;
}

rcConfig NavMeshBaker::Settings() const {
    rcConfig config{};
    rcCalcBounds(&m_Corners[0].x, static_cast<int>(m_Corners.size()), config.bmin, config.bmax);
    config.bmax[1] += Height;
    const float width = std::max(config.bmax[0] - config.bmin[0], config.bmax[2] - config.bmin[2]);
    // Without a CellSize, three cells span the radius, but wide ground gets at most about 2048
    // cells on a side: a radius of 0.3 gives 0.1 on ground 100 wide, and 0.5 on ground 1024 wide.
    config.cs = CellSize > 0 ? CellSize : std::max(Radius / 3, width / 2048);
    if (!(config.cs > 0) || width / config.cs > MostCells)
        throw std::runtime_error("the ground is too large for cells of this size");
    // Cells of 0.1 give height steps of 0.02, which suffice for a height of 160; beyond that, the
    // steps grow to stay within MostLevels.
    config.ch = std::max(config.cs / 5, (config.bmax[1] - config.bmin[1]) / MostLevels);
    rcCalcGridSize(config.bmin, config.bmax, config.cs, &config.width, &config.height);
    config.walkableSlopeAngle = MaxSlope;
    // Height rounds up and climb rounds down, so rounding admits no gap that is too low and no
    // step that is too high. The library needs at least 3 here.
    config.walkableHeight = std::max(3, static_cast<int>(std::ceil(Height / config.ch)));
    config.walkableClimb = static_cast<int>(StepHeight / config.ch);
    // The subtraction absorbs rounding errors: a ratio of 3.0000002 would otherwise become 4
    // cells.
    config.walkableRadius = static_cast<int>(std::ceil(Radius / config.cs - 0.01f));
    return config;
}

// Removes ground inside solid shapes. The library only knows surfaces, so it finds room in every shape that is higher than a character.
void NavMeshBaker::CloseSolids(rcCompactHeightfield& open) const {
    const auto corner = [this](std::size_t i) { return m_Corners[static_cast<std::size_t>(m_Triangles[i])]; };
    const Vector3 origin = At(open.bmin);
    const auto cell = [&open](float along, int count) { return std::clamp(static_cast<int>(along / open.cs), 0, count - 1); };
    for (const Solid& solid : m_Solids) {
        Bounds box{corner(solid.First), {}};
        for (std::size_t i = solid.First; i < solid.Last; ++i)
            box.Include(corner(i));
        if (box.Size().y < Height)
            continue;
        constexpr float Nothing = 1e-5f;  // triangles without area, at the ends of round shapes, give about 0
        // Inside means behind the plane of every triangle, which is right because these shapes are
        // convex and face outwards.
        const auto isInside = [&](const Vector3& place) {
            for (std::size_t i = solid.First; i < solid.Last; i += 3)
                if (Dot(Cross(corner(i + 1) - corner(i), corner(i + 2) - corner(i)), place - corner(i)) > Nothing)
                    return false;
            return true;
        };
        const Vector3 low = box.Min() - origin, high = box.Max() - origin;
        for (int z = cell(low.z, open.height); z <= cell(high.z, open.height); ++z)
            for (int x = cell(low.x, open.width); x <= cell(high.x, open.width); ++x) {
                const rcCompactCell& column = open.cells[x + z * open.width];
                // Tests the middle of a character instead of the feet, which may lie exactly on
                // the underside of a box. On top of the box, the middle is outside, so that ground
                // stays open.
                for (unsigned i = column.index; i < column.index + column.count; ++i)
                    if (isInside(PlaceOf(open, x, z, i) + Vector3(0, Height / 2, 0)))
                        open.areas[i] = RC_NULL_AREA;
            }
    }
}

// Ground that the same obstacles close is an area of its own; the rest is area 0. In open.areas, these numbers are one higher, since the
// library takes 0 for places where nobody can walk.
void NavMeshBaker::SetAreas(rcCompactHeightfield& open, std::vector<int>& closes) const {
    // The key lists the obstacles over a place in ascending order, so places under the same ones
    // share an area. Two overlapping obstacles can make four areas: none, either one, and both.
    std::map<std::vector<int>, int> areaOf{{{}, 0}};
    for (int z = 0; z < open.height; ++z)
        for (int x = 0; x < open.width; ++x) {
            const rcCompactCell& cell = open.cells[x + z * open.width];
            for (unsigned i = cell.index; i < cell.index + cell.count; ++i) {
                if (open.areas[i] == RC_NULL_AREA)
                    continue;
                const Vector3 place = PlaceOf(open, x, z, i);
                std::vector<int> closing;
                for (std::size_t one = 0; one < m_Obstacles.size(); ++one)
                    if (m_Obstacles[one].IsAt(place))
                        closing.push_back(static_cast<int>(one));
                // The size is read before the insertion, so new areas are numbered 1, 2, 3 and so
                // on.
                const auto [area, isNew] = areaOf.try_emplace(std::move(closing), static_cast<int>(areaOf.size()));
                if (isNew && area->second > MostAreas)
                    throw std::runtime_error("too many obstacles stand on the ground");
                // Written once for each area, as pairs: area 3 under obstacles 0 and 2 adds 3, 0,
                // 3, 2.
                if (isNew)
                    for (const int one : area->first)
                        closes.insert(closes.end(), {area->second, one});
                open.areas[i] = static_cast<unsigned char>(area->second + 1);
            }
        }
}

void NavMeshBaker::Take(const rcPolyMesh& mesh, const rcPolyMeshDetail& detail, Result& result) const {
    const auto take = [](const auto* from, int count, std::vector<int>& to) { to.assign(from, from + count); };
    take(mesh.verts, mesh.nverts * 3, result.Corners);
    take(mesh.polys, mesh.npolys * 2 * mesh.nvp, result.Polygons);
    take(mesh.areas, mesh.npolys, result.Areas);
    for (int& area : result.Areas)
        --area;
    take(detail.meshes, detail.nmeshes * 4, result.Details);
    take(detail.tris, detail.ntris * 4, result.DetailTriangles);

    // The library's heights are one or two cells too high, and characters would float. So this takes the heights of the surfaces.
    result.Low = At(mesh.bmin);
    result.High = At(mesh.bmax);
    result.CellSize = mesh.cs;
    // Heights get steps of their own, numbered up to 0xFFF0 to fit in 16 bits: a range of 65.52
    // gives steps of 0.001. In the loop below, x and z stay counted in cells.
    result.CellHeight = (result.High.y - result.Low.y) / 0xFFF0;
    for (std::size_t i = 0; i < result.Corners.size(); i += 3) {
        const Vector3 corner =
            result.Low + Vector3(result.Corners[i] * mesh.cs, result.Corners[i + 1] * mesh.ch, result.Corners[i + 2] * mesh.cs);
        result.Corners[i + 1] = std::clamp(Math::RoundToInt((HeightNear(corner) - result.Low.y) / result.CellHeight), 0, 0xFFF0);
    }
    for (int i = 0; i < detail.nverts; ++i) {
        const Vector3 corner = At(detail.verts + i * 3);
        result.DetailCorners.emplace_back(corner.x, HeightNear(corner), corner.z);
    }
}

NavMeshBaker::Result NavMeshBaker::Bake() const {
    if (m_Triangles.empty())
        throw std::runtime_error("there is no ground: nothing here has a collider that is no trigger");
    // Negated so that NaN fails too, not just large or infinite numbers.
    for (const Vector3& corner : m_Corners)
        if (!(std::fabs(corner.x) < 1e6f && std::fabs(corner.y) < 1e6f && std::fabs(corner.z) < 1e6f))
            throw std::runtime_error("the ground has no finite size");

    const rcConfig config = Settings();
    rcContext context(false);
    const int cornerCount = static_cast<int>(m_Corners.size()), triangleCount = static_cast<int>(m_Triangles.size() / 3);
    std::vector<unsigned char> areas(static_cast<std::size_t>(triangleCount));
    rcMarkWalkableTriangles(
        &context, config.walkableSlopeAngle, &m_Corners[0].x, cornerCount, m_Triangles.data(), triangleCount, areas.data());
    const Record<rcHeightfield, rcFreeHeightField> solid(rcAllocHeightfield());
    Check(solid && rcCreateHeightfield(&context, *solid, config.width, config.height, config.bmin, config.bmax, config.cs, config.ch));
    Check(rcRasterizeTriangles(
        &context, &m_Corners[0].x, cornerCount, m_Triangles.data(), areas.data(), triangleCount, *solid, config.walkableClimb));
    // This can make spans walkable, such as a kerb within a step of the ground, while the next two
    // filters take ground away. Run later, it could bring back what they removed.
    rcFilterLowHangingWalkableObstacles(&context, config.walkableClimb, *solid);
    rcFilterLedgeSpans(&context, config.walkableHeight, config.walkableClimb, *solid);
    rcFilterWalkableLowHeightSpans(&context, config.walkableHeight, *solid);

    const Record<rcCompactHeightfield, rcFreeCompactHeightfield> open(rcAllocCompactHeightfield());
    Check(open && rcBuildCompactHeightfield(&context, config.walkableHeight, config.walkableClimb, *solid, *open));
    // Has to come before the erosion, which then also keeps its distance from the cells closed
    // here.
    CloseSolids(*open);
    Check(rcErodeWalkableArea(&context, config.walkableRadius, *open));

    Result result;
    // Regions don't cross from one area into another, so areas must be set first for each polygon
    // to have a single one.
    SetAreas(*open, result.Closes);
    Check(rcBuildDistanceField(&context, *open));
    // Drops islands smaller than a square as wide as a character, about 36 cells for a radius of
    // 0.3 and cells of 0.1. Regions below 400 cells are merged with neighbours where possible.
    Check(rcBuildRegions(&context, *open, 0, static_cast<int>(std::pow(Radius * 2 / config.cs, 2)), 400));
    const Record<rcContourSet, rcFreeContourSet> contours(rcAllocContourSet());
    Check(contours && rcBuildContours(&context, *open, 1.3f, static_cast<int>(12 / config.cs), *contours));
    const Record<rcPolyMesh, rcFreePolyMesh> mesh(rcAllocPolyMesh());
    Check(mesh && rcBuildPolyMesh(&context, *contours, MostPolygonCorners, *mesh));
    const Record<rcPolyMeshDetail, rcFreePolyMeshDetail> detail(rcAllocPolyMeshDetail());
    Check(detail && rcBuildPolyMeshDetail(&context, *mesh, *open, std::max(config.cs * 6, 0.9f), config.ch, *detail));
    if (mesh->npolys == 0)
        throw std::runtime_error("there is no place to stand on");
    // The mesh holds its indices in 16 bits, where 0xFFFF stands for none.
    if (mesh->npolys >= 0x8000 || mesh->nverts >= 0xFFFF)
        throw std::runtime_error("the ground has too many corners; a larger CellSize makes fewer");
    Take(*mesh, *detail, result);
    return result;
}
