// What the ball collects on its way.
#include "scenes/gameplay/PickUps.h"

#include <numbers>

#include "engine/physics/Collider.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Particles.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Template.h"
#include "game/kits/Rotate.h"
#include "game/tower/CoinCollectible.h"
#include "game/tower/SimpleMesh.h"
#include "game/tower/Tags.h"

namespace scenes {
using namespace game;

namespace {

// Turns an outline of radius and depth round the Z axis. It runs from the front to the back.
Mesh& MakeTurned(const char* name, std::span<const Vec2> outline, int sides) {
  const auto at = [&](std::size_t row, int side) {
    const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(side % sides) / static_cast<float>(sides);
    return Vec3{outline[row].x * std::cos(angle), outline[row].x * std::sin(angle), outline[row].y};
  };
  SimpleMesh body;
  const auto add = [&](Vec3 a, Vec3 b, Vec3 c) {
    if (a != b && b != c && c != a) body.AddTriangle(a, b, c);
  };
  for (std::size_t row = 0; row + 1 < outline.size(); ++row) {
    for (int side = 0; side < sides; ++side) {
      add(at(row, side), at(row + 1, side + 1), at(row + 1, side));
      add(at(row, side), at(row, side + 1), at(row + 1, side + 1));
    }
  }
  Mesh& mesh = Mesh::Create(name);
  body.Optimize().RecalculateNormals().ApplyToMesh(mesh);
  mesh.Upload();
  return mesh;
}

// Thick, with a raised rim.
Mesh& CoinMesh() {
  constexpr Vec2 outline[] = {{0, -0.2f}, {0.7f, -0.2f},  {0.8f, -0.34f}, {0.92f, -0.34f}, {1, -0.24f},
                              {1, 0.24f}, {0.92f, 0.34f}, {0.8f, 0.34f},  {0.7f, 0.2f},    {0, 0.2f}};
  static Mesh& mesh = MakeTurned("Coin", outline, 24);
  return mesh;
}

SphereCollider& MakeCollectable(GameObject& object, const char* tag, float radius) {
  object.SetTag(tag);
  object.SetLayer(Layer::Collectable);
  SphereCollider& reach = object.Add<SphereCollider>();
  reach.SetRadius(radius);
  reach.SetTrigger(true);
  return reach;
}

void BuildCoin(GameObject& coin) {
  constexpr float size = 1.25f;
  CoinCollectible& collectible = coin.Add<CoinCollectible>();
  collectible.coll = MakeCollectable(coin, tags::Coin, 2);
  GameObject& tilted = coin.AddChild("Tilted", {.rotation = Rotation::Euler(25, 0, 0)});  // towards the camera
  GameObject& disc = tilted.AddChild("Disc", {.scale = {size, size, size}});
  Renderer& look = disc.Add<Renderer>();
  look.SetMesh(CoinMesh());
  look.SetMaterial(Material::Named("gold"));
  disc.Add<Rotate>().eulerAngles = {0, 170, 0};

  Particles& glitter = coin.AddChild("Glitter").Add<Particles>();
  glitter.SetStyle({.picture = "star",
                    .color = Color::Hex("FFF3B0"),
                    .endColor = Color::Hex("FFD33D00"),
                    .size = 1.1f,
                    .endSize = 0.3f,
                    .speed = 9,
                    .spread = 180,
                    .lifetime = 0.45f,
                    .burst = 6,
                    .shines = true});
  collectible.effect = glitter;
}

// An arrow that points down. Turn its Z away from the tower.
void BuildBoost(GameObject& boost) {
  MakeCollectable(boost, tags::Boost, 3);
  for (const float side : {-1.0f, 1.0f}) {
    for (const float height : {-1.0f, 1.4f}) {
      Renderer& look = boost
                           .AddChild("Wing", {.position = {side * 1.1f, height, 0},
                                              .rotation = Rotation::Euler(0, 0, side * 45),
                                              .scale = {3.6f, 1.1f, 1.1f}})
                           .Add<Renderer>();
      look.SetMesh(Mesh::Named("cube"));
      look.SetMaterial(Material::Named("gold"));
    }
  }
}
}  // namespace

void AddPickUpTemplates(Templates& list) {
  list.Add("Coin", BuildCoin);
  list.Add("Boost arrow", BuildBoost);
}

}  // namespace scenes
