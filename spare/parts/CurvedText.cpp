/*
 * Draws a text whose letters follow a curve and change their size one after another. OnFrame turns
 * the elapsed time into a frame number between 0 and `warplength`, and SetCurrentFrame stores it
 * and asks for a repaint. Paint then takes the height and turn of each letter from one curve, and
 * its size at this frame from the other.
 */
#include "spare/parts/CurvedText.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/platform/Clock.h"

namespace game {

static float Steps(float seconds) { return std::nearbyint(seconds / Clock::StepTime); }

void CurvedText::OnEnabled() { isAnimated ? StartAnimation() : SetCurrentFrame(-1); }

// Adds the frames of one letter to the delays of all letters. If a step were 0.02 seconds, ten
// letters would give 50 + 100 = 150 frames with the default times.
int CurvedText::warplength() {
  const int letters = LetterCount();
  if (letters == 0) return 0;
  const float delays = std::nearbyint(offsetDelayInSeconds / Clock::StepTime * static_cast<float>(letters));
  return static_cast<int>(Steps(animDurationInSeconds) + delays);
}

void CurvedText::StartAnimation() {
  elapsedTime_ = 0;
  isAnimationRunning_ = IsAwake() && animDurationInSeconds > 0 && warplength() > 0;
  // If the animation cannot run, the text appears in its final state.
  SetCurrentFrame(isAnimationRunning_ ? 0 : warplength());
}

void CurvedText::SkipAnimation() {
  if (isAnimated) Complete();
}
void CurvedText::Complete() {
  StopAnimation();
  SetCurrentFrame(warplength());
}

void CurvedText::OnFrame() {
  if (!isAnimationRunning_) return;
  elapsedTime_ += Clock::RealFrameTime();
  if (elapsedTime_ >= animDurationInSeconds) return Complete();
  // Squeezes all frames into the duration: halfway through, 150 frames are at frame 75.
  SetCurrentFrame(static_cast<int>(elapsedTime_ / animDurationInSeconds * static_cast<float>(warplength())));
}

void CurvedText::SetCurrentFrame(int frame) {
  currentFrame_ = frame;
  length_ = warplength();
  Repaint();
}

// A new text continues the animation at the present frame. If the animation had ended, the new text appears without
// animation.
void CurvedText::FollowText() {
  const int before = std::exchange(length_, warplength());
  if (before == 0 && length_ != 0) return OnEnabled();
  // Moves a finished animation to the new last frame, or a longer text would seem unfinished.
  if (currentFrame_ == before) currentFrame_ = length_;
}

// ---- the curve ----

float CurvedText::HeightAt(float share) const { return vertexCurve.At(share) * curveScale * 10; }

float CurvedText::SizeOf(int letter) const {
  if (currentFrame_ < 0) return 1;
  // At 0.02 seconds a step, letter 3 starts at frame 30 by default; at frame 55 it has played (55
  // - 30) / 50 = 0.5.
  const float start = std::nearbyint(offsetDelayInSeconds / Clock::StepTime * static_cast<float>(letter));
  const float played = (static_cast<float>(currentFrame_) - start) / std::max(Steps(animDurationInSeconds), 1.0f);
  const bool isOver = currentFrame_ >= length_;  // immediately if the animation has no length
  return animationCurve.At(isOver ? std::max(played, 1.0f) : played);
}

void CurvedText::Paint(Brush& brush, Vec2 size) {
  FollowText();
  bent_ = Block();
  const float textWidth = bent_.Size().x;
  // Without the box, the curve starts where the aligned text does: an area of 300, a text of 100
  // and an alignment of 0.5 give 100.
  const float left = curveBoundingBox ? 0 : (size.x - textWidth) * Style().align.x;
  const float width = std::max(curveBoundingBox ? size.x : textWidth, 1.0f);
  constexpr float near = 0.0001f;
  for (int i = 0; i < bent_.LetterCount(); ++i) {
    const Vec2 foot = bent_.FootOf(i);
    const float share = (foot.x - left) / width, height = HeightAt(share);
    // The slope to a point just beside gives the angle; the step is multiplied by the width to
    // match the unit of the height.
    const float turn = std::atan2(HeightAt(share + near) - height, near * width);
    bent_.Pose(i, foot + Vec2{0, height}, turn, SizeOf(i));
  }
  brush.Text({}, bent_, Color());
}

}  // namespace game
