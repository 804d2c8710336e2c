#pragma once
#include <string>

#include "game/Game.h"
#include "game/master/panels/MasterLayout.h"

namespace game {
class ObjectActivator;
class ScreenNotifier;

// Shows what the next round multiplies: "X3".
class BetButton : public Component {
 public:
  Ref<Label> textCurrentBet;
  void SetBetAmount(int multiplier);
};

// The energy, its maximum and the time to the next.
class PlayButton : public Component {
 public:
  Ref<Label> textCurrentEnergy, textMaxEnergy, textTime;
  Ref<Slider> slider;  // these two may be missing

  void OnEnergyChange(int energy);  // writes it
  void OnTimeChange();

 private:
  void OnEnabled() override;
  void OnDisabled() override;
};

// Play, base, shop and bet, below all screens of the second mode.
class BottomBar : public Component {
 public:
  using Layout = MasterLayout;

  // ---- placed by the author; all but the notice have an ObjectActivator ----
  Ref<ObjectActivator> bar, btnPlay, btnBase, btnShop;
  Ref<BetButton> btnBet;
  Ref<ScreenNotifier> screenNotifier;
  Ref<Label> textBetMultiplier;  // for SetMultiplierText; may be missing

  bool IsBetButtonEnables = false;
  void SetLayout(const std::string& key);  // "lobby", "ingame" and so on; others change nothing
  void SetLayout(Layout layout);
  void OnBtnPlay();
  void OnBtnBet();  // the next multiplier
  void OnBetMultiplierChange();
  void SetBetMultiplierEnabled(bool enabled) { IsBetButtonEnables = enabled; }
  void SetMultiplierText(const std::string& text);

 private:
  void OnStart() override;
  void OnEnabled() override;
  void OnDisabled() override;
  Routine TeachBet();
  void OnEnergyChange(int) { OnBetMultiplierChange(); }  // more of it allows higher bets
  bool isPlayActive_ = true;
  std::string screen_ = "lobby";
};

}  // namespace game
