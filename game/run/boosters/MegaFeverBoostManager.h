#pragma once
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"
#include "game/run/flow/SurvivesLevelChange.h"

namespace game {
class BoosterFlash;
class MegaFeverBoosterButtonUI;
enum class GamePhase;

// The booster that lets the ball dive through rings while the player holds a button, until its gauge is empty.
class MegaFeverBoostManager : public SingletonMB<MegaFeverBoostManager>, public SurvivesLevelChange {
 public:
  Ref<BoosterFlash> fx;
  Ref<MegaFeverBoosterButtonUI> boosterButtonUI;

  void UseBooster();
  void Hide();  // hides the button until the next booster
  void SuspendForLevelTransition() override { Hide(); }

 private:
  void OnCreated() override;
  void OnPhaseChanged(GamePhase previous, GamePhase phase);

  float leftAtFailure_ = 0;  // what was left in the gauge at the last failure
};

}  // namespace game
