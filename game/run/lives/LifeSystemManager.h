#pragma once
#include "base/Event.h"
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"

namespace game {

// Counts the lives that are left in a level. Each hit on a deadly piece costs one, unless a shield, a fever or a combo
// protects the ball; the hit that costs the last one ends the run. Only some kinds of levels have lives.
class LifeSystemManager : public SingletonMB<LifeSystemManager> {
 public:
  inline static Event<int> OnLifeUsed;    // with the number of lives left
  inline static Event<> OnLifeGivenBack;  // raised by a revive

  bool IsEnabled() const;                      // true if the current level has lives
  bool HasLife() const { return lives_ > 1; }  // true if the ball survives the next hit; only valid if IsEnabled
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
