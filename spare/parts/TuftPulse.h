#pragma once
#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace game {

// Draws attention to its object while it is enabled: the object swells, hops and wiggles, with pauses. Also while the
// game is paused. Afterwards the object is back at its original size, place and angle.
class TuftPulse : public Component {
 public:
  bool scaleEnabled = true;
  float targetScaleX = 1.1f, targetScaleY = 1.15f;
  float xScaleDuration = 0.2f, yScaleDuration = 0.25f;
  int scaleBeats = 2, totalScales = Tween::Forever;
  float interscaleDelay = 1;

  bool moveEnabled = true;
  float xOffset = 0, yOffset = 5, moveDuration = 0.25f;
  int moveBeats = 2, totalMoves = Tween::Forever;
  float intermoveDelay = 1;

  bool rotateEnabled = false;
  float zRot = 0, rotDuration = 0.25f;  // in each beat, the object turns to this angle and back, twice
  int rotBeats = 2, totalRots = Tween::Forever;
  float interrotDelay = 1;

  // Animated by the tweens, and applied by the two methods below.
  float ScaleXTemp = 1, ScaleYTemp = 1, RotTemp = 0;
  void OnScaleUpdate();
  void OnRotUpdate();

 private:
  void OnEnabled() override;
  void OnDisabled() override { PutBack(); }
  void OnDestroyed() override;
  void PutBack();
  void PulseScale();
  void PulsePosition();
  void Wiggle();

  bool initialised_ = false;
  Vec3 initialScale_, initialPosition_, initialRotation_;
};

}  // namespace game
