/*
 * Scatters trees, stones and flowers over an island at random, rejecting spots that overlap
 * something already there. The constructor reserves the path, the levels and the places beside
 * them; Plant then draws spots with Anywhere, tests them and reserves those it uses, so later
 * calls respect earlier plants. All random values come from one generator, so the seed and the
 * order of calls and draws decide the whole layout.
 */
#include "scenes/home/sagamap/MapGarden.h"

#include <array>
#include <numbers>

#include "scenes/home/sagamap/MapPath.h"

namespace scenes {
using base::Color;
using base::Rotation;
using base::Vec2;
using base::Vec3;
using Tint = MapSculptor::Tint;

MapGarden::MapGarden(MapSculptor& sculptor, const MapGround& ground, int seed) : sculptor_(sculptor), random_(seed) {
  const auto flat = [](Vec3 at) { return Vec2{at.x, at.z}; };
  // Includes one level before and one after the island's own, since the path to them crosses this
  // ground and plants here could hide them.
  for (int level = ground.firstLevel - 1; level <= ground.firstLevel + ground.levels; ++level) {
    levels_.push_back(flat(PathAt(static_cast<float>(level))));
    beside_.push_back(flat(BesideLevel(level)));
    Keep(levels_.back(), 0.8f);
    Keep(beside_.back(), 0.7f);
    // Level 10 reserves the place of the bonus platform, level 5 that of the boss platform.
    if (level % 5 == 0) Keep(flat(BesideLevel(level, level % 10 == 0 ? bonusBesideLevel : bossBesideLevel)), 0.8f);
    for (int i = 1; i < 8; ++i) Keep(flat(PathAt(static_cast<float>(level) + static_cast<float>(i) / 8)), 0.3f);
  }
}

void MapGarden::Keep(Vec2 at, float radius) { taken_.push_back({at, radius}); }

bool MapGarden::IsFree(Vec2 at, float radius) const {
  return std::none_of(taken_.begin(), taken_.end(),
                      [&](const Taken& other) { return (at - other.at).Length() < radius + other.radius; });
}

// True if a plant of this size would hide a level from the camera, which looks down at an angle of 47 degrees.
bool MapGarden::HidesLevel(Vec2 at, float size) const {
  const auto hides = [&](Vec2 level) {
    // Y is the map's Z here, so a positive value means that the level lies farther along the path
    // than the plant. A plant of size 1 hides levels less than 1.1 to either side and less than
    // 2.6 behind it.
    const float behind = level.y - at.y;
    return std::abs(level.x - at.x) < 0.6f * size + 0.5f && behind > 0 && behind < 1.8f * size + 0.8f;
  };
  return std::any_of(levels_.begin(), levels_.end(), hides) || std::any_of(beside_.begin(), beside_.end(), hides);
}

Vec2 MapGarden::Anywhere(const MapCoast& coast, float nearest) {
  // The root spreads the spots evenly over the area instead of crowding them in the middle, and
  // 0.86 keeps them off the edge. A `nearest` of 0.1 gives at least about 0.27 of the way to the
  // coast.
  const float far = std::sqrt(random_.Between(nearest, 1.0f)) * 0.86f;
  return coast.middle + (coast.At(random_.Between(0.0f, 2 * std::numbers::pi_v<float>)) - coast.middle) * far;
}

void MapGarden::Plant(const MapCoast& coast, int trees, float blossoms) {
  // Gives up after 400 tries, so a crowded island gets fewer trees instead of an endless loop.
  for (int tries = 0; tries < 400 && trees > 0; ++tries) {
    const Vec2 at = Anywhere(coast, 0.1f);
    const float size = random_.Between(0.62f, 1.0f);
    if (!IsFree(at, size * 0.6f) || HidesLevel(at, size)) continue;
    Keep(at, size * 0.45f);
    AddTree(at, size, random_.Between(0.0f, 1.0f) < blossoms);
    --trees;
  }
  for (int i = 0; i < 20; ++i) AddSmall(coast, i);
}

void MapGarden::AddTree(Vec2 at, float size, bool blossoms) {
  constexpr Color greens[] = {{1, 1, 1, 1}, {0.89f, 0.92f, 1.12f, 1}, {1.5f, 1.08f, 0.84f, 1}};
  sculptor_.Stand({{at.x, 0, at.y}, Rotation::Yaw(random_.Between(0.0f, 360.0f)), {size, size, size}});
  sculptor_.paint = {Color::Hex("A8683F"), 0.05f};
  sculptor_.AddTurned(std::array<Vec2, 2>{{{0.15f, -0.05f}, {0.09f, 0.6f}}}, 5);
  const Color color = blossoms ? Color::White : greens[random_.Below(3)];
  sculptor_.paint = {color, 0.12f, blossoms ? Tint::Blossoms : Tint::Leaves};
  if (random_.Below(2) == 0) {
    MapSculptor::Ball crown[] = {{{0, 1.15f, 0}, 0.58f, 6},
                                 {{0.34f, 0.92f, 0.12f}, 0.40f, 4},
                                 {{-0.30f, 0.95f, -0.16f}, 0.42f, 4},
                                 {{0.02f, 0.90f, -0.34f}, 0.38f, 4}};
    sculptor_.AddBalls(crown);
    for (MapSculptor::Ball& ball : crown) ball = {ball.middle, ball.radius * 0.94f, ball.rows - 2};
    sculptor_.ForSun([&] { sculptor_.AddBalls(crown); });
    return;
  }
  for (int i = 0; i < 3; ++i) {
    // Each tier is narrower and starts inside the one below: the first reaches from 0.42 to 1.14,
    // the second begins at 0.84.
    const float row = static_cast<float>(i), radius = 0.62f - 0.15f * row, height = 0.72f - 0.06f * row;
    const float low = 0.42f + 0.42f * row;
    sculptor_.paint.color = Mix(color, {1.6f, 1.3f, 1.1f, 1}, 0.2f * row);
    const Vec2 top{0, low + height};
    sculptor_.AddTurned(std::array<Vec2, 5>{{{radius * 0.86f, low},
                                             {radius, low + 0.06f},
                                             {radius * 0.93f, low + 0.15f},
                                             {radius * 0.40f, low + height * 0.72f},
                                             top}},
                        14);
    sculptor_.ForSun([&] {
      sculptor_.AddTurned(std::array<Vec2, 2>{{{radius * 0.97f, low + 0.12f}, {0, low + height * 0.95f}}}, 10);
    });
  }
}

void MapGarden::AddSmall(const MapCoast& coast, int index) {
  constexpr const char* flowers[] = {"FFFFFF", "FFE169", "FF7FA8"};
  // Indices 0, 5, 10 and 15 of Plant's twenty are stones. If the spot is taken, the index is
  // skipped without another try.
  const bool isStone = index % 5 == 0;
  const Vec2 at = Anywhere(coast, 0);
  const float size = isStone ? random_.Between(0.16f, 0.30f) : 0.075f;
  if (!IsFree(at, size)) return;
  Keep(at, size);
  sculptor_.Stand({{at.x, 0, at.y}});
  if (isStone) {
    sculptor_.paint = {Color::Hex("D9DDF2"), 0.1f};
    sculptor_.AddStone({0, 0.08f, 0}, size, index);
    sculptor_.ForSun([&] { sculptor_.AddBall({{0, 0.08f, 0}, size * 0.9f, 3}); });
  } else {
    sculptor_.paint = {Color::Hex(flowers[index % 3]), 0.1f};
    sculptor_.AddBall({{0, 0.06f, 0}, size, 2});
  }
}

}  // namespace scenes
