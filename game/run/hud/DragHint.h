#pragma once
#include "game/common/Game.h"
#include "game/run/flow/GamePhase.h"

namespace game {

// Shows how to turn the tower at the start of each of the first levels, until the player has dragged. A mere tap does
// not hide the hint.
class DragHint : public Component {
 public:
  static constexpr int LastLevel = 3;
  Ref<Group> group;

 private:
  void OnCreated() override;
  void OnFrame() override;
  void OnPhaseChanged(GamePhase, GamePhase phase);
  float dragged_ = 0;  // in screen widths
};

}  // namespace game
