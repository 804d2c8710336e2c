#pragma once
#include "base/Event.h"
#include "base/Record.h"
#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace game {

// An amount of cash, energy and so on, and the amount that is displayed. Add changes only the first. The caller then
// animates the displayed amount with UpdateVisibleAmount, such as when flying coins have reached the counter.
class Resource : public Referable {
 public:
  int amount = 0, visibleAmount = 0;
  Event<int> OnChange;         // the new amount
  Event<int> OnVisibleChange;  // the displayed amount; never below 0

  explicit Resource(int start = 0) : amount(start), visibleAmount(start) {}
  void Add(int value, bool isAbsolute = false);  // `isAbsolute`: replaces the amount

  // Without arguments, animates the displayed amount to the real one. Otherwise only adds `changedAmount` to the
  // displayed amount, in an animation. With `isStart`, a `changedAmount` of 0 leaves the displayed amount as it is.
  void UpdateVisibleAmount(int changedAmount = 0, bool isStart = false);
  void ShowAtOnce(int value);  // also stops the animation

  static const base::Record& Fields();

 private:
  void Show(int value);
  Playback tweenAmount_;
  int prevTarget_ = 0;
};

}  // namespace game
