/*
 * Builds the meshes of the islands, each in a near and a coarser far version, and converts between
 * islands and positions along Z. Shape composes one version from land, path, bridge, plants,
 * neighbours and tokens, then adds plain ground for the sun. MakeIslands has this done on a worker
 * ahead of time, while IslandMesh builds a version at once if it is still absent; both store the
 * results in `made`. Eight islands cover twenty levels, after which IslandMesh reuses them and
 * IslandStart supplies the offset.
 */
#include "scenes/home/sagamap/MapIslands.h"

#include <array>
#include <numbers>

#include "base/SharedTask.h"
#include "scenes/home/sagamap/MapCoast.h"
#include "scenes/home/sagamap/MapGarden.h"
#include "scenes/home/sagamap/MapPath.h"
#include "scenes/home/sagamap/MapSculptor.h"

namespace scenes {
using base::Color;
using base::Rotation;
using base::Vec2;
using base::Vec3;
using Paint = MapSculptor::Paint;
using Tint = MapSculptor::Tint;

namespace {
constexpr float pi = std::numbers::pi_v<float>;
constexpr int islandCount = 8, islandsInTen = 4;

// Lines parallel to a coast, outside or inside.
class Outline {
 public:
  // Walks once round the coast and repeats the first point at the end to close the ring, so a line
  // has `corners` + 1 points. The outward direction is the line between the two neighbouring
  // points, turned by a quarter.
  Outline(const MapCoast& coast, int corners) {
    const auto at = [&](int i) { return coast.At(2 * pi * static_cast<float>(i) / static_cast<float>(corners)); };
    for (int i = 0; i <= corners; ++i) {
      const Vec2 here = at(i % corners), way = at((i + 1) % corners) - at((i + corners - 1) % corners);
      coast_.push_back({here.x, 0, here.y});
      outward_.push_back(Vec3{way.y, 0, -way.x}.Normalized());
    }
  }
  std::vector<Vec3> Line(float out, float height) const {
    std::vector<Vec3> line;
    for (std::size_t i = 0; i < coast_.size(); ++i) line.push_back(coast_[i] + outward_[i] * out + Vec3::Up * height);
    return line;
  }
  const std::vector<Vec3>& Outward() const { return outward_; }

