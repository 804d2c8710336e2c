/*
 * Builds a flat mesh of light along the coast of one continent, brightest at the shoreline and
 * fading over sea and land. CoastOf first gathers the sides that no two countries of the continent
 * share. Field then lays a grid with a spacing of one unit around them and keeps the signed
 * distance to the nearest side at each point. Finally the lit squares become triangles, with the
 * light in the alpha of their vertices.
 */
#include "engine/render/Mesh.h"
#include "game/world/state/WorldV3StateModel.h"
#include "scenes/world/WorldTemplates.h"
#include "scenes/world/map/LandMesh.h"

namespace scenes {
using namespace game;

namespace {
constexpr float reach = 8, rim = 1;  // width of the glow over the sea, and over the land
constexpr float height = 7;          // above the sea

// A part of the coast, with the outward directions at both ends.
struct Side {
  Vec2 from, to, outFrom, outTo;

  // Negative on the land.
  float DistanceTo(Vec2 point) const {
    const Vec2 way = to - from;
    // The floor avoids a division by zero where both ends coincide; along is then 0 and outFrom
    // decides.
    const float length = std::max(Dot(way, way), 1e-8f), along = Dot(point - from, way) / length;
    const Vec2 closest = from + way * std::clamp(along, 0.0f, 1.0f), away = point - closest;
    // Between the ends, the normal of the side itself tells land from sea: a way of (1, 0) gives
    // (0, -1). At an end, the normals of both adjoining sides count, since one alone can misjudge
    // points around a sharp corner.
    const Vec2 out = along <= 0 ? outFrom : along >= 1 ? outTo : Vec2{way.y, -way.x};
    return Dot(away, out) < 0 ? -away.Length() : away.Length();
  }
  static float Dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }
};

std::vector<Side> CoastOf(const WorldV3ContinentModel& continent) {
  std::vector<const WorldV3Outlines::Ring*> lands;
  LandBorders borders;
  for (const WorldV3CountryModel* country : continent.Countries()) {
    const auto* const outline = WorldV3Outlines::Of(WorldV3Outlines::Detail::Far).Find(*country);
    if (!outline) continue;
    // Every ring must be added before the first test below, as a shared side is recognised by the
    // neighbour's ring. Only this continent is added, so a border with another one counts as
    // coast.
    for (const WorldV3Outlines::Ring& land : outline->lands) {
      borders.Add(land);
      lands.push_back(&land);
    }
  }
  std::vector<Side> coast;
  for (const WorldV3Outlines::Ring* land : lands) {
    const std::size_t count = land->size();
    const auto at = [&](std::size_t i) { return (*land)[i % count]; };
    const auto across = [&](std::size_t i) {
      const Vec2 way = at(i + 1) - at(i);
      return Vec2{way.y, -way.x} * (1 / std::max(way.Length(), 1e-6f));
    };
    // Adding count - 1 steps back one side without an index below zero. Only the direction of the
    // sum matters, so it is not normalised.
    const auto outward = [&](std::size_t i) { return across(i) + across(i + count - 1); };
    for (std::size_t i = 0; i < count; ++i) {
      if (!borders.Has(at(i), at(i + 1))) coast.push_back({at(i), at(i + 1), outward(i), outward(i + 1)});
    }
  }
  return coast;
}

// A grid of points, each with its distance to the coast.
class Field {
 public:
  explicit Field(const std::vector<Side>& coast) {
    Vec2 high{-1e9f, -1e9f};
    for (const Side& side : coast) {
      low_ = {std::min(low_.x, side.from.x), std::min(low_.y, side.from.y)};
      high = {std::max(high.x, side.from.x), std::max(high.y, side.from.y)};
    }
    low_ = low_ - Vec2{margin, margin};
    // Without a coast the difference is about -2e9, which still fits an int and becomes 0, so the
    // grid is empty.
    columns_ = std::max(static_cast<int>(high.x + margin - low_.x) + 1, 0);
    rows_ = std::max(static_cast<int>(high.y + margin - low_.y) + 1, 0);
    // The starting distance of 9 gives no light, so points that no side reaches stay dark, inland
    // too.
    distances_.resize(static_cast<std::size_t>(columns_ * rows_), margin);
    for (const Side& side : coast) Add(side);
  }

  // Adds each square of the grid that is lit at one corner at least.
  void AddTo(Mesh& mesh) const {
    std::vector<int> vertices(distances_.size(), -1);
    const auto vertex = [&](int x, int y) {
      int& known = vertices[Index(x, y)];
      if (known < 0) {
        known = static_cast<int>(mesh.vertices.size());
        const Vec2 place = At(x, y);
        mesh.vertices.push_back({{place.x, place.y, -height}, {}, {}, Color::White.WithAlpha(LightAt(x, y))});
      }
      return known;
    };
    for (int y = 0; y + 1 < rows_; ++y) {
      for (int x = 0; x + 1 < columns_; ++x) {
        // Light is never negative, so the sum is 0 only if all four corners are dark.
        if (LightAt(x, y) + LightAt(x + 1, y) + LightAt(x, y + 1) + LightAt(x + 1, y + 1) <= 0) continue;
        const int a = vertex(x, y), b = vertex(x, y + 1), c = vertex(x + 1, y + 1), d = vertex(x + 1, y);
        mesh.parts[0].insert(mesh.parts[0].end(), {a, b, c, a, c, d});
      }
    }
  }

 private:
  static constexpr float margin = reach + 1;

  std::size_t Index(int x, int y) const { return static_cast<std::size_t>(y * columns_ + x); }
  Vec2 At(int x, int y) const { return low_ + Vec2{static_cast<float>(x), static_cast<float>(y)}; }
  float LightAt(int x, int y) const {
    const float distance = distances_[Index(x, y)];
    // A distance of 2 at sea gives 0.75, and -0.5 on the land gives 0.5.
    return std::clamp(distance < 0 ? 1 + distance / rim : 1 - distance / reach, 0.0f, 1.0f);
  }
  void Add(const Side& side) {
    const auto first = [](float a, float b, float low) { return static_cast<int>(std::min(a, b) - margin - low + 1); };
    const auto last = [](float a, float b, float low) { return static_cast<int>(std::max(a, b) + margin - low); };
    for (int y = first(side.from.y, side.to.y, low_.y); y <= last(side.from.y, side.to.y, low_.y); ++y) {
      for (int x = first(side.from.x, side.to.x, low_.x); x <= last(side.from.x, side.to.x, low_.x); ++x) {
        float& known = distances_[Index(x, y)];
        const float distance = side.DistanceTo(At(x, y));
        const float least = std::abs(known);
        // Where two sides are equally near, the point is on the land if one of them says so.
        if (std::abs(distance) < least || distance == -least) known = distance;
      }
    }
  }

  Vec2 low_{1e9f, 1e9f};
  int columns_ = 0, rows_ = 0;
  std::vector<float> distances_;  // row by row
};
}  // namespace

Mesh& MakeContinentGlow(const WorldV3ContinentModel& continent) {
  Mesh& mesh = Mesh::Create(continent.id + " glow");
  mesh.parts.resize(1);
  Field(CoastOf(continent)).AddTo(mesh);
  mesh.Upload();
  return mesh;
}

}  // namespace scenes
