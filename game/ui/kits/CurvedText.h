#pragma once
#include <string>
#include <vector>

#include "base/Curve.h"
#include "engine/ui/TextBlock.h"
#include "game/Game.h"

namespace game {

// A line of text along a curve, whose letters pop up one after another whenever it is enabled.
class CurvedText : public Component {
 public:
  bool isAnimated = true;
  Curve vertexCurve = {{{0, 0}, {0.25f, 2}, {0.5f, 0}, {0.75f, 2}, {1, 0}}};  // height along the line, in tens
  float curveScale = 1;
  bool curveBoundingBox = true;  // the curve is as wide as the area, not as the text
  Curve animationCurve = {{{0, 0}, {0.25f, 2}, {0.5f, 0}, {0.75f, 2}, {1, 1}}};  // the size of a letter
  float animDurationInSeconds = 1;                                               // of one letter
  float offsetDelayInSeconds = 0.2f;                                             // from one to the next

  void SetText(const std::string& text, const TextStyle& style, Color color);  // another one goes on where this one is
  void StartAnimation();
  void StopAnimation() { isAnimationRunning_ = false; }  // where it is
  void SkipAnimation();                                  // to its end
  bool IsAnimationCompleted() const { return !isAnimated || !isAnimationRunning_; }
  int currentFrame() const { return currentFrame_; }  // of `warplength`; -1: not animated
  void SetCurrentFrame(int frame);
  int warplength() const;  // of the whole animation, in physics steps

 private:
  void OnEnabled() override;
  void OnFrame() override;
  void OnDisabled() override { StopAnimation(); }
  void Complete();
  float HeightAt(float share) const;

  struct Letter {
    Ref<Label> label;
    float middle = 0;  // from the middle of the text
  };
  std::vector<Letter> letters_;
  float textWidth_ = 0, baseline_ = 0;
  float elapsedTime_ = 0;
  int currentFrame_ = -1;
  bool isAnimationRunning_ = false;
};

}  // namespace game
