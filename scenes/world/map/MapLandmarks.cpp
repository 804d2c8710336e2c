#include "scenes/world/map/MapLandmarks.h"

#include <numbers>
#include <utility>

#include "engine/render/Mesh.h"
#include "game/world/map/WorldV3Outlines.h"
#include "game/world/state/WorldV3CountryModel.h"
#include "scenes/home/sagamap/MapSculptor.h"

namespace scenes {
using namespace game;

namespace {
// Builds a landmark: upright in the middle, about 7 units high, seen from negative Z.
class Builder {
 public:
  explicit Builder(MapSculptor& sculptor) : sculptor_(sculptor) {}

  using Outline = std::initializer_list<Vec2>;  // radius and height, from bottom to top
  void Turned(const char* color, Vec3 foot, Outline outline, int sides = 10) {
    Begin(color);
    std::vector<Vec2> points(outline);
    sculptor_.Stand(At(foot));
    sculptor_.AddTurned(points, sides);
    sculptor_.Stand(At({}));
  }
  void Box(const char* color, Vec3 middle, Vec3 half, float bevel = 0.1f) {
    Begin(color);
    sculptor_.AddBox(middle, half, bevel);
  }
  void Ball(const char* color, Vec3 middle, float radius) {
    Begin(color);
    sculptor_.AddBall({middle, radius, 10});
  }

  void Stand(Vec2 place, float lean = 0) {
    place_ = place;
    lean_ = lean;
    sculptor_.Stand(At({}));
  }

 private:
  void Begin(const char* color) { sculptor_.paint = {Color::Hex(color)}; }
  Pose At(Vec3 foot) const {
    const Rotation rotation = Rotation::Euler(-42, 0, lean_);  // between upright on the screen and upright on the land
    return {Vec3{place_.x, place_.y, 0} + rotation * foot, rotation};
  }

