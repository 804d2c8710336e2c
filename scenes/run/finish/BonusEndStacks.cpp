// The platforms below the finish: a golden first platform, multipliers with gaps, and gold again.
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Particles.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "game/levels/rings/Tags.h"
#include "game/parts/meshes/PlatformMesh.h"
#include "game/parts/meshes/PlatformMeshGenerator.h"
#include "game/run/finish/BonusEndController.h"
#include "game/run/finish/BonusEndFinishPlatformVariant.h"
#include "game/run/finish/BonusEndMultiplierLabels.h"
#include "game/run/finish/BonusEndPlatformView.h"
#include "scenes/run/Segments.h"
#include "scenes/run/Trunk.h"
#include "scenes/run/finish/FinishTemplates.h"

namespace scenes {
using namespace game;

namespace {
constexpr float middleOfRing = 9.2f;

// ---- colours ----

Color RampColor(float part) {
  static const Color ramp[] = {Color::Hex("2FD6C3"), Color::Hex("7BE56A"), Color::Hex("FFD25A"),
                               Color::Hex("FF8A4C"), Color::Hex("FF5D9E"), Color::Hex("8B5CFF")};
  const float place = part * 5;
  const int index = std::min(static_cast<int>(place), 4);
  return Mix(ramp[index], ramp[index + 1], place - static_cast<float>(index));
}

Material& Painted(const char* name, const char* like, Color color) {
  Material& material = Material::Named(like).Copy(name);  // never destroyed
  material.SetColor("_MidColor", color);
  material.SetColor("_ColorMain", InShade(color, Color::Hex("7466D6")));
  material.SetColor("_SpecColor", Mix(color, Color::White, 0.2f));
  return material;
}

const std::vector<Ref<Material>>& StepMaterials() {
  static const std::vector<Ref<Material>> all = [] {
    constexpr int count = 28, lastNewColor = 14;
    std::vector<Ref<Material>> materials;
    for (int i = 0; i < count; ++i) {
      const float part = static_cast<float>(std::min(i, lastNewColor)) / lastNewColor;
      materials.push_back(Painted("multiplier", "ring", RampColor(part)));
    }
    return materials;
  }();
  return all;
}

Material& BrownLetters() {
  static Material& brown = Painted("brown letters", "solid", Color::Hex("9A4300"));
  return brown;
}

Material& PinkLetters() {
  static Material& pink = Painted("pink letters", "solid", Color::Hex("E0218A"));
  return pink;
}

// ---- platforms ----

void AddPlatformLabel(GameObject& piece, float angle, Material& material) {
  constexpr float size = 4.8f, top = ringThickness / 2 + 0.02f;
  const Rotation toMiddle = Rotation::Yaw(angle / 2);
  GameObject& object = piece.AddChild("Label", {.position = toMiddle * Vec3{middleOfRing, top, 0},
                                                .rotation = Rotation::Yaw(angle / 2 - 90),
                                                .scale = {size, size, size}});
  Renderer& letters = object.Add<Renderer>();
  letters.SetMaterial(material);
  object.Add<BonusEndMultiplierPlatformLabel>().label = letters;
}

void AddUprightLabel(GameObject& platform) {
  constexpr float size = 6;
  GameObject& object = platform.AddChild("Upright label", {.position = {0, 5, 0}});
  BonusEndMultiplierBillboardLabel& label = object.Add<BonusEndMultiplierBillboardLabel>();
  const auto addLetters = [&](const char* name, Material& material) {
    const Pose pose = {.position = {0, 0, 13}, .rotation = Rotation::Euler(-90, 180, 0), .scale = {size, size, size}};
    Renderer& letters = object.AddChild(name, pose).Add<Renderer>();
    letters.SetMaterial(material);
    return Ref<Renderer>(letters);
  };
  label.coloredLabel = addLetters("Pink", PinkLetters());
  label.labelOld = addLetters("Brown", BrownLetters());  // they are in the shade, where white would look pale
}

// Gives the platform's effects the colour that the platform has in the light, not in the shade.
class ColoursItsEffects : public Component {
  void OnStart() override {
    const Ref<Material> look = Object().FindBelow<Renderer>()->SharedMaterial();
    Get<BonusEndPlatformView>()->PlatformColor = look->Color("_MidColor");
  }
};

Mesh& WholeRing(float above) {
  return PlatformMeshGenerator::GenerateCollision(
      {.shape = &SmoothShape(), .angle = 360, .height = ringThickness + 2 * above});
}

// Reports the ball at any place of the platform, and before the landing, so that the ball can stop immediately.
void AddVolume(GameObject& platform, Mesh& mesh) {
  platform.SetTag(tags::BonusEnd);
  MeshCollider& volume = platform.Add<MeshCollider>();
  volume.SetTrigger(true);
  volume.SetMesh(mesh);
}

Ref<BonusEndPlatformView> AddMultiplier(GameObject& stack, int index) {
  static Material& white = Painted("white letters", "solid", Color::Hex("FFFDF6"));
  constexpr float piece = 60;
  const float gap = index <= 4 ? 180 : 120;
  GameObject& platform = stack.AddChild("Multiplier");
  BonusEndPlatformView& view = platform.Add<BonusEndPlatformView>();
  static Mesh& volume = WholeRing(3);
  AddVolume(platform, volume);
  for (float from = gap; from < 360; from += piece) {
    AddSegment(platform, Piece::BonusEnd, from, piece);
    AddPlatformLabel(platform.Place().Children().back()->Object(), piece, white);
  }
  AddUprightLabel(platform);
  platform.Add<ColoursItsEffects>();
  return view;
}

Ref<BonusEndPlatformView> AddGolden(GameObject& stack) {
  constexpr float piece = 60;
  GameObject& platform = stack.AddChild("Golden multiplier");
  BonusEndPlatformView& view = platform.Add<BonusEndPlatformView>();
  static Mesh& volume = WholeRing(0.5f);  // has no opening
  AddVolume(platform, volume);
  for (float from = 0; from < 360; from += piece) {
    AddSegment(platform, Piece::BonusEnd, from, piece);
    AddPlatformLabel(platform.Place().Children().back()->Object(), piece, BrownLetters());
  }
  AddUprightLabel(platform);
  return view;
}

const PlatformShape& SeamlessShape() {
  static const PlatformShape shape = [] {
    PlatformShape seamless = SmoothShape();
    seamless.name = "Seamless";
    seamless.gap = 0;
    return seamless;
  }();
  return shape;
}

constexpr float brokenPiece = 30;  // length of a piece of the broken first platform, in degrees

// Fragments that turn about their own middles, without colliders.
GameObject& AddBroken(GameObject& stack) {
  GameObject& broken = stack.AddChild("Broken finish");
  for (float from = 0; from < 360; from += brokenPiece) {
    const Vec3 middle = Rotation::Yaw(from + brokenPiece / 2) * Vec3{middleOfRing, 0, 0};
    GameObject& piece = broken.AddChild("Piece", {.position = middle});
    piece.Add<Body>().SetKinematic(true);
    GameObject& look = piece.AddChild("Segment", {.position = -middle, .rotation = Rotation::Yaw(from)});
    look.Add<Renderer>().SetMaterial(Material::Named("finish"));
    PlatformMesh& mesh = look.Add<PlatformMesh>();
    mesh.shape = &SmoothShape();
    mesh.angle = brokenPiece;
  }
  return broken;
}

// The platform where the level ends: a whole one that can fade, and fragments for breaking.
Ref<BonusEndPlatformView> AddFirst(GameObject& stack) {
  GameObject& platform = stack.AddChild("Finish");
  BonusEndPlatformView& view = platform.Add<BonusEndPlatformView>();
  BonusEndFinishPlatformVariant& looks = platform.Add<BonusEndFinishPlatformVariant>();
  GameObject& whole = platform.AddChild("Whole");
  whole.AddChild("Until it fades");  // the first child is hidden when the fade begins
  AddSegment(whole, Piece::BonusEnd, 0, 360);
  whole.FindBelow<PlatformMesh>()->shape = &SeamlessShape();
  looks.legacyVisuals = {whole};
  GameObject& pieces = platform.AddChild("Pieces");
  for (float from = 0; from < 360; from += brokenPiece) {
    AddSegment(pieces, Piece::BonusEnd, from, brokenPiece);
  }
  looks.generatedVisual = pieces;
  return view;
}

void BuildStack(GameObject& object, int multipliers) {
  static Material& fading = Painted("finish fading", "ring fading", Color::Hex("FFC22E"));
  BonusEndController& stack = object.Add<BonusEndController>();
  stack.GapDistance = 15;  // as in the tower
  stack.popInReach = 45;   // enough even for a diving ball
  stack.blastRadius = 40;
  stack.pieceWeight = 9;
  stack.FinishMaterial = fading;
  stack.Colors = StepMaterials();
  stack.Platforms = {AddFirst(object)};
  stack.InitialOriginalPlatformParent = stack.Platforms.front()->Object();
  stack.InitialBrokenPlatformParent = AddBroken(object);
  for (int i = 1; i < multipliers; ++i) stack.Platforms.push_back(AddMultiplier(object, i));
  if (multipliers > 0) stack.Platforms.push_back(AddGolden(object));
  for (const Ref<BonusEndPlatformView>& platform : stack.Platforms) platform->platformType = PlatformType::Special;
  const float length = stack.GapDistance * static_cast<float>(multipliers + 3);
  AddTrunkPiece(object, "Trunk", -length / 2, length);
}

// ---- celebration ----

void BuildCelebration(GameObject& object) {
  const Rotation upward = Rotation::Euler(-90, 0, 0);
  ParticleStyle paper = {.picture = "confetti",
                         .endColor = Color::Clear,
                         .size = 1.7f,
                         .endSize = 1.5f,
                         .speed = 56,
                         .spread = 65,
                         .radius = 5,
                         .gravity = 45,
                         .lifetime = 1.9f,
                         .burst = 130,
                         .flips = true};
  for (const char* color : {"FFC22E", "FF5D7E", "2FD6C3", "8B5CFF", "45A8FF", "7BE56A"}) {
    paper.colors.push_back(Color::Hex(color));
  }
  object.AddChild("Confetti", {.rotation = upward}).Add<Particles>().SetStyle(paper);
}
}  // namespace

void AddBonusEndTemplates(Templates& list) {
  list.Add("Celebration", BuildCelebration);
  list.Add("Bonus end", [](GameObject& object) { BuildStack(object, 29); });
  list.Add("Bonus end race", [](GameObject& object) { BuildStack(object, 12); });
  list.Add("Bonus end without multipliers", [](GameObject& object) { BuildStack(object, 0); });
}

}  // namespace scenes
