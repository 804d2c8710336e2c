#pragma once
#include <functional>

#include "game/Game.h"

namespace game {

// How a ring breaks. Pieces of a smashed ring fly far; those of a ring that the ball only passes move aside.
struct RingBreak {
  enum class Way { Outward, IntoPicture, ToBothSides };  // relative to the camera; without one always outward
  Ref<Transform> ball;                                   // pieces that would hide the ball shrink
  Ref<Camera> seenFrom;
  bool smashed = false;
  Way way = Way::Outward;
  Ref<Transform> fragments = nullptr;       // pieces cut in advance, which fly instead of the ring's own
  std::function<void()> cameOff = nullptr;  // called when the pieces have come off and nothing can touch them
};

// The pieces fly off, fall and vanish; then they and the ring are inactive. Nothing can touch the ring from the first
// moment on.
Routine BreakRing(Ref<GameObject> ring, RingBreak how);
// Moves an unbreakable ring into the trunk, since it would hide the ball on the next ring.
void DrawBackRing(GameObject& ring);
void PrepareRingBreaks();  // call before the level runs, to avoid allocations in it

constexpr float noArc = -1;  // passed instead of a piece's angle
// Direction in which a piece flies: outwards through the middle of its arc, or straight on if it has no arc.
Vec3 WayOfPiece(const Transform& piece, float angle, float chunkFanOut, float fallbackFanOut);

}  // namespace game
