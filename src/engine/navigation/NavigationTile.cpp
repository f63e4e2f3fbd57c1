/*
 * Builds the data of one navigation tile from a request alone, so that it can run on a worker.
 * Triangles become voxels, voxels become places to stand, and these become regions, contours and
 * polygons with Recast; Detour then packs the polygons and links into one block. A tile without
 * sources or without walkable polygons comes back empty, while a failing step throws. Tile size
 * and margin come from the same conversion of settings that the surface uses for its grid, so both
 * must keep using it.
 */
#include "engine/navigation/NavigationTile.h"

#include <DetourNavMesh.h>
#include <DetourNavMeshBuilder.h>
#include <Recast.h>

#include <algorithm>
#include <cstring>

#include "engine/base/Error.h"
#include "engine/types/Describe.h"

namespace engine {

void NavigationSettings::Describe(TypeBuilder& type) {
  type.Class<NavigationSettings>()
      .Field("agentRadius", &NavigationSettings::agentRadius)
      .Field("agentHeight", &NavigationSettings::agentHeight)
      .Field("maxSlope", &NavigationSettings::maxSlope)
      .Field("stepHeight", &NavigationSettings::stepHeight)
      .Field("voxelSize", &NavigationSettings::voxelSize)
      .Field("tileSize", &NavigationSettings::tileSize);
}

// Detour allocates the block, so its own function has to free it.
void NavigationTile::Free::operator()(unsigned char* data) const noexcept { dtFree(data); }

namespace {

template <class T, void (*free)(T*)>
struct Freer {
  // Makes a deleter of one of Recast's free functions, so that early returns and errors release
  // what was allocated.
  void operator()(T* object) const { free(object); }
};
using Heightfield = std::unique_ptr<rcHeightfield, Freer<rcHeightfield, rcFreeHeightField>>;
using CompactHeightfield = std::unique_ptr<rcCompactHeightfield, Freer<rcCompactHeightfield, rcFreeCompactHeightfield>>;
using Contours = std::unique_ptr<rcContourSet, Freer<rcContourSet, rcFreeContourSet>>;
using PolyMesh = std::unique_ptr<rcPolyMesh, Freer<rcPolyMesh, rcFreePolyMesh>>;
using DetailMesh = std::unique_ptr<rcPolyMeshDetail, Freer<rcPolyMeshDetail, rcFreePolyMeshDetail>>;

void Check(bool done) {
  // Recast and Detour report failure by returning false; as an exception it reaches the surface,
  // which gives it to the task of the build.
  if (!done) throw InvalidOperationError("A tile of a navigation surface can't be built.");
}

rcConfig ConfigOf(const NavigationSettings& settings) {
  rcConfig config{};
  config.cs = std::max(settings.voxelSize, 0.05f);
  config.ch = config.cs / 4;
  config.walkableSlopeAngle = settings.maxSlope;
  // Rounded to the careful side. With voxels of 0.2 the height step is 0.05: an agent 1.82 high
  // needs 37 steps, a step height of 0.32 allows 6, and a radius of 0.5 takes 3 voxels.
  config.walkableHeight = static_cast<int>(std::ceil(settings.agentHeight / config.ch));
  config.walkableClimb = static_cast<int>(settings.stepHeight / config.ch);
  config.walkableRadius = static_cast<int>(std::clamp(std::ceil(settings.agentRadius / config.cs), 0.0f, 100.0f));
  config.maxEdgeLen = static_cast<int>(12 / config.cs);
  config.maxSimplificationError = 1.3f;
  // Areas count voxels seen from above: at 0.2 per voxel, 64 are 2.56 square units and 400 are 16.
  config.minRegionArea = 64;
  config.mergeRegionArea = 400;
  config.maxVertsPerPoly = DT_VERTS_PER_POLYGON;
  config.detailSampleDist = config.cs * 6;
  config.detailSampleMaxError = config.ch;
  config.tileSize = static_cast<int>(std::clamp(std::round(settings.tileSize / config.cs), 8.0f, 500.0f));
  // The margin must be wider than the radius, because erosion also eats inwards from the rim of
  // the field; otherwise gaps would open between neighboring tiles.
  config.borderSize = config.walkableRadius + 3;
  config.width = config.height = config.tileSize + config.borderSize * 2;
  return config;
}

// Detour's numbers: 0 is no ground at all.
unsigned char MarkOf(int area) { return static_cast<unsigned char>(area == kBlockedArea ? RC_NULL_AREA : area + 1); }

void Rasterize(rcContext& context, const rcConfig& config, const NavigationSource& source, rcHeightfield& solid) {
  const auto& m = source.pose.m;
  const size_t count = source.shape->vertices.size();
  std::vector<float> vertices;
  vertices.reserve(count * 3);
  for (const Vector3 v : source.shape->vertices) {
    for (int row = 0; row < 3; ++row) {
      // The matrix is indexed by column, then row, and column 3 is the position.
      vertices.push_back(m[0][row] * v.x + m[1][row] * v.y + m[2][row] * v.z + m[3][row]);
    }
  }
  const auto isPlace = [&](int vertex) {
    const float* at = &vertices[static_cast<size_t>(vertex) * 3];
    return IsPlace({at[0], at[1], at[2]});
  };
  std::vector<int> triangles;
  triangles.reserve(source.shape->triangles.size());
  for (size_t i = 0; i + 2 < source.shape->triangles.size(); i += 3) {
    const int* corners = &source.shape->triangles[i];
    // A triangle with an unusable corner is left out whole. The vertices all stay, so the other
    // indices remain right.
    if (std::all_of(corners, corners + 3, isPlace)) triangles.insert(triangles.end(), corners, corners + 3);
  }
  // The sign of the determinant tells whether the pose mirrors: a scale of (-1, 1, 1) gives -1.
  // Swapping two corners then turns each triangle's front outwards again.
  const Vector3 x{m[0][0], m[0][1], m[0][2]}, y{m[1][0], m[1][1], m[1][2]}, z{m[2][0], m[2][1], m[2][2]};
  if (Dot(Cross(x, y), z) < 0) {  // mirrored: its front would look inwards
    for (size_t i = 0; i + 2 < triangles.size(); i += 3) std::swap(triangles[i], triangles[i + 1]);
  }
  const int triangleCount = static_cast<int>(triangles.size() / 3);
  std::vector<unsigned char> areas(static_cast<size_t>(triangleCount), RC_NULL_AREA);
  const unsigned char mark = MarkOf(source.area);
  // Blocked things skip the marking but are still rasterized: nobody walks on them, yet they stand
  // in the way.
  if (mark != RC_NULL_AREA) {
    rcMarkWalkableTriangles(&context, config.walkableSlopeAngle, vertices.data(), static_cast<int>(count),
                            triangles.data(), triangleCount, areas.data());
    // Recast marks triangles that are flat enough with its own number; the source's area takes its
    // place, and steep ones stay unwalkable.
    for (unsigned char& area : areas) area = area == RC_NULL_AREA ? area : mark;
  }
  Check(rcRasterizeTriangles(&context, vertices.data(), static_cast<int>(count), triangles.data(), areas.data(),
                             triangleCount, solid, config.walkableClimb));
}

// Voxels know only the faces of a box. If it's high enough to stand in, what lies under its roof looks like ground.
void CutInside(rcContext& context, const rcConfig& config, const NavigationSource& source,
               rcCompactHeightfield& compact) {
  const auto& m = source.pose.m;
  // The box's upward axis may lean by less than about a hundredth; a tilted box doesn't fill the
  // upright prism that is cut below.
  const bool isUpright = std::abs(m[1][0]) + std::abs(m[1][2]) < 0.01f * std::abs(m[1][1]);
  if (!source.isBox || !isUpright || source.bounds.Size().y < static_cast<float>(config.walkableHeight) * config.ch)
    return;
  constexpr Vector3 kCorners[] = {{-0.5f, 0, -0.5f}, {-0.5f, 0, 0.5f}, {0.5f, 0, 0.5f}, {0.5f, 0, -0.5f}};
  Vector3 corners[4];
  for (int i = 0; i < 4; ++i) corners[i] = source.pose.Point(kCorners[i]);
  // From one height step under the floor to two under the roof, so the roof itself stays ground. A
  // box from 0 to 3 with steps of 0.05 is cut from -0.05 to 2.9.
  rcMarkConvexPolyArea(&context, &corners[0].x, 4, source.bounds.Min().y - config.ch,
                       source.bounds.Max().y - 2 * config.ch, RC_NULL_AREA, compact);
}

// The tile's part of the world in voxels, with a margin around it. None where there is nothing.
Heightfield Voxels(rcContext& context, const rcConfig& config, const NavigationTileRequest& request) {
  float low = INFINITY, high = -INFINITY;
  for (const NavigationSource& source : request.sources) {
    low = std::min(low, source.bounds.Min().y);
    high = std::max(high, source.bounds.Max().y);
  }
  // Without sources low is still infinite and high its negative.
  if (low > high) return nullptr;
  // Voxels are full up to their top. Half of one lower, heights that are multiples of theirs come out exactly.
  low = (std::floor(low / config.ch) - 0.5f) * config.ch;
  const auto [size, margin] = SizeOfTiles(request.settings);
  const float around = size / 2 + margin;
  const float x = static_cast<float>(request.x) * size, z = static_cast<float>(request.z) * size;
  // Tiles are centered on multiples of their size, as in the surface's grid. Size and both margins
  // together are just as wide as the voxels of the configuration.
  const float min[] = {x - around, low, z - around};
  const float max[] = {x + around, high + config.ch, z + around};

  Heightfield solid(rcAllocHeightfield());
  Check(rcCreateHeightfield(&context, *solid, config.width, config.height, min, max, config.cs, config.ch));
  for (const NavigationSource& source : request.sources) Rasterize(context, config, source, *solid);
  // First, low obstacles that can be stepped onto become walkable; the next two filters can then
  // still take away ledges and places without enough headroom.
  rcFilterLowHangingWalkableObstacles(&context, config.walkableClimb, *solid);
  rcFilterLedgeSpans(&context, config.walkableHeight, config.walkableClimb, *solid);
  rcFilterWalkableLowHeightSpans(&context, config.walkableHeight, *solid);
  return solid;
}

// The places where an agent can stand, in regions.
CompactHeightfield Places(rcContext& context, const rcConfig& config, const NavigationTileRequest& request,
                          rcHeightfield& solid) {
  CompactHeightfield places(rcAllocCompactHeightfield());
  Check(rcBuildCompactHeightfield(&context, config.walkableHeight, config.walkableClimb, solid, *places));
  // Before the erosion, so that agents also keep their radius away from what is cut out.
  for (const NavigationSource& source : request.sources) CutInside(context, config, source, *places);
  // Takes the agent's radius off the rim of the ground, so that paths can treat the agent as a
  // point.
  Check(rcErodeWalkableArea(&context, config.walkableRadius, *places));
  // The regions are grown from these distances, so they have to be there first. The border given
  // to the regions keeps the margin out of the polygons.
  Check(rcBuildDistanceField(&context, *places));
  Check(rcBuildRegions(&context, *places, config.borderSize, config.minRegionArea, config.mergeRegionArea));
  return places;
}

struct Polygons {
  PolyMesh mesh;  // none where nobody can walk
  DetailMesh heights;
};

Polygons PolygonsOf(rcContext& context, const rcConfig& config, rcCompactHeightfield& places) {
  const Contours contours(rcAllocContourSet());
  Check(rcBuildContours(&context, places, config.maxSimplificationError, config.maxEdgeLen, *contours));
  if (contours->nconts == 0) return {};
  PolyMesh mesh(rcAllocPolyMesh());
  Check(rcBuildPolyMesh(&context, *contours, config.maxVertsPerPoly, *mesh));
  if (mesh->npolys == 0) return {};
  DetailMesh heights(rcAllocPolyMeshDetail());
  Check(rcBuildPolyMeshDetail(&context, *mesh, places, config.detailSampleDist, config.detailSampleMaxError, *heights));
  // Takes back what voxels add. With steps of 0.05, a floor at 0 starts its field at -0.025 and
  // fills one voxel up to 0.025; Recast's detail heights lie one step higher, at 0.075, which is
  // 1.5 steps too high.
  for (int i = 0; i < heights->nverts; ++i) heights->verts[i * 3 + 1] -= 1.5f * config.ch;
  for (int i = 0; i < mesh->npolys; ++i) {
    // Undoes the one that MarkOf added, and gives each area its own bit for filters: area 3 was
    // marked 4 and gets flag 8. Flags have sixteen bits, so areas from 0 to 15 fit.
    --mesh->areas[i];
    mesh->flags[i] = static_cast<unsigned short>(1 << mesh->areas[i]);
  }
  return {std::move(mesh), std::move(heights)};
}

// Links that begin in the tile, in the lists that Detour reads.
struct Jumps {
  std::vector<float> ends, reaches;
  std::vector<unsigned short> flags;
  std::vector<unsigned char> areas, directions;
  std::vector<unsigned int> ids;

