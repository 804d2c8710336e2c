#pragma once
#include "game/Game.h"

namespace game {
class SagaMapLevelObject;

// Gives a tap on the map to the level on which the finger came down, or on its chest, also when the map moves on below
// it. One that stops the rolling map does only that.
class SagaMapTaps : public Component {
 public:
  float reach = 1;  // of a level or a chest, round its place

 private:
  void OnFrame() override;
  float DistanceTo(const Vec3& place) const;
  Ref<SagaMapLevelObject> FindUnderFinger() const;

  Ref<SagaMapLevelObject> pressed_;
  int pressedLevel_ = -1;  // the object may stand for another one by the release
};

}  // namespace game
