#pragma once
#include "base/Event.h"
#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {

// Counts the hits that the ball survives within a level, in the kinds of levels that have lives.
class LifeSystemManager : public SingletonMB<LifeSystemManager> {
 public:
  inline static Event<int> OnLifeUsed;    // passes the lives that are left
  inline static Event<> OnLifeGivenBack;  // raised by a revive

  bool IsEnabled() const;                      // for the current level
  bool HasLife() const { return lives_ > 1; }  // the next hit can be survived
  int GetLives() const { return lives_; }
  void UseLife(bool effect);
  void ResetForNewLevel();

 private:
  void OnCreated() override { ResetForNewLevel(); }
  void OnStart() override;
  void GiveLifeBack();

  int lives_ = 3;
  bool enabledForBoss_ = false, enabledForNormal_ = false;
};

}  // namespace game
