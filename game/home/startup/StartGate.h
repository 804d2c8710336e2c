#pragma once
#include "game/common/Game.h"

namespace game {

// Waits while the player's files cannot be used (see engine::PlayerFolder), and then loads its scene again. Place it in
// the first scene only while IsClosed, and nothing beside it that reads preferences or the save.
class StartGate : public Component {
 public:
  // Messages that tell the player why the game does not begin. Place them inactive in the scene.
  Ref<GameObject> unreadable, inUse;

  static bool IsClosed();                           // true while the files cannot be used
  static bool HasGivenUp() { return hasGivenUp_; }  // another copy of the game uses the files: this program should end

 private:
  void OnStart() override;
  Routine Wait();

  inline static bool hasGivenUp_ = false;
};

}  // namespace game
