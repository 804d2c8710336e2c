#include "scenes/home/sagamap/MapSights.h"

#include <initializer_list>
#include <numbers>

#include "scenes/home/sagamap/MapSculptor.h"

namespace scenes {
using base::Color;
using base::Pose;
using base::Rotation;
using base::Vec2;
using base::Vec3;

namespace {
constexpr float pi = std::numbers::pi_v<float>;
constexpr float size = 0.52f;

// Uses a MapSculptor at a smaller scale.
class Builder {
 public:
  void Turn(const char* color, float gloss, Vec3 at, std::initializer_list<Vec2> outline, int sides = 16) {
    Paint(color, gloss, {.position = at});
    sculptor_.AddTurned({outline.begin(), outline.size()}, sides);
  }
  void Box(const char* color, float gloss, const Pose& place, Vec3 half, float bevel) {
    Paint(color, gloss, place);
    sculptor_.AddBox({}, half, bevel);
  }
  void Ball(const char* color, float gloss, Vec3 at, float radius) {
    Paint(color, gloss, {.position = at});
    sculptor_.AddBall({{}, radius, 3});
  }
  // A window on a round wall, at this angle to the right of its front.
  void Window(float degrees, float far, float height) {
    const Rotation turn = Rotation::Yaw(-degrees);
    const Vec3 way = turn * -Vec3::Forward;
    Box("FFFFFF", 0.3f, {way * far + Vec3{0, height, 0}, turn}, {0.19f, 0.24f, 0.07f}, 0.06f);
    Box("FFD95A", 0.9f, {way * (far + 0.05f) + Vec3{0, height, 0}, turn}, {0.12f, 0.17f, 0.05f}, 0.04f);
  }
  void Door(float far) {
    Box("FFFFFF", 0.3f, {{0, 0.42f, -far}}, {0.30f, 0.42f, 0.08f}, 0.08f);
    Box("8A52D8", 0.4f, {{0, 0.38f, -far - 0.06f}}, {0.21f, 0.34f, 0.06f}, 0.05f);
  }
  engine::Mesh& Finish(const char* name) { return sculptor_.Finish(name); }

