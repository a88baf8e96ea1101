/*
 * Turns baked polygons into a Detour navigation mesh and answers three questions on it: which
 * place is nearest to a point, which way leads from one place to another, and where a step along
 * the ground ends. Surfaces enter a shared list when they are created. GetWalkable checks and
 * builds a surface's mesh on first use, and brings its open and closed areas up to date when the
 * shared version has changed. A Spot from Find is the input for FindWay and Slide, which both
 * accept an empty one.
 */
#include "engine/navigation/NavMeshSurface.h"

#include "engine/log/Log.h"
#include "engine/navigation/NavMeshObstacle.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <algorithm>
#include <array>
#include <cmath>

#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/DetourNavMeshQuery.h>

namespace {

// Separate bits, so that a filter for Open | Closed, which is 3, admits both kinds of polygon,
// while one for Open alone keeps out closed ones.
constexpr unsigned short Open = 1, Closed = 2;
constexpr int None = 0xFFFF;
// MostSteps limits the search nodes of a query as well as the polygons in a result, so a search
// that runs out of them ends early and counts as not having reached its goal.
constexpr int MostSteps = 2048, MostCornersOfWay = 512;

// Doesn't own the surfaces: OnCreated adds a pointer and OnDestroyed removes it. Disabled surfaces
// stay in the list, and Find passes over them.
std::vector<NavMeshSurface*> s_Surfaces;

// The flags serve as the index, so they must be below 4. The filters are made once and live on,
// which lets callers keep the reference.
const dtQueryFilter& FilterFor(unsigned short flags) {
    static const std::array<dtQueryFilter, 4> filters = [] {
        std::array<dtQueryFilter, 4> made;
        for (unsigned short i = 0; i < made.size(); ++i)
            made[i].setIncludeFlags(i);
        return made;
    }();
    return filters[flags];
}

constexpr float WorldSize = 1e7f;
// Two bits belong to each of the three edges, and the lower one marks the polygon's border: flags
// of 4, 0b000100, put the second edge on it.
constexpr int AnyOuterEdge = 0b010101;  // in the flags of a detail triangle

// NaN fails these comparisons too, so it counts as outside the world, like infinity.
bool IsInWorld(const Vector3& v) { return std::fabs(v.x) < WorldSize && std::fabs(v.y) < WorldSize && std::fabs(v.z) < WorldSize; }

// Checks baked ground before the library gets it, since packs may be damaged or hostile and the library trusts all numbers.
bool IsSound(const NavMeshData& data) {
    const std::size_t most = NavMeshData::MostCorners, corners = data.Corners.size() / 3, polygons = data.Areas.size();
    const auto areIn = [](const std::vector<int>& values, int end) {
        return std::ranges::all_of(values, [end](int value) { return value >= 0 && value < end; });
    };
    // Sizes come first, because the code below indexes the arrays by polygon without further
    // checks: 2 polygons need 24 numbers in Polygons and 8 in Details. Corner numbers must stay
    // below None, which marks an empty slot, and polygon numbers below 0x8000, a bit that Detour
    // uses to mark links to other tiles.
    if (corners < 3 || corners >= None || polygons == 0 || polygons >= 0x8000 || data.Corners.size() % 3 ||
        data.Polygons.size() != polygons * most * 2 || data.Details.size() != polygons * 4 || data.DetailTriangles.size() % 4)
        return false;
    // Written as a negated "all is well" so that NaN cell sizes fail. The upper ends also make the
    // values fit the narrower types to which Build converts them.
    if (!(data.CellSize > 0 && data.CellHeight > 0 && data.CellSize < 100 && data.CellHeight < 100) || !IsInWorld(data.Low) ||
        !IsInWorld(data.High) || !areIn(data.Corners, None) || !areIn(data.Areas, DT_MAX_AREAS) || !areIn(data.DetailTriangles, 256) ||
        !std::ranges::all_of(data.DetailCorners, IsInWorld))
        return false;
    for (std::size_t polygon = 0; polygon < polygons; ++polygon) {
        const int* const corner = &data.Polygons[polygon * most * 2];
        // The corners end at the first None: 0, 1, 2, 3, 65535, 65535 gives a count of 4. After
        // that nothing but None may follow, and the next six numbers are neighbours, each None or
        // an existing polygon.
        const int count = static_cast<int>(std::find(corner, corner + most, None) - corner);
        if (count < 3 ||
            !std::all_of(
                corner, corner + count, [&](int one) { return one >= 0 && one < static_cast<int>(corners); }) ||
            !std::all_of(
                corner + count, corner + most, [](int one) { return one == None; }) ||
            !std::all_of(
                corner + most, corner + most * 2, [&](int one) { return one == None || (one >= 0 && one < static_cast<int>(polygons)); }))
            return false;
        const int* const detail = &data.Details[polygon * 4];
        // In 64 bits, the sums below can't overflow, however large the ints are.
        const std::int64_t firstCorner = detail[0], ownCorners = detail[1], first = detail[2], triangles = detail[3];
        // The detail corners begin with the polygon's own, which Detour leaves out when it stores
        // them, so there must be at least count. It keeps both numbers in single bytes, hence 255.
        if (firstCorner < 0 || first < 0 || ownCorners < count || ownCorners > 255 || triangles < 1 || triangles > 255 ||
            firstCorner + ownCorners > static_cast<std::int64_t>(data.DetailCorners.size()) ||
            first + triangles > static_cast<std::int64_t>(data.DetailTriangles.size() / 4))
            return false;
        bool hasOuterEdge = false;  // the library looks for the nearest one, and relies on finding any
        for (std::int64_t i = first; i < first + triangles; ++i) {
            const int* const triangle = &data.DetailTriangles[static_cast<std::size_t>(i * 4)];
            if (std::any_of(triangle, triangle + 3, [&](int one) { return one >= ownCorners; }))
                return false;
            hasOuterEdge |= (triangle[3] & AnyOuterEdge) != 0;
        }
        if (!hasOuterEdge)
            return false;
    }
    return true;
}

// Finds the nearest place. The library's own search prefers ground right below the point, even when other ground is nearer.
struct NearestPlace : dtPolyQuery {
    const dtNavMeshQuery& Query;
    const Vector3& Wanted;
    dtPolyRef Polygon = 0;
    Vector3 Position;

