// The arc pieces of rings: a drawn piece, with a child for the surface on which the ball lands.
#include "scenes/run/Segments.h"

#include <numbers>

#include "engine/physics/Collider.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Template.h"
#include "game/levels/LevelDataSettings.h"
#include "game/levels/rings/Tags.h"
#include "game/parts/meshes/PlatformMesh.h"
#include "game/parts/meshes/PlatformMeshRegistry.h"
#include "game/parts/meshes/PlatformShape.h"
#include "scenes/run/RoundShapes.h"

namespace scenes {
using namespace game;

namespace {
constexpr float bevel = 0.58f;

// A point on the unit circle, `part` of `parts` steps from one axis to the other. Exact at both ends, so that corners
// meet.
Vec2 Quarter(int part, int parts) {
  if (part == 0) return {1, 0};
  if (part == parts) return {0, 1};
  const float angle = std::numbers::pi_v<float> / 2 * static_cast<float>(part) / static_cast<float>(parts);
  return {std::cos(angle), std::sin(angle)};
}

void AddFacingOut(SimpleMesh& body, Vec3 a, Vec3 b, Vec3 c) {
  if (a == b || b == c || c == a) return;
  const bool facesOut = Dot(Cross(b - a, c - a), a + b + c) > 0;
  facesOut ? body.AddTriangle(a, b, c) : body.AddTriangle(a, c, b);
}

// Adds a rounded corner of the size of the bevel. Lower corners are hardly visible, and have a single step.
void AddCorner(SimpleMesh& body, float x, float y, float z) {
  constexpr int stepsRound = 2;
  const int stepsUp = y > 0 ? 3 : 1;
  const auto at = [&](int up, int round) {
    const Vec2 rise = Quarter(up, stepsUp), turn = Quarter(round, stepsRound);
    return Vec3{x * turn.x * rise.x, y * rise.y, z * turn.y * rise.x} * bevel;
  };
  for (int up = 0; up < stepsUp; ++up) {
    for (int round = 0; round < stepsRound; ++round) {
      AddFacingOut(body, at(up, round), at(up, round + 1), at(up + 1, round + 1));
      AddFacingOut(body, at(up, round), at(up + 1, round + 1), at(up + 1, round));
    }
  }
}

Mesh& MakeRoundedBox() {
  SimpleMesh box;
  for (const float x : {-1.0f, 1.0f}) {
    for (const float y : {-1.0f, 1.0f}) {
      for (const float z : {-1.0f, 1.0f}) AddCorner(box, x, y, z);
    }
  }
  return MakeMesh("Rounded box", box);
}

PlatformShape& MakeSmooth(const char* name) {
  PlatformShape& shape = *new PlatformShape;  // never destroyed
  static Mesh& box = MakeRoundedBox();
  shape.name = name;
  shape.baseMeshv2 = box;
  shape.height = ringThickness;
  shape.depth = 8.4f;
  shape.circleRadius = 9.2f;
  shape.divideHeight = shape.divideDepth = 100;
  shape.divideWidth = 1.5f;
  shape.gap = 0.3f;
  return shape;
}

PlatformShape& MakeStudded() {
  PlatformShape& shape = MakeSmooth("Studded");
  PlatformShapeDetailInfo studs;
  studs.baseMesh =
      MakeMesh("Stud", Knob({{0.93f, -0.08f}, {0.74f, 0.22f}, {0.36f, 1.06f}, {0.17f, 1.35f}, {0, 1.42f}}));
  studs.scaleOverDepth = Curve::Linear(0, 0.84f, 1, 1.1f);
  studs.angleSpacing = 11;
  studs.anglePadding = 5;
  studs.depthSpacing = 1.8f;
  studs.depthPadding = 2.3f;
  shape.details = {studs};
  return shape;
}

// With bolts along its edges: unbreakable, even for a burning ball.
PlatformShape& MakeBolted() {
  PlatformShape& shape = MakeSmooth("Bolted");
  PlatformShapeDetailInfo bolts;
  bolts.baseMesh = MakeMesh("Bolt", Knob({{0.7f, -0.08f}, {0.68f, 0.2f}, {0.5f, 0.36f}, {0, 0.42f}}));
  bolts.angleSpacing = 18;
  bolts.anglePadding = 7;
  bolts.depthSpacing = 5.4f;
  bolts.depthPadding = 1.5f;
  shape.details = {bolts};
  return shape;
}

// Half as deep as `shape`, but the ball still lands on it.
const PlatformShape& Slim(const PlatformShape& shape) {
  PlatformShape& slim = *new PlatformShape(shape);  // never destroyed
  slim.name += " slim";
  slim.depth = 4.6f;
  slim.circleRadius = 8.6f;
  for (PlatformShapeDetailInfo& detail : slim.details) detail.depthPadding = 1.4f;
  return slim;
}

const PlatformShape& SlimShape() {
  static const PlatformShape& shape = Slim(SmoothShape());
  return shape;
}
const PlatformShape& BoltedShape() {
  static const PlatformShape& shape = MakeBolted();
  return shape;
}
const PlatformShape& SlimStuddedShape() {
  static const PlatformShape& shape = Slim(StuddedShape());
  return shape;
}
// A segment that fits inside the rim of a reward disk.
const PlatformShape& SlotShape() {
  static const PlatformShape& shape = []() -> const PlatformShape& {
    PlatformShape& slot = *new PlatformShape(SmoothShape());
    slot.name = "Smooth slot";
    slot.depth = 7.7f;
    slot.circleRadius = 9.35f;
    return slot;
  }();
  return shape;
}
const PlatformShape& BossShape() {
  static const PlatformShape& shape = []() -> const PlatformShape& {
    PlatformShape& boss = *new PlatformShape(StuddedShape());
    boss.name = "Studded boss";
    PlatformShapeDetailInfo& horns = boss.details.front();
    horns.baseScale = {1.5f, 2.2f, 1.5f};
    horns.angleSpacing = 15;
    horns.depthSpacing = 2.7f;
    return boss;
  }();
  return shape;
}

// The pieces that levels refer to by type and style. Their letters are in LevelFile.cpp.
constexpr struct LevelPiece {
  Piece kind;
  SegmentType type;
  const char* style;
} levelPieces[] = {
    {Piece::Safe, SegmentType::Safe, ""},         {Piece::Fail, SegmentType::Fail, ""},
    {Piece::SlimSafe, SegmentType::Safe, "slim"}, {Piece::SlimFail, SegmentType::Fail, "slim"},
    {Piece::BossFail, SegmentType::Fail, "boss"}, {Piece::Unbreakable, SegmentType::Safe, "unbreakable"},
};

std::string TemplateOf(const LevelPiece& piece) {  // "Segment safe", "Segment fail slim"
  const std::string name = piece.type == SegmentType::Safe ? "Segment safe" : "Segment fail";
  return *piece.style ? name + " " + piece.style : name;
}

struct Look {
  const PlatformShape& shape;
  const char* material;
  const char* tag;
};
Look LookOf(Piece kind) {
  switch (kind) {
    case Piece::Safe:
      return {SmoothShape(), "ring", tags::Untagged};
    case Piece::Fail:
      return {StuddedShape(), "danger", tags::Fail};
    case Piece::Finish:
      return {SmoothShape(), "finish", tags::Finish};
    case Piece::BonusEnd:
      return {SmoothShape(), "finish", tags::BonusEnd};
    case Piece::SlimSafe:
      return {SlimShape(), "ring", tags::Untagged};
    case Piece::SlimFail:
      return {SlimStuddedShape(), "danger", tags::Fail};
    case Piece::BossFail:
      return {BossShape(), "danger", tags::Fail};
    case Piece::Unbreakable:
      return {BoltedShape(), "unbreakable", tags::Untagged};
    case Piece::Slot:
      return {SlotShape(), "finish", tags::Finish};
  }
  throw std::logic_error("the kind of the piece is unknown");
}

void BuildSegment(GameObject& segment, Piece kind, float angle) {
  const Look wanted = LookOf(kind);
  Renderer& look = segment.Add<Renderer>();
  look.SetMaterial(Material::Named(wanted.material));
  GameObject& surface = segment.AddChild("Surface");
  surface.SetLayer(Layer::Platform);
  surface.SetTag(wanted.tag);
  PlatformMesh& piece = segment.Add<PlatformMesh>();
  piece.shape = &wanted.shape;
  piece.angle = angle;
  piece.meshFilter = look;
  piece.meshCollider = surface.Add<MeshCollider>();
}
}  // namespace

const PlatformShape& SmoothShape() {
  static const PlatformShape& shape = MakeSmooth("Smooth");
  return shape;
}
const PlatformShape& StuddedShape() {
  static const PlatformShape& shape = MakeStudded();
  return shape;
}

void AddSegment(GameObject& ring, Piece kind, float from, float angle) {
  BuildSegment(ring.AddChild("Segment", {.rotation = Rotation::Yaw(from)}), kind, angle);
}

void AddSegmentTemplates(Templates& list) {
  for (const LevelPiece& piece : levelPieces) {
    list.Add(TemplateOf(piece), [kind = piece.kind](GameObject& segment) { BuildSegment(segment, kind, 90); });
  }
}

void AddSegmentsTo(LevelDataSettings& settings) {
  for (const LevelPiece& piece : levelPieces) {
    settings.segmentPrefabs.push_back({piece.type, piece.style, Template::Named(TemplateOf(piece))});
  }
  settings.meshRegistry = &SegmentMeshes();
}

const PlatformMeshRegistry& SegmentMeshes() {
  static const PlatformMeshRegistry registry = [] {
    PlatformMeshRegistry all;
    for (const LevelPiece& piece : levelPieces) {
      const float longest = piece.type == SegmentType::Safe ? 90 : 60;
      for (float angle = 15; angle <= longest; angle += 15) {
        all.PlatformMeshes.push_back({&LookOf(piece.kind).shape, angle});
      }
    }
    return all;
  }();
  return registry;
}

}  // namespace scenes
