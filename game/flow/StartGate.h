#pragma once
#include "game/Game.h"

namespace game {

// Stands in the first scene in place of the game while the player's files cannot be used, and starts the game as soon
// as they can (see engine::PlayerFolder). Nothing that reads preferences or the save may wake beside it.
class StartGate : public Component {
 public:
  // Placed by the author and hidden at first: what tells the player why the game does not begin.
  Ref<GameObject> unreadable, inUse;

  static bool IsClosed();                           // the files cannot be used now
  static bool HasGivenUp() { return hasGivenUp_; }  // another copy of the game goes on: this program should end

 private:
  void OnStart() override;
  Routine Wait();

  inline static bool hasGivenUp_ = false;
};

}  // namespace game
