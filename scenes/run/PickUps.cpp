// Objects that the ball collects.
#include "scenes/run/PickUps.h"

#include <algorithm>
#include <initializer_list>
#include <numbers>

#include "engine/physics/Collider.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Particles.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Template.h"
#include "engine/tween/Animator.h"
#include "game/common/config/TowerConfigs.h"
#include "game/common/helpers/Rotate.h"
#include "game/levels/Prizes.h"
#include "game/levels/rings/GamePlatformItemView.h"
#include "game/levels/rings/Tags.h"
#include "game/run/boosters/MidasRing.h"
#include "game/run/chestroom/ChestRoomKey.h"
#include "game/run/chestroom/KeyCollectable.h"
#include "game/run/lettersandwords/LetterPickUp.h"
#include "game/run/missions/MissionPickUp.h"
#include "game/run/pickups/CoinCollectible.h"
#include "game/run/pickups/FinishPrize.h"
#include "game/run/pickups/LeftBehind.h"
#include "game/run/pickups/PickupMissedTrigger.h"
#include "scenes/run/RoundShapes.h"
#include "scenes/run/Trunk.h"

namespace scenes {
using namespace game;

namespace {
// ---- coins ----

constexpr float coinFace = 0.2f;  // distance from the middle

// The star of the purse's coin, on both faces: five kites.
SimpleMesh CoinEmblem() {
  constexpr float tip = 0.58f, notch = 0.29f;
  const auto corner = [](float radius, float tenth) {
    const float angle = tenth * std::numbers::pi_v<float> / 5;
    return Vec2{radius * std::sin(angle), radius * std::cos(angle)};
  };
  std::vector<std::vector<Vec2>> shapes;
  for (int i = 0; i < 5; ++i) {
    const float tenth = 2 * static_cast<float>(i);
    shapes.push_back({{}, corner(notch, tenth - 1), corner(tip, tenth), corner(notch, tenth + 1)});
  }
  SimpleMesh emblem;
  for (const float side : {1.0f, -1.0f}) {
    const auto at = [side](Vec2 point, float height) {
      return Vec3{point.x * side, point.y, -(coinFace + height) * side};
    };
    constexpr float height = 0.1f;
    for (const std::vector<Vec2>& shape : shapes) {
      for (std::size_t i = 0; i < shape.size(); ++i) {
        const Vec2 a = shape[i], b = shape[(i + 1) % shape.size()];
        emblem.AddTriangle(at(a, 0), at(b, 0), at(b, height));
        emblem.AddTriangle(at(a, 0), at(b, height), at(a, height));
        if (i > 1) emblem.AddTriangle(at(shape[0], height), at(shape[i - 1], height), at(a, height));
      }
    }
  }
  emblem.RecalculateNormals();
  return emblem;
}

// A thick coin with a raised rim.
Mesh& MakeCoin() {
  constexpr Vec2 outline[] = {{0, -coinFace}, {0.7f, -coinFace}, {0.8f, -0.34f}, {0.92f, -0.34f},  {1, -0.24f},
                              {1, 0.24f},     {0.92f, 0.34f},    {0.8f, 0.34f},  {0.7f, coinFace}, {0, coinFace}};
  Mesh& mesh = Mesh::Create("Coin");
  SimpleMesh coin = Turned(outline, 22);
  coin.Optimize().RecalculateNormals();
  const std::size_t bodyEnd = coin.vertices.size();
  coin.Append(CoinEmblem()).ApplyToMesh(mesh);
  // Multiplied with the pale gold of rim and emblem.
  const Color face = Color::Hex("FFC84A"), edge = Color::Hex("F0A850");
  for (std::size_t i = 0; i < bodyEnd; ++i) {
    Mesh::Vertex& vertex = mesh.vertices[i];
    const float radius = Vec2{vertex.position.x, vertex.position.y}.Length();
    if (radius < 0.75f) vertex.color = face;
    if (radius > 0.95f) vertex.color = edge;
  }
  mesh.Upload();
  return mesh;
}
Mesh& CoinMesh() {
  static Mesh& mesh = MakeCoin();
  return mesh;
}

SphereCollider& MakeCollectable(GameObject& object, const char* tag, float radius) {
  object.SetTag(tag);
  object.SetLayer(Layer::Collectable);
  object.Add<LeftBehind>();
  SphereCollider& reach = object.Add<SphereCollider>();
  reach.SetRadius(radius);
  reach.SetTrigger(true);
  return reach;
}

void BuildCoin(GameObject& coin) {
  constexpr float size = 1.25f;
  CoinCollectible& collectible = coin.Add<CoinCollectible>();
  collectible.coll = MakeCollectable(coin, tags::Coin, 2);
  GameObject& tilted = coin.AddChild("Tilted", {.rotation = Rotation::Euler(25, 0, 0)});  // tilted towards the camera
  GameObject& disc = tilted.AddChild("Disc", {.scale = {size, size, size}});
  Renderer& look = disc.Add<Renderer>();
  look.SetMesh(CoinMesh());
  look.SetMaterial(Material::Named("coin"));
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

GameObject& AddArrow(GameObject& boost, const char* name, std::initializer_list<float> heights, float length) {
  GameObject& arrow = boost.AddChild(name);
  for (const float side : {-1.0f, 1.0f}) {
    for (const float height : heights) {
      Renderer& look = arrow
                           .AddChild("Wing", {.position = {side * 0.305f * length, height, 0},
                                              .rotation = Rotation::Euler(0, 0, side * 45),
                                              .scale = {length, 1.1f, 1.1f}})
                           .Add<Renderer>();
      look.SetMesh(Mesh::Named("cube"));
      look.SetMaterial(Material::Named("gold"));
    }
  }
  return arrow;
}

// An arrow that points down; the old version has a single head. Turn its Z away from the tower.
void BuildBoost(GameObject& boost) {
  MakeCollectable(boost, tags::Boost, 3);
  GamePlatformItemView& item = boost.Add<GamePlatformItemView>();
  item.Type = GamePlatformItemType::BoostPowerup;
  item.newModel = AddArrow(boost, "Arrow", {-1, 1.4f}, 3.6f);
  item.oldModel = AddArrow(boost, "Old arrow", {0}, 4.6f);
}

// ---- for missions ----

Mesh& MakeGem() {
  constexpr Vec2 outline[] = {{0, -1}, {1.05f, 0.35f}, {0.62f, 0.85f}, {0, 0.85f}};  // from the tip upwards
  return MakeMesh("Gem", Turned(outline, 7).RecalculateNormals());                   // flat faces, as on a cut stone
}
Material& MakeGemMaterial() {
  Material& material = Material::Named("gold").Copy("gem");
  material.SetColor("_MidColor", Color::Hex("4FD8FF"));
  material.SetColor("_ColorMain", Color::Hex("1E86E8"));
  material.SetColor("_SpecColor", Color::White);
  return material;
}

ParticleStyle Sparks(const char* color) {
  return {.picture = "star",
          .color = Color::Hex(color),
          .endColor = Color::Hex(color).WithAlpha(0),
          .size = 1.3f,
          .endSize = 0.3f,
          .speed = 12,
          .spread = 180,
          .lifetime = 0.5f,
          .burst = 9,
          .shines = true};
}

ParticleStyle Glitter(const char* color) {
  ParticleStyle stars = Sparks(color);
  stars.size = 0.8f;
  stars.speed = 1.5f;
  stars.radius = 2.6f;
  stars.lifetime = 0.9f;
  stars.burst = 0;
  stars.rate = 4;
  stars.loops = true;
  return stars;
}

void BuildMissionPickUp(GameObject& object) {
  static Mesh& mesh = MakeGem();
  static Material& material = MakeGemMaterial();
  MakeCollectable(object, tags::Untagged, 3);
  MissionPickUp& pickUp = object.Add<MissionPickUp>();
  GameObject& container = object.AddChild("Gem", {.scale = {1.7f, 1.7f, 1.7f}});
  pickUp.container = container.Place();
  GameObject& gem = container.AddChild("Cut", {.rotation = Rotation::Euler(-90, 0, 0)});
  Renderer& look = gem.Add<Renderer>();
  look.SetMesh(mesh);
  look.SetMaterial(material);
  container.Add<Rotate>().eulerAngles = {0, 130, 0};
  Particles& sparks = object.AddChild("Sparks").Add<Particles>();
  sparks.SetStyle(Sparks("BFF1FF"));
  pickUp.fx = sparks;
}

// A tube bent to a circle: `steps` sides round the tube, `turns` sections along it.
SimpleMesh Tube(float reach, float thickness, int steps, int turns) {
  std::vector<Vec2> outline;
  for (int i = 0; i <= steps; ++i) {
    const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(i % steps) / static_cast<float>(steps);
    outline.push_back({reach + thickness * std::cos(angle), -thickness * std::sin(angle)});
  }
  return Turned(outline, turns);
}

// A golden hoop round a ring of the tower.
Mesh& MakeHoop() { return MakeMesh("Hoop", Tube(14.0f, 0.6f, 5, 36).Optimize().RecalculateNormals()); }

void BuildMidasRing(GameObject& object) {
  static Mesh& mesh = MakeHoop();
  // Collected by a ball that passes the ring, but not by a ball that rests on it.
  MakeCollectable(object, tags::Untagged, 7.9f);
  MidasRing& ring = object.Add<MidasRing>();
  GameObject& hoop = object.AddChild("Hoop", {.rotation = Rotation::Euler(90, 0, 0)});
  Renderer& look = hoop.Add<Renderer>();
  look.SetMesh(mesh);
  look.SetMaterial(Material::Named("gold"));
  ring.look = hoop;
  Particles& sparks = object.AddChild("Sparks").Add<Particles>();
  ParticleStyle style = Sparks("FFE680");
  style.radius = 9;
  style.burst = 16;
  sparks.SetStyle(style);
  ring.effect = sparks;
  ring.coins = Prizes::MidasRing();
}

// ---- above the finish, round the trunk ----

void MakePrize(GameObject& object, GameObject& look, int coins) {
  MakeCollectable(object, tags::Untagged, 7.9f);  // collected by every ball that falls past
  FinishPrize& prize = object.Add<FinishPrize>();
  prize.coins = coins;
  prize.look = look.Place();
  look.Add<Rotate>().eulerAngles = {0, 40, 0};
  Particles& sparks = object.AddChild("Sparks").Add<Particles>();
  ParticleStyle style = Sparks("FFE680");
  style.radius = 8;
  style.burst = 40;
  style.size = 2;
  sparks.SetStyle(style);
  prize.effect = sparks;
}

Mesh& MakeCrown() {
  constexpr int points = 8;
  constexpr float middle = 6.2f;
  SimpleMesh crown = Knob({{5.2f, 0}, {6.6f, 0}, {6.9f, 0.5f}, {6.6f, 1}, {6.7f, 2.2f}, {5.6f, 2.2f}}, 32);
  for (int i = 0; i < points; ++i) {
    const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / points;
    const Vec2 place{middle * std::cos(angle), middle * std::sin(angle)};
    SimpleMesh point = Knob({{1.5f, 0}, {0.35f, 3.2f}, {0.8f, 3.6f}, {0.8f, 4.2f}, {0, 4.8f}});
    crown.Append(point.OffsetVertices(place.x, 2, place.y));
  }
  return MakeMesh("Crown", crown.RecalculateNormals());
}

void BuildBossCrown(GameObject& object) {
  static Mesh& mesh = MakeCrown();
  GameObject& crown = object.AddChild("Crown");
  Renderer& look = crown.Add<Renderer>();
  look.SetMesh(mesh);
  look.SetMaterial(Material::Named("gold"));
  MakePrize(object, crown, Prizes::Boss());
}

// Thorns that grow out of the trunk, as long as the ball's path allows.
Mesh& MakeThorns() {
  constexpr Vec2 outline[] = {{0, -2.6f}, {0.3f, -1.7f}, {0.85f, 0}, {0.95f, 0.5f}};  // listed from the tip
  constexpr int count = 7;
  constexpr float trunk = 4.7f;
  SimpleMesh all;
  for (int i = 0; i < 2 * count; ++i) {
    const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / (2 * count);
    const Vec3 outwards{std::cos(angle), 0, std::sin(angle)}, aside{-std::sin(angle), 0, std::cos(angle)};
    SimpleMesh thorn = Turned(outline, 6);
    for (Vec3& vertex : thorn.vertices) {
      const float reach = -vertex.z, height = vertex.y + 0.12f * reach * reach - (i % 2 ? 4.5f : 9.0f);
      vertex = outwards * (trunk + reach) + aside * vertex.x + Vec3{0, height, 0};
    }
    all.Append(thorn);
  }
  return MakeMesh("Thorns", all.RecalculateNormals());
}

void BuildBossThorns(GameObject& object) {
  static Mesh& mesh = MakeThorns();
  // Longer thorns on a thick trunk would reach into the ball's path.
  const float width = std::min(Config<TrunkStyle>().Scale, 1.0f);
  Renderer& look = object.AddChild("Thorns", {.scale = {width, 1, width}}).Add<Renderer>();
  look.SetMesh(mesh);
  look.SetMaterial(TrunkMaterial());
}

void BuildBonusCoins(GameObject& object) {
  constexpr int count = 10;
  constexpr float size = 2;
  GameObject& circle = object.AddChild("Coins");
  for (int i = 0; i < count; ++i) {
    GameObject& arm = circle.AddChild("Arm", {.rotation = Rotation::Yaw(360.0f * static_cast<float>(i) / count)});
    const float height = i % 2 ? 1.2f : -1.2f;
    Renderer& look = arm.AddChild("Coin", {.position = {0, height, -7}, .scale = {size, size, size}}).Add<Renderer>();
    look.SetMesh(CoinMesh());
    look.SetMaterial(Material::Named("coin"));
  }
  MakePrize(object, circle, Prizes::Bonus());
}

// ---- at most one in each level: the object is on the tower's axis ----

constexpr float fromAxis = 8.6f;  // distance of the ball's path

// Returns the child that the ball touches. A pick-up that appears again further down when the ball has missed it also
// needs a PickupMissedTrigger.
GameObject& AddReach(GameObject& object) {
  GameObject& place = object.AddChild("Place", {.position = {0, 0, -fromAxis}});
  MakeCollectable(place, tags::Untagged, 3.2f);
  return place;
}

constexpr float tokenFace = 0.16f;  // distance in front of the middle

// A violet token with a thick white rim.
Mesh& MakeToken() {
  constexpr Vec2 outline[] = {{0, -tokenFace}, {2.02f, -tokenFace}, {2.1f, -0.46f}, {2.22f, -0.56f}, {2.44f, -0.56f},
                              {2.62f, -0.4f},  {2.7f, -0.1f},       {2.7f, 0.3f},   {2.5f, 0.56f},   {0, 0.6f}};
  Mesh& mesh = Mesh::Create("Token");
  Turned(outline, 32).Optimize().RecalculateNormals().ApplyToMesh(mesh);
  for (Mesh::Vertex& vertex : mesh.vertices) {
    const bool isFace = vertex.position.z < 0 && Vec2{vertex.position.x, vertex.position.y}.Length() < 2.05f;
    if (isFace) vertex.color = Color::Hex("9A66FF");
  }
  mesh.Upload();
  return mesh;
}
Material& MakeGlossyMaterial(const char* name, const char* light, const char* shade) {
  Material& material = Material::Named("gold").Copy(name);  // with the gloss of gold
  material.SetColor("_MidColor", Color::Hex(light));
  material.SetColor("_ColorMain", Color::Hex(shade));
  material.SetColor("_SpecColor", Color::Hex(light));
  return material;
}

void BuildLetter(GameObject& object) {
  static Mesh& token = MakeToken();
  static Material& white = MakeGlossyMaterial("token", "FFFFFF", "A08CE8");
  static Material& coral = MakeGlossyMaterial("letter", "FFFFFF", "B7A6F0");
  GameObject& place = AddReach(object);
  object.Add<PickupMissedTrigger>().currentPickupType = PickupType::Letter;
  LetterPickUp& pickUp = object.Add<LetterPickUp>();
  GameObject& model = place.AddChild("Model");
  pickUp.model = model.Place();
  Renderer& ground = model.AddChild("Token").Add<Renderer>();
  ground.SetMesh(token);
  ground.SetMaterial(white);
  GameObject& letter = model.AddChild(
      "Letter", {.position = {0, 0, -tokenFace}, .rotation = Rotation::Euler(-90, 0, 0), .scale = {4, 9, 4}});
  Renderer& face = letter.Add<Renderer>();
  face.SetMaterial(coral);
  pickUp.letterPosition = face;
  Particles& sparks = object.AddChild("Sparks", {.position = {0, 0, -fromAxis}}).Add<Particles>();
  sparks.SetStyle(Sparks("FFD0E0"));
  pickUp.pickFX = sparks;
}

// A key with a ring as its handle, a shaft and two teeth.
Mesh& MakeKey() {
  constexpr float reach = 1.15f, thickness = 0.42f;
  SimpleMesh key = Tube(reach, thickness, 8, 20).Optimize();
  const auto add = [&key](const char* mesh, Vec3 scale, Vec3 place) {
    key.Append(SimpleMesh(Mesh::Named(mesh))
                   .ScaleVertices(scale.x, scale.y, scale.z)
                   .OffsetVertices(place.x, place.y, place.z));
  };
  add("cylinder", {0.38f, 3.3f, 0.38f}, {0, -2.8f, 0});
  add("cube", {1.3f, 0.62f, 0.62f}, {0.65f, -4.1f, 0});
  add("cube", {1.1f, 0.55f, 0.62f}, {0.55f, -3.15f, 0});
  return MakeMesh("Key", key.RecalculateNormals());
}

void BuildKey(GameObject& object) {
  static Mesh& mesh = MakeKey();
  GameObject& place = AddReach(object);
  object.Add<PickupMissedTrigger>().currentPickupType = PickupType::ChestRoomKey;
  ChestRoomKey& key = object.Add<ChestRoomKey>();
  GameObject& model = place.AddChild("Model");
  key.model = model.Place();
  GameObject& leaning = model.AddChild("Leaning", {.position = {0, 1.2f, 0}, .rotation = Rotation::Euler(0, 0, -28)});
  Renderer& look = leaning.Add<Renderer>();
  look.SetMesh(mesh);
  look.SetMaterial(Material::Named("gold"));
  Particles& sparks = object.AddChild("Sparks", {.position = {0, 0, -fromAxis}}).Add<Particles>();
  sparks.SetStyle(Sparks("FFE680"));
  key.pickFX = sparks;

  KeyCollectable& taken = place.Add<KeyCollectable>();
  taken.keyCollider = place.Get<Collider>();
  taken.anim = leaning.Add<Animator>();
  AnimatorStates states;
  states.Add("Waiting", [](Animator& one) { return one.Place().ScaleTo(1, 0); });
  states.Add("Taken", [](Animator& one) { return one.Place().ScaleTo(0, 0.2f).Ease(Ease::InBack); });
  states.OnTrigger("Collect", "Taken");
  taken.anim->SetStates(std::move(states));
  taken.particleGlow = place.AddChild("Glow").Add<Particles>();
  taken.particleGlow->SetStyle(Glitter("FFF3B0"));
}
}  // namespace

void AddPickUpTemplates(Templates& list) {
  list.Add("Coin", BuildCoin);
  list.Add("Boost arrow", BuildBoost);
  list.Add("Mission pick-up", BuildMissionPickUp);
  list.Add("Midas ring", BuildMidasRing);
  list.Add("Boss crown", BuildBossCrown);
  list.Add("Boss thorns", BuildBossThorns);
  list.Add("Bonus coins", BuildBonusCoins);
  list.Add("Letter", BuildLetter);
  list.Add("Chest room key", BuildKey);
}

}  // namespace scenes