    // The search runs right here, and Polygon stays 0 if it finds nothing. It covers a cube, so a
    // place may lie beyond reach: with a reach of 1, the cube's corner is about 1.73 away. Callers
    // that need a true distance must check it.
    NearestPlace(const dtNavMeshQuery& query, const Vector3& wanted, float reach, unsigned short flags) : Query(query), Wanted(wanted) {
        const Vector3 half(reach, reach, reach);
        query.queryPolygons(&wanted.x, &half.x, &FilterFor(flags), this);
    }
    // May be called several times in one search, so the best place is kept across calls. Of
    // equally near places the first one stays.
    void process(const dtMeshTile*, dtPoly**, dtPolyRef* polygons, int count) override {
        for (int i = 0; i < count; ++i) {
            Vector3 place;
            if (dtStatusSucceed(Query.closestPointOnPoly(polygons[i], &Wanted.x, &place.x, nullptr)) &&
                (!Polygon || Distance(place, Wanted) < Distance(Position, Wanted))) {
                Polygon = polygons[i];
                Position = place;
            }
        }
    }
};

// Narrows each value, which loses nothing only after IsSound has checked the ranges. None, 65535,
// still fits an unsigned short.
template <class To> std::vector<To> Converted(const std::vector<int>& from) { return {from.begin(), from.end()}; }

}  // namespace

int NavMeshSurface::s_Version = 0;

// Query points to Mesh. It is declared after it so that it is destroyed first, and the struct must
// not move once it is built, which is why the surface holds it by pointer.
struct NavMeshSurface::Walkable {
    dtNavMesh Mesh;
    dtNavMeshQuery Query;
    // Differs from s_Version, which starts at 0, so that the areas are updated before the first
    // use.
    int Version = -1;

    bool Build(const NavMeshData& data, float height, float radius, float stepHeight);
    // Closes the areas of obstacles that are active at this moment, and opens the others.
    void UpdateAreas(const NavMeshData& data);

