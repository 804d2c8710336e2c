#include "scenes/map/MapPieces.h"

#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Particles.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Animator.h"
#include "engine/tween/Motion.h"

namespace scenes {
using namespace base;
using namespace engine;

namespace {

Material& Paint(const char* color) {
  static std::map<std::string, Material*>& all = *new std::map<std::string, Material*>();
  Material*& paint = all[color];
  if (!paint) {
    paint = &Material::Named("plain").Copy(color);
    paint->SetColor("_Color", Color::Hex(color));
  }
  return *paint;
}

GameObject& AddBlock(GameObject& parent, const char* name, const char* color, Vec3 size, Vec3 at = {},
                     const char* mesh = "cube") {
  GameObject& block = parent.AddChild(name, {.position = at});
  Renderer& renderer = block.AddChild("Block", {.position = {0, size.y / 2, 0}, .scale = size}).Add<Renderer>();
  renderer.SetMesh(Mesh::Named(mesh));
  renderer.SetMaterial(Paint(color));
  return block;
}

GameObject& Hidden(GameObject& object) {
  object.SetActive(false);
  return object;
}

}  // namespace

Material& AddMapSurroundings(GameObject& map) {
  Renderer& water = map.AddChild("Water", {.position = {0, -1.2f, 0}, .scale = {200, 1, 10000}}).Add<Renderer>();
  water.SetMesh(Mesh::Named("quad"));
  water.SetMaterial(Paint("19B3E6"));
  return Paint("19B3E6");
}

LevelPieces AddLevelPieces(GameObject& level) {
  LevelPieces pieces;
  const auto token = [&](const char* name, const char* color, float radius) -> GameObject& {
    return AddBlock(level, name, color, {radius, 0.4f, radius}, {}, "cylinder");
  };
  pieces.selected = token("Selected", "FF5D7E", 1.02f);
  pieces.unlocked = Hidden(token("Unlocked", "FFB21E", 0.86f));
  pieces.locked = Hidden(token("Locked", "B9B2EC", 0.86f));
  pieces.padlock = Hidden(AddBlock(level, "Padlock", "8B7FB8", {0.3f, 0.3f, 0.2f}, {0.6f, 0.4f, 0}));
  GameObject& opening = Hidden(AddBlock(level, "Opening padlock", "8B7FB8", {0.3f, 0.3f, 0.2f}, {0.6f, 0.4f, 0}));
  AnimatorStates states;
  states.Add("Closed", [](Animator& lock) { return lock.Place().ScaleTo(1, 0); });
  states.Add("Opening", [](Animator& lock) { return lock.Place().ScaleTo(0, 0.4f).Ease(Ease::InBack); });
  states.OnTrigger("Unlock", "Opening");
  pieces.openingPadlock = opening.Add<Animator>();
  pieces.openingPadlock->SetStates(states);
  pieces.chosen = level.AddChild("Chosen").Add<Particles>();

  const Vec3 beside{2.1f, 0, 0.15f};
  pieces.bonus = Hidden(AddBlock(level, "Bonus level", "8B5CFF", {0.98f, 0.4f, 0.98f}, beside, "cylinder"));
  pieces.boss = Hidden(AddBlock(level, "Boss level", "8E1B57", {1.05f, 0.4f, 1.05f}, beside, "cylinder"));
  pieces.chest = Hidden(level.AddChild("Chest", {.position = beside}));
  GameObject& sights = level.AddChild("Sights");
  Hidden(AddBlock(sights, "Tree", "35B779", {0.6f, 1.4f, 0.6f}, beside));
  pieces.sights = sights.Place();
  pieces.raceStart = Hidden(AddBlock(level, "Race start", "FFFFFF", {2, 0.1f, 0.3f}, {0, 0, 1}));
  pieces.raceFinish = Hidden(AddBlock(level, "Race finish", "2A1B5E", {2, 0.1f, 0.3f}, {0, 0, 1}));
  return pieces;
}

ChestPieces AddChest(GameObject& place) {
  ChestPieces pieces;
  GameObject& chest = place.AddChild("Chest");
  pieces.ball = AddBlock(chest, "Ball chest", "C97536", {1, 0.7f, 0.7f});
  pieces.closedCoins = Hidden(AddBlock(chest, "Closed coin chest", "FFC22E", {1, 0.7f, 0.7f}));
  pieces.openedCoins = Hidden(AddBlock(chest, "Opened coin chest", "FFE169", {1, 0.4f, 0.7f}));
  const auto scale = [](float height) {
    return [height](Animator& lid) {
      return TweenTo(
          lid.Place(), &Transform::Scale, [](Transform& it, Vec3 to) { it.SetScale(to); }, Vec3{1, height, 1}, 0);
    };
  };
  AnimatorStates states;
  states.Add("Closed", scale(1));
  states.Add("Opened", scale(0.5f));
  states.Add("Opening", scale(0.5f));
  states.OnTrigger("CloseChest", "Closed");
  states.OnTrigger("OpenedChest", "Opened");
  states.OnTrigger("OpeningChest", "Opening");
  pieces.lid = chest.Add<Animator>();
  pieces.lid->SetStates(states);
  return pieces;
}

GameObject& AddMapCloud(GameObject& parent, float size) {
  return AddBlock(parent, "Cloud", "FFFFFF", {3 * size, size, size});
}

}  // namespace scenes
