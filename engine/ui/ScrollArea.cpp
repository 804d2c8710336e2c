#include "engine/ui/ScrollArea.h"

#include <algorithm>
#include <utility>

#include "engine/platform/Clock.h"
#include "engine/tween/Motion.h"
#include "engine/ui/Mask.h"

namespace engine {
using base::Vec2;

constexpr float slowing = 4;        // per second, after the finger is released
constexpr float springing = 14;     // per second, when returning from beyond an end
constexpr float allButStill = 100;  // units per second; at this speed, the list would glide only 25 units further

Rect& ScrollArea::Content() const {
  if (!content_) {
    if (!Get<Mask>()) Object().Add<Mask>();
    content_ = Area().AddPanel("Content", {});
    const_cast<ScrollArea*>(this)->Move(offset_);
  }
  return *content_;
}

void ScrollArea::SetSideways(bool sideways) {
  sideways_ = sideways;
  Move(offset_);
}
void ScrollArea::SetLength(float length) {
  length_ = length;
  SetOffset(offset_);
}

float ScrollArea::Window() const { return sideways_ ? Area().Size().x : Area().Size().y; }
float ScrollArea::Farthest() const { return std::max(length_ - Window(), 0.0f); }
void ScrollArea::SetOffset(float offset) { Move(std::clamp(offset, 0.0f, Farthest())); }

void ScrollArea::Move(float offset) {
  const bool moved = std::exchange(offset_, offset) != offset;
  if (sideways_) {
    Content().SetLayout({{0, 0}, {0, 1}, {0, 0.5f}, {-offset, 0}, {length_, 0}});
  } else {
    Content().SetLayout({{0, 1}, {1, 1}, {0.5f, 1}, {0, offset}, {0, length_}});
  }
  ShowMoved();
  if (moved) Scrolled.Raise(offset);
}

Tween ScrollArea::OffsetTo(float offset, float seconds) {
  return TweenTo(*this, &ScrollArea::Offset, &ScrollArea::SetOffset, std::clamp(offset, 0.0f, Farthest()), seconds);
}

bool ScrollArea::IsGliding() const { return !held_ && std::abs(speed_) >= allButStill; }

bool ScrollArea::TakesDrag(Vec2 moved) const {
  return interactable_ && (sideways_ ? std::abs(moved.x) >= std::abs(moved.y) : std::abs(moved.y) >= std::abs(moved.x));
}

void ScrollArea::OnPress(Vec2) {
  held_ = true;
  speed_ = pulled_ = 0;
  StopTweens(this);
}

void ScrollArea::OnDrag(Vec2, Vec2 moved) {
  if (!interactable_) return;
  const float along = sideways_ ? -moved.x : moved.y;
  pulled_ += along;
  const bool isBeyond = offset_ < 0 || offset_ > Farthest();
  Move(offset_ + along * (isBeyond ? 0.4f : 1.0f));
}

void ScrollArea::OnRelease(Vec2, bool) { held_ = false; }

void ScrollArea::OnFrame() {
  if (std::exchange(window_, Window()) != Window()) SetOffset(offset_);
  const float seconds = Clock::RealFrameTime();
  if (held_) {  // approaches the finger's speed by half in each sixtieth of a second, even if the finger rests
    if (seconds > 0) speed_ += (std::exchange(pulled_, 0) / seconds - speed_) * (1 - std::exp2(-seconds * 60));
    return;
  }
  const float nearest = std::clamp(offset_, 0.0f, Farthest());
  if (offset_ != nearest) {
    speed_ = 0;
    const float rest = (offset_ - nearest) * std::exp(-springing * seconds);
    Move(std::abs(rest) < 0.5f ? nearest : nearest + rest);
  } else if (speed_ != 0) {
    speed_ *= std::exp(-slowing * seconds);
    if (std::abs(speed_) < 10) speed_ = 0;
    Move(offset_ + speed_ * seconds);
  }
}

}  // namespace engine
