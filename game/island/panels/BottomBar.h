#pragma once
#include <string>

#include "game/common/Game.h"
#include "game/island/panels/MasterLayout.h"
#include "game/parts/widgets/HastyTaps.h"

namespace game {
class ObjectActivator;
class ScreenNotifier;

// Shows the bet multiplier, such as "X3": of the running round, or else of the next one.
class BetButton : public Component {
 public:
  Ref<Label> textCurrentBet;
  void SetBetAmount(int multiplier);
};

// Shows the energy, its maximum and the time until the next energy.
class PlayButton : public Component {
 public:
  Ref<Label> textCurrentEnergy, textMaxEnergy, textTime;
  Ref<Slider> slider;  // may be null, like `textTime`

  void OnEnergyChange(int energy);
  void OnTimeChange();

 private:
  void OnEnabled() override;
  void OnDisabled() override;
};

// The bar with play, base, shop and bet, at the lower edge of the screen in the second mode.
class BottomBar : public Component {
 public:
  using Layout = MasterLayout;

  // ---- set in the scene; the object of `btnBet` also needs an ObjectActivator ----
  Ref<ObjectActivator> bar, btnPlay, btnBase, btnShop;
  Ref<BetButton> btnBet;
  Ref<ScreenNotifier> screenNotifier;
  Ref<Label> textBetMultiplier;  // for SetMultiplierText; may be null

  bool IsBetButtonEnables = false;
  void SetLayout(const std::string& key);  // `key`: such as "lobby" or "ingame"; unknown keys change nothing
  void SetLayout(Layout layout);
  void OnBtnPlay();
  void OnBtnBet();  // selects the next multiplier; does nothing during a round
  void OnBetMultiplierChange();

  // ---- for callers outside this game ----
  void SetBetMultiplierEnabled(bool enabled) { IsBetButtonEnables = enabled; }
  void SetMultiplierText(const std::string& text);

 private:
  void OnStart() override;
  void OnEnabled() override;
  void OnDisabled() override;
  Routine TeachBet();
  void OnEnergyChange(int) { OnBetMultiplierChange(); }  // more energy allows higher bets
  bool isPlayActive_ = true;
  std::string screen_ = "lobby";
  HastyTaps taps_;  // on this screen
};

}  // namespace game