  MapSculptor& sculptor_;
  Vec2 place_;
  float lean_ = 0;
};

// ---- parts of landmarks ----

void Onion(Builder& build, const char* color, Vec3 foot, float size) {
  build.Turned(
      color, foot,
      {{size * 0.6f, 0}, {size, size * 0.5f}, {size * 0.85f, size}, {size * 0.25f, size * 1.6f}, {0, size * 2.1f}});
}
void Columns(Builder& build, const char* color, int count, float wide, float height) {
  for (int i = 0; i < count; ++i) {
    const float x = wide * (2 * static_cast<float>(i) / static_cast<float>(count - 1) - 1);
    build.Turned(color, {x, 0.5f, 0}, {{0.34f, 0}, {0.28f, height}}, 8);
  }
}
void Fir(Builder& build, float x, float height) {
  build.Turned("7A4A2B", {x, 0, 0}, {{0.22f, 0}, {0.2f, 0.8f}}, 6);
  for (int i = 0; i < 3; ++i) {
    const float part = 1 - 0.24f * static_cast<float>(i);
    build.Turned("2FA866", {x, 0.6f + height * 0.26f * static_cast<float>(i), 0},
                 {{1.15f * part, 0}, {0, height * 0.45f}}, 8);
  }
}
void Volcano(Builder& build, const char* side, const char* top) {
  build.Turned(side, {}, {{3, 0}, {1.7f, 1.7f}, {1, 3.2f}}, 12);
  build.Turned(top, {0, 3.1f, 0}, {{1.06f, -0.35f}, {0.75f, 0.5f}, {0, 0.35f}}, 12);
}

void Pyramids(Builder& build) {
  build.Turned("FFE9A8", {1.9f, 0, 0.8f}, {{2, 0}, {0, 2.6f}}, 4);
  build.Turned("FFF0BE", {-1.2f, 0, 0}, {{2.9f, 0}, {0, 3.9f}}, 4);
}
void IronTower(Builder& build) {
  const auto addStorey = [&](float foot, float apart, float height, float thick) {
    for (const float x : {-apart, apart}) {
      for (const float z : {-apart, apart}) {
        build.Turned("D08E48", {x, foot, z}, {{thick, 0}, {thick * 0.62f, height}}, 8);
      }
    }
    const float half = apart + thick * 0.8f;
    build.Box("F2BC70", {0, foot + height, 0}, {half, 0.17f, half}, 0.08f);
  };
  addStorey(0, 1.15f, 1.9f, 0.58f);
  addStorey(2, 0.62f, 1.5f, 0.4f);
  build.Turned("D08E48", {0, 3.6f, 0}, {{0.66f, 0}, {0.3f, 1.6f}, {0.14f, 3.3f}, {0, 3.9f}}, 8);
}
void ClockTower(Builder& build) {
  build.Box("E8BE6A", {0, 2.6f, 0}, {0.72f, 2.6f, 0.72f});
  build.Box("FFF6DE", {0, 4.6f, -0.15f}, {0.62f, 0.6f, 0.66f});
  build.Turned("4E8F73", {0, 5.2f, 0}, {{1.1f, 0}, {0.35f, 1.1f}, {0, 2.2f}}, 4);
}
void LeaningTower(Builder& build) {
  for (int i = 0; i < 5; ++i) {
    build.Turned("FFF3DC", {0, 1.05f * static_cast<float>(i), 0},
                 {{0.95f, 0}, {0.95f, 0.72f}, {1.12f, 0.76f}, {1.12f, 1}, {0, 1}});
  }
  build.Turned("F08A5D", {0, 5.25f, 0}, {{0.7f, 0}, {0.7f, 0.7f}, {0, 0.9f}});
}
void Temple(Builder& build) {
  build.Box("F4E6C8", {0, 0.3f, 0}, {2.5f, 0.3f, 1.3f});
  Columns(build, "FFF8E8", 5, 2, 2.3f);
  build.Box("F4E6C8", {0, 3, 0}, {2.4f, 0.28f, 1.2f});
  build.Box("E89B5A", {0, 3.5f, 0}, {1.5f, 0.3f, 1.1f}, 0.28f);
}
void Gate(Builder& build) {
  Columns(build, "F3DFB0", 4, 2.1f, 2.7f);
  build.Box("E3C27E", {0, 3.5f, 0}, {2.6f, 0.4f, 0.9f});
  build.Box("5FB59A", {0, 4.3f, 0}, {0.8f, 0.45f, 0.6f}, 0.3f);
}
void Windmill(Builder& build) {
  build.Turned("C4593B", {}, {{1.25f, 0}, {0.8f, 3.4f}});
  build.Turned("5B3A2B", {0, 3.4f, 0}, {{0.95f, 0}, {0.5f, 0.8f}, {0, 1}});
  build.Box("FFF8E8", {0, 3.7f, -1.1f}, {2.4f, 0.2f, 0.1f}, 0.05f);
  build.Box("FFF8E8", {0, 3.7f, -1.1f}, {0.2f, 2.4f, 0.1f}, 0.05f);
}
void OnionDomes(Builder& build) {
  for (const auto& [x, height, wall, dome] :
       {std::tuple(-1.5f, 2.2f, "FFF1DC", "3FA7E0"), std::tuple(1.5f, 2.4f, "FFF1DC", "4CC27A"),
        std::tuple(0.0f, 3.6f, "E0564B", "FFC62E")}) {
    build.Turned(wall, {x, 0, x == 0 ? 0 : -0.4f}, {{0.8f, 0}, {0.7f, height}}, 8);
    Onion(build, dome, {x, height, x == 0 ? 0 : -0.4f}, 0.95f);
  }
}
void WhitePalace(Builder& build) {
  build.Box("FFFFFF", {0, 1.3f, 0}, {1.9f, 1.3f, 1.4f}, 0.2f);
  build.Box("9FB7E8", {0, 1.2f, -1.4f}, {0.5f, 0.9f, 0.1f}, 0.08f);
  Onion(build, "FFF6E6", {0, 2.5f, 0}, 1.25f);
  for (const float x : {-2.8f, 2.8f}) {
    build.Turned("FFFFFF", {x, 0, 0}, {{0.34f, 0}, {0.28f, 3.9f}}, 8);
    Onion(build, "FFD98A", {x, 3.9f, 0}, 0.42f);
  }
}
void Mosque(Builder& build) {
  build.Box("F6E3C0", {0, 0.8f, 0}, {1.8f, 0.8f, 1.3f}, 0.15f);
  build.Ball("5AA7D6", {0, 1.7f, 0}, 1.45f);
  for (const float x : {-2.4f, 2.4f}) build.Turned("FFF8E8", {x, 0, 0}, {{0.32f, 0}, {0.28f, 3.9f}, {0, 5}}, 8);
}
void Pagoda(Builder& build) {
  for (int i = 0; i < 3; ++i) {
    const float part = 1 - 0.22f * static_cast<float>(i), y = 1.75f * static_cast<float>(i);
    build.Box("D9483B", {0, y + 0.6f, 0}, {1.2f * part, 0.65f, 1.2f * part});
    build.Turned("F2B33D", {0, y + 1.1f, 0}, {{2.35f * part, 0}, {1.25f * part, 0.45f}, {0.7f * part, 1}}, 4);
  }
  build.Turned("F2B33D", {0, 5.4f, 0}, {{0.35f, 0}, {0, 1.3f}}, 6);
}
void Skyscrapers(Builder& build) {
  build.Box("3F93F2", {-1.65f, 1.7f, 0}, {0.8f, 1.7f, 0.75f}, 0.16f);
  build.Box("2FC9C4", {1.65f, 2.1f, 0.2f}, {0.75f, 2.1f, 0.7f}, 0.16f);
  build.Box("FFF3DA", {0, 2.6f, -0.2f}, {0.98f, 2.6f, 0.85f}, 0.16f);
  build.Box("FF8A5C", {0, 5.6f, -0.2f}, {0.66f, 0.55f, 0.6f}, 0.16f);
  build.Turned("FFD23A", {0, 6.1f, -0.2f}, {{0.28f, 0}, {0, 2}}, 6);
  for (const float row : {1.0f, 1.95f, 2.9f, 3.85f}) {
    build.Box("7A5BD0", {0, row, -1.02f}, {0.66f, 0.24f, 0.06f}, 0.04f);
    if (row < 3) build.Box("D6ECFF", {-1.75f, row, -0.74f}, {0.42f, 0.2f, 0.05f}, 0.04f);
    if (row < 3.5f) build.Box("E2FFF6", {1.75f, row + 0.3f, -0.5f}, {0.4f, 0.2f, 0.05f}, 0.04f);
  }
}
void StepPyramid(Builder& build) {
  for (int i = 0; i < 4; ++i) {
    const float half = 2.7f - 0.58f * static_cast<float>(i);
    build.Box(i % 2 ? "E9C884" : "D9AE62", {0, 0.4f + 0.8f * static_cast<float>(i), 0}, {half, 0.42f, half});
  }
  build.Box("B5623B", {0, 3.7f, 0}, {0.65f, 0.6f, 0.65f});
}
void StatueOnHill(Builder& build) {
  build.Turned("4DBB6B", {}, {{2.3f, 0}, {1.9f, 1.1f}, {1, 1.9f}, {0, 2.1f}}, 14);
  build.Turned("FFFFFF", {0, 2, 0}, {{0.55f, 0}, {0.38f, 2.3f}}, 8);
  build.Box("FFFFFF", {0, 4, 0}, {1.8f, 0.24f, 0.26f}, 0.15f);
  build.Ball("FFFFFF", {0, 4.75f, 0}, 0.46f);
}
void StoneHead(Builder& build) {
  build.Box("9A93A8", {0, 1.9f, 0}, {1, 2, 0.8f}, 0.35f);
  build.Box("8A8299", {0, 2.9f, -0.7f}, {1.05f, 0.28f, 0.3f}, 0.15f);
  build.Box("B3ACC0", {0, 2.1f, -0.85f}, {0.28f, 0.75f, 0.3f}, 0.15f);
}
void RedRock(Builder& build) {
  build.Turned("C9562B", {-1.5f, 0, 0.2f}, {{1.9f, 0}, {1.7f, 0.8f}, {1.1f, 1.35f}, {0, 1.5f}}, 9);
  build.Turned("C9562B", {1.9f, 0, 0.1f}, {{1.6f, 0}, {1.4f, 0.6f}, {0.8f, 1}, {0, 1.1f}}, 9);
  build.Turned("E87940", {0.2f, 0, 0}, {{2.2f, 0}, {2, 1.05f}, {1.5f, 1.7f}, {0.6f, 1.95f}, {0, 2}}, 11);
  for (const float x : {-0.9f, 0.1f, 1.1f}) build.Box("B8481F", {x, 0.85f, -1.86f}, {0.09f, 0.65f, 0.12f}, 0.06f);
}
void Acacia(Builder& build) {
  build.Turned("8A5A34", {}, {{0.42f, 0}, {0.24f, 2.6f}}, 6);
  for (const Vec3 crown : {Vec3{-1.35f, 2.2f, 0.2f}, {1.3f, 2.45f, 0.1f}, {0, 3.1f, 0}}) {
    build.Turned("5DB84C", crown, {{0, 0}, {1.45f, 0.3f}, {1.1f, 0.85f}, {0, 1.1f}}, 10);
  }
}
void Baobab(Builder& build) {
  build.Turned("B07A4B", {}, {{1.05f, 0}, {0.8f, 1.5f}, {0.9f, 3}, {0.4f, 3.6f}}, 10);
  for (const Vec3 top : {Vec3{-1.1f, 4, 0}, {0, 4.5f, 0}, {1.1f, 4, 0}}) build.Ball("66C45A", top, 0.85f);
}
void TableMountain(Builder& build) {
  build.Turned("6DBB62", {}, {{3.5f, 0}, {2.9f, 0.8f}, {2.1f, 1.1f}, {0, 1.1f}}, 14);
  build.Turned("B79A86", {0.2f, 0.8f, 0}, {{2.2f, 0}, {1.9f, 1.7f}, {0, 1.7f}}, 9);
  build.Turned("8FD67A", {0.2f, 2.4f, 0}, {{2.02f, 0}, {1.9f, 0.32f}, {0, 0.45f}}, 9);
  build.Turned("B79A86", {-2.6f, 0.3f, 0}, {{1.1f, 0}, {0.5f, 1.6f}, {0, 2.2f}}, 7);
}
void Needle(Builder& build) {
  build.Turned("BFD7F2", {}, {{1.25f, 0}, {1, 2}, {0.7f, 2.1f}, {0.6f, 4.2f}, {0.35f, 4.3f}, {0.25f, 6.4f}, {0, 8}}, 8);
}
void TowerWithRing(Builder& build) {
  build.Turned("E9E4F2", {}, {{0.8f, 0}, {0.34f, 2.2f}, {0.3f, 4.6f}, {0.16f, 5.6f}, {0, 7.4f}}, 8);
  build.Turned("E0564B", {0, 4.2f, 0}, {{0.4f, 0}, {1.15f, 0.3f}, {1.1f, 0.75f}, {0.3f, 0.95f}}, 12);
}
void Firs(Builder& build) {
  Fir(build, -1.5f, 3.4f);
  Fir(build, 1.3f, 3);
  Fir(build, 0, 4.6f);
}
void SnowMountain(Builder& build) { Volcano(build, "5C86D6", "FFFFFF"); }
void FireMountain(Builder& build) { Volcano(build, "8A6A5C", "FF6A3D"); }
void Stupa(Builder& build) {
  build.Box("E8B33A", {0, 0.3f, 0}, {2, 0.35f, 2});
  build.Turned("FFCF4A", {0, 0.6f, 0}, {{1.75f, 0}, {1.6f, 1.1f}, {0.8f, 2.1f}, {0.3f, 3.2f}, {0, 5.6f}}, 12);
}
void Tent(Builder& build) {
  build.Turned("FFFFFF", {}, {{2.1f, 0}, {2.1f, 1.5f}}, 12);
  build.Turned("4F8FE0", {0, 1.45f, 0}, {{2.3f, 0}, {0.4f, 1.25f}, {0, 1.3f}}, 12);
  build.Box("D9483B", {0, 0.65f, -2.05f}, {0.5f, 0.65f, 0.12f}, 0.08f);
}
void SnowHouse(Builder& build) {
  build.Turned("F4FBFF", {}, {{2.4f, 0}, {2.3f, 0.8f}, {1.7f, 1.8f}, {0.9f, 2.3f}, {0, 2.5f}}, 16);
  build.Turned("8FB6E8", {0, 0, -2}, {{1, 0}, {0.9f, 0.8f}, {0, 1.3f}});
  build.Turned("3E62B8", {0, 0, -2.6f}, {{0.6f, 0}, {0.5f, 0.5f}, {0, 0.8f}});
}

struct Row {
  const char* country;
  Vec2 place;  // longitude and latitude
  void (*build)(Builder&);
  float size = 1, lean = 0;
};
constexpr Row rows[] = {
    {"FR", {1.9f, 48.2f}, IronTower, 0.85f},
    {"GB", {-0.9f, 52.1f}, ClockTower, 0.7f},
    {"IT", {15.7f, 40.4f}, LeaningTower, 0.7f, -9},
    {"GR", {21.6f, 37.2f}, Temple, 0.5f},
    {"DE", {12.6f, 52.6f}, Gate, 0.7f},
    {"NL", {6.5f, 52.9f}, Windmill, 0.45f},
    {"RU", {38, 56}, OnionDomes, 1.5f},
    {"TR", {32.5f, 39}, Mosque, 1},
    {"NO", {9, 60.7f}, Firs, 0.7f},
    {"SE", {15.5f, 62}, Firs, 0.9f},
    {"FI", {26, 63}, Firs, 0.9f},
    {"IS", {-18.6f, 64.6f}, FireMountain, 0.8f},
    {"EG", {27.4f, 23.6f}, Pyramids, 1.2f},
    {"TZ", {32.6f, -8}, Acacia, 1},
    {"ZA", {21.5f, -32}, TableMountain, 1},
    {"MG", {46.4f, -20.5f}, Baobab, 1},
    {"AE", {54.6f, 23.6f}, Needle, 0.7f},
    {"IN", {77.8f, 25.6f}, WhitePalace, 1.3f},
    {"CN", {112, 35}, Pagoda, 1.6f},
    {"JP", {138, 35.4f}, SnowMountain, 0.75f},
    {"MN", {102, 46.5f}, Tent, 1.3f},
    {"TH", {101, 15.5f}, Stupa, 0.8f},
    {"ID", {113.5f, -1.5f}, FireMountain, 1},
    {"AU", {124.5f, -27}, RedRock, 1.7f},
    {"US", {-83.5f, 37.5f}, Skyscrapers, 1.6f},
    {"CA", {-86, 50.5f}, TowerWithRing, 1.5f},
    {"GL", {-42, 67}, SnowHouse, 1.5f},
    {"MX", {-101, 22}, StepPyramid, 1.1f},
    {"BR", {-46, -18.5f}, StatueOnHill, 1.6f},
    {"CL", {-70.6f, -29}, StoneHead, 0.8f},
};

constexpr float plainFace = 0.82f;  // without edge and inlay

float LightOn(Vec3 normal) {
  const Vec3 sun = Vec3{-0.5f, 0.6f, -0.62f}.Normalized();
  const float light = std::clamp(Dot(normal, sun) * 0.5f + 0.5f, 0.0f, 1.0f);
  return 0.5f + 0.5f * light * light * (3 - 2 * light);
}
Color Painted(Color color, float light) {
  return Mix({color.r * 0.55f, color.g * 0.48f, color.b * 0.66f, 1}, color, light);
}
// The colour of a landmark that looks carved out of the land.
Color Unpainted(Color ground, float light) {
  return Mix({ground.r * 0.46f, ground.g * 0.38f, ground.b * 0.62f, 1}, Mix(ground, Color::White, 0.5f), light);
}
Color InShadow(Color ground) {  // the land's face is paler than its edge
  const Color face = Mix(ground, Color::White, 0.2f);
  return {face.r * 0.76f, face.g * 0.74f, face.b * 0.9f, 1};
}
}  // namespace

MapLandmarks::MapLandmarks() : mesh_(&Mesh::Create("landmarks")) {
  constexpr float scale = 2.1f;
  mesh_->parts.resize(1);
  for (const Row& row : rows) {
    const WorldV3CountryModel* const country = WorldV3Atlas::Find(row.country);
    if (!country || !country->IsActive()) continue;
    MapSculptor sculptor(0.8f);
    Builder build(sculptor);
    build.Stand({}, row.lean);
    row.build(build);
    Mesh& shape = sculptor.Finish(row.country);
    const Vec2 place = WorldV3Outlines::OnMap(row.place);
    Landmark landmark{.country = country, .first = mesh_->vertices.size()};
    for (const int corner : shape.parts[0]) landmark.triangles.push_back(static_cast<int>(landmark.first) + corner);
    for (const Mesh::Vertex& vertex : shape.vertices) {
      mesh_->vertices.push_back({.position = vertex.position * (row.size * scale) + Vec3{place.x, place.y, 0},
                                 .normal = {},
                                 .uv = {plainFace, 1},
                                 .color = {}});
      landmark.colors.push_back(vertex.color);
      landmark.lights.push_back(LightOn(vertex.normal));
    }
    shape.Destroy();
    AddShadow(landmark, place, row.size * scale);
    landmark.end = mesh_->vertices.size();
    all_.push_back(std::move(landmark));
  }
}

// The shadow on the ground, away from the sun.
void MapLandmarks::AddShadow(Landmark& landmark, Vec2 place, float size) {
  constexpr int corners = 20;
  const int first = static_cast<int>(mesh_->vertices.size());
  for (int i = 0; i < corners; ++i) {
    const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / corners;
    const Vec3 way{0.6f + 2.3f * std::cos(angle), -0.1f + 0.9f * std::sin(angle), 0};
    mesh_->vertices.push_back({.position = Vec3{place.x, place.y, 0} + way * size,
                               .normal = {0, 0, 0.12f},  // slightly above the land
                               .uv = {plainFace, 1},
                               .color = {}});
    landmark.colors.push_back(Color::Clear);
    landmark.lights.push_back(0);
    if (i < 2) continue;
    for (const int corner : {0, i, i - 1}) landmark.triangles.push_back(first + corner);
  }
}

void MapLandmarks::Paint(const WorldV3CountryModel& country, Land land, Color ground) {
  for (Landmark& landmark : all_) {
    if (landmark.country != &country || (landmark.land == land && landmark.ground == ground)) continue;
    landmark.land = land;
    landmark.ground = ground;
    isChanged_ = true;
  }
}

void MapLandmarks::StandOn(const WorldV3CountryModel& country, Color ground) {
  for (Landmark& landmark : all_) {
    if (landmark.country != &country || landmark.land == Land::Own || landmark.ground == ground) continue;
    landmark.ground = ground;
    isChanged_ = true;
  }
}

void MapLandmarks::Finish() {
  if (!std::exchange(isChanged_, false)) return;
  mesh_->parts[0].clear();
  for (const Landmark& landmark : all_) {
    if (landmark.land == Land::Locked) continue;
    mesh_->parts[0].insert(mesh_->parts[0].end(), landmark.triangles.begin(), landmark.triangles.end());
    for (std::size_t i = landmark.first; i < landmark.end; ++i) {
      const float light = landmark.lights[i - landmark.first];
      const Color own = landmark.colors[i - landmark.first], ground = landmark.ground;
      const Color color = light <= 0                   ? InShadow(ground)
                          : landmark.land == Land::Own ? Painted(own, light)
                                                       : Unpainted(ground, light);
      mesh_->vertices[i].color = color.WithAlpha(0);
    }
  }
  mesh_->Upload();
}

}  // namespace scenes
