#pragma once
#include <vector>

#include "base/Turn.h"
#include "game/Game.h"
#include "game/sound/SagaMapSoundEffectType.h"

namespace game {
class Confetti;
class CurrencyFlyFx;
class RaceModeManager;
class PlayerProfileView;

// The result of a race: the podium, or a consolation for those beside it. The player takes the coins, or twice as many
// for a video.
class RaceModePopupEnd : public Component {
 public:
  // ---- placed by the author; the first group only on the podium ----
  std::vector<Ref<Rect>> placeParent;              // the best one first
  std::vector<Ref<PlayerProfileView>> racersView;  // for each rival, or for as many as have a place; they move there
  Ref<PlayerProfileView> playerView;
  Ref<Label> title, placeText;
  SagaMapSoundEffectType winSound = SagaMapSoundEffectType::BigStar;
  Ref<Confetti> winFX;           // comes with it
  float secondsToSeeWinner = 0;  // before both

  Ref<Label> coinText;
  Ref<Confetti> moneyFX;                       // when he gets twice as many
  Ref<Button> multiplyButton, continueButton;  // one that is hidden stays so
  Ref<Label> purse;                            // what it lies in, with an icon, comes when he takes them
  Ref<CurrencyFlyFx> coinFly;                  // none: they do not fly there
  bool alwaysFlies = false;  // the coins also do while the map is the main menu, which has a purse of its own

  void Show(RaceModeManager& of);
  void DoubleRewardClicked();
  void ContinueClicked();

 private:
  void OnCreated() override;
  void OnDisabled() override;
  void ShowPodium();
  void ShowCoins();
  void Collect(bool doubled);
  void Close();

  std::vector<Ref<GameObject>> buttons_;  // that the player can see
  Ref<RaceModeManager> owner_;
  int coinReward_ = 0;
  bool locked_ = true;  // the player has answered, or was not asked
  Turn showing_;
};

}  // namespace game
