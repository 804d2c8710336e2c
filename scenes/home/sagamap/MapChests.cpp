/*
 * Models chests in code from boxes, half barrels and coins; the sculptor's paint is set before the
 * pieces that use it. Body and lid are separate meshes, and the lid is modelled with its hinge at
 * the origin, so that it can be placed at lidHinge and opened by a turn. Each variant is built on
 * the first request and then shared by its callers.
 */
#include "scenes/home/sagamap/MapChests.h"

#include <numbers>

#include "base/Random.h"
#include "scenes/home/sagamap/MapSculptor.h"

namespace scenes {
using base::Color;
using base::Rotation;
using base::Vec2;
using base::Vec3;

namespace {
struct Look {
  const char *body, *lid;
};
// Indexed by MapChest, so the order must match the enum. Another kind needs a row here and more
// room in both `made` arrays.
constexpr Look looks[] = {{"B5642C", "C97536"}, {"8B3FD8", "A45CF5"}};
const Color gold = Color::Hex("FFC22E");

// Half a barrel along X, from the hinge at 0 towards -Z.
void AddHalfBarrel(MapSculptor& sculptor, float from, float to, float radius) {
  constexpr int steps = 8;
  constexpr float middle = -0.42f;
  // One arc at `x`, from the front over the top to the back. With `out` 0.42 it starts at z -0.84,
  // peaks at y 0.42 and ends at the hinge, z 0.
  const auto line = [&](float x, float out) {
    MapSculptor::Line points{{}, sculptor.paint};
    for (int i = 0; i <= steps; ++i) {
      const float angle = std::numbers::pi_v<float> * static_cast<float>(i) / steps;
      points.points.push_back({x, std::sin(angle) * out, middle - std::cos(angle) * out});
    }
    return points;
  };
  // The tiny arcs at both ends close the sides, and the step from radius - 0.06 to the full radius
  // slants the rims.
  const MapSculptor::Line lines[] = {line(from, 0.001f),       line(from, radius - 0.06f), line(from + 0.05f, radius),
                                     line(to - 0.05f, radius), line(to, radius - 0.06f),   line(to, 0.001f)};
  sculptor.AddSurface(lines, false);
}

// A horizontal area. Visible from above if it goes from back to front.
void AddField(MapSculptor& sculptor, float height, float back, float front, const char* color) {
  const MapSculptor::Paint paint{Color::Hex(color), 0.15f};
  const MapSculptor::Line lines[] = {{{{-0.54f, height, back}, {0.54f, height, back}}, paint},
                                     {{{-0.54f, height, front}, {0.54f, height, front}}, paint}};
  sculptor.AddSurface(lines, false);
}

engine::Mesh& MakeBody(const Look& look, bool isFull) {
  MapSculptor sculptor;
  sculptor.paint = {Color::Hex(look.body), 0.25f};
  sculptor.AddBox({0, 0.30f, 0}, {0.62f, 0.30f, 0.42f}, 0.08f);
  sculptor.paint = {gold, 0.9f};
  for (const float x : {-0.42f, 0.42f}) sculptor.AddBox({x, 0.30f, 0}, {0.09f, 0.31f, 0.44f}, 0.035f);
  sculptor.AddBox({0, 0.07f, 0}, {0.64f, 0.07f, 0.44f}, 0.035f);
  sculptor.AddBox({0, 0.57f, 0}, {0.64f, 0.05f, 0.44f}, 0.035f);
  AddField(sculptor, 0.625f, 0.34f, -0.34f, "5A2A1A");
  if (isFull) {
    base::Random random(5);
    for (int i = 0; i < 20; ++i) {
      const float x = random.Between(-0.46f, 0.46f);
      // Heaps the coins: x = 0 adds 0.14 to the height, x = 0.46 only about 0.011.
      const Vec3 at{x, random.Between(0.58f, 0.68f) + 0.14f * (1 - std::abs(x) / 0.5f), random.Between(-0.28f, 0.26f)};
      const Rotation turn = Rotation::Euler(random.Between(-50.0f, 20.0f), 0, random.Between(-35.0f, 35.0f));
      sculptor.Stand({at, turn});
      sculptor.paint = {Color::Hex(i % 3 ? "FFC22E" : "FFDB5C"), 0.95f};
      sculptor.AddPuck(0.14f, 0.05f, 0.02f, 10, 1);
    }
  }
  return sculptor.Finish("chest");
}

engine::Mesh& MakeLid(const Look& look) {
  MapSculptor sculptor;
  sculptor.paint = {Color::Hex(look.lid), 0.35f};
  AddHalfBarrel(sculptor, -0.62f, 0.62f, 0.42f);
  sculptor.paint = {gold, 0.9f};
  for (const float x : {-0.42f, 0.42f}) AddHalfBarrel(sculptor, x - 0.09f, x + 0.09f, 0.455f);
  sculptor.AddBox({0, 0.03f, -0.42f}, {0.64f, 0.045f, 0.455f}, 0.03f);
  // Goes from front to back, the reverse of the field in the body, so this lining is visible from
  // below, when the lid is open.
  AddField(sculptor, -0.02f, -0.78f, -0.06f, "B0305E");
  sculptor.paint = {Color::Hex("FFE169"), 1};
  sculptor.AddBox({0, -0.03f, -0.88f}, {0.13f, 0.15f, 0.05f}, 0.04f);
  return sculptor.Finish("lid");
}
}  // namespace

engine::Mesh& ChestMesh(MapChest chest, bool isFull) {
  static engine::Mesh* made[4] = {};
  // Two slots for each kind: wood has 0 and 1, violet 2 and 3, with the full chest in the odd one.
  engine::Mesh*& mesh = made[static_cast<int>(chest) * 2 + (isFull ? 1 : 0)];
  if (!mesh) mesh = &MakeBody(looks[static_cast<int>(chest)], isFull);
  return *mesh;
}

engine::Mesh& LidMesh(MapChest chest) {
  static engine::Mesh* made[2] = {};
  engine::Mesh*& mesh = made[static_cast<int>(chest)];
  if (!mesh) mesh = &MakeLid(looks[static_cast<int>(chest)]);
  return *mesh;
}

}  // namespace scenes
