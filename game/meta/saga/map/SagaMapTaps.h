#pragma once
#include "game/Game.h"

namespace game {
class SagaMapLevelObject;

// Gives a tap on the map to the level under the finger: the press and the release both have to be on it.
// One that stops the rolling map does only that.
class SagaMapTaps : public Component {
 public:
  float reach = 1;  // of a level, round its place

 private:
  void OnFrame() override;
  Ref<SagaMapLevelObject> FindUnderFinger() const;

  Ref<SagaMapLevelObject> pressed_;
};

}  // namespace game
