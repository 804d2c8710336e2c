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

inline constexpr float ringThickness = 3;  // the ball lands half of this above the ring's height

enum class Piece { Safe, Fail, Finish, BonusEnd, SlimSafe, SlimFail, BossFail, Unbreakable, Slot };
void AddSegment(engine::GameObject& ring, Piece kind, float from, float angle);  // angles go from +X towards -Z

// Adds "Segment safe", "Segment fail" and their variants, such as "Segment safe slim". After copying one of them, set
// the angle of its PlatformMesh at once.
void AddSegmentTemplates(engine::Templates& list);
void AddSegmentsTo(game::LevelDataSettings& settings);  // lets levels find these templates by type and style

const game::PlatformShape& SmoothShape();
const game::PlatformShape& StuddedShape();  // for deadly segments
// Lists the meshes of all segments that levels use. `Preload` makes these meshes before the first level.
const game::PlatformMeshRegistry& SegmentMeshes();

}  // namespace scenes
