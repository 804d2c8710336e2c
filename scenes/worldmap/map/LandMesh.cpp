/*
 * Turns the outlines of countries into one mesh of two parts: the land with its side and edge in
 * part 0, the strip of water along the coasts in part 1. The constructor adds the countries one
 * after another and uploads the result. Each land point becomes four vertices at the same place,
 * and the uv, normal and colour tell them apart and carry the inward offset, height and light. The
 * vertex range noted for each country lets Paint recolour it later without building anything
 * again. Painted colours reach the mesh only with the next Finish.
 */
#include "scenes/worldmap/map/LandMesh.h"

#include <utility>

#include "engine/render/Mesh.h"
#include "game/meta/worldmap/Triangulator.h"

namespace scenes {
using namespace base;
using namespace game;
using engine::Mesh;
using Ring = WorldV3Outlines::Ring;

namespace {
constexpr float widestEdge = 4;  // units: edges are never drawn wider

// A side from (0, 0) to (1, 0) has the land above it and gives (0, -1). In a clockwise ring the
// result would point into the land. Two equal points give a zero vector, as the length is kept
// above 0.
Vec2 Outward(Vec2 from, Vec2 to) {  // of a side of a counterclockwise ring
  const Vec2 way = to - from;
  const float length = std::max(way.Length(), 1e-6f);
  return {way.y / length, -way.x / length};
}
float Dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }

// How far an edge can reach into the land at each of its points before it meets the other side.
std::vector<float> RoomInside(const Ring& land, const std::vector<Vec2>& outward) {
  // Cells are 8 units wide, twice the widest edge, so the 3 x 3 cells round a point hold every
  // corner that is near enough to matter.
  std::unordered_map<std::int64_t, std::vector<int>> cells;
  const auto cell = [](Vec2 point, int x, int y) {
    const auto part = [](float value) { return static_cast<std::int64_t>(std::floor(value / (2 * widestEdge))); };
    return (part(point.x) + x) * 100000 + part(point.y) + y;
  };
  for (std::size_t i = 0; i < land.size(); ++i) cells[cell(land[i], 0, 0)].push_back(static_cast<int>(i));
  std::vector<float> room;
  for (std::size_t i = 0; i < land.size(); ++i) {
    float least = 2 * widestEdge;
    for (int x = -1; x <= 1; ++x) {
      for (int y = -1; y <= 1; ++y) {
        const auto found = cells.find(cell(land[i], x, y));
        if (found == cells.end()) continue;
        for (const int other : found->second) {
          const Vec2 way = land[static_cast<std::size_t>(other)] - land[i];
          const float length = way.Length();
          // Only corners that lie inward count, within about 53 degrees of the straight way in.
          // The point itself has length 0 and fails the test.
          if (length < least && -Dot(way, outward[i]) > 0.6f * length) least = length;
        }
      }
    }
    // Less than half, so that edges from two opposite sides do not meet: corners 5 units apart get
    // 2.1 each. With nothing near it is 8 * 0.42 = 3.36.
    room.push_back(least * 0.42f);
  }
  return room;
}
}  // namespace

LandMesh::LandMesh(std::string name, const std::vector<const Outline*>& countries)
    : mesh_(&Mesh::Create(std::move(name))) {
  // Both parts must be there before Add, which writes to them by index.
  mesh_->parts.resize(2);
  for (const Outline* country : countries) Add(*country);
  mesh_->Upload();
}

void LandMesh::Add(const Outline& outline) {
  const std::size_t first = mesh_->vertices.size();
  const Vec2 size = outline.to - outline.from;
  const float height = std::max(size.x, size.y) < 8 ? 0.3f : 0;  // over the country that lies round it
  for (const Ring& land : outline.lands) AddLand(land, height);
  // Noted between lands and shores, so that Paint leaves the vertices of the water alone.
  ranges_.push_back({outline.country, first, mesh_->vertices.size()});
  for (const Ring& land : outline.lands) AddShore(land);
}

