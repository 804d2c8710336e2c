/*
 * Turns the outlines of countries into one mesh that can be recoloured country by country. The
 * constructor fills plain vectors, with edges, faces and sides below the coast for the land, and
 * strips of water for the shore. Shown moves them into a Mesh on first use, Paint changes colours
 * there, and Finish uploads once for all the changes. Vertices lie on the outline itself; the
 * direction and room for widening them travel in the normal.
 */
#include "scenes/world/map/LandMesh.h"

#include <bit>
#include <mutex>
#include <unordered_map>
#include <utility>

#include "game/world/map/Triangulator.h"

namespace scenes {
using namespace base;
using namespace game;
using engine::Mesh;
using Ring = WorldV3Outlines::Ring;

namespace {
constexpr float widestEdge = 4;  // in units; the largest width of a drawn edge

Vec2 Outward(Vec2 from, Vec2 to) {  // the outward normal of a side of a counterclockwise ring
  const Vec2 way = to - from;
  const float length = std::max(way.Length(), 1e-6f);
  return {way.y / length, -way.x / length};
}
float Dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }

// For each point, how far an edge can extend into the land before it meets the opposite side.
std::vector<float> RoomInside(const Ring& land, const std::vector<Vec2>& outward) {
  // Corners are sorted into square cells 8 units wide, the greatest distance of interest. The nine
  // cells around a corner therefore hold every candidate, without comparing all pairs on a long
  // coast.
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
          // Only corners within about 53 degrees of the inward direction count, so neighbours
          // along the same coast do not narrow the edge. The corner itself has length 0 and fails
          // the strict comparison.
          if (length < least && -Dot(way, outward[i]) > 0.6f * length) least = length;
        }
      }
    }
    // Less than half, so that the edges of two opposite corners leave a gap: 2 units apart, each
    // gets 0.84. With nothing near, the room is 3.36.
    room.push_back(least * 0.42f);
  }
  return room;
}

// Cached for ever, since the lands are never destroyed. A long coast takes a tenth of a second, and is used in two
// meshes.
const std::vector<int>& TrianglesOf(const Ring& land) {
  // Neither object is ever destroyed, so threads that still run at exit can use them.
  static std::mutex& busy = *new std::mutex;
  static auto& known = *new std::unordered_map<const Ring*, std::vector<int>>;
  {
    const std::lock_guard lock(busy);
    if (const auto found = known.find(&land); found != known.end()) return found->second;
  }
  // Runs without the lock, so that other rings need not wait. If two threads work on the same
  // ring, try_emplace keeps the first result. Returned references stay valid as the map grows,
  // since its elements do not move.
  std::vector<int> triangles = Triangulator(land).Triangulate();
  const std::lock_guard lock(busy);
  return known.try_emplace(&land, std::move(triangles)).first->second;
}

// Built from the exact bits of the coordinates, so a border is found only if both countries have
// identical corners. Multiplying just one half makes the direction count.
std::uint64_t KeyOf(Vec2 from, Vec2 to) {
  const auto part = [](Vec2 point) {
    return std::uint64_t{std::bit_cast<std::uint32_t>(point.x)} << 32 | std::bit_cast<std::uint32_t>(point.y);
  };
  return part(from) * 0x9E3779B97F4A7C15u ^ part(to);
}
}  // namespace

void LandBorders::Add(const Ring& land) {
  for (std::size_t i = 0; i < land.size(); ++i) sides_.insert(KeyOf(land[i], land[(i + 1) % land.size()]));
}
// Neighbouring rings are both counterclockwise and run along their common side in opposite
// directions, so the reversed side is looked up.
bool LandBorders::Has(Vec2 from, Vec2 to) const { return sides_.contains(KeyOf(to, from)); }

LandMesh::LandMesh(std::string name, const std::vector<const Outline*>& countries, const LandBorders& borders)
    : name_(std::move(name)) {
  for (const Outline* country : countries) Add(*country, borders);
  vertices_.shrink_to_fit();
  faces_.shrink_to_fit();
  shores_.shrink_to_fit();
}

// The vectors are empty after the first call, so no land can be added later.
Mesh& LandMesh::Shown() {
  if (!mesh_) {
    Mesh& mesh = Mesh::Create(name_);
    mesh.vertices = std::move(vertices_);
    mesh.parts.resize(2);
    mesh.parts[0] = std::move(faces_);
    mesh.parts[1] = std::move(shores_);
    mesh_ = mesh;
  }
  return *mesh_;
}

void LandMesh::Add(const Outline& outline, const LandBorders& borders) {
  const std::size_t first = vertices_.size();
  const Vec2 size = outline.to - outline.from;
  const float height = std::max(size.x, size.y) < 8 ? 0.3f : 0;  // small countries are above the country around them
  std::vector<std::vector<bool>> coasts;
  for (const Ring& land : outline.lands) {
    std::vector<bool>& isCoast = coasts.emplace_back();
    for (std::size_t i = 0; i < land.size(); ++i) isCoast.push_back(!borders.Has(land[i], land[(i + 1) % land.size()]));
    AddLand(land, isCoast, height);
  }
  // The range ends before the shores are added, so Paint leaves the water alone.
  ranges_.push_back({outline.country, first, vertices_.size()});
  for (std::size_t i = 0; i < coasts.size(); ++i) AddShore(outline.lands[i], coasts[i]);
}

