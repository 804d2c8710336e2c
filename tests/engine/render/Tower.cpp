#include "Tower.h"

#include <map>
#include <numbers>

#include "base/Random.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"

namespace tower {
using namespace engine;
using base::Vec2;
using base::Vec3;

namespace {
constexpr float pi = std::numbers::pi_v<float>;
constexpr float inner = 5, outer = 13.4f, thickness = 3, bevel = 0.58f, gap = 0.3f;

Vec3 Round(float angle, float radius, float y) { return {radius * std::cos(angle), y, -radius * std::sin(angle)}; }

// A point of the ring's cross-section: radius and height of the inner box's corner, and the normal.
struct Rim {
  Vec2 corner, normal;
};
std::vector<Rim> MakeRim() {
  std::vector<Rim> rim;
  const Vec2 corners[] = {{inner + bevel, -bevel},
                          {outer - bevel, -bevel},
                          {outer - bevel, bevel - thickness},
                          {inner + bevel, bevel - thickness}};
  for (int corner = 0; corner < 4; ++corner) {
    for (int step = 0; step <= 3; ++step) {
      const float angle = pi - (static_cast<float>(corner) + static_cast<float>(step) / 3) * pi / 2;
      rim.push_back({corners[corner], {std::cos(angle), std::sin(angle)}});
    }
  }
  rim.push_back(rim.front());
  return rim;
}

void AddTriangle(Mesh& mesh, int a, int b, int c) { mesh.parts[0].insert(mesh.parts[0].end(), {a, b, c}); }

// Sweeps the outline along the arc. Both ends shrink into the bevel and are closed by a flat cap.
void AddBody(Mesh& mesh, float angle) {
  const std::vector<Rim> rim = MakeRim();
  const int width = static_cast<int>(rim.size());
  struct Slice {
    float part, lean;  // place along the arc; how far the normals lean toward the end
  };
  std::vector<Slice> slices;
  const int steps = std::max(2, static_cast<int>(angle / (pi / 36)));
  for (int i = 0; i <= 3; ++i) slices.push_back({0, -1 + static_cast<float>(i) / 3});
  for (int i = 0; i <= steps; ++i) slices.push_back({static_cast<float>(i) / static_cast<float>(steps), 0});
  for (int i = 0; i <= 3; ++i) slices.push_back({1, static_cast<float>(i) / 3});
  for (const Slice& slice : slices) {
    const float lean = std::sin(slice.lean * pi / 2), straight = std::cos(slice.lean * pi / 2);
    for (const Rim& at : rim) {
      const float radius = at.corner.x + at.normal.x * bevel * straight;
      const float edge = (gap / 2 + bevel) / radius;
      const float where = edge + (angle - 2 * edge) * slice.part + lean * bevel / radius;
      const Vec3 out = Round(where, 1, 0), along = Round(where + pi / 2, 1, 0);
      const Vec3 normal = (out * at.normal.x + Vec3{0, at.normal.y, 0}) * straight + along * lean;
      mesh.vertices.push_back({Round(where, radius, at.corner.y + at.normal.y * bevel * straight), normal, {}, {}});
    }
  }
  const int rows = static_cast<int>(slices.size());
  for (int row = 0; row + 1 < rows; ++row) {
    for (int i = 0; i + 1 < width; ++i) {
      const int a = row * width + i, b = a + width;
      AddTriangle(mesh, a, a + 1, b);
      AddTriangle(mesh, a + 1, b + 1, b);
    }
  }
  for (int i = 1; i + 2 < width; ++i) {
    const int last = (rows - 1) * width;
    AddTriangle(mesh, 0, i + 1, i);
    AddTriangle(mesh, last, last + i, last + i + 1);
  }
}

void AddStud(Mesh& mesh, Vec3 foot) {
  constexpr int sides = 14;
  const Vec2 profile[] = {{0.93f, 0}, {0.78f, 0.20f}, {0.55f, 0.66f}, {0.34f, 1.12f}, {0.16f, 1.36f}, {0, 1.42f}};
  const int start = static_cast<int>(mesh.vertices.size());
  for (int row = 0; row < 6; ++row) {
    const Vec2 way = profile[std::min(row + 1, 5)] - profile[std::max(row - 1, 0)];
    for (int side = 0; side <= sides; ++side) {
      const float angle = 2 * pi * static_cast<float>(side) / sides;
      const Vec3 normal = row == 5 ? Vec3::Up : (Round(angle, way.y, 0) + Vec3{0, -way.x, 0}).Normalized();
      mesh.vertices.push_back({foot + Round(angle, profile[row].x, profile[row].y), normal, {}, {}});
      if (row == 0 || side == 0) continue;
      const int a = start + row * (sides + 1) + side, below = a - sides - 1;
      AddTriangle(mesh, below - 1, below, a - 1);
      AddTriangle(mesh, a - 1, below, a);
    }
  }
}

void AddStuds(Mesh& mesh, float angle) {
  for (const float radius : {7.3f, 9.2f, 11.1f}) {
    const float edge = 1.75f / radius, length = (angle - 2 * edge) * radius;
    const int count = length < 0.9f ? 1 : static_cast<int>(length / 1.75f + 0.6f) + 1;
    for (int i = 0; i < count; ++i) {
      const float part = count == 1 ? 0.5f : static_cast<float>(i) / static_cast<float>(count - 1);
      AddStud(mesh, Round(edge + (angle - 2 * edge) * part, radius, -0.08f));
    }
  }
}

Renderer& Add(const char* name, const base::Pose& pose, Mesh& mesh, const char* material) {
  Renderer& renderer = Scenes::Active().AddObject(name, pose).Add<Renderer>();
  renderer.SetMesh(mesh);
  renderer.SetMaterial(Material::Named(material));
  return renderer;
}
}  // namespace

Mesh& MakeArc(float degrees, bool studs) {
  static auto& made = *new std::map<std::pair<float, bool>, base::Ref<Mesh>>;  // never destroyed, like its meshes
  base::Ref<Mesh>& known = made[{degrees, studs}];
  if (known) return *known;
  Mesh& mesh = Mesh::Create("arc");
  mesh.parts.resize(1);
  AddBody(mesh, degrees * pi / 180);
  if (studs) AddStuds(mesh, degrees * pi / 180);
  mesh.arc = {degrees, inner, outer, 0};
  mesh.Upload();
  known = mesh;
  return mesh;
}

void AddRing(float height, const std::vector<Piece>& pieces) {
  for (const Piece& piece : pieces) {
    Add("Piece", {.position = {0, height, 0}, .rotation = base::Rotation::Yaw(piece.from)},
        MakeArc(piece.degrees, piece.isDanger), piece.isDanger ? "danger" : "ring");
  }
}

void AddWedges();
void AddRings(bool isTopBroken) {
  // In steps of 15 degrees; 6 faces the camera.
  struct Step {
    int from, count;
    bool isDanger;
  };
  const std::vector<Step> rings[] = {
      {{4, 4, false}, {8, 3, true}, {11, 6, false}, {17, 4, false}, {21, 3, false}},
      {{1, 3, true}, {4, 4, false}, {12, 6, false}, {18, 4, false}, {22, 3, false}},
      {{3, 3, false}, {8, 4, false}, {12, 4, false}, {16, 3, true}, {19, 5, false}},
      {{0, 5, false}, {5, 2, true}, {7, 3, false}, {14, 6, false}, {20, 4, false}},
      {{0, 3, false}, {6, 5, false}, {11, 3, true}, {14, 6, false}, {20, 4, false}},
  };
  float height = 0;
  for (const std::vector<Step>& ring : rings) {
    if (isTopBroken && height == 0) {
      AddWedges();
      height -= 15;
      continue;
    }
    std::vector<Piece> pieces;
    for (const Step& step : ring) {
      pieces.push_back({15.0f * static_cast<float>(step.from), 15.0f * static_cast<float>(step.count), step.isDanger});
    }
    AddRing(height, pieces);
    height -= 15;
  }
}

void AddWedges() {
  base::Random dice(3);
  for (int i = 0; i < 12; ++i) {
    const float middle = (static_cast<float>(i) + 0.5f) * pi / 6;
    const Vec3 out = Round(middle, 1, 0);
    const float front = std::max(-out.z, 0.0f);
    const base::Rotation tilt =
        base::Rotation::Around(Cross(Vec3::Up, out), dice.Between(10.0f, 30.0f) * (front > 0.5f ? 1.0f : -1.0f));
    const Vec3 center = out * 9.4f,
               moved = center + out * dice.Between(2.0f, 5.0f) + Vec3{out.x * front * 4, dice.Between(0.0f, 3.0f), 0};
    const Vec3 start = tilt * (center * -0.9f) + moved;
    const bool isDanger = i == 5 || i == 10;
    Add("Wedge",
        {.position = start,
         .rotation = tilt * base::Rotation::Yaw(30.0f * static_cast<float>(i)),
         .scale = {0.9f, 0.9f, 0.9f}},
        MakeArc(30, isDanger), isDanger ? "danger" : "ring");
  }
  for (int i = 0; i < 40; ++i) {
    const Vec3 out = Round(dice.Between(0.0f, 2 * pi), dice.Between(7.0f, 19.0f), dice.Between(-5.0f, 10.0f));
    const float size = dice.Between(0.44f, 1.5f);
    Add("Cube",
        {.position = out,
         .rotation = base::Rotation::Euler(dice.Between(0.0f, 360.0f), dice.Between(0.0f, 360.0f), 0),
         .scale = {size, size * 0.8f, size}},
        Mesh::Named("cube"), i % 5 == 0 ? "danger" : "ring");
  }
}

void AddTrunk() { Add("Trunk", {.scale = {4.95f, 600, 4.95f}}, Mesh::Named("column"), "trunk"); }

GameObject& AddBall(float height) {
  const base::Pose pose{
      .position = {0, height, -8.6f}, .rotation = base::Rotation::Euler(-23, 0, 29), .scale = {1.7f, 1.7f, 1.7f}};
  return Add("Ball", pose, Mesh::Named("sphere"), "ball").Object();
}

void AddSplat(Vec3 at, float size, int shape) {
  const base::Pose pose{.position = at + Vec3{0, 0.03f, 0}, .scale = {size, size, size}};
  Add("Splat", pose, Mesh::Named("quad"), "splat").overrides.SetNumber("_Shape", static_cast<float>(shape));
}

GameObject& AddCamera(float lowestBall) {
  GameObject& camera = Scenes::Active().AddObject(
      "Camera", {.position = {0, lowestBall + 31.387f, -44.554f}, .rotation = base::Rotation::Euler(46, 0, 0)});
  camera.Add<Camera>().SetFieldOfView(58);
  return camera;
}

}  // namespace tower
