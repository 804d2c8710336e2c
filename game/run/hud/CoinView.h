#pragma once
#include "game/common/helpers/View.h"

namespace game {
enum class GamePhase;

// Shows the player's coins. Hidden during a run until the player gets coins.
class CoinView : public View<CoinView> {
 public:
  Ref<Label> currencyText;

  // Shows this number of coins, with a small jump if `scaleFeedback` is true. SetDisplayedCurrency also activates the
  // object. SetDisplayedText only changes the text, for callers that animate the count themselves.
  void SetCurrency(int value, bool scaleFeedback = true);
  void SetDisplayedCurrency(int value, bool scaleFeedback = true);
  void SetDisplayedText(int value);
  // Shows the balance without this number of coins, which still fly to the view. Call again when some have landed.
  void SetOnTheWay(int coins);

  // ---- for callers outside this game ----
  void UpdateCurrency();  // shows the player's balance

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
