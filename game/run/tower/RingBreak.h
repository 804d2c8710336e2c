#pragma once
#include <functional>

#include "game/common/Game.h"

namespace game {

// How a ring breaks. The pieces of a smashed ring fly far. The pieces of a ring that the ball only passes move aside.
struct RingBreak {
  // Directions relative to the camera. Without a camera, or with `fragments`, pieces always fly outward.
  enum class Way { Outward, IntoPicture, ToBothSides };
  Ref<Transform> ball;  // pieces that would hide the ball become smaller
  Ref<Camera> seenFrom;
  bool smashed = false;
  Way way = Way::Outward;
  Ref<Transform> fragments = nullptr;  // if set, these prepared pieces fly in place of the ring's own pieces
  // Called once, when the pieces are separated from the ring and begin to fly.
  std::function<void()> cameOff = nullptr;
};

// Lets the pieces fly away, fall and disappear, then deactivates them and the ring. Nothing can touch the flying
// pieces.
Routine BreakRing(Ref<GameObject> ring, RingBreak how);
// Shrinks an unbreakable ring into the trunk, since it would hide the ball on the next ring.
void DrawBackRing(GameObject& ring);
void PrepareRingBreaks();  // call before the run begins, to avoid allocations during the run

constexpr float noArc = -1;  // angle of a piece that has no arc
// Returns the horizontal velocity of a flying piece. A piece that is an arc of `angle` degrees flies outwards through
// the middle of the arc, with the speed `chunkFanOut`. Any other piece flies forward with the speed `fallbackFanOut`.
Vec3 WayOfPiece(const Transform& piece, float angle, float chunkFanOut, float fallbackFanOut);

}  // namespace game