 private:
  void Paint(const char* color, float gloss, const Pose& place) {
    sculptor_.Stand({place.position * size, place.rotation, place.scale * size});
    sculptor_.paint = {Color::Hex(color), gloss};
  }
  MapSculptor sculptor_;
};

engine::Mesh& MakeMill() {
  Builder mill;
  mill.Turn("CFC4EE", 0.15f, {}, {{1.08f, 0}, {1.10f, 0.22f}, {1.02f, 0.34f}, {0, 0.36f}});
  mill.Turn("FFF3DC", 0.2f, {0, 0.3f, 0}, {{0.92f, 0}, {0.59f, 2.5f}, {0, 2.56f}});
  mill.Turn("FF9F6B", 0.25f, {0, 0.3f, 0}, {{0.96f, 0}, {0.94f, 0.22f}, {0.86f, 0.27f}});
  mill.Door(0.86f);
  mill.Window(-35, 0.68f, 1.75f);
  mill.Turn("9B6BFF", 0.5f, {0, 2.78f, 0},
            {{0.6f, -0.02f}, {0.84f, 0}, {0.90f, 0.09f}, {0.84f, 0.2f}, {0.45f, 0.86f}, {0.10f, 1.36f}, {0, 1.40f}});
  const Vec3 hub{0, 2.62f, -0.96f};
  mill.Ball("FFC22E", 0.8f, hub, 0.20f);
  for (int i = 0; i < 4; ++i) {
    const Rotation turn = Rotation::Around(Vec3::Forward, 22 + 90 * static_cast<float>(i));
    mill.Box("B5642C", 0.2f, {hub + turn * Vec3{0, 0.86f, 0}, turn}, {0.06f, 0.86f, 0.05f}, 0.04f);
    mill.Box(i % 2 ? "FFFFFF" : "FF6F91", 0.3f, {hub + turn * Vec3{0.25f, 1.06f, 0}, turn}, {0.22f, 0.60f, 0.05f},
             0.04f);
  }
  return mill.Finish("windmill");
}

engine::Mesh& MakeLighthouse() {
  Builder tower;
  tower.Turn("CFC4EE", 0.15f, {}, {{1.05f, 0}, {1.08f, 0.26f}, {0.98f, 0.40f}, {0, 0.42f}});
  float height = 0.38f;
  for (int i = 0; i < 3; ++i) {
    const float low = 0.80f - 0.09f * static_cast<float>(i), high = low - 0.09f, out = i % 2 ? 0.025f : 0;
    tower.Turn(i % 2 ? "FF5D7E" : "FFFAF0", 0.4f, {0, height, 0},
               {{low - 0.02f, -0.02f}, {low + out, 0.03f}, {high + out, 0.61f}, {high - 0.02f, 0.64f}});
    height += 0.64f;
  }
  tower.Door(0.74f);
  tower.Window(28, 0.64f, 1.65f);
  tower.Turn("9B6BFF", 0.5f, {0, height, 0}, {{0.30f, -0.12f}, {0.64f, 0}, {0.68f, 0.08f}, {0.62f, 0.15f}, {0, 0.16f}});
  tower.Turn("FFE169", 1, {0, height + 0.14f, 0}, {{0.34f, 0}, {0.36f, 0.3f}, {0.34f, 0.56f}});
  tower.Turn("FF5D7E", 0.6f, {0, height + 0.68f, 0},
             {{0.3f, -0.03f}, {0.50f, -0.02f}, {0.55f, 0.05f}, {0.46f, 0.22f}, {0.26f, 0.44f}, {0, 0.58f}});
  tower.Ball("FFC22E", 0.9f, {0, height + 1.33f, 0}, 0.11f);
  return tower.Finish("lighthouse");
}

engine::Mesh& MakeBalloon() {
  Builder balloon;
  balloon.Turn("E39A55", 0.15f, {}, {{1.12f, 0}, {1.14f, 0.16f}, {1.06f, 0.24f}, {0, 0.25f}});
  balloon.Box("C97536", 0.2f, {{0, 0.68f, 0}}, {0.36f, 0.27f, 0.36f}, 0.10f);
  balloon.Box("FFC22E", 0.6f, {{0, 0.94f, 0}}, {0.41f, 0.07f, 0.41f}, 0.06f);
  for (const float x : {-0.3f, 0.3f}) {
    for (const float z : {-0.3f, 0.3f}) balloon.Turn("FFF6E6", 0.2f, {x, 0.95f, z}, {{0.03f, 0}, {0.03f, 0.7f}}, 5);
  }
  constexpr float radius = 1.15f, middle = 2.6f;
  constexpr const char* bands[] = {"FF5D7E", "FFFFFF", "FFB21E", "FFFFFF", "FF5D7E", "FFB21E"};
  for (int band = 0; band < 6; ++band) {
    std::array<Vec2, 4> outline;
    for (int i = 0; i < 4; ++i) {
      const float angle = pi * (0.09f + 0.91f * (static_cast<float>(band * 3 + i) / 18)),
                  low = std::max(std::cos(angle), 0.0f);
      outline[static_cast<std::size_t>(i)] = {radius * std::sin(angle) * (1 - 0.28f * low * low * low) + 1e-5f,
                                              -radius * std::cos(angle) * (1 + 0.2f * low)};
    }
    balloon.Turn(bands[band], 0.55f, {0, middle, 0}, {outline[0], outline[1], outline[2], outline[3]});
  }
  return balloon.Finish("balloon");
}

engine::Mesh& MakeMushroom() {
  Builder house;
  house.Turn("CFC4EE", 0.15f, {}, {{1.0f, 0}, {1.02f, 0.12f}, {0.95f, 0.20f}, {0, 0.22f}});
  house.Turn("FFF6E6", 0.25f, {0, 0.15f, 0}, {{0.80f, 0}, {0.82f, 0.25f}, {0.72f, 0.95f}, {0.66f, 1.35f}});
  house.Door(0.78f);
  house.Window(50, 0.73f, 0.95f);
  house.Turn("FF5D5D", 0.6f, {0, 1.35f, 0},
             {{0.6f, -0.06f},
              {1.25f, -0.04f},
              {1.34f, 0.08f},
              {1.28f, 0.36f},
              {1.06f, 0.72f},
              {0.70f, 1.0f},
              {0.30f, 1.14f},
              {0, 1.17f}});
  for (int i = 0; i < 11; ++i) {
    const float round = static_cast<float>(i) * 2.4f, down = i < 1 ? 0 : i < 5 ? 0.62f : 1.06f;
    const Vec3 way{std::sin(down) * std::cos(round), std::cos(down), std::sin(down) * std::sin(round)};
    house.Ball("FFFFFF", 0.4f, {way.x * 1.24f, 1.35f + way.y * 1.08f, way.z * 1.24f}, i % 3 == 0 ? 0.22f : 0.16f);
  }
  return house.Finish("mushroom");
}
}  // namespace

engine::Mesh& MapSight::Made(int sight) {
  static engine::Mesh* const made[count] = {&MakeMill(), &MakeLighthouse(), &MakeBalloon(), &MakeMushroom()};
  return *made[sight];
}

}  // namespace scenes