void LandMesh::AddLand(const Ring& land, float height) {
  const std::size_t count = land.size();
  const int first = static_cast<int>(mesh_->vertices.size());
  std::vector<Vec2> outward;
  for (std::size_t i = 0; i < count; ++i) {
    const Vec2 before = land[(i + count - 1) % count], after = land[(i + 1) % count];
    // The two unit normals add up to 1.41 at a right angle, hence the scaling back to 1. Where the
    // ring turns straight back they cancel out, and the lower limit avoids a division by zero.
    const Vec2 sum = Outward(before, land[i]) + Outward(land[i], after);
    outward.push_back(sum * (1 / std::max(sum.Length(), 1e-3f)));
  }
  const std::vector<float> room = RoomInside(land, outward);
  constexpr Vec2 sun{-0.55f, 0.83f};
  for (std::size_t i = 0; i < count; ++i) {
    const Vec3 place{land[i].x, land[i].y, 0};
    const Vec2 inward = outward[i] * -room[i];
    // Alpha is no opacity here: it holds how far the point faces the sun, from about -1 to 1.
    // Paint has to keep it.
    const Color color{1, 1, 1, Dot(outward[i], sun)};
    for (const Vec2 uv :
         {Vec2{-1, 0}, Vec2{-1, 1}, Vec2{0, 1}, Vec2{1, 1}}) {  // the side from below, the edge, the face
      mesh_->vertices.push_back({.position = place, .normal = {inward.x, inward.y, height}, .uv = uv, .color = color});
    }
  }
  std::vector<int>& corners = mesh_->parts[0];
  for (int i = 0; i < static_cast<int>(count); ++i) {
    // The last point joins up with the first: with 10 points, i = 9 gives b = first.
    const int a = first + i * 4, b = first + (i + 1) % static_cast<int>(count) * 4;
    for (const int corner : {a, a + 1, b + 1, a, b + 1, b, a + 2, a + 3, b + 3, a + 2, b + 3, b + 2}) {
      corners.push_back(corner);
    }
  }
  // The triangles name points of the ring, and the face is the fourth vertex of each: point 5
  // becomes first + 23.
  for (const int corner : Triangulator(land).Triangulate()) corners.push_back(first + corner * 4 + 3);
}

void LandMesh::AddShore(const Ring& land) {
  std::vector<int>& corners = mesh_->parts[1];
  const int count = static_cast<int>(land.size()), first = static_cast<int>(mesh_->vertices.size());
  for (int i = 0; i < count; ++i) {
    const Vec2 from = land[static_cast<std::size_t>(i)], to = land[static_cast<std::size_t>((i + 1) % count)];
    const Vec2 out = Outward(from, to);
    const Vec3 normal{out.x, out.y, 0};
    // Near and far vertices share the place on the coast; only uv.x tells them apart, and the
    // normal gives the way out.
    for (const auto& [point, far] : {std::pair(from, 0.0f), std::pair(from, 1.0f), std::pair(to, 1.0f)}) {
      mesh_->vertices.push_back({.position = {point.x, point.y, 0}, .normal = normal, .uv = {far, 0}, .color = {}});
    }
    const int a = first + i * 3, b = first + (i + 1) % count * 3;  // the strip, and the fan to the next one
    for (const int corner : {a, b, a + 2, a, a + 2, a + 1, b, b + 1, a + 2}) corners.push_back(corner);
  }
}

void LandMesh::Paint(const WorldV3CountryModel& country, Color color) {
  for (const Range& range : ranges_) {
    if (range.country != &country) continue;
    for (std::size_t i = range.first; i < range.end; ++i) {
      Color& known = mesh_->vertices[i].color;
      // Only the colour is replaced, the light in alpha stays. Equal colours do not set the flag,
      // so painting everything again costs no upload.
      const Color wanted = color.WithAlpha(known.a);
      isChanged_ |= known != wanted;
      known = wanted;
    }
  }
}

void LandMesh::Finish() {
  if (std::exchange(isChanged_, false)) mesh_->Upload();
}

}  // namespace scenes