  explicit Jumps(const std::vector<NavigationJump>& jumps) {
    for (const NavigationJump& jump : jumps) {
      // Two points of three numbers for each link; the other lists have one entry for each, in the
      // same order.
      for (const Vector3 v : {jump.start, jump.end}) ends.insert(ends.end(), {v.x, v.y, v.z});
      reaches.push_back(jump.reach);
      // The same bit as for polygons, so one mask of areas filters both.
      flags.push_back(static_cast<unsigned short>(1 << jump.area));
      areas.push_back(static_cast<unsigned char>(jump.area));
      directions.push_back(jump.bothWays ? DT_OFFMESH_CON_BIDIR : 0);
      ids.push_back(jump.id);
    }
  }

  void AddTo(dtNavMeshCreateParams& params) const {
    // Only pointers are passed on, so this object must live until Detour has made the data.
    params.offMeshConVerts = ends.data();
    params.offMeshConRad = reaches.data();
    params.offMeshConFlags = flags.data();
    params.offMeshConAreas = areas.data();
    params.offMeshConDir = directions.data();
    params.offMeshConUserID = ids.data();
    params.offMeshConCount = static_cast<int>(ids.size());
  }
};

void AddPolygons(const Polygons& polygons, dtNavMeshCreateParams& params) {
  const auto& [mesh, heights] = polygons;
  // These arrays still belong to the Recast meshes, which must outlive the call that packs them.
  params.verts = mesh->verts;
  params.vertCount = mesh->nverts;
  params.polys = mesh->polys;
  params.polyAreas = mesh->areas;
  params.polyFlags = mesh->flags;
  params.polyCount = mesh->npolys;
  params.nvp = mesh->nvp;
  params.detailMeshes = heights->meshes;
  params.detailVerts = heights->verts;
  params.detailVertsCount = heights->nverts;
  params.detailTris = heights->tris;
  params.detailTriCount = heights->ntris;
  // Recast has already taken the border off these bounds, so they are those of the tile without
  // its margin.
  std::memcpy(params.bmin, mesh->bmin, sizeof params.bmin);
  std::memcpy(params.bmax, mesh->bmax, sizeof params.bmax);
}

}  // namespace

NavigationTileSize SizeOfTiles(const NavigationSettings& settings) {
  const rcConfig config = ConfigOf(settings);
  // The real size after rounding to voxels, which can differ from the setting: 10.05 with voxels
  // of 0.2 gives 50 voxels, or 10 units. A radius of 0.5 makes a border of 3 + 3 voxels, a margin
  // of 1.2.
  return {static_cast<float>(config.tileSize) * config.cs, static_cast<float>(config.borderSize) * config.cs};
}

NavigationTile BuildNavigationTile(const NavigationTileRequest& request) {
  const rcConfig config = ConfigOf(request.settings);
  rcContext context(false);
  const Heightfield solid = Voxels(context, config, request);
  if (!solid) return {};
  const CompactHeightfield places = Places(context, config, request, *solid);
  const Polygons polygons = PolygonsOf(context, config, *places);
  // Links alone make no tile; they need ground to begin on.
  if (!polygons.mesh) return {};
  const Jumps jumps(request.jumps);

  dtNavMeshCreateParams params{};
  AddPolygons(polygons, params);
  jumps.AddTo(params);
  // In units of the world, unlike the voxel counts in the configuration.
  params.walkableHeight = request.settings.agentHeight;
  params.walkableRadius = request.settings.agentRadius;
  params.walkableClimb = request.settings.stepHeight;
  params.tileX = request.x;
  // Detour's second tile number runs along z here, since y is up.
  params.tileY = request.z;
  params.cs = config.cs;
  params.ch = config.ch;
  params.buildBvTree = true;
  unsigned char* data = nullptr;
  NavigationTile tile;
  Check(dtCreateNavMeshData(&params, &data, &tile.size));
  // From here on the tile owns the block and frees it.
  tile.data.reset(data);
  return tile;
}

}  // namespace engine
