#pragma once
#include "base/Log.h"
#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {

// Hits that the ball survives within a level.
class LifeSystemManager : public SingletonMB<LifeSystemManager> {
 public:
  int lives = 0;

  bool IsEnabled() const { return false; }  // for the current level
  bool HasLife() const { return lives > 1; }
  int GetLives() const { return lives; }
  void UseLife(bool) { NotBuilt("lives within a level"); }
  void ResetForNewLevel() {}
};

}  // namespace game
