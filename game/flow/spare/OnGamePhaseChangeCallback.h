#pragma once
#include "base/Event.h"
#include "game/Game.h"

namespace game {
enum class GamePhase;

// Lets a scene answer to the phases of a level. Only changes count.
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
