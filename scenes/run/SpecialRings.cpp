#include "engine/audio/Sound.h"
#include "engine/physics/Collider.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "game/common/helpers/Rotate.h"
#include "game/levels/rings/GamePlatformView.h"
#include "game/levels/rings/Tags.h"
#include "game/parts/meshes/PlatformMesh.h"
#include "game/run/missions/LevelEndPlatform.h"
#include "game/run/obstacles/ButtonSwitchTrigger.h"
#include "game/run/obstacles/FlippingObstacle.h"
#include "game/run/obstacles/GroupBreakTrigger.h"
#include "game/run/obstacles/PlatformCracked.h"
#include "game/run/obstacles/PlatformGlassReaction.h"
#include "game/run/obstacles/PlatformMovementReaction.h"
#include "game/run/obstacles/PlatformSwitchReaction.h"
#include "game/run/obstacles/SwitchColorLerp.h"
#include "game/run/pickups/LeftBehind.h"
#include "scenes/run/Rings.h"
#include "scenes/run/RoundShapes.h"
#include "scenes/run/RunTemplates.h"
#include "scenes/run/Segments.h"

namespace scenes {
using namespace game;

namespace {

// A deadly piece moves from one side of the gap to the other and back.
void BuildSwinging(GameObject& ring) {
  constexpr float gap = 120, blade = 30;
  BuildRing(ring, "........################", PlatformType::Moving);
  AddSegment(ring, Piece::Fail, 0, blade);
  PlatformSwitchReaction& reaction = ring.Add<PlatformSwitchReaction>();
  reaction.reactivePart = {ring.Place().Children().back()};
  reaction.movementType = PlatformSwitchReaction::MovementType::Rotate;
  reaction.automatic = true;
  reaction.distance = gap - blade;
  reaction.duration = 0.5f;
}

// Three rings close together. A hit on the golden block in the gap breaks all three.
void BuildStack(GameObject& ring) {
  constexpr float spacing = 4.2f, middleOfGap = 45;
  constexpr std::string_view pieces = "......##################";
  BuildRing(ring, pieces, PlatformType::Group);
  ring.Get<GamePlatformView>()->gaps.clear();  // places no coin beside the block
  std::vector<Ref<GameObject>> all = {ring};
  for (int i = 1; i < 3; ++i) {
    GameObject& next = ring.AddChild("Ring", {.position = {0, -spacing * static_cast<float>(i), 0}});
    BuildRing(next, pieces, PlatformType::Group);
    all.push_back(next);
  }
  GameObject& trigger = ring.AddChild("Trigger", {.position = Rotation::Yaw(middleOfGap) * Vec3{8.6f, 1, 0}});
  SphereCollider& reach = trigger.Add<SphereCollider>();
  reach.SetRadius(2.6f);
  reach.SetTrigger(true);
  trigger.Add<GroupBreakTrigger>().platforms = all;
  trigger.Add<LeftBehind>();
  GameObject& gem = trigger.AddChild("Gem", {.rotation = Rotation::Euler(45, 0, 35), .scale = {1.7f, 1.7f, 1.7f}});
  Renderer& look = gem.Add<Renderer>();
  look.SetMesh(Mesh::Named("cube"));
  look.SetMaterial(Material::Named("gold"));
  gem.Add<Rotate>().eulerAngles = {0, 140, 0};
}

constexpr float middleOfRing = 9.2f, top = ringThickness / 2;

GameObject& AddBlock(GameObject& parent, Mesh& mesh, const char* material, Vec3 place, Vec3 size) {
  GameObject& block = parent.AddChild("Block", {.position = place, .scale = size});
  Renderer& look = block.Add<Renderer>();
  look.SetMesh(mesh);
  look.SetMaterial(Material::Named(material));
  return block;
}

void AddSound(GameObject& object, const char* clip) { object.Add<Sound>().SetClip(clip); }

// A ring without a gap. The first landing shakes its stones, the second breaks through.
void BuildCracked(GameObject& ring) {
  constexpr int pieces = 24, stones = 8;
  ring.Add<GamePlatformView>().platformType = PlatformType::Special;
  PlatformCracked& manager = ring.Add<PlatformCracked>();
  manager.audioClips = {"FeverBreak", "SEGMENT"};
  ring.Add<Sound>();
  for (int i = 0; i < pieces; ++i) {
    AddSegment(ring, i % 3 == 1 ? Piece::SlimSafe : Piece::Safe, 360.0f / pieces * static_cast<float>(i), 15);
    ring.Place()
        .Children()
        .back()
        ->FindBelow<MeshCollider>()
        ->Object()
        .Add<PlatformCracked>()
        .platformCrackGroupManager = manager;
  }
  for (int i = 0; i < stones; ++i) {
    const Rotation way = Rotation::Yaw(360.0f / stones * static_cast<float>(i) + 7);
    GameObject& stone = AddBlock(ring, Mesh::Named("small cube"), "unbreakable",
                                 way * Vec3{i % 2 ? 7.4f : 11.4f, top, 0}, Vec3{1.5f, 0.9f, 1.2f});
    stone.Place().SetLocalRotation(Rotation::Euler(0, 33 * static_cast<float>(i), 0));
    manager.movingCells.push_back(stone.Place());
  }
}

// A ring of glass panes. Each pane holds for one landing.
void BuildGlass(GameObject& ring) {
  constexpr float pane = 60, shard = 15;
  ring.Add<GamePlatformView>().platformType = PlatformType::Glass;
  PlatformMesh::Prepare(SmoothShape(), pane);
  PlatformMesh::CachedMeshes whole;
  PlatformMesh::TryGetCachedMeshesForAngle(SmoothShape(), pane, whole);
  for (float from = 0; from < 360; from += pane) {
    GameObject& glass = ring.AddChild("Glass", {.rotation = Rotation::Yaw(from)});
    glass.SetLayer(Layer::Platform);
    glass.Add<MeshCollider>().SetMesh(whole.collision);
    glass.Add<PlatformGlassReaction>();
    AddSound(glass, "SAFE_OPEN");
    for (float at = 0; at < pane; at += shard) {
      GameObject& piece = glass.AddChild("Shard", {.rotation = Rotation::Yaw(at)});
      piece.Add<Renderer>().SetMaterial(Material::Named("glass"));
      PlatformMesh& arc = piece.Add<PlatformMesh>();
      arc.shape = &SmoothShape();
      arc.angle = shard;
    }
  }
}

// Each landing turns the gap to the other side and lowers the ring a little. The third landing breaks it.
void BuildSinking(GameObject& ring) {
  BuildRing(ring, "....####xx########xx####", PlatformType::Moving);
  PlatformMovementReaction& movement = ring.Add<PlatformMovementReaction>();
  movement.distance = -1.5f;
  AddSound(ring, "Swoosh");
  constexpr float gap = 60, part = 60;
  PlatformMesh::Prepare(SmoothShape(), part);
  PlatformMesh::CachedMeshes arc;
  PlatformMesh::TryGetCachedMeshesForAngle(SmoothShape(), part, arc);
  for (float from = gap; from < 360; from += part) {
    GameObject& trigger = ring.AddChild("Trigger", {.position = {0, 0.4f, 0}, .rotation = Rotation::Yaw(from)});
    MeshCollider& volume = trigger.Add<MeshCollider>();
    volume.SetMesh(arc.collision);
    volume.SetTrigger(true);
    trigger.Add<MovingObstacleTrigger>();
  }
}

// Thorns on both sides of a board.
Mesh& MakeThorns() {
  constexpr float apart = 2.2f, halfBoard = 0.4f;
  const SimpleMesh one = Knob({{0.8f, 0}, {0.62f, 0.25f}, {0.3f, 0.9f}, {0, 1.2f}}, 8);
  SimpleMesh all;
  for (const float side : {1.0f, -1.0f}) {
    const SimpleMesh turned = one.NewWithScaledVertices(1, side, side);
    for (const float x : {-apart, 0.0f, apart}) {
      for (const float z : {-apart, 0.0f, apart}) all.Append(turned.NewWithVertexOffset({x, side * halfBoard, z}));
    }
  }
  return MakeMesh("Thorns", all.Optimize().RecalculateNormals());
}

// A deadly board turns like the paddle of a mill, and closes the gap for a moment in each turn.
void BuildPaddle(GameObject& ring) {
  constexpr float middleOfGap = 45;
  BuildRing(ring, "......##################", PlatformType::Flipping);
  ring.Get<GamePlatformView>()->gaps.clear();
  GameObject& axe = ring.AddChild("Axe", {.position = {0, 0, 0}, .rotation = Rotation::Yaw(middleOfGap + 45)});
  constexpr Vec3 place{middleOfRing, 0, 3.6f};
  GameObject& board = AddBlock(axe, Mesh::Named("cube"), "danger", place, {7.5f, 0.9f, 6.5f});
  static Mesh& thorns = MakeThorns();
  AddBlock(axe, thorns, "danger", place, {1, 1, 1});
  board.SetLayer(Layer::Platform);
  board.SetTag(tags::Fail);
  board.Add<MeshCollider>().SetMesh(Mesh::Named("cube"));
  FlippingObstacle& flipping = ring.Add<FlippingObstacle>();
  flipping.axe = axe.Place();
  flipping.isAuto = true;
  flipping.delay = 1;
}

// A landing on the button opens the wide gap beside it. The other side has a narrow gap.
void BuildButton(GameObject& ring) {
  constexpr float door = 60, middleOfButton = 112;
  BuildRing(ring, "....#########xx...xx####", PlatformType::Switch);
  ring.Get<GamePlatformView>()->gaps.erase(ring.Get<GamePlatformView>()->gaps.begin());  // the door closes this gap
  AddSegment(ring, Piece::Unbreakable, 0, door);
  ring.Place().Children().back()->SetScale({0.985f, 0.93f, 0.985f});  // when open, the door is inside the next piece
  PlatformSwitchReaction& reaction = ring.Add<PlatformSwitchReaction>();
  reaction.reactivePart = {ring.Place().Children().back()};
  reaction.movementType = PlatformSwitchReaction::MovementType::Rotate;
  reaction.distance = door;
  GameObject& place = ring.AddChild("Button", {.position = Rotation::Yaw(middleOfButton) * Vec3{8.6f, top, 0}});
  SphereCollider& reach = place.Add<SphereCollider>();
  reach.SetRadius(2.4f);
  reach.SetTrigger(true);
  ButtonSwitchTrigger& trigger = place.Add<ButtonSwitchTrigger>();
  static Mesh& dome = MakeMesh("Button", Knob({{2.1f, -0.1f},
                                               {2.1f, 0.26f},
                                               {1.96f, 0.4f},
                                               {1.62f, 0.42f},
                                               {1.6f, 0.95f},
                                               {1.4f, 1.25f},
                                               {0.8f, 1.45f},
                                               {0, 1.5f}},
                                              24));
  GameObject& button = AddBlock(place, dome, "gold", {}, {1, 1, 1});
  button.Add<SwitchColorLerp>();
  trigger.button = button.Place();
  trigger.distance = 0.7f;
}

// The end of a mission. Not even a boost breaks it.
void BuildMissionFinish(GameObject& ring) {
  BuildRing(ring, "FFFFFFFFFFFFFFFFFFFFFFFF", PlatformType::Special);
  ring.Get<GamePlatformView>()->IsDestructible = false;
  ring.Add<LevelEndPlatform>();
}
}  // namespace

void AddSpecialRings(Templates& list) {
  list.Add("Ring swinging", BuildSwinging);
  list.Add("Ring stack", BuildStack);
  list.Add("Ring cracked", BuildCracked);
  list.Add("Ring glass", BuildGlass);
  list.Add("Ring sinking", BuildSinking);
  list.Add("Ring paddle", BuildPaddle);
  list.Add("Ring button", BuildButton);
  list.Add("Mission finish", BuildMissionFinish);
}

}  // namespace scenes
