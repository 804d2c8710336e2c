#include "game/meta/saga/map/spare/SagaMapCloudMover.h"

#include "engine/platform/Clock.h"
#include "engine/scene/Transform.h"

namespace game {

void SagaMapCloudMover::OnFrame() {
  Vec3 place = Place().Position();
  if (place.x < _moveRange.x) {
    place.x = _moveRange.y;
  } else if (place.x > _moveRange.y) {
    place.x = _moveRange.x;
  } else {
    place.x += _moveSpeed * Clock::FrameTime();
  }
  Place().SetPosition(place);
}

}  // namespace game
