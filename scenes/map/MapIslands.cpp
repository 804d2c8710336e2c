#include "scenes/map/MapIslands.h"

#include <numbers>

#include "base/Random.h"
#include "scenes/map/MapPath.h"
#include "scenes/map/MapSculptor.h"

namespace scenes {
using base::Color;
using base::Random;
using base::Rotation;
using base::Vec2;
using base::Vec3;
using Paint = MapSculptor::Paint;
using Tint = MapSculptor::Tint;

namespace {
constexpr float pi = std::numbers::pi_v<float>;

// A closed curve: an ellipse with bays and capes.
struct Coast {
  Vec2 middle, half;
  float turn = 0;  // radians
  float shape = 0;

  Vec2 At(float angle) const {
    const float far = 1 + std::sin(2 * angle + shape * 1.7f) * 0.07f + std::sin(3 * angle + shape * 2.9f) * 0.075f +
                      std::sin(5 * angle + shape * 0.7f) * 0.02f;
    const Vec2 at{std::cos(angle) * half.x * far, std::sin(angle) * half.y * far};
    const float c = std::cos(turn), s = std::sin(turn);
    return middle + Vec2{at.x * c - at.y * s, at.x * s + at.y * c};
  }
  // How far it is to the coast, from inside; negative in the water.
  float Inside(Vec2 point) const {
    const Vec2 way = point - middle;
    const float c = std::cos(-turn), s = std::sin(-turn);
    const float angle = std::atan2((way.x * s + way.y * c) / half.y, (way.x * c - way.y * s) / half.x);
    return (At(angle) - middle).Length() - way.Length();
  }
};

// The ground of the ten levels that come again, in the order of the islands.
struct Ground {
  int firstLevel, levels;
  Coast coast;
};
Ground GroundOf(int kind) {
  constexpr struct {
    int first, levels;
    float wide, deep, turn, shape;  // beyond the levels
  } rows[] = {
      {0, 3, 1.75f, 1.25f, 0, 8}, {3, 2, 1.95f, 1.35f, 0, 12}, {5, 3, 1.8f, 1.25f, 0, 21}, {8, 2, 1.95f, 1.35f, 0, 5}};
  const auto& row = rows[kind];
  Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
  const auto reach = [&](Vec3 at, Vec2 around) {
    low = {std::min(low.x, at.x - around.x), std::min(low.y, at.z - around.y)};
    high = {std::max(high.x, at.x + around.x), std::max(high.y, at.z + around.y)};
  };
  for (int level = row.first; level < row.first + row.levels; ++level) {
    reach(PathAt(static_cast<float>(level)), {row.wide, row.deep});
    reach(BesideLevel(level), {1.45f, 1.2f});
  }
  return {row.first, row.levels, {(low + high) * 0.5f, (high - low) * 0.5f, row.turn, row.shape}};
}

struct Land {
  std::vector<Vec2> coast, outward;
  explicit Land(const Coast& from, int corners) {
    for (int i = 0; i <= corners; ++i)
      coast.push_back(from.At(2 * pi * static_cast<float>(i % corners) / static_cast<float>(corners)));
    for (int i = 0; i <= corners; ++i) {
      const Vec2 way = coast[static_cast<std::size_t>((i + 1) % corners)] -
                       coast[static_cast<std::size_t>((i + corners - 1) % corners)];
      outward.push_back(Vec2{way.y, -way.x} * (1 / way.Length()));
    }
  }
  std::vector<Vec3> Line(float out, float height) const {
    std::vector<Vec3> line;
    for (std::size_t i = 0; i < coast.size(); ++i) {
      const Vec2 at = coast[i] + outward[i] * out;
      line.push_back({at.x, height, at.y});
    }
    return line;
  }
};

void AddLand(MapSculptor& sculptor, const Coast& coast, int corners, Tint tint) {
  const Land land(coast, corners);
  const Paint grass{Color::White, 0.12f, tint}, edge{{0.86f, 0.94f, 0.9f}, 0.12f, tint};
  const Paint earth{Color::Hex("E8A66B"), 0.05f}, wet{Color::Hex("C78556"), 0.05f}, sand{Color::Hex("FFE9B8"), 0.05f};
  constexpr float bevel = 0.30f;
  std::vector<MapSculptor::Line> lines;
  const std::vector<Vec3> middle(land.coast.size(), {coast.middle.x, 0, coast.middle.y});
  lines.push_back({middle, grass, 2});
  lines.push_back({land.Line(-1.2f, 0), grass, 1.2f});
  for (int i = 0; i <= 4; ++i) {
    const float angle = pi / 2 * static_cast<float>(i) / 4, round = bevel * std::sin(angle);
    lines.push_back({land.Line(round - bevel, bevel * std::cos(angle) - bevel), grass, bevel - round});
  }
  for (int i = 1; i <= 2; ++i) {
    const float angle = pi / 2 * static_cast<float>(i) / 2;
    lines.push_back({land.Line(0.12f * std::cos(angle) - 0.12f, -0.42f - 0.12f * std::sin(angle)), edge});
  }
  sculptor.AddSurface(lines, true);
  lines = {{land.Line(-0.18f, -0.50f), earth}, {land.Line(-0.16f, -0.9f), earth}, {land.Line(-0.08f, -1.15f), wet}};
  sculptor.AddSurface(lines, true);
  lines = {{land.Line(0, -1.12f), sand}, {land.Line(0.22f, -1.17f), sand}, {land.Line(0.42f, -1.30f), sand}};
  sculptor.AddSurface(lines, true);
}

void AddShore(MapSculptor& sculptor, const Coast& coast) {
  const Land land(coast, 48);
  std::vector<Vec3> outward;
  for (const Vec2 way : land.outward) outward.push_back({way.x, 0, way.y});
  sculptor.AddShore(land.Line(0.38f, -1.22f), outward);
}

struct Tree {
  Vec2 at;
  float size;
  bool isRound;
  Tint tint = Tint::Leaves;
  Color paint = Color::White;
};

void AddTree(MapSculptor& sculptor, const Tree& tree, float yaw) {
  sculptor.Stand({{tree.at.x, 0, tree.at.y}, Rotation::Yaw(yaw), {tree.size, tree.size, tree.size}});
  sculptor.paint = {Color::Hex("A8683F"), 0.05f};
  sculptor.AddTurned(std::array<Vec2, 3>{{{0.16f, -0.05f}, {0.10f, 0.25f}, {0.09f, 0.8f}}}, 7);
  sculptor.paint = {tree.paint, 0.12f, tree.tint};
  if (tree.isRound) {
    sculptor.AddBall({0, 1.15f, 0}, 0.58f, 8);
    sculptor.AddBall({0.34f, 0.92f, 0.12f}, 0.40f, 6);
    sculptor.AddBall({-0.30f, 0.95f, -0.16f}, 0.42f, 6);
    sculptor.AddBall({0.02f, 0.90f, -0.34f}, 0.38f, 6);
    return;
  }
  for (int i = 0; i < 3; ++i) {
    const float row = static_cast<float>(i), radius = 0.62f - 0.15f * row, low = 0.42f + 0.42f * row,
                high = 0.72f - 0.06f * row;
    sculptor.paint.color = Mix(tree.paint, {1.5f, 1.25f, 1.2f, 1}, 0.12f * row);
    sculptor.AddTurned(std::array<Vec2, 7>{{{0, low + 0.02f},
                                            {radius * 0.86f, low},
                                            {radius, low + 0.06f},
                                            {radius * 0.93f, low + 0.15f},
                                            {radius * 0.40f, low + high * 0.72f},
                                            {radius * 0.14f, low + high * 0.95f},
                                            {0, low + high}}},
                       14);
  }
}

void AddTower(MapSculptor& sculptor, Vec2 at, float size) {
  sculptor.Stand({.position = {at.x, 0, at.y}, .scale = {size, size, size}});
  sculptor.paint = {Color::Hex("FFF6E6"), 0.25f};
  sculptor.AddTurned(std::array<Vec2, 4>{{{0.34f, -0.1f}, {0.34f, 5.6f}, {0.30f, 5.7f}, {0, 5.72f}}}, 20);
  constexpr const char* colors[] = {"2FD6C3", "FFB21E", "FF6F91", "8B5CFF"};
  for (int ring = 0; ring < 4; ++ring) {
    sculptor.paint = {Color::Hex(colors[ring]), 0.5f};
    const float row = static_cast<float>(ring);
    for (int piece = 0; piece < 3; ++piece) {
      const float from = row * 63 + static_cast<float>(piece) * 100;
      sculptor.AddArc(0.36f, 1.25f - 0.06f * row, 0.9f + row * 1.25f, 0.34f, from + 2, from + 97, 0.07f);
    }
  }
}

// The path on the land, and planks where it crosses the water to the next island.
void AddPath(MapSculptor& sculptor, const Ground& ground, const Ground& next) {
  sculptor.Stand({});
  const auto isOn = [](const Coast& coast, Vec3 at) { return coast.Inside({at.x, at.z}) > 0.15f; };
  constexpr int steps = 14;  // for each level
  const int from = (ground.firstLevel - 1) * steps, to = (ground.firstLevel + ground.levels) * steps;
  for (const auto& [half, height, color] : {std::tuple{0.40f, 0.012f, "D9C07C"}, std::tuple{0.30f, 0.022f, "FFEFC2"}}) {
    MapSculptor::Line left, right;
    left.paint = right.paint = {Color::Hex(color), 0.05f};
    const auto finish = [&] {
      if (left.points.size() > 1) sculptor.AddSurface(std::array{left, right}, false);
      left.points.clear();
      right.points.clear();
    };
    for (int i = from; i <= to; ++i) {
      const float level = static_cast<float>(i) / steps;
      const Vec3 at = PathAt(level), way = PathDirection(level), side{way.z, 0, -way.x};
      if (!isOn(ground.coast, at)) {
        finish();
        continue;
      }
      left.points.push_back(at - side * half + Vec3{0, height, 0});
      right.points.push_back(at + side * half + Vec3{0, height, 0});
    }
    finish();
  }
  const float last = static_cast<float>(ground.firstLevel + ground.levels - 1);
  int plank = 0;
  for (float level = last; level < last + 1; level += 0.34f / levelSpacing * 0.8f) {
    const Vec3 at = PathAt(level), way = PathDirection(level);
    if (isOn(ground.coast, at) || isOn(next.coast, at)) continue;
    sculptor.Stand({at + Vec3{0, -0.06f, 0}, Rotation::Looking(way)});
    sculptor.paint = {Color::Hex(plank++ % 2 ? "E39A55" : "D98C48"), 0.1f};
    sculptor.AddBox({}, {0.62f, 0.07f, 0.145f}, 0.05f, 1);
  }
}

// Places for things that stand free of each other and of the path.
class Garden {
 public:
  explicit Garden(const Ground& ground) : ground_(ground) {}
  bool IsFree(Vec2 at, float radius) const {
    for (int level = ground_.firstLevel - 1; level <= ground_.firstLevel + ground_.levels; ++level) {
      const Vec3 here = PathAt(static_cast<float>(level));
      if ((at - Vec2{here.x, here.z}).Length() < radius + 0.75f) return false;
      const bool isKept = (level % 5 + 5) % 5 == 0 || (level % 5 + 5) % 5 == 4;
      const Vec3 beside = BesideLevel(level);
      if (isKept && (at - Vec2{beside.x, beside.z}).Length() < radius + 0.7f) return false;
      for (int i = 1; i < 8; ++i) {
        const Vec3 way = PathAt(static_cast<float>(level) + static_cast<float>(i) / 8);
        if ((at - Vec2{way.x, way.z}).Length() < radius + 0.25f) return false;
      }
    }
    return std::none_of(taken_.begin(), taken_.end(), [&](const Vec3& other) {
      return (at - Vec2{other.x, other.z}).Length() < (radius + other.y) * 0.92f;
    });
  }
  void Take(Vec2 at, float radius) { taken_.push_back({at.x, radius, at.y}); }