 private:
  std::vector<Vec3> coast_, outward_;
};

void AddLand(MapSculptor& sculptor, const MapCoast& coast, int corners, Tint tint) {
  constexpr float bevel = 0.30f, inlay = -0.62f;
  const Outline outline(coast, corners);
  const Paint grass{Color::White, 0.12f, tint}, edge{{0.86f, 0.94f, 0.9f}, 0.12f, tint};
  const Paint earth{Color::Hex("E8A66B"), 0.05f}, wet{Color::Hex("C78556"), 0.05f}, sand{Color::Hex("FFE9B8"), 0.05f};
  sculptor.Stand({});
  sculptor.paint = grass;
  sculptor.AddField(outline.Line(inlay, 0), true);
  std::vector<MapSculptor::Line> lines = {{outline.Line(inlay, 0), grass}};
  for (const float degrees : {0.0f, 25.0f, 55.0f, 90.0f}) {
    // Rounds the rim in a quarter circle: 0 degrees gives 0.30 inland at height 0, 90 degrees
    // gives the coast itself at height -0.30.
    const float angle = degrees * pi / 180, out = bevel * std::sin(angle);
    lines.push_back({outline.Line(out - bevel, bevel * std::cos(angle) - bevel), grass});
  }
  // Tucks the grass under as a lip. The earth below starts farther in and slightly higher than the
  // lip's end, which hides the joint.
  lines.push_back({outline.Line(-0.035f, -0.505f), edge});
  lines.push_back({outline.Line(-0.12f, -0.54f), edge});
  sculptor.AddSurface(lines, true);
  lines = {
      {outline.Line(-0.18f, -0.50f), earth}, {outline.Line(-0.16f, -0.9f), earth}, {outline.Line(-0.08f, -1.15f), wet}};
  sculptor.AddSurface(lines, true);
  lines = {{outline.Line(0, -1.12f), sand}, {outline.Line(0.38f, -1.248f), sand}};
  sculptor.AddSurface(lines, true);
}

// Adds plain ground that only casts shadows and shapes the shore's water, see MapSculptor::ForSun.
void AddGround(MapSculptor& sculptor, const MapCoast& coast) {
  const Outline outline(coast, 40);
  sculptor.ForSun([&] {
    sculptor.Stand({});
    sculptor.AddShore(outline.Line(0.38f, -1.22f), outline.Outward());
    // One point repeated 41 times, to match the outline's 40 corners and its closing point. The
    // surface between the two lines is a fan.
    const std::vector<Vec3> middle(41, {coast.middle.x, 0, coast.middle.y});
    sculptor.AddSurface(std::array{MapSculptor::Line{middle, {}}, MapSculptor::Line{outline.Line(-0.06f, 0), {}}},
                        true);
  });
}

bool IsOn(const MapGround& ground, Vec3 at, float inland) { return ground.coast.Inside({at.x, at.z}) > inland; }

// A coloured stripe of the path, where the path is on this island.
void AddRibbon(MapSculptor& sculptor, const MapGround& ground, float half, float height, const char* color) {
  constexpr int steps = 14;  // sections for each level
  sculptor.Stand({});
  MapSculptor::Line left{{}, {Color::Hex(color), 0.05f}}, right = left;
  const auto levelAt = [&](int i) { return static_cast<float>(ground.firstLevel) + static_cast<float>(i) / steps; };
  const auto isLand = [&](int i) { return IsOn(ground, PathAt(levelAt(i)), 0.15f); };
  // Runs from one level before the island to one level after its last, because the path crosses
  // the coast between levels.
  for (int i = -steps; i <= ground.levels * steps; ++i) {
    // Half the sections are enough, except at the ends.
    const bool isNeeded = i % 2 == 0 || !isLand(i - 1) || !isLand(i + 1);
    if (!isLand(i) || !isNeeded) continue;
    const Vec3 way = PathDirection(levelAt(i)), side = Vec3{way.z, 0, -way.x} * half;
    const Vec3 at = PathAt(levelAt(i)) + Vec3::Up * height;
    left.points.push_back(at - side);
    right.points.push_back(at + side);
  }
  sculptor.AddSurface(std::array{left, right}, false);
}

// Planks across the water between two islands.
void AddBridge(MapSculptor& sculptor, const MapGround& from, const MapGround& to) {
  const float last = static_cast<float>(from.firstLevel + from.levels - 1);
  constexpr float step = 0.36f;
  // Starts full, so that the first point over water gets a plank. Points more than 0.45 inside
  // either coast are skipped, which lets the planks overlap the land a little.
  float walked = step;
  int planks = 0;
  for (int i = 0; i < 200; ++i) {
    const float level = last + static_cast<float>(i) / 200;
    const Vec3 at = PathAt(level), way = PathDirection(level);
    if (IsOn(from, at, 0.45f) || IsOn(to, at, 0.45f)) continue;
    walked += (PathAt(level + 1.0f / 200) - at).Length();
    if (walked < step) continue;
    // Keeps the remainder instead of starting from 0, so the spacing stays 0.36 on average.
    walked -= step;
    sculptor.Stand({at, Rotation::Looking(way)});
    sculptor.paint = {Color::Hex(++planks % 2 ? "E39A55" : "D98C48"), 0.1f};
    sculptor.AddBox({0, 0.03f, 0}, {0.61f, 0.04f, 0.13f}, 0);
    sculptor.ForSun([&] {
      const MapSculptor::Line back{{{-0.62f, 0.06f, 0.14f}, {0.62f, 0.06f, 0.14f}}, {}};
      const MapSculptor::Line front{{{-0.62f, 0.06f, -0.14f}, {0.62f, 0.06f, -0.14f}}, {}};
      sculptor.AddSurface(std::array{back, front}, false);
    });
  }
}

// A small tower with rings, like those of the game.
void AddTower(MapSculptor& sculptor, Vec2 at) {
  constexpr float size = 0.6f;
  constexpr const char* colors[] = {"2FD6C3", "FFB21E", "FF6F91", "8B5CFF"};
  sculptor.Stand({.position = {at.x, 0, at.y}, .scale = {size, size, size}});
  sculptor.paint = {Color::Hex("FFF6E6"), 0.25f};
  sculptor.AddTurned(std::array<Vec2, 4>{{{0.34f, -0.1f}, {0.34f, 5.6f}, {0.30f, 5.7f}, {0, 5.72f}}}, 18);
  for (int ring = 0; ring < 4; ++ring) {
    const float row = static_cast<float>(ring);
    sculptor.paint = {Color::Hex(colors[ring]), 0.5f};
    for (int piece = 0; piece < 3; ++piece) {
      // A piece spans 95 degrees. The three leave an opening of 65 degrees, which moves on by 63
      // from ring to ring.
      const float from = row * 63 + static_cast<float>(piece) * 100;
      sculptor.AddArc(0.36f, 1.25f - 0.06f * row, 0.9f + row * 1.25f, 0.34f, from + 2, from + 97, 0.07f);
    }
    sculptor.ForSun([&] {
      const float high = 1.2f + row * 1.25f;
      sculptor.AddTurned(std::array<Vec2, 2>{{{1.2f - 0.06f * row, high}, {0, high}}}, 16);
    });
  }
}

// Finds the nearest free place for a small island beside the large ones.
MapCoast FindNeighbour(int island, float side) {
  const auto isTaken = [&](const MapCoast& coast) {
    for (int other = island - 1; other <= island + 1; ++other) {
      if (coast.Touches(GroundOf(other).coast, 0.6f)) return true;
    }
    return false;
  };
  // Lies so far out that the first free place found replaces it. The number for the bays includes
  // the side, so two neighbours of one island differ in shape.
  MapCoast best({100, 0}, {1.4f, 1.15f}, 31 + static_cast<float>(island) * 7 + side);
  for (float along = -2.2f; along <= 2.2f; along += 0.4f) {
    // The distances of a coast count from its middle, so changing `middle` moves the whole
    // outline.
    MapCoast coast = best;
    coast.middle = {side * 4, GroundOf(island).coast.middle.y + along};
    while (isTaken(coast)) coast.middle.x += side * 0.2f;
    if (std::abs(coast.middle.x) < std::abs(best.middle.x)) best = coast;
  }
  return best;
}

// A stone that replaces the token of a distant level. Near levels have tokens of their own.
void AddToken(MapSculptor& sculptor, int level, bool isFar) {
  constexpr Vec2 foot[] = {{0.84f, 0}, {0.82f, 0.24f}, {0.66f, 0.28f}};
  constexpr Vec2 top[] = {{0.67f, 0.26f}, {0.64f, 0.37f}, {0, 0.39f}};
  sculptor.Stand({PathAt(static_cast<float>(level))});
  if (isFar) {
    sculptor.paint = {Color::Hex("E9E6FF"), 0.3f};
    sculptor.AddTurned(foot, 16);
    sculptor.paint = {Color::Hex("BFB9EE"), 0.3f, Tint::Level};
    sculptor.AddTurned(top, 16);
  }
  sculptor.ForSun([&] { sculptor.AddTurned(std::array<Vec2, 3>{{{0.86f, 0}, {0.86f, 0.40f}, {0, 0.42f}}}, 20); });
}

MapSculptor Shape(int island, bool isFar) {
  const MapGround ground = GroundOf(island), next = GroundOf(island + 1);
  const bool hasTower = island % islandsInTen == 1;
  MapSculptor sculptor(isFar ? 0.5f : 0.75f);
  AddLand(sculptor, ground.coast, isFar ? 32 : 48, Tint::Grass);
  AddRibbon(sculptor, ground, 0.40f, 0.012f, "D9C07C");
  AddRibbon(sculptor, ground, 0.30f, 0.022f, "FFEFC2");
  AddBridge(sculptor, ground, next);
  // The seed depends only on the island, so the near and far versions get the same plants in the
  // same places.
  MapGarden garden(sculptor, ground, 4242 + island * 17);
  garden.Plant(ground.coast, ground.levels * 4, hasTower ? 0.5f : 0);

  // Even islands have their neighbour at positive X, odd ones at negative X. Islands with a tower
  // get a second one opposite; the first carries the tower.
  std::vector<MapCoast> neighbours = {FindNeighbour(island, island % 2 == 0 ? 1 : -1)};
  if (hasTower) neighbours.push_back(FindNeighbour(island, 1));
  for (const MapCoast& coast : neighbours) {
    const bool isTowers = hasTower && &coast == &neighbours.front();
    AddLand(sculptor, coast, isFar ? 20 : 32, isTowers ? Tint::Blossoms : Tint::Grass);
    if (isTowers) {
      AddTower(sculptor, coast.middle);
      // Must come before Plant, or trees could grow inside the tower.
      garden.Keep(coast.middle, 0.8f);
    }
    garden.Plant(coast, isTowers ? 2 : 4, 0);
  }

  for (int i = 0; i < ground.levels; ++i) AddToken(sculptor, ground.firstLevel + i, isFar);
  AddGround(sculptor, ground.coast);
  for (const MapCoast& coast : neighbours) AddGround(sculptor, coast);
  sculptor.LeaveOutBacks();
  return sculptor;
}
// Null until made. Near and far versions alternate: far island 3 is at index 7.
std::array<engine::Mesh*, islandCount * 2> made{};  // never destroyed

engine::Mesh*& Place(int island, bool isFar) { return made[static_cast<std::size_t>(island * 2 + (isFar ? 1 : 0))]; }

engine::Mesh& Finished(int island, bool isFar, MapSculptor shape) {
  return shape.Finish((isFar ? "far island " : "island ") + std::to_string(island));
}

// Sculpting runs on a worker, but Finish and `made` wait for the main thread. IslandMesh may have
// made a version in the meantime; that one stays, since references to it may be in use.
base::SharedTask<> Make(int island) {
  co_await base::OnWorker();
  MapSculptor shape = Shape(island, false), farShape = Shape(island, true);
  co_await base::OnMainThread();
  if (!Place(island, false)) Place(island, false) = &Finished(island, false, std::move(shape));
  if (!Place(island, true)) Place(island, true) = &Finished(island, true, std::move(farShape));
}
}  // namespace

void MakeIslands() {
  for (int island = 0; island < islandCount; ++island) {
    if (!Place(island, true)) base::Launch("cannot build an island of the map", Make(island));
  }
}

// `island` must not be negative, as the remainder and thus the index would be negative too.
engine::Mesh& IslandMesh(int island, bool isFar) {
  island %= islandCount;
  engine::Mesh*& mesh = Place(island, isFar);
  if (!mesh) mesh = &Finished(island, isFar, Shape(island, isFar));
  return *mesh;
}

float IslandStart(int island) {
  // The integer divisions drop the position within the eight islands: island 9 gives 20 levels,
  // thus Z 60. The rest is already in the mesh's points.
  return static_cast<float>(island / islandCount * islandCount / islandsInTen * 10) * levelSpacing;
}

// The first levels must agree with the rows in GroundOf. Island 5 starts with level 13, so its
// coast is at 37.5.
float IslandCoast(int island) {
  constexpr int firstLevel[] = {0, 3, 5, 8};
  const int level = island / islandsInTen * 10 + firstLevel[island % islandsInTen];
  return static_cast<float>(level) * levelSpacing - 1.5f;
}

int IslandAt(float z) {
  // Starts at the first island of these ten levels and steps on from there. Z 29 starts at island
  // 0 and ends at island 4, whose coast is at 28.5. Negative Z gives island 0.
  int island = std::max(static_cast<int>(z / levelSpacing / 10), 0) * islandsInTen;
  while (IslandCoast(island + 1) <= z) ++island;
  return island;
}

}  // namespace scenes
