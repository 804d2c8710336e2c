/*
 * Turns a block-shaped mesh into smooth flat outlines. FlattenMesh keeps the low triangles, Faces
 * groups them into lands, CoastOf and Thinned make control points from each boundary, Resample
 * rounds them and MeshOf fills the curve with triangles. GetMesh does this for all lands at one
 * common scale, GetMainlandMesh only for the biggest. The mainland path also stores its area and
 * control points; the latter feed the separate open curve of CreateNodeVector and DeBoor.
 */
#include "spare/world/CountrySmoother.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>
#include <tuple>

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/world/map/Triangulator.h"
#include "spare/world/EdgeHelpers.h"

namespace game {

namespace {
constexpr std::size_t Index(int place) { return static_cast<std::size_t>(place); }

// Compares without tolerance: vertices count as one place only if all three coordinates are equal.
auto KeyOf(Vec3 point) { return std::tuple(point.x, point.y, point.z); }

// The vertices of the base's boundary that belong to this land, mirrored at the origin.
CountrySmoother::Loop CoastOf(const PlainMesh& land, const PlainMesh& base) {
  // Matches by place because PartOf has renumbered the land's vertices. The order of the coast
  // comes from the sorted edges of the whole base.
  std::map<std::tuple<float, float, float>, bool> isHere;
  for (const int corner : land.triangles) isHere[KeyOf(land.vertices[Index(corner)])] = true;
  CountrySmoother::Loop coast;
  for (const auto& edge : EdgeHelpers::SortEdges(EdgeHelpers::FindBoundary(EdgeHelpers::GetEdges(base.triangles)))) {
    const Vec3 point = base.vertices[Index(edge.v1)];
    if (isHere.contains(KeyOf(point))) coast.push_back(point * -1);
  }
  return coast;
}

CountrySmoother::Loop Thinned(const CountrySmoother::Loop& points, float distance) {
  CountrySmoother::Loop kept;
  for (const Vec3 point : points) {
    // Checks against all kept points, not just the previous one, so the first point of a cluster
    // stays. With distance 1, the places 0, 0.6 and 1.2 on a line become 0 and 1.2. Distance 0
    // still removes exact duplicates.
    if (std::ranges::all_of(kept, [&](Vec3 other) { return (point - other).Length() > distance; })) {
      kept.push_back(point);
    }
  }
  return kept;
}

PlainMesh MeshOf(const CountrySmoother::Loop& loop) {
  std::vector<Vec2> polygon;
  PlainMesh mesh;
  for (const Vec3 point : loop) {
    polygon.push_back({point.x, point.z});
    // Z becomes Y, so the shape stands in the XY plane. Vertices and polygon share one order,
    // which lets the triangulator's numbers serve as vertex numbers.
    mesh.vertices.push_back({point.x, point.z, 0});
  }
  mesh.triangles = Triangulator(polygon).Triangulate();
  mesh.RecalculateNormals();
  return mesh;
}

// Copies only the vertices that `triangles` use.
PlainMesh PartOf(const PlainMesh& mesh, const std::vector<int>& triangles) {
  PlainMesh part;
  std::map<int, int> numbers;
  for (const int triangle : triangles) {
    for (std::size_t i = 3 * Index(triangle); i < 3 * Index(triangle) + 3; ++i) {
      // A vertex gets the next free number when it is first met: corners 7, 9, 4 and then 9, 7, 5
      // become 0, 1, 2 and 1, 0, 3.
      const auto [found, isNew] = numbers.emplace(mesh.triangles[i], static_cast<int>(part.vertices.size()));
      if (isNew) part.vertices.push_back(mesh.vertices[Index(mesh.triangles[i])]);
      part.triangles.push_back(found->second);
    }
  }
  return part;
}
}  // namespace

// ---- all steps ----

PlainMesh CountrySmoother::GetMesh(const PlainMesh& mesh, Vec2 rectSize, int steps, float vertexDistance) {
  PlainMesh all;
  for (const Loop& loop : GetPoints(mesh, rectSize, steps, vertexDistance)) {
    const PlainMesh land = MeshOf(loop);
    // Each land numbers its vertices from 0, so its corners move up by the number of vertices
    // already there.
    const int first = static_cast<int>(all.vertices.size());
    all.vertices.insert(all.vertices.end(), land.vertices.begin(), land.vertices.end());
    for (const int corner : land.triangles) all.triangles.push_back(first + corner);
  }
  all.RecalculateNormals();
  return all;
}
PlainMesh CountrySmoother::GetMainlandMesh(const PlainMesh& mesh, int steps, float vertexDistance) {
  return MeshOf(GetMainlandPoints(mesh, steps, vertexDistance));
}

std::vector<CountrySmoother::Loop> CountrySmoother::GetPoints(const PlainMesh& mesh, Vec2 rectSize, int steps,
                                                              float vertexDistance) {
  std::vector<Loop> loops = GetEdgeVerticesWithIslands(mesh, vertexDistance, rectSize);
  for (Loop& loop : loops) loop = Resample(loop, steps);
  return loops;
}
CountrySmoother::Loop CountrySmoother::GetMainlandPoints(const PlainMesh& mesh, int steps, float vertexDistance) {
  // Kept so that CacheControlPoints can copy them later; GetMesh and GetPoints leave them
  // unchanged.
  controlPoints_ = GetEdgeVertices(mesh, vertexDistance);
  return Resample(controlPoints_, steps);
}

// ---- single steps ----

PlainMesh CountrySmoother::FlattenMesh(const PlainMesh& mesh) const {
  const float height = heightReferenceObject ? heightReferenceObject->Place().Position().y : heightReferenceFloat;
  // Copies all vertices, used or not, so that the triangles' vertex numbers stay valid.
  PlainMesh flat{mesh.vertices, {}, {}};
  for (std::size_t i = 0; i + 2 < mesh.triangles.size(); i += 3) {
    const auto corners = std::span(mesh.triangles).subspan(i, 3);
    const auto isLow = [&](int corner) { return mesh.vertices[Index(corner)].y < height + errorAdjustment; };
    // One high corner is enough to drop a triangle, which removes the walls along with the top.
    if (std::ranges::all_of(corners, isLow)) {
      flat.triangles.insert(flat.triangles.end(), corners.begin(), corners.end());
    }
  }
  return flat;
}

namespace {
// Finds adjacent triangles, even if a mesh has several vertices in the same place.
class Faces {
 public:
  // Keeps a reference, so the mesh must outlive this object.
  explicit Faces(const PlainMesh& mesh) : mesh_(mesh) {
    for (int face = 0; face < Count(); ++face) {
      for (int edge = 0; edge < 3; ++edge) beside_[EdgeOf(face, edge)].push_back(face);
    }
  }
  int Count() const { return static_cast<int>(mesh_.triangles.size() / 3); }