 private:
  Ground ground_;
  std::vector<Vec3> taken_;  // x, radius, z
};

Vec2 Anywhere(const Coast& coast, Random& random, float nearest) {
  const float far = std::sqrt(random.Between(nearest, 1.0f)) * 0.85f;
  return coast.middle + (coast.At(random.Between(0.0f, 2 * pi)) - coast.middle) * far;
}

void Plant(MapSculptor& sculptor, const Coast& coast, Garden& garden, Random& random, int trees, float blossoms) {
  const Color shades[] = {{1, 1, 1, 1}, {0.89f, 0.92f, 1.14f, 1}, {1.3f, 1.08f, 0.86f, 1}, {1, 1, 1, 1}};
  for (int i = 0, planted = 0; i < 300 && planted < trees; ++i) {
    Tree tree{
        .at = Anywhere(coast, random, 0.1f), .size = random.Between(0.62f, 1.0f), .isRound = random.Below(2) == 0};
    if (!garden.IsFree(tree.at, tree.size * 0.55f)) continue;
    garden.Take(tree.at, tree.size * 0.6f);
    const bool blooms = random.Between(0.0f, 1.0f) < blossoms;
    tree.tint = blooms ? Tint::Blossoms : Tint::Leaves;
    tree.paint = blooms ? Color::White : shades[random.Below(4)];
    AddTree(sculptor, tree, random.Between(0.0f, 360.0f));
    ++planted;
  }
  constexpr const char* flowers[] = {"FFFFFF", "FFE169", "FF7FA8"};
  for (int i = 0; i < 26; ++i) {
    const Vec2 at = Anywhere(coast, random, 0);
    const bool isStone = i % 5 == 0;
    const float size = isStone ? random.Between(0.16f, 0.30f) : 0.075f;
    if (!garden.IsFree(at, size)) continue;
    garden.Take(at, size);
    sculptor.Stand({{at.x, 0, at.y}});
    if (isStone) {
      sculptor.paint = {Color::Hex("D9DDF2"), 0.1f};
      sculptor.AddStone({0, 0.08f, 0}, size, i);
    } else {
      sculptor.paint = {Color::Hex(flowers[i % 3]), 0.1f};
      sculptor.AddBall({0, 0.06f, 0}, size, 3);
    }
  }
}

engine::Mesh& Make(int island) {
  const int kind = island % MapIsland::kinds;
  const Ground ground = GroundOf(kind);
  Ground next = GroundOf((kind + 1) % MapIsland::kinds);
  if (kind == MapIsland::kinds - 1) next.coast.middle.y += 10 * levelSpacing;
  Random random(4242 + island * 17);
  MapSculptor sculptor;
  AddLand(sculptor, ground.coast, 72, Tint::Grass);
  AddPath(sculptor, ground, next);
  Garden garden(ground);
  Plant(sculptor, ground.coast, garden, random, ground.levels * 4, kind == 1 ? 0.5f : 0);

  struct Side {
    Coast coast;
    bool hasTower;
  };
  const float z = ground.coast.middle.y, side = kind % 2 == 0 ? 1.0f : -1.0f;
  std::vector<Side> sides = {
      {{{side * 5.6f, z - 1}, {1.35f, 1.15f}, 0, 31.0f + static_cast<float>(island) * 7}, false}};
  if (kind == 1) sides.push_back({{{-5.2f, z - 0.5f}, {1.45f, 1.2f}, 0.2f, 44}, true});
  for (const Side& one : sides) {
    sculptor.Stand({});
    AddLand(sculptor, one.coast, 40, one.hasTower ? Tint::Blossoms : Tint::Grass);
    Garden small(ground);
    if (one.hasTower) {
      small.Take(one.coast.middle, 0.9f);
      AddTower(sculptor, one.coast.middle, 0.6f);
    }
    Plant(sculptor, one.coast, small, random, 4, one.hasTower ? 0.6f : 0);
  }
  sculptor.BeginShadows();
  sculptor.Stand({});
  AddShore(sculptor, ground.coast);
  for (const Side& one : sides) AddShore(sculptor, one.coast);
  for (int i = 0; i < ground.levels; ++i) {
    sculptor.Stand({PathAt(static_cast<float>(ground.firstLevel + i))});
    sculptor.AddPuck(0.86f, 0.42f, 0.1f, 24, 1);
  }
  return sculptor.Finish("island " + std::to_string(island), MapSculptor::Turns::Never);
}
}  // namespace

engine::Mesh& MapIsland::Made(int island) {
  constexpr int count = kinds * plantings;
  static const std::vector<engine::Mesh*>& all = *new std::vector<engine::Mesh*>([] {
    std::vector<engine::Mesh*> made;
    for (int i = 0; i < count; ++i) made.push_back(&Make(i));
    return made;
  }());
  return *all[static_cast<std::size_t>(island % count)];
}

float MapIsland::Begin(int island) { return static_cast<float>(island / kinds * 10) * levelSpacing; }

int MapIsland::At(float z) {
  constexpr int islandOf[] = {0, 0, 0, 1, 1, 2, 2, 2, 3, 3};
  const int level = std::max(static_cast<int>(std::floor(z / levelSpacing)), 0);
  return level / 10 * kinds + islandOf[level % 10];
}

}  // namespace scenes