    // Moves the end of a way to the nearest place that it can lead to.
    void FindNearestReachable(const Spot& from, Spot& end) const;

    // UpdateAreas gives each polygon exactly one of the two flags. A reference that the mesh
    // doesn't know counts as not closed.
    bool IsClosed(dtPolyRef polygon) const {
        unsigned short flags = 0;
        return dtStatusSucceed(Mesh.getPolyFlags(polygon, &flags)) && flags == Closed;
    }
};

// Defined here because the unique_ptr to Walkable needs the complete type to destroy it.
NavMeshSurface::NavMeshSurface() = default;
NavMeshSurface::~NavMeshSurface() = default;

// Registers the surface before the agents of the same scene are enabled, since they look for ground at once.
void NavMeshSurface::OnCreated() { s_Surfaces.push_back(this); }

void NavMeshSurface::OnDestroyed() {
    std::erase(s_Surfaces, this);
    NoteChange();
}

NavMeshSurface::Walkable* NavMeshSurface::GetWalkable() {
    // Marked as built before the attempt, so damaged ground is reported once and not tried again.
    // A surface without baked areas stays null and logs nothing.
    if (!std::exchange(m_IsBuilt, true) && !m_Baked.Areas.empty()) {
        m_Walkable = std::make_unique<Walkable>();
        if (!IsSound(m_Baked) || !m_Walkable->Build(m_Baked, m_Height, m_Radius, m_StepHeight)) {
            Log::Error("The ground of " + ToText(this) + " is damaged: nobody can walk on it.");
            m_Walkable.reset();
        }
    }
    if (m_Walkable && m_Walkable->Version != s_Version)
        m_Walkable->UpdateAreas(m_Baked);
    return m_Walkable.get();
}

bool NavMeshSurface::Walkable::Build(const NavMeshData& data, float height, float radius, float stepHeight) {
    // These copies must live until dtCreateNavMeshData returns, since the parameters only point to
    // them. The library then packs everything into one block of its own.
    const auto corners = Converted<unsigned short>(data.Corners), polygons = Converted<unsigned short>(data.Polygons);
    const auto areas = Converted<unsigned char>(data.Areas), triangles = Converted<unsigned char>(data.DetailTriangles);
    const auto details = Converted<unsigned int>(data.Details);
    const std::vector<unsigned short> flags(areas.size(), Open);

    dtNavMeshCreateParams made{};
    made.verts = corners.data();
    made.vertCount = static_cast<int>(corners.size() / 3);
    made.polys = polygons.data();
    made.polyFlags = flags.data();
    made.polyAreas = areas.data();
    made.polyCount = static_cast<int>(areas.size());
    made.nvp = NavMeshData::MostCorners;
    made.detailMeshes = details.data();
    // Relies on Vector3 being three packed floats, as do the other places that pass the address of
    // an x.
    made.detailVerts = &data.DetailCorners[0].x;
    made.detailVertsCount = static_cast<int>(data.DetailCorners.size());
    made.detailTris = triangles.data();
    made.detailTriCount = static_cast<int>(triangles.size() / 4);
    std::copy_n(&data.Low.x, 3, made.bmin);
    std::copy_n(&data.High.x, 3, made.bmax);
    made.walkableHeight = height;
    made.walkableRadius = radius;
    made.walkableClimb = stepHeight;
    made.cs = data.CellSize;
    made.ch = data.CellHeight;
    // The tree of bounds lets searches skip polygons far from their box instead of testing each
    // one.
    made.buildBvTree = true;

    unsigned char* bytes = nullptr;
    int size = 0;
    if (!dtCreateNavMeshData(&made, &bytes, &size))
        return false;
    // One tile as wide as the world: a search visits every tile in its reach, even if it doesn't exist, and small ones
    // would be millions.
    dtNavMeshParams tiles{};
    std::copy_n(made.bmin, 3, tiles.orig);
    tiles.tileWidth = tiles.tileHeight = 2 * WorldSize;
    tiles.maxTiles = 1;
    tiles.maxPolys = made.polyCount;
    // With DT_TILE_FREE_DATA the mesh owns the bytes, but only once addTile has succeeded. Until
    // then they are freed here.
    if (dtStatusFailed(Mesh.init(&tiles)) || dtStatusFailed(Mesh.addTile(bytes, size, DT_TILE_FREE_DATA, 0, nullptr))) {
        dtFree(bytes);
        return false;
    }
    return dtStatusSucceed(Query.init(&Mesh, MostSteps));
}

