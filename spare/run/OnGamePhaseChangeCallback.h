#pragma once
#include "base/Event.h"
#include "game/common/Game.h"

namespace game {
enum class GamePhase;

// Raises an event when the run enters a phase, so that a scene can react to it. `ToEnd` is the last one: the level is
// over and its screens are closed (GamePhase::END). The phases MAIN_MENU and BONUSEND have no event.
class OnGamePhaseChangeCallback : public Component {
 public:
  Event<> ToGame, ToSuccess, ToFailure, ToEnd;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnGamePhaseChanged(GamePhase previous, GamePhase phase);
};

}  // namespace game
