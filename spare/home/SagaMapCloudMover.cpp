/*
 * Drifts along X between the two ends of moveRange; past either end it reappears at the other,
 * whatever the sign of moveSpeed.
 */
#include "spare/home/SagaMapCloudMover.h"

#include "engine/platform/Clock.h"
#include "engine/scene/Transform.h"

namespace game {

void SagaMapCloudMover::OnFrame() {
  Vec3 place = Place().Position();
  if (place.x < moveRange.x) {
    place.x = moveRange.y;
  } else if (place.x > moveRange.y) {
    place.x = moveRange.x;
  } else {
    place.x += moveSpeed * Clock::FrameTime();
  }
  Place().SetPosition(place);
}

}  // namespace game
