#include "game/ui/kits/CurvedText.h"

#include <algorithm>
#include <cmath>

#include "base/Letters.h"
#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Label.h"

namespace game {

static float Steps(float seconds) { return std::nearbyint(seconds / Clock::StepTime); }

void CurvedText::SetText(const std::string& text, const TextStyle& style, Color color) {
  const bool isFirst = letters_.empty(), wasComplete = currentFrame_ == warplength();
  for (const Letter& letter : letters_) letter.label->Object().Destroy();
  letters_.clear();
  textWidth_ = TextBlock::Measure(text, style).x;
  constexpr float height = 1.4f, baseline = 0.35f;  // of a letter's area, and below its middle, both of its size
  baseline_ = -baseline * style.size;
  std::string before;
  for (const std::string& letter : base::SplitLetters(text)) {
    before += letter;
    const float width = TextBlock::Measure(letter, style).x;
    const float end = TextBlock::Measure(before, style).x;  // a space counts only with what follows it
    Layout layout = Layout::Center({width + style.size, style.size * height});
    layout.pivot.y = 0.5f - baseline / height;
    Label& label = Get<Rect>()->AddChild<Label>("Letter", layout);
    label.SetStyle(style);
    label.SetColor(color);
    label.SetText(letter);
    letters_.push_back({label, end - width / 2 - textWidth_ / 2});
  }
  if (isFirst && IsAwake()) return OnEnabled();
  SetCurrentFrame(wasComplete ? warplength() : currentFrame_);
}

void CurvedText::OnEnabled() { isAnimated ? StartAnimation() : SetCurrentFrame(-1); }

int CurvedText::warplength() const {
  if (letters_.empty()) return 0;
  const float delays = std::nearbyint(offsetDelayInSeconds / Clock::StepTime * static_cast<float>(letters_.size()));
  return static_cast<int>(Steps(animDurationInSeconds) + delays);
}

void CurvedText::StartAnimation() {
  elapsedTime_ = 0;
  isAnimationRunning_ = IsAwake() && animDurationInSeconds > 0 && warplength() > 0;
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
  SetCurrentFrame(static_cast<int>(elapsedTime_ / animDurationInSeconds * static_cast<float>(warplength())));
}

float CurvedText::HeightAt(float share) const { return vertexCurve.At(share) * curveScale * 10; }

void CurvedText::SetCurrentFrame(int frame) {
  currentFrame_ = frame;
  const float width = std::max(curveBoundingBox ? Get<Rect>()->Size().x : textWidth_, 1.0f);
  constexpr float near = 0.0001f;
  const bool isOver = frame >= warplength();  // at once when it takes no time
  float delay = 0;
  for (const Letter& letter : letters_) {
    const float share = letter.middle / width + 0.5f, height = HeightAt(share);
    const float turn = std::atan2(HeightAt(share + near) - height, near * width) * 180 / std::numbers::pi_v<float>;
    letter.label->Area().SetPosition({letter.middle, baseline_ + height});
    Transform& place = letter.label->Place();
    place.SetLocalRotation(Rotation::Euler(0, 0, turn));
    const float played = (static_cast<float>(frame) - std::nearbyint(delay / Clock::StepTime)) /
                         std::max(Steps(animDurationInSeconds), 1.0f);
    place.SetScale(frame < 0 ? 1 : animationCurve.At(isOver ? std::max(played, 1.0f) : played));
    delay += offsetDelayInSeconds;
  }
}

}  // namespace game
