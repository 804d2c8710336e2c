#pragma once
#include <vector>

#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace game {

// An arrow over a row of chests. It jumps from one chest to the next, and bobs there.
class NewTrophyRoadArrowHop : public Component {
 public:
  Ref<Rect> arrowPivot;
  std::vector<Ref<Rect>> steps;  // siblings of the arrow, with the same anchors
  float stepMovingTime = 1;
  Ease stepXEase = Ease::Linear;
  float stepUpAmplitude = 100;
  Ease stepYEaseIn = Ease::Linear, stepYEaseOut = Ease::Linear;

  void MoveOneStep(int startingStep);         // jumps from this step, 0 to 5, to the next one, and bobs there
  void IldeArrowAnimation(int startingStep);  // only bobs; call when the arrow is over the next step

 private:
  Tween MoveTo(int axis, float to, float seconds) const;
  const Rect* StepAt(int index) const;  // may be null
};

}  // namespace game