void LandMesh::AddLand(const Ring& land, const std::vector<bool>& isCoast, float height) {
  const std::size_t count = land.size();
  std::vector<Vec2> outward;
  for (std::size_t i = 0; i < count; ++i) {
    const Vec2 before = land[(i + count - 1) % count], after = land[(i + 1) % count];
    const Vec2 sum = Outward(before, land[i]) + Outward(land[i], after);
    // At a spike the two normals nearly cancel; the floor then gives a short vector instead of a
    // division by zero.
    outward.push_back(sum * (1 / std::max(sum.Length(), 1e-3f)));
  }
  const std::vector<float> room = RoomInside(land, outward);
  constexpr Vec2 sun{-0.55f, 0.83f};
  const auto add = [&](std::size_t i, Vec2 uv) {
    // Not a surface normal: it points inward and is as long as the room there. The alpha of the
    // colour holds how far the corner faces the sun.
    const Vec2 inward = outward[i] * -room[i];
    vertices_.push_back({.position = {land[i].x, land[i].y, 0},
                         .normal = {inward.x, inward.y, height},
                         .uv = uv,
                         .color = {1, 1, 1, Dot(outward[i], sun)}});
  };
  const int first = static_cast<int>(vertices_.size());
  for (std::size_t i = 0; i < count; ++i) {  // two vertices for each corner: one of the edge, one of the face
    add(i, {0, 1});
    add(i, {1, 1});
  }
  const auto addSquare = [this](int a, int b) {
    for (const int corner : {a, a + 1, b + 1, a, b + 1, b}) faces_.push_back(corner);
  };
  std::vector<int> sides(count, -1);  // vertical faces below coasts
  // Made on demand and shared by adjoining coast sides, so inland corners get none.
  const auto sideAt = [&](std::size_t i) {
    if (sides[i] < 0) {
      sides[i] = static_cast<int>(vertices_.size());
      add(i, {-1, 0});
      add(i, {-1, 1});
    }
    return sides[i];
  };
  for (std::size_t i = 0; i < count; ++i) {
    const std::size_t next = (i + 1) % count;
    addSquare(first + static_cast<int>(i) * 2, first + static_cast<int>(next) * 2);
    if (!isCoast[i]) continue;
    const int from = sideAt(i), to = sideAt(next);
    addSquare(from, to);
  }
  // Corner i has its edge vertex at first + 2i and its face vertex right after it; the faces use
  // the second.
  for (const int corner : TrianglesOf(land)) faces_.push_back(first + corner * 2 + 1);
}

void LandMesh::AddShore(const Ring& land, const std::vector<bool>& isCoast) {
  const std::size_t count = land.size();
  // True also next to the end of a coast, so that the water of two countries meets.
  const auto hasShore = [&](std::size_t i) {
    return isCoast[i] || isCoast[(i + 1) % count] || isCoast[(i + count - 1) % count];
  };
  std::vector<int> firsts(count, -1);
  for (std::size_t i = 0; i < count; ++i) {
    if (!hasShore(i)) continue;
    firsts[i] = static_cast<int>(vertices_.size());
    const Vec2 from = land[i], to = land[(i + 1) % count], out = Outward(from, to);
    // Three vertices are enough, as the missing near one at the far end is the first vertex of the
    // next strip.
    for (const auto& [point, far] : {std::pair(from, 0.0f), std::pair(from, 1.0f), std::pair(to, 1.0f)}) {
      vertices_.push_back(
          {.position = {point.x, point.y, 0}, .normal = {out.x, out.y, 0}, .uv = {far, 0}, .color = {}});
    }
  }
  for (std::size_t i = 0; i < count; ++i) {
    // The strip of water, and the fan that joins it to the next strip.
    const int a = firsts[i], b = firsts[(i + 1) % count];
    // A strip needs the next one for its near corner and the fan, so the last strip of a coast
    // only serves the one before it.
    if (a < 0 || b < 0) continue;
    for (const int corner : {a, b, a + 2, a, a + 2, a + 1, b, b + 1, a + 2}) shores_.push_back(corner);
  }
}

void LandMesh::Paint(const WorldV3CountryModel& country, Color color) {
  Mesh& mesh = Shown();
  for (const Range& range : ranges_) {
    if (range.country != &country) continue;
    for (std::size_t i = range.first; i < range.end; ++i) {
      Color& known = mesh.vertices[i].color;
      // The alpha is kept because it holds the light of the sun, not an opacity.
      const Color wanted = color.WithAlpha(known.a);
      isChanged_ |= known != wanted;
      known = wanted;
    }
  }
}
void LandMesh::Hide() {
  if (mesh_) mesh_->Unload();
}
void LandMesh::Finish() {
  // Clears the flag as it reads it. The flag starts as true, so the first call uploads in any case
  // and needs a mesh made by Shown or Paint.
  if (std::exchange(isChanged_, false)) mesh_->Upload();
}

}  // namespace scenes