void NavMeshSurface::Walkable::UpdateAreas(const NavMeshData& data) {
    Version = s_Version;
    std::array<bool, DT_MAX_AREAS> isClosed{};
    // An area is closed while at least one of its obstacles is active: with Closes of 3, 0, 3, 1,
    // either obstacle 0 or obstacle 1 closes area 3. A single number left over at the end is
    // ignored.
    for (std::size_t i = 0; i + 1 < data.Closes.size(); i += 2) {
        // A negative number becomes a huge one in this cast, so the comparison below rejects it as
        // well.
        const auto area = static_cast<std::size_t>(data.Closes[i]), place = static_cast<std::size_t>(data.Closes[i + 1]);
        if (area < isClosed.size() && place < data.Obstacles.size())
            if (const NavMeshObstacle* const obstacle = data.Obstacles[place].Get())
                isClosed[area] |= obstacle->IsActiveAndEnabled();
    }
    // The cast picks the const overload of getTile, the public one. A polygon's reference is the
    // tile's base with the polygon's index in the lowest bits, so they can be joined with |.
    const dtPolyRef first = Mesh.getPolyRefBase(static_cast<const dtNavMesh&>(Mesh).getTile(0));
    for (std::size_t polygon = 0; polygon < data.Areas.size(); ++polygon)
        Mesh.setPolyFlags(first | static_cast<dtPolyRef>(polygon), isClosed[static_cast<std::size_t>(data.Areas[polygon])] ? Closed : Open);
}

NavMeshSurface::Spot NavMeshSurface::Find(const Vector3& point, float maxDistance, bool closedToo) {
    Spot nearest;
    // The negated comparison also turns away a NaN distance. An infinite one passes and is cut to
    // 1e6 below.
    if (!IsInWorld(point) || !(maxDistance >= 0))
        return nearest;
    float reach = std::min(maxDistance, 1e6f);
    for (NavMeshSurface* surface : s_Surfaces) {
        Walkable* const walkable = surface->IsActiveAndEnabled() ? surface->GetWalkable() : nullptr;
        if (!walkable)
            continue;
        // Each hit shrinks reach, so a later surface must offer a place at least as near: after a
        // hit at 2, the next one is searched only within 2. The distance is compared again because
        // the search covers a cube.
        const NearestPlace found(walkable->Query, point, reach, closedToo ? Open | Closed : Open);
        if (found.Polygon && Distance(point, found.Position) <= reach) {
            nearest = {surface, found.Polygon, found.Position};
            reach = Distance(point, found.Position);
        }
    }
    return nearest;
}

void NavMeshSurface::Walkable::FindNearestReachable(const Spot& from, Spot& end) const {
    std::array<dtPolyRef, MostSteps> polygons;
    int count = 0;
    // Spreads from the start over connected open polygons, so whatever it lists can be walked to.
    // At most MostSteps polygons are considered.
    Query.findPolysAroundCircle(
        from.Polygon, &from.Position.x, WorldSize, &FilterFor(Open), polygons.data(), nullptr, nullptr, &count, MostSteps);
    const Vector3 wanted = end.Position;
    // Starting from where the agent stands keeps the result valid even if no polygon is any
    // nearer.
    end = from;
    for (int i = 0; i < count; ++i) {
        const dtPolyRef polygon = polygons[static_cast<std::size_t>(i)];
        Vector3 place;
        if (dtStatusSucceed(Query.closestPointOnPoly(polygon, &wanted.x, &place.x, nullptr)) &&
            Distance(place, wanted) < Distance(end.Position, wanted))
            end = {from.Surface, polygon, place};
    }
}