  std::vector<int> Flood(int first, float angle) const {
    constexpr float rounding = 0.1f;  // degrees
    // The bend is measured between neighbours, not from the first triangle: a surface that curves
    // by 5 degrees at each edge is followed all the way with angle 5. The cosine falls as the
    // angle grows, hence "less than" means a sharper bend.
    const float least = std::cos((angle + rounding) * std::numbers::pi_v<float> / 180);
    std::vector<bool> isKnown(Index(Count()));
    std::vector<int> island = {first};
    isKnown[Index(first)] = true;
    // The list is both the queue and the result. It grows during the loop, so it is walked by
    // index; marking a triangle when it is added keeps it from entering twice.
    for (std::size_t next = 0; next < island.size(); ++next) {
      const int face = island[next];
      for (int edge = 0; edge < 3; ++edge) {
        for (const int other : beside_.at(EdgeOf(face, edge))) {
          if (isKnown[Index(other)] || Bends(NormalOf(face), NormalOf(other), least)) continue;
          isKnown[Index(other)] = true;
          island.push_back(other);
        }
      }
    }
    return island;
  }

 private:
  using Point = std::tuple<float, float, float>;
  Vec3 Corner(int face, int corner) const {
    // The remainder lets EdgeOf ask for corner 3, which closes the triangle at corner 0.
    return mesh_.vertices[Index(mesh_.triangles[Index(3 * face + corner % 3)])];
  }
  std::pair<Point, Point> EdgeOf(int face, int edge) const {
    // Sorting the ends gives both directions of an edge the same key. The list form of std::minmax
    // returns copies; the form with two arguments would return references to temporaries.
    return std::minmax({KeyOf(Corner(face, edge)), KeyOf(Corner(face, edge + 1))});
  }
  // Triangles without area have no normal, and never separate other triangles.
  static bool Bends(Vec3 normal, Vec3 other, float least) {
    return normal != Vec3() && other != Vec3() && base::Dot(normal, other) < least;
  }
  Vec3 NormalOf(int face) const {
    const Vec3 first = Corner(face, 0);
    return base::Cross(Corner(face, 1) - first, Corner(face, 2) - first).Normalized();
  }

