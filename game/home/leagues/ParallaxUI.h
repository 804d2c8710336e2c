#pragma once
#include "game/common/Game.h"

namespace game {

// Tilts its object with the device after SetMoving(true). Children are placed at different depths (Z). The interface is
// drawn without depth, so they do not shift against each other.
class ParallaxUI : public Component {
 public:
  // ---- set in the scene ----
  bool setUpChilds = true;
  float distanceBetweenLayers = 200;
  float mouseSensibility = 0.85f;  // of the arrow keys, which tilt the object if the device has no motion sensor
  int anglesLimites = 10;          // degrees
  Vec3 OriginalRot;                // rotation at rest

  void SetMoving(bool moving) { startMoving_ = moving; }
  bool InputEnabled() const { return startMoving_; }
  bool CheckInputEnabled() const { return startMoving_; }

 private:
  void OnStart() override;
  void OnEnabled() override { Rest(); }
  void OnDisabled() override { Rest(); }
  void OnFrame() override;
  void Rest();
  void PutInLayers(Transform& place);

  Vec3 rot_;
  float zDistance_ = 0;
  bool startMoving_ = false;
};

}  // namespace game
