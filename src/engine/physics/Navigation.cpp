/*
 * Finds nearest points and paths on flat walkable ground, with Recast building the meshes and
 * Detour searching them. Surfaces and links register while enabled, and each change throws the
 * meshes away. Query builds a mesh on first demand, one for each clearance, and the searches then
 * work on it. FindPath takes the shortest way on the mesh without clearance and, where it can,
 * replaces its middle by a way on the roomier mesh.
 */
#include "engine/physics/Navigation.h"

#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/DetourNavMeshQuery.h>
#include <recastnavigation/Recast.h>

#include "engine/Game.h"
#include "engine/register/Register.h"
#include "engine/system/Log.h"

namespace Engine {

REGISTER_CLASS(NavigationSurface)
REGISTER_CLASS(NavigationLink)

namespace {

constexpr float cellHeight = 0.02f;
constexpr float stepHeight = 0.4f;
// The highest of the 16 flag bits. Surface areas 0 to 14 use the bits below it, so a filter can
// leave out links alone.
constexpr unsigned short linkFlag = 1 << 15;

template <class T, void (*Free)(T*)>
struct Freed {
    void operator()(T* thing) const { Free(thing); }
};
template <class T, void (*Free)(T*)>
using Owned = std::unique_ptr<T, Freed<T, Free>>;

struct Mesh {
    // The query works on this mesh. Members are destroyed in reverse order, so the query goes
    // first.
    Owned<dtNavMesh, dtFreeNavMesh> polygons;
    Owned<dtNavMeshQuery, dtFreeNavMeshQuery> query;
};

// The ground that is there now. Its meshes are built when they are first asked for after a change.
struct Ground {
    std::vector<NavigationSurface*> surfaces;
    std::vector<NavigationLink*> links;
    // One for each outline, written by Build and read by OnGround.
    std::vector<float> heights;
    Vector3 low{0, 0, 0}, high{0, 0, 0};
    std::map<float, Mesh> meshes;  // by how far they keep from the edges
};

Ground& TheGround() {
    // Not deleted, so it is still there while other static objects are destroyed at the end of the
    // program.
    static auto* ground = new Ground();
    return *ground;
}

struct Outline {
    std::vector<Vector3> corners;
    const NavigationSurface* surface;
    // Turned inside out, so that the first corner sets both.
    Vector3 low{INFINITY}, high{-INFINITY};

