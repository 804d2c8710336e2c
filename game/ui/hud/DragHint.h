#pragma once
#include "game/Game.h"
#include "game/flow/GamePhase.h"

namespace game {

// Shows in the first levels how the tower is turned, until the player has done it. A mere tap does not send it away.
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
