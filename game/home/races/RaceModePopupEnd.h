#pragma once
#include <vector>

#include "base/Turn.h"
#include "game/common/Game.h"
#include "game/parts/sound/SagaMapSoundEffectType.h"

namespace game {
class Confetti;
class CurrencyFlyFx;
class RaceHost;
class PlayerProfileView;

// The result of a race: the podium, or a consolation. The player takes the coins, or twice as many for a video.
class RaceModePopupEnd : public Component {
 public:
  // ---- set in the scene; the fields before `coinText` only for the podium ----
  std::vector<Ref<Rect>> placeParent;              // the first rank first
  std::vector<Ref<PlayerProfileView>> racersView;  // for each rival, or fewer; they move to the podium
  Ref<PlayerProfileView> playerView;
  Ref<Label> title, placeText;
  SagaMapSoundEffectType winSound = SagaMapSoundEffectType::BigStar;
  Ref<Confetti> winFX;           // plays together with `winSound`
  float secondsToSeeWinner = 0;  // delay before `winSound` and `winFX`

  Ref<Label> consolation;  // tells why the player gets a consolation
  Ref<Label> coinText;
  Ref<Confetti> moneyFX;                       // plays when the coins are doubled
  Ref<Button> multiplyButton, continueButton;  // buttons that the scene hides stay hidden
  Ref<Label> purse;            // the coin counter; its parent, which also has the icon, appears when coins fly
  Ref<CurrencyFlyFx> coinFly;  // null: the coins do not fly
  // True: the coins always fly. False: they do not fly if the map is the main menu, which shows the new coins itself.
  bool alwaysFlies = false;

  void Show(RaceHost& of);
  void DoubleRewardClicked();
  void ContinueClicked();

 private:
  void OnCreated() override;
  void OnDisabled() override;
  void ShowPodium();
  void ShowCoins();
  void Collect(bool doubled);
  void Close();

  std::vector<Ref<GameObject>> buttons_;  // the buttons that are visible in the scene
  Ref<RaceHost> owner_;
  int coinReward_ = 0;
  bool locked_ = true;  // answered, or not shown yet
  Turn showing_;
};

}  // namespace game
