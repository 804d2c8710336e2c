#pragma once
#include <functional>

#include "game/Game.h"

namespace game {

// How a ring comes apart. What is smashed flies far; what the ball has only passed makes way.
struct RingBreak {
  enum class Way { Outward, IntoPicture, ToBothSides };  // as seen from the camera; without one always outward
  Ref<Transform> ball;                                   // pieces that would hide it make themselves small
  Ref<Camera> seenFrom;
  bool smashed = false;
  Way way = Way::Outward;
  Ref<Transform> fragments = nullptr;       // fly in place of the ring's own pieces; they were cut before
  std::function<void()> cameOff = nullptr;  // called when the pieces are off and nothing can touch them
};

// Its pieces fly off, fall and vanish. At the end the ring and they are inactive; nothing of it can be touched from the
// first moment on.
Routine BreakRing(Ref<GameObject> ring, RingBreak how);
// What nothing breaks goes back into the trunk: it would hide the ball on the next ring.
void DrawBackRing(GameObject& ring);
void PrepareRingBreaks();  // so that a running level takes no memory for them

constexpr float noArc = -1;  // in place of a piece's angle
// Where a piece flies to: outwards through the middle of its arc, or straight on when it has none.
Vec3 WayOfPiece(const Transform& piece, float angle, float chunkFanOut, float fallbackFanOut);

}  // namespace game
