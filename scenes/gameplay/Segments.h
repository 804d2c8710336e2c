#pragma once
#include <vector>

#include "base/Maths.h"

namespace engine {
class GameObject;
class Mesh;
class Templates;
}  // namespace engine
namespace game {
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

// A round thing on a ring; the outline goes from its foot to its tip.
engine::Mesh& MakeKnob(const char* name, const std::vector<base::Vec2>& outline, int sides = 10);

const game::PlatformShape& SmoothShape();
const game::PlatformShape& StuddedShape();          // of deadly segments
const game::PlatformMeshRegistry& SegmentMeshes();  // that levels use, to be made before the first one

}  // namespace scenes