    bool Contains(float x, float z) const {
        if (x < low.x || x > high.x || z < low.z || z > high.z) return false;
        bool inside = false;
        for (std::size_t i = 0, k = corners.size() - 1; i < corners.size(); k = i++) {
            const Vector3 &a = corners[i], &b = corners[k];
            // Counts the edges to the right of the point; an odd number means inside. In a square
            // from 0 to 1 the point (0.5, 0.5) has only the right edge beyond it. An edge with
            // both ends at the same z fails the first test, which keeps the division from being by
            // zero.
            if ((a.z > z) != (b.z > z) && x < (b.x - a.x) * (z - a.z) / (b.z - a.z) + a.x) inside = !inside;
        }
        return inside;
    }
};

std::vector<Outline> Outlines(const Ground& ground) {
    std::vector<Outline> outlines;
    for (const NavigationSurface* surface : ground.surfaces) {
        if (surface->points.size() < 3) continue;
        Outline& outline = outlines.emplace_back();
        outline.surface = surface;
        for (const Vector2 point : surface->points) {
            // The outline is drawn flat: its second number is z in the host's space.
            outline.corners.push_back(surface->Host()->PointToWorld({point.x, 0, point.y}));
            outline.low = glm::min(outline.low, outline.corners.back());
            outline.high = glm::max(outline.high, outline.corners.back());
        }
    }
    // Lowest priority first, because Build lets the last outline that contains a cell win. Being
    // stable, the sort leaves equal ones in the order of enabling, so the later one lies on top.
    std::stable_sort(outlines.begin(), outlines.end(),
                     [](const Outline& a, const Outline& b) { return a.surface->priority < b.surface->priority; });
    return outlines;
}

bool Build(Ground& ground, float clearance, Mesh& mesh) {
    // Cleared before the early return, so that no heights stay behind when the last surface has
    // gone.
    ground.heights.clear();
    const std::vector<Outline> outlines = Outlines(ground);
    if (outlines.empty()) return false;

    Vector3 low = outlines[0].corners[0], high = low;
    for (const Outline& outline : outlines) {
        // The first corner stands for the whole surface, which is taken as level.
        ground.heights.push_back(outline.corners[0].y);
        low = glm::min(low, outline.low);
        high = glm::max(high, outline.high);
    }
    ground.low = low;
    ground.high = high;
    // About 400 cells along the longer side, within limits: 200 units give cells of 0.5, 20 units
    // would give 0.05 and are raised to 0.1, 1000 would give 2.5 and are cut to 1.
    const float cell = std::clamp(std::max(high.x - low.x, high.z - low.z) / 400, 0.1f, 1.0f);
    // One empty cell all round, and room above the highest surface. The ground keeps the bounds
    // without this margin.
    low -= Vector3(cell, 0, cell);
    high += Vector3(cell, 1, cell);

    rcContext context(false);
    rcConfig config{};
    config.cs = cell;
    config.ch = cellHeight;
    config.walkableHeight = 3;
    config.walkableClimb = int(stepHeight / cellHeight);
    config.maxEdgeLen = 0;
    config.maxSimplificationError = 1.1f;
    rcVcopy(config.bmin, &low.x);
    rcVcopy(config.bmax, &high.x);
    rcCalcGridSize(config.bmin, config.bmax, config.cs, &config.width, &config.height);

    const Owned<rcHeightfield, rcFreeHeightField> field(rcAllocHeightfield());
    if (!rcCreateHeightfield(&context, *field, config.width, config.height, config.bmin, config.bmax, cell, cellHeight))
        return false;
    for (int row = 0; row < config.height; row++) {
        for (int column = 0; column < config.width; column++) {
            const float x = low.x + (float(column) + 0.5f) * cell, z = low.z + (float(row) + 0.5f) * cell;
            const Outline* top = nullptr;
            for (const Outline& outline : outlines) {
                if (outline.Contains(x, z)) top = &outline;
            }
            // An unwalkable surface on top leaves the cell empty, and so cuts a hole into walkable
            // ones of lower priority.
            if (!top || !top->surface->walkable) continue;
            // In steps of cellHeight above the lowest corner: 0.5 higher is 25.
            const auto at = (unsigned short)(std::lround((top->corners[0].y - low.y) / cellHeight));
            // Recast takes area 0 as not walkable, so areas are stored one higher, from 1 to 15,
            // until the polygons are done.
            const auto area = (unsigned char)(std::clamp(top->surface->area, 0, 14) + 1);
            rcAddSpan(&context, *field, column, row, at, (unsigned short)(at + 1), area, 1);
        }
    }

    const Owned<rcCompactHeightfield, rcFreeCompactHeightfield> compact(rcAllocCompactHeightfield());
    const Owned<rcContourSet, rcFreeContourSet> contours(rcAllocContourSet());
    const Owned<rcPolyMesh, rcFreePolyMesh> polygons(rcAllocPolyMesh());
    // Each step reads what the one before it made, so the first failure ends the chain. Erosion
    // rounds up to whole cells: clearance 0.5 with cells of 0.2 takes away 3. Ground that is
    // eroded completely has no polygons and counts as a failure too.
    if (!rcBuildCompactHeightfield(&context, config.walkableHeight, config.walkableClimb, *field, *compact) ||
        !rcErodeWalkableArea(&context, int(std::ceil(clearance / cell)), *compact) ||
        !rcBuildRegionsMonotone(&context, *compact, 0, 0, 0) ||
        !rcBuildContours(&context, *compact, config.maxSimplificationError, config.maxEdgeLen, *contours) ||
        !rcBuildPolyMesh(&context, *contours, 6, *polygons) || polygons->npolys == 0) {
        return false;
    }
    for (int i = 0; i < polygons->npolys; i++) {
        // Back to the surface's own number, then one bit for it: area 3 was stored as 4 and gets
        // flag 8.
        polygons->areas[i]--;
        polygons->flags[i] = (unsigned short)(1 << polygons->areas[i]);
    }

    std::vector<float> linkEnds, linkRadii;
    std::vector<unsigned short> linkFlags;
    std::vector<unsigned char> linkAreas, linkWays;
    for (const NavigationLink* link : ground.links) {
        if (!link->Activated()) continue;
        const Vector3 from = link->Host()->Position(), to = link->Host()->PointToWorld(link->end);
        // Six numbers for each link, start then end. The lists beside it hold one entry for each
        // link in the same order, as Detour reads them by index.
        linkEnds.insert(linkEnds.end(), {from.x, from.y, from.z, to.x, to.y, to.z});
        // The mesh ends about a clearance before the real edge, so links have to reach that much
        // farther to find it.
        linkRadii.push_back(std::max(cell * 3, 0.5f) + clearance);
        linkFlags.push_back(linkFlag);
        linkAreas.push_back(15);
        linkWays.push_back(link->bothWays ? DT_OFFMESH_CON_BIDIR : 0);
    }

    dtNavMeshCreateParams params{};
    params.verts = polygons->verts;
    params.vertCount = polygons->nverts;
    params.polys = polygons->polys;
    params.polyAreas = polygons->areas;
    params.polyFlags = polygons->flags;
    params.polyCount = polygons->npolys;
    params.nvp = polygons->nvp;
    params.offMeshConVerts = linkEnds.data();
    params.offMeshConRad = linkRadii.data();
    params.offMeshConFlags = linkFlags.data();
    params.offMeshConAreas = linkAreas.data();
    params.offMeshConDir = linkWays.data();
    params.offMeshConCount = int(linkRadii.size());
    params.walkableHeight = 2;
    params.walkableClimb = stepHeight;
    rcVcopy(params.bmin, polygons->bmin);
    rcVcopy(params.bmax, polygons->bmax);
    params.cs = cell;
    params.ch = cellHeight;
    params.buildBvTree = true;
    unsigned char* data = nullptr;
    int size = 0;
    if (!dtCreateNavMeshData(&params, &data, &size)) return false;
    mesh.polygons.reset(dtAllocNavMesh());
    // With this flag the mesh frees the data itself once init has succeeded. After a failure it is
    // still ours to free.
    if (dtStatusFailed(mesh.polygons->init(data, size, DT_TILE_FREE_DATA))) {
        dtFree(data);
        return false;
    }
    mesh.query.reset(dtAllocNavMeshQuery());
    return dtStatusSucceed(mesh.query->init(mesh.polygons.get(), 4096));
}

dtNavMeshQuery* Query(float clearance) {
    Ground& ground = TheGround();
    // The entry is there before the build, so a failed build is remembered as an empty mesh and
    // not tried again until something changes.
    const auto [found, isNew] = ground.meshes.try_emplace(clearance);
    Mesh& mesh = found->second;
    if (isNew && !Build(ground, clearance, mesh)) {
        // With clearance a failure can be ordinary, as narrow ground may vanish altogether; only
        // the plain mesh is worth an error.
        if (clearance == 0 && !ground.surfaces.empty()) Log::Error("The walkable ground could not be built");
        // Drops a half-built mesh, so that callers get no query at all.
        mesh = {};
    }
    return mesh.query.get();
}

// Queries handed out earlier are gone after this, so a pointer from Query must not be kept across
// changes.
void Changed() {
    TheGround().meshes.clear();
}

dtQueryFilter FilterFor(unsigned areas, bool links) {
    dtQueryFilter filter;
    // The mask keeps the caller's areas off the link bit: with all 16 bits set and links false,
    // the filter still lets no link through.
    filter.setIncludeFlags((unsigned short)((areas & (linkFlag - 1u)) | (links ? linkFlag : 0)));
    return filter;
}

// The mesh is a little coarse in height; the ground isn't.
Vector3 OnGround(Vector3 point) {
    float best = point.y;
    // Only heights closer than 0.06 count, and the closest wins: 1.03 between grounds at 1 and
    // 1.05 becomes 1.05. With none that close, the point keeps its own height.
    float distance = 3 * cellHeight;
    for (const float height : TheGround().heights) {
        if (std::abs(height - point.y) < distance) {
            distance = std::abs(height - point.y);
            best = height;
        }
    }
    return {point.x, best, point.z};
}

dtPolyRef Nearest(dtNavMeshQuery& query, Vector3 position, const dtQueryFilter& filter, float reach, Vector3& nearest) {
    const Vector3 extents{reach, reach, reach};
    dtPolyRef polygon = 0;
    query.findNearestPoly(&position.x, &extents.x, &filter, &polygon, &nearest.x);
    // 0 when nothing is within reach; nearest is then not to be used.
    return polygon;
}

// Looks near by first, which is quick, then everywhere. Detour walks through all the space that it is asked to search,
// so a far place is first drawn near.
dtPolyRef Nearest(dtNavMeshQuery& query, Vector3 position, const dtQueryFilter& filter, Vector3& nearest) {
    if (const dtPolyRef polygon = Nearest(query, position, filter, 1, nearest)) return polygon;
    const Vector3 low = TheGround().low, high = TheGround().high;
    const float size = Distance(low, high);
    // With a diagonal of 100, a point 10000 away is drawn to at most 100 beyond the bounds on each
    // axis, and a reach of 201 from there covers the whole ground.
    return Nearest(query, glm::clamp(position, low - size, high + size), filter, 2 * size + 1, nearest);
}

// Between the points of this mesh that are nearest to the two; the goal must lie within reach of it.
std::optional<NavigationPath> PathOn(dtNavMeshQuery* query, Vector3 from, Vector3 to, float reach, unsigned areas,
                                     bool links) {
    if (!query) return std::nullopt;
    // Both ends must lie on surfaces, so they are looked up without links. Only the way between
    // them may use links.
    const dtQueryFilter ground = FilterFor(areas, false), filter = FilterFor(areas, links);
    Vector3 start, end;
    // The start may be any distance away, as this search widens; the goal gets one search within
    // reach.
    const dtPolyRef first = Nearest(*query, from, ground, start);
    const dtPolyRef last = Nearest(*query, to, ground, reach, end);
    if (!first || !last) return std::nullopt;

    constexpr int most = 1024;
    std::array<dtPolyRef, most> polygons;
    int count = 0;
    query->findPath(first, last, &start.x, &end.x, &filter, polygons.data(), &count, most);
    // When the goal can't be reached, Detour gives the way to the polygon closest to it. Such a
    // partial way doesn't end in the goal's polygon and is refused.
    if (count == 0 || polygons[std::size_t(count) - 1] != last) return std::nullopt;
    std::array<Vector3, most> corners;
    // Goes in as the number of polygons and comes out as the number of corners.
    query->findStraightPath(&start.x, &end.x, polygons.data(), count, &corners[0].x, nullptr, nullptr, &count, most);
    NavigationPath path;
    std::ranges::transform(corners.begin(), corners.begin() + count, std::back_inserter(path), OnGround);
    return path;
}

}  // namespace

void NavigationSurface::OnEnable() {
    TheGround().surfaces.push_back(this);
    Changed();
}
void NavigationSurface::OnDisable() {
    std::erase(TheGround().surfaces, this);
    Changed();
}
void NavigationLink::OnEnable() {
    TheGround().links.push_back(this);
    Changed();
}
void NavigationLink::OnDisable() {
    std::erase(TheGround().links, this);
    Changed();
}
void NavigationLink::SetActivated(bool value) {
    // Setting the same value again keeps the meshes.
    if (std::exchange(activated, value) != value) Changed();
}

std::optional<Vector3> Navigation::NearestPoint(Vector3 position, unsigned areas, float clearance) {
    dtNavMeshQuery* query = Query(clearance);
    Vector3 nearest;
    if (!query || !Nearest(*query, position, FilterFor(areas, false), nearest)) return std::nullopt;
    return OnGround(nearest);
}

std::optional<NavigationPath> Navigation::FindPath(Vector3 from, Vector3 to, unsigned areas, bool links,
                                                   float clearance) {
    const auto anyWay = [&](Vector3 start, Vector3 end) { return PathOn(Query(0), start, end, 0.5f, areas, links); };
    const std::optional<NavigationPath> shortest = anyWay(from, to);
    if (!shortest || clearance <= 0) return shortest;
    // Moved onto the ground, so that the pieces below join the ends of the path already found.
    from = shortest->front();
    to = shortest->back();
    // The roomier mesh begins farther from the edges, so a goal close to one needs the longer
    // reach.
    const std::optional<NavigationPath> roomy = PathOn(Query(clearance), from, to, 2 + clearance, areas, links);
    // Too short for a detour through open ground: with clearance 0.5, anything up to 1 apart keeps
    // the plain path.
    if (!roomy || Distance(from, to) <= 2 * clearance) return shortest;
    // Three pieces: from the start to the roomy way, along it, and from its end to the goal. If
    // either joint can't be walked, the plain path stays.
    std::optional<NavigationPath> path = anyWay(from, roomy->front());
    const std::optional<NavigationPath> end = anyWay(roomy->back(), to);
    if (!path || !end) return shortest;
    path->insert(path->end(), roomy->begin(), roomy->end());
    path->insert(path->end(), end->begin(), end->end());
    // The pieces repeat the point where they meet; neighbours closer than 0.001 become one.
    path->erase(std::unique(path->begin(), path->end(), [](Vector3 a, Vector3 b) { return Distance(a, b) < 1e-3f; }),
                path->end());
    return path;
}

namespace {
const Game::Reset forgetsGround([] {
    TheGround().surfaces.clear();
    TheGround().links.clear();
    Changed();
});
}  // namespace

}  // namespace Engine
