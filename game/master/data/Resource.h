#pragma once
#include "base/Event.h"
#include "base/Record.h"
#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace game {

// Cash, energy and the like: what the player has, and what he is shown, which runs after it in short steps.
class Resource : public Referable {
 public:
  int amount = 0, visibleAmount = 0;
  Event<int> OnChange;         // the new amount
  Event<int> OnVisibleChange;  // what is shown; never below 0

  explicit Resource(int start = 0) : amount(start), visibleAmount(start) {}
  void Add(int value, bool isAbsolute = false);  // absolute: it becomes the amount

  // Runs what is shown to the amount; or by `changedAmount`, when that is not 0 or `isStart` is set. Rewards that fly
  // to their counter do that one by one.
  void UpdateVisibleAmount(int changedAmount = 0, bool isStart = false);
  void ShowAtOnce(int value);  // and ends the run of the numbers

  static const base::Record& Fields();

 private:
  void Show(int value);
  Playback tweenAmount_;
  int prevTarget_ = 0;
};

}  // namespace game
