#include "game/parts/islanddata/Resource.h"

#include <algorithm>
#include <limits>

namespace game {

RECORD_FIELDS(Resource, amount, visibleAmount)

static int Sum(int a, int b) {
  constexpr std::int64_t low = std::numeric_limits<int>::min(), high = std::numeric_limits<int>::max();
  return static_cast<int>(std::clamp(std::int64_t{a} + b, low, high));
}

void Resource::Add(int value, bool isAbsolute) {
  amount = isAbsolute ? value : Sum(amount, value);
  OnChange.Raise(amount);
}

void Resource::Show(int value) {
  if (value == visibleAmount) return;
  visibleAmount = value;
  OnVisibleChange.Raise(std::max(value, 0));
}

void Resource::ShowAtOnce(int value) {
  tweenAmount_.Stop();
  visibleAmount = value;
  OnVisibleChange.Raise(std::max(value, 0));
}

void Resource::UpdateVisibleAmount(int changedAmount, bool isStart) {
  if (tweenAmount_.IsPlaying()) {
    tweenAmount_.Stop();
    Show(prevTarget_);
  }
  prevTarget_ = changedAmount != 0 || isStart ? Sum(visibleAmount, changedAmount) : amount;
  if (prevTarget_ == visibleAmount) return;
  const auto show = [this](double value) { Show(static_cast<int>(value)); };
  tweenAmount_ = Change(visibleAmount, prevTarget_, 0.2f, show).Play(this);
}

}  // namespace game
