#pragma once
#include "base/Curve.h"
#include "engine/ui/Label.h"
#include "game/Game.h"

namespace game {

// A text along a curve, whose letters pop up one after another whenever it is enabled, and with its first text.
class CurvedText : public Label {
 public:
  bool isAnimated = true;
  Curve vertexCurve = {{{0, 0}, {0.25f, 2}, {0.5f, 0}, {0.75f, 2}, {1, 0}}};  // height along the line, in tens
  float curveScale = 1;
  bool curveBoundingBox = true;  // the curve is as wide as the area, not as the text
  Curve animationCurve = {{{0, 0}, {0.25f, 2}, {0.5f, 0}, {0.75f, 2}, {1, 1}}};  // the size of a letter
  float animDurationInSeconds = 1;                                               // of one letter
  float offsetDelayInSeconds = 0.2f;                                             // from one to the next

  void StartAnimation();
  void StopAnimation() { isAnimationRunning_ = false; }  // where it is
  void SkipAnimation();                                  // to its end
  bool IsAnimationCompleted() const { return !isAnimated || !isAnimationRunning_; }
  int currentFrame() const { return currentFrame_; }  // of `warplength`; -1: not animated
  void SetCurrentFrame(int frame);
  int warplength();  // of the whole animation, in physics steps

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
  int length_ = 0;  // `warplength` when the frame was set
  bool isAnimationRunning_ = false;
};

}  // namespace game
