#pragma once
#include "game/kits/View.h"

namespace game {
enum class GamePhase;

// The player's coins, wherever they are shown. Away during a run until he gets some.
class CoinView : public View<CoinView> {
 public:
  Ref<Label> currencyText;

  void SetCurrency(int value, bool scaleFeedback = true);           // with a small jump; seen unless it is switched off
  void SetDisplayedCurrency(int value, bool scaleFeedback = true);  // the same, and switches it on
  void SetDisplayedText(int value);                                 // for those who count it up themselves
  void UpdateCurrency();                                            // to what the player has
  void SetOnTheWay(int coins);  // of what the player has: they still fly here, and are shown when they land

 private:
  void OnEnabled() override;
  void OnStart() override;
  void OnPhaseChanged(GamePhase previous, GamePhase phase);
  void OnCurrencyChanged(int value);
  void Appear();
  void AppearAtOnce();
  void Write(int value, bool scaleFeedback);
  int Shown(int balance) const;

  int onTheWay_ = 0;
};

}  // namespace game
