#include "scenes/home/sagamap/MapTokens.h"

#include <numbers>

#include "scenes/home/sagamap/MapSculptor.h"

namespace scenes {
using base::Color;
using base::Rotation;
using base::Vec2;
using base::Vec3;

using Paint = MapSculptor::Paint;
using Tint = MapSculptor::Tint;

namespace {
constexpr float radius = 0.86f;

constexpr int sides = 32;

// A step, from its outer edge up to the foot of the next step.
void AddStep(MapSculptor& sculptor, float outer, float inner, float low, float high, float bevel, int steps) {
  std::vector<Vec2> outline = {{outer, low}};
  for (int i = 0; i <= steps; ++i) {
    const float angle = std::numbers::pi_v<float> / 2 * static_cast<float>(i) / static_cast<float>(steps);
    outline.push_back({outer - bevel + bevel * std::cos(angle), high - bevel + bevel * std::sin(angle)});
  }
  outline.push_back({inner, high});
  sculptor.AddTurned(outline, sides);
}

engine::Mesh& MakeToken() {
  MapSculptor sculptor(0.75f);
  sculptor.paint = {Color::White, 0.35f, Tint::First};
  AddStep(sculptor, radius, radius * 0.79f, 0, 0.30f, 0.11f, 2);
  sculptor.paint = {Color::White, 0.55f, Tint::Second};
  AddStep(sculptor, radius * 0.80f, radius * 0.55f, 0.28f, 0.42f, 0.08f, 2);
  sculptor.paint = {Color::White, 0.4f, Tint::Third};
  sculptor.AddDisk(radius * 0.59f, 0.44f, sides);
  sculptor.LeaveOutBacks();
  return sculptor.Finish("token");
}

engine::Mesh& MakeThorns() {
  MapSculptor sculptor(0.8f);
  sculptor.paint = {Color::Hex("C2255C"), 0.7f};
  constexpr Vec2 thorn[] = {{0.163f, 0}, {0.100f, 0.17f}, {0.041f, 0.336f}, {0, 0.384f}};
  for (int i = 0; i < 12; ++i) {
    const float angle = (static_cast<float>(i) + 0.5f) * std::numbers::pi_v<float> / 6, far = 0.966f;
    sculptor.Stand({{std::cos(angle) * far, 0.24f, std::sin(angle) * far}});
    sculptor.AddTurned(thorn, 8);
  }
  sculptor.LeaveOutBacks();
  return sculptor.Finish("thorns");
}
}  // namespace

TokenLook LookOf(MapToken token) {
  static constexpr TokenLook looks[] = {{1, "FFFFFF", "FFB21E"},
                                        {1.19f, "FFFFFF", "FF5D7E"},
                                        {1, "E9E6FF", "B9B2EC"},
                                        {1.14f, "FFD23A", "8B5CFF"},
                                        {1.22f, "5B1746", "8E1B57"}};
  return looks[static_cast<int>(token)];
}

engine::Mesh& TokenMesh() {
  static engine::Mesh& mesh = MakeToken();
  return mesh;
}

engine::Mesh& ThornMesh() {
  static engine::Mesh& mesh = MakeThorns();
  return mesh;
}

engine::Mesh& PadlockMesh() {
  static engine::Mesh& mesh = []() -> engine::Mesh& {
    MapSculptor sculptor(0.8f);
    const Rotation toCamera = Rotation::Euler(47, 0, 0);
    constexpr Vec3 middle{0, 0.34f, 0}, size{1.08f, 1.08f, 1.08f};
    sculptor.Stand({middle, toCamera, size});
    sculptor.paint = {Color::Hex("8F79EC"), 0.8f};
    sculptor.AddBox({}, {0.19f, 0.15f, 0.08f}, 0.06f);
    sculptor.paint = {Color::Hex("FFFFFF"), 0.2f};
    sculptor.AddBall({{0, 0, -0.06f}, 0.055f, 3});
    sculptor.Stand({middle + toCamera * Vec3{0, 0.17f, 0}, toCamera * Rotation::Euler(-90, 0, 0), size});
    sculptor.paint = {Color::White, 0.8f};
    sculptor.AddArc(0.075f, 0.145f, -0.035f, 0.07f, 0, 180, 0.03f);
    sculptor.LeaveOutBacks();
    return sculptor.Finish("padlock");
  }();
  return mesh;
}

engine::Mesh& RaceLineMesh(bool isFinish) {
  const auto make = [](const char* color) -> engine::Mesh& {
    MapSculptor sculptor(0.8f);
    constexpr float tile = 0.22f, half = tile / 2, post = 1.1f, top = 1.5f, sign = top - 0.34f;
    constexpr int columns = 9;
    const Paint dark{Color::Hex(color), 0.3f}, white{Color::White, 0.3f};
    sculptor.paint = white;
    sculptor.AddBox({0, 0.03f, 0}, {columns * half, 0.035f, tile}, 0.015f);
    sculptor.AddBox({0, sign, 0}, {post, tile + 0.04f, 0.05f}, 0.04f);
    for (int i = 0; i < columns; ++i) {
      const float x = (static_cast<float>(i) - (columns - 1) / 2.0f) * tile, aside = i % 2 ? half : -half;
      const auto add = [&](Vec3 from, Vec3 to) {  // `from`: the far or upper edge
        const Vec3 width{half, 0, 0};
        const MapSculptor::Line lines[] = {{{from - width, from + width}, dark}, {{to - width, to + width}, dark}};
        sculptor.AddSurface(lines, false);
      };
      add({x, 0.07f, aside + half}, {x, 0.07f, aside - half});
      add({x, sign + aside + half, -0.055f}, {x, sign + aside - half, -0.055f});
    }
    for (const float side : {-post, post}) {
      sculptor.Stand({{side, 0, 0}});
      sculptor.paint = {Color::Hex("FFF6E6"), 0.3f};
      sculptor.AddTurned(std::array<Vec2, 3>{{{0.07f, 0}, {0.07f, top}, {0, top + 0.02f}}}, 8);
      sculptor.paint = {Color::Hex("FFC22E"), 0.9f};
      sculptor.AddBall({{0, top + 0.06f, 0}, 0.13f, 4});
    }
    return sculptor.Finish("race line");
  };
  static engine::Mesh &start = make("35BE55"), &finish = make("2A1B5E");
  return isFinish ? finish : start;
}

}  // namespace scenes
