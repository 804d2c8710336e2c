#pragma once
#include "base/Curve.h"
#include "engine/ui/Label.h"
#include "game/common/Game.h"

namespace game {

// A text along a curve. Its letters pop up one after another when it gets its first text, and each time it is enabled.
class CurvedText : public Label {
 public:
  bool isAnimated = true;
  Curve vertexCurve = {{{0, 0}, {0.25f, 2}, {0.5f, 0}, {0.75f, 2}, {1, 0}}};  // height along the line, in tens of units
  float curveScale = 1;
  bool curveBoundingBox = true;  // true: the curve is as wide as the area; false: as wide as the text
  Curve animationCurve = {{{0, 0}, {0.25f, 2}, {0.5f, 0}, {0.75f, 2}, {1, 1}}};  // size of a letter over time
  // The duration of the whole animation. At normal speed, each letter alone would take this long, so the animation is
  // played faster.
  float animDurationInSeconds = 1;
  float offsetDelayInSeconds = 0.2f;  // between two letters, at normal speed

  void StartAnimation();
  void StopAnimation() { isAnimationRunning_ = false; }  // freezes the letters as they are
  bool IsAnimationCompleted() const { return !isAnimated || !isAnimationRunning_; }
  int currentFrame() const { return currentFrame_; }  // 0 to `warplength`; -1 if not animated
  void SetCurrentFrame(int frame);
  int warplength();  // number of frames in the whole animation, see currentFrame

  // ---- for callers outside this game ----
  void SkipAnimation();  // jumps to the end

 protected:
  void Paint(Brush& brush, Vec2 size) override;

 private:
  void OnEnabled() override;
  void OnFrame() override;
  void OnDisabled() override { StopAnimation(); }
  void Complete();
  void FollowText();
  float HeightAt(float share) const;
  float SizeOf(int letter) const;

  TextBlock bent_;
  float elapsedTime_ = 0;
  int currentFrame_ = -1;
  int length_ = 0;  // `warplength` when the frame was last set or painted
  bool isAnimationRunning_ = false;
};

}  // namespace game
