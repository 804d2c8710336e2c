#pragma once

namespace engine {
class GameObject;
class Templates;
}  // namespace engine
namespace game {
struct LevelDataSettings;
struct PlatformMeshRegistry;
struct PlatformShape;
}  // namespace game

namespace scenes {

inline constexpr float ringThickness = 3;  // the ball lands half of it above the ring's own height

enum class Piece { Safe, Fail, Finish, BonusEnd, SlimSafe, SlimFail, BossFail, Unbreakable, Slot };
void AddSegment(engine::GameObject& ring, Piece kind, float from, float angle);  // from +X toward -Z

// "Segment safe", "Segment fail" and their variants, "Segment safe slim" for one. Set the angle of the copy's
// PlatformMesh before its first frame.
void AddSegmentTemplates(engine::Templates& list);
void AddSegmentsTo(game::LevelDataSettings& settings);  // so that levels find these templates by type and style

const game::PlatformShape& SmoothShape();
const game::PlatformShape& StuddedShape();          // of deadly segments
const game::PlatformMeshRegistry& SegmentMeshes();  // that levels use, to be made before the first one

}  // namespace scenes
