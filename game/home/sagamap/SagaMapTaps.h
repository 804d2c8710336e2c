#pragma once
#include "game/common/Game.h"

namespace game {
class SagaMapLevelObject;

// Passes a tap on the map to the level where the touch began, even if the map has moved since. A chest counts as its
// level. A tap that stops the rolling map does only that.
class SagaMapTaps : public Component {
 public:
  float reach = 1;  // radius around a level or chest

 private:
  void OnFrame() override;
  float DistanceTo(const Vec3& place) const;
  Ref<SagaMapLevelObject> FindUnderFinger() const;

  Ref<SagaMapLevelObject> pressed_;
  int pressedLevel_ = -1;  // its object may stand for another level at the release
};

}  // namespace game