  const PlainMesh& mesh_;
  std::map<std::pair<Point, Point>, std::vector<int>> beside_;
};
}  // namespace

std::vector<int> CountrySmoother::SelectIsland(const PlainMesh& mesh, int startFace, float angle) {
  const Faces faces(mesh);
  return startFace >= 0 && startFace < faces.Count() ? faces.Flood(startFace, angle) : std::vector<int>();
}

std::vector<PlainMesh> CountrySmoother::GetLands(const PlainMesh& mesh) {
  const Faces faces(mesh);
  std::vector<PlainMesh> lands;
  std::vector<bool> isKnown(Index(faces.Count()));
  for (int first = 0; first < faces.Count(); ++first) {
    if (isKnown[Index(first)]) continue;
    // Angle 0 joins only triangles in nearly the same plane. Being neighbours works both ways, so
    // floods from different starts cannot share a triangle, and each triangle lands in exactly one
    // part.
    const std::vector<int> land = faces.Flood(first, 0);
    for (const int face : land) isKnown[Index(face)] = true;
    lands.push_back(PartOf(mesh, land));
  }
  return lands;
}
PlainMesh CountrySmoother::GetBiggestLand(const PlainMesh& mesh) {
  const std::vector<PlainMesh> lands = GetLands(mesh);
  // Compares extents, not areas: (5, 0, 0.5) with length 5.02 beats (3.5, 0, 3.5) with 4.95.
  const auto size = [](const PlainMesh& land) { return land.Extents().Length(); };
  return lands.empty() ? PlainMesh() : *std::ranges::max_element(lands, {}, size);
}

std::vector<CountrySmoother::Loop> CountrySmoother::GetEdgeVerticesWithIslands(const PlainMesh& mesh,
                                                                               float vertexDistance,
                                                                               Vec2 rectSize) const {
  const PlainMesh base = FlattenMesh(mesh);
  const Vec3 center = base.Center(), half = base.Extents();
  constexpr float least = 1e-6f;
  // The smaller ratio fits the base into the rectangle without distortion: 20 by 20 in 100 by 50
  // gives 2.5. The lower bound avoids a division by zero for a base without width.
  const float scale = std::min(rectSize.x / std::max(2 * half.x, least), rectSize.y / std::max(2 * half.z, least));
  std::vector<Loop> loops;
  for (const PlainMesh& land : GetLands(base)) {
    Loop coast = CoastOf(land, base);
    // The points are already negated, so adding the center measures them from it: center 10 and
    // vertex 12 give -2. All lands share center and scale, which keeps their relative positions.
    // Thinning follows, so `vertexDistance` counts in scaled units.
    for (Vec3& point : coast) point = (center + point) * scale;
    loops.push_back(Thinned(coast, vertexDistance));
  }
  return loops;
}

CountrySmoother::Loop CountrySmoother::GetEdgeVertices(const PlainMesh& mesh, float vertexDistance) {
  const PlainMesh base = FlattenMesh(mesh), mainland = GetBiggestLand(base);
  countryArea = MeshUtils::GetMeshArea(mainland);
  if (countryArea <= 0) return {};
  // Area grows with the square of the scale: an area of 4250 with a target of 17000 gives 2.
  const float scale = std::sqrt(defaultCircleArea / countryArea);
  const Vec3 center = mainland.Center();
  Loop coast = CoastOf(mainland, base);
  for (Vec3& point : coast) point = (center + point) * scale;
  return Thinned(coast, vertexDistance);
}

// ---- curves ----

CountrySmoother::Loop CountrySmoother::Resample(const Loop& points, int degree) {
  constexpr float step = 0.0015f;
  const int count = static_cast<int>(points.size());
  if (count == 0) return {};
  // A curve of this degree needs `degree + 1` control points, so few points lower it. A single
  // point still works with degree 1, as the remainder below repeats it.
  degree = std::clamp(degree, 1, std::max(count - 1, 1));
  Loop samples;
  for (float part = 0; part < 1; part += step) {
    const float at = part * static_cast<float>(count);
    const int span = static_cast<int>(at);
    Loop near;  // the control points at this place, interpolated step by step
    // The remainder wraps around to the first points, which closes the curve.
    for (int j = 0; j <= degree; ++j) near.push_back(points[Index((span + j) % count)]);
    for (int r = 1; r <= degree; ++r) {
      // Runs downwards because each step needs the previous round's value at `j - 1`. For degree 1
      // and `at` 2.25, the share is 0.25, which gives 0.75 of point 2 plus 0.25 of point 3.
      for (int j = degree; j >= r; --j) {
        const float share = (at - static_cast<float>(span + j - degree)) / static_cast<float>(degree + 1 - r);
        near[Index(j)] = near[Index(j - 1)] * (1 - share) + near[Index(j)] * share;
      }
    }
    samples.push_back(near.back());
  }
  return samples;
}

// Repeats the end values so that the curve starts and ends at control points: `n` 2 with five
// points gives 0 0 0 1 2 3 3 3. Call it again after changing `n` or the cached points, since
// DeBoor combines them with these nodes.
void CountrySmoother::CreateNodeVector() {
  const int count = static_cast<int>(cachedControlPoints_.size());
  nodes_.clear();
  for (int i = 0; i <= n + count; ++i)
    nodes_.push_back(static_cast<float>(std::clamp(i - n, 0, std::max(count - n, 0))));
}
Vec3 CountrySmoother::DeBoor(int r, int i, float u) const {
  if (r == 0) return cachedControlPoints_.at(Index(i));
  // For `n` 2, five points, `i` 0 and `u` 0.5, the result is 0.25, 0.625 and 0.125 of the first
  // three points.
  const float from = nodes_.at(Index(i + r)), to = nodes_.at(Index(i + n + 1)), share = (u - from) / (to - from);
  return DeBoor(r - 1, i, u) * (1 - share) + DeBoor(r - 1, i + 1, u) * share;
}

}  // namespace game
