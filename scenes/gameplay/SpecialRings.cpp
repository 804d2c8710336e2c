#include "scenes/gameplay/SpecialRings.h"

#include "engine/physics/Collider.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "game/kits/Rotate.h"
#include "game/meta/saga/LevelEndPlatform.h"
#include "game/tower/GamePlatformView.h"
#include "game/tower/GroupBreakTrigger.h"
#include "game/tower/PlatformSwitchReaction.h"
#include "scenes/gameplay/Rings.h"
#include "scenes/gameplay/Segments.h"

namespace scenes {
using namespace game;

namespace {

// A deadly piece goes from one side of the gap to the other and back.
void BuildSwinging(GameObject& ring) {
  constexpr float gap = 120, blade = 30;
  BuildRing(ring, "........################");
  AddSegment(ring, Piece::Fail, 0, blade);
  PlatformSwitchReaction& reaction = ring.Add<PlatformSwitchReaction>();
  reaction.reactivePart = {ring.Place().Children().back()};
  reaction.movementType = PlatformSwitchReaction::MovementType::Rotate;
  reaction.automatic = true;
  reaction.distance = gap - blade;
  reaction.duration = 0.5f;
}

// Three rings close together. Who hits the golden block in the gap breaks all of them.
void BuildStack(GameObject& ring) {
  constexpr float spacing = 4.2f, middleOfGap = 45;
  constexpr std::string_view pieces = "......##################";
  BuildRing(ring, pieces);
  ring.Get<GamePlatformView>()->gaps.clear();  // no coin beside the block
  std::vector<Ref<GameObject>> all = {ring};
  for (int i = 1; i < 3; ++i) {
    GameObject& next = ring.AddChild("Ring", {.position = {0, -spacing * static_cast<float>(i), 0}});
    BuildRing(next, pieces);
    all.push_back(next);
  }
  GameObject& trigger = ring.AddChild("Trigger", {.position = Rotation::Yaw(middleOfGap) * Vec3{8.6f, 1, 0}});
  SphereCollider& reach = trigger.Add<SphereCollider>();
  reach.SetRadius(2.6f);
  reach.SetTrigger(true);
  trigger.Add<GroupBreakTrigger>().platforms = all;
  GameObject& gem = trigger.AddChild("Gem", {.rotation = Rotation::Euler(45, 0, 35), .scale = {1.7f, 1.7f, 1.7f}});
  Renderer& look = gem.Add<Renderer>();
  look.SetMesh(Mesh::Named("cube"));
  look.SetMaterial(Material::Named("gold"));
  gem.Add<Rotate>().eulerAngles = {0, 140, 0};
}

// The end of a mission, which not even a boost breaks.
void BuildMissionFinish(GameObject& ring) {
  BuildRing(ring, "FFFFFFFFFFFFFFFFFFFFFFFF");
  ring.Get<GamePlatformView>()->IsDestructible = false;
  ring.Add<LevelEndPlatform>();
}
}  // namespace

void AddSpecialRings(Templates& list) {
  list.Add("Ring swinging", BuildSwinging);
  list.Add("Ring stack", BuildStack);
  list.Add("Mission finish", BuildMissionFinish);
}

}  // namespace scenes