NavMeshSurface::Way NavMeshSurface::FindWay(const Spot& from, const Spot& to) {
    Way way;
    Walkable* const walkable = from ? from.Surface->GetWalkable() : nullptr;
    if (!walkable || !to)
        return way;
    if (walkable->IsClosed(from.Polygon)) {
        // Find returns open ground only, so FindWay calls itself just once. Without open ground
        // within 10, the way is the start alone and not complete.
        if (const Spot out = Find(from.Position, 10); out)
            way = FindWay(out, to);
        way.Corners.insert(way.Corners.begin(), from.Position);
        return way;
    }

    // Ways never lead to another surface, only to the place on this one that is nearest to the goal.
    Spot end = to;
    if (!(to.Surface == from.Surface)) {
        // If this surface has no open ground in reach, the polygon is 0, findPath fails with a
        // count of 0, and the way stays empty.
        const NearestPlace nearest(walkable->Query, to.Position, 1e6f, Open);
        end.Polygon = nearest.Polygon;
        end.Position = nearest.Position;
    }
    std::array<dtPolyRef, MostSteps> polygons;
    int count = 0;
    walkable->Query.findPath(
        from.Polygon, end.Polygon, &from.Position.x, &end.Position.x, &FilterFor(Open), polygons.data(), &count, MostSteps);
    if (count == 0)
        return way;
    // When the goal can't be reached, findPath still gives a way to the polygon that seemed
    // nearest to it, so the last polygon tells the two cases apart. The second search then leads
    // to the place that is really nearest.
    const bool isReached = polygons[static_cast<std::size_t>(count - 1)] == end.Polygon;
    if (!isReached) {
        walkable->FindNearestReachable(from, end);
        walkable->Query.findPath(
            from.Polygon, end.Polygon, &from.Position.x, &end.Position.x, &FilterFor(Open), polygons.data(), &count, MostSteps);
    }
    way.Corners.resize(MostCornersOfWay);
    int corners = 0;
    walkable->Query.findStraightPath(
        &from.Position.x, &end.Position.x, polygons.data(), count, &way.Corners[0].x, nullptr, nullptr, &corners, MostCornersOfWay);
    way.Corners.resize(static_cast<std::size_t>(corners));
    // A way that fills all 512 corners may have been cut off, so it doesn't count as complete.
    way.IsComplete = isReached && to.Surface == from.Surface && corners < MostCornersOfWay;
    return way;
}

NavMeshSurface::Spot NavMeshSurface::Slide(const Spot& from, const Vector3& to) {
    Walkable* const walkable = from ? from.Surface->GetWalkable() : nullptr;
    if (!walkable || !IsInWorld(to))
        return from;
    Spot end = from;
    std::array<dtPolyRef, 64> visited;
    int count = 0;
    // An agent that was standing where an obstacle has become active may walk on.
    const dtQueryFilter& filter = FilterFor(walkable->IsClosed(from.Polygon) ? Open | Closed : Open);
    if (dtStatusFailed(walkable->Query.moveAlongSurface(
            from.Polygon, &from.Position.x, &to.x, &filter, &end.Position.x, visited.data(), &count, static_cast<int>(visited.size()))))
        return from;
    // The visited polygons run from the start to where the move ended, so the last one belongs to
    // the new position.
    if (count > 0)
        end.Polygon = visited[static_cast<std::size_t>(count - 1)];
    // moveAlongSurface doesn't put its result on the detailed ground, so the height is looked up
    // separately. If that fails, the height from the move stays.
    if (float height = 0; dtStatusSucceed(walkable->Query.getPolyHeight(end.Polygon, &end.Position.x, &height)))
        end.Position.y = height;
    return end;
}

const Class<NavMeshSurface> NavMeshSurface::s_Class("NavMeshSurface", [](Builder<NavMeshSurface>& c) {
    c.Base<Behaviour>();
    c.Saved("Radius", &NavMeshSurface::m_Radius);
    c.Saved("Height", &NavMeshSurface::m_Height);
    c.Saved("StepHeight", &NavMeshSurface::m_StepHeight);
    c.Saved("MaxSlope", &NavMeshSurface::m_MaxSlope);
    // Build takes the cell size from the baked data instead, so a change here shows only after the
    // ground is baked again.
    c.Saved("CellSize", &NavMeshSurface::m_CellSize);
    c.Saved("Baked", &NavMeshSurface::m_Baked);
});
