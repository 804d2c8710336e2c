/*
 * Describes an island's outline as 64 distances from a middle point, one for each direction, and
 * judges points by comparing them with the distance in their own direction. GroundOf picks an
 * island's measures, gathers the places on it, builds an ellipse around them and then calls Hold,
 * so that the bays leave room for them. At, Inside and Touches all read the outline through Reach.
 */
#include "scenes/home/sagamap/MapCoast.h"

#include <numbers>

#include "scenes/home/sagamap/MapPath.h"

namespace scenes {
using base::Vec2;
using base::Vec3;

namespace {
constexpr float circle = 2 * std::numbers::pi_v<float>;
}

MapCoast::MapCoast(Vec2 where, Vec2 half, float shape) : middle(where) {
  for (int i = 0; i < steps; ++i) {
    const float angle = circle * static_cast<float>(i) / steps;
    const float far = 1 + std::sin(2 * angle + shape * 1.7f) * 0.07f + std::sin(3 * angle + shape * 2.9f) * 0.075f +
                      std::sin(5 * angle + shape * 0.7f) * 0.02f;
    reach_[static_cast<std::size_t>(i)] = far / std::hypot(std::cos(angle) / half.x, std::sin(angle) / half.y);
  }
}

void MapCoast::Hold(const std::vector<Vec2>& places, float radius) {
  for (int i = 0; i < steps; ++i) {
    const float angle = circle * static_cast<float>(i) / steps, x = std::cos(angle), y = std::sin(angle);
    float& reach = reach_[static_cast<std::size_t>(i)];
    for (const Vec2 place : places) {
      const Vec2 way = place - middle;
      const float along = way.x * x + way.y * y, aside = way.x * y - way.y * x;
      if (along > 0 && std::abs(aside) < radius)
        reach = std::max(reach, along + std::sqrt(radius * radius - aside * aside));
    }
  }
  for (int times = 0; times < 6; ++times) {  // smooths the corners
    // The copy keeps a pass from reading neighbours that it has already smoothed.
    const std::array<float, steps> old = reach_;
    for (std::size_t i = 0; i < steps; ++i) {
      reach_[i] = (old[(i + steps - 1) % steps] + 2 * old[i] + old[(i + 1) % steps]) / 4;
    }
  }
}

float MapCoast::Reach(float angle) const {
  // Subtracting the floor wraps the angle into one turn: minus a quarter turn gives 0.75, thus
  // step 48. Rounding can yield exactly 64, which the remainder below turns into 0.
  const float at = (angle / circle - std::floor(angle / circle)) * steps;
  const auto step = static_cast<std::size_t>(at);
  return base::Mix(reach_[step % steps], reach_[(step + 1) % steps], at - static_cast<float>(step));
}

Vec2 MapCoast::At(float angle) const { return middle + Vec2{std::cos(angle), std::sin(angle)} * Reach(angle); }

float MapCoast::Inside(Vec2 point) const {
  const Vec2 way = point - middle;
  return Reach(std::atan2(way.y, way.x)) - way.Length();
}

bool MapCoast::Touches(const MapCoast& other, float gap) const {
  for (int i = 0; i < 16; ++i) {
    if (other.Inside(At(static_cast<float>(i) * circle / 16)) > -gap) return true;
  }
  return false;
}

MapGround GroundOf(int island) {
  constexpr struct {
    int first, levels;
    float wide, deep;  // margin around the levels
    float shape;
  } rows[] = {{0, 3, 1.55f, 1.1f, 8}, {3, 2, 1.75f, 1.2f, 12}, {5, 3, 1.6f, 1.1f, 21}, {8, 2, 1.75f, 1.2f, 5}};
  // Rounds down for negative islands too: island -1 gives ten -1, row 3 and first level -2.
  const int ten = (island < 0 ? island - 3 : island) / 4;
  const auto& row = rows[island - ten * 4];
  const int first = ten * 10 + row.first;
  std::vector<Vec2> places;
  Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
  for (int level = first; level < first + row.levels; ++level) {
    for (const Vec3 at : {PathAt(static_cast<float>(level)), BesideLevel(level)}) {
      places.push_back({at.x, at.z});
      low = {std::min(low.x, at.x), std::min(low.y, at.z)};
      high = {std::max(high.x, at.x), std::max(high.y, at.z)};
    }
  }
  MapCoast coast((low + high) * 0.5f, (high - low) * 0.5f + Vec2{row.wide, row.deep}, row.shape);
  coast.Hold(places, 1.2f);
  return {first, row.levels, coast};
}

}  // namespace scenes
