#include "game/run/hud/CoinView.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/config/SkinConfigs.h"
#include "game/parts/texts/AbbrevationUtility.h"
#include "game/run/ball/PlayerRunFlow.h"
#include "game/run/ball/mc.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/lettersandwords/LetterCollectionController.h"
#include "game/save/CurrencyManager.h"

namespace game {

// Returns the coins of a win that only the win panel shows. The wallet gets these coins as soon as the ball rests.
static int CoinsOfWin() {
  const Ref<mc> ball = mc::Instance();
  return ball ? ball->PlayerRunFlowSystem().CoinsToShow() : 0;
}

// Returns the number to show for a balance. It includes the reward of a word found in this level, which is paid only
// with the win.
int CoinView::Shown(int balance) const {
  return balance + LetterCollectionController::PendingCoins() - onTheWay_ - CoinsOfWin();
}

void CoinView::OnEnabled() { Write(Shown(CurrencyManager::GetCurrency()), true); }
void CoinView::UpdateCurrency() { SetCurrency(Shown(CurrencyManager::GetCurrency())); }
void CoinView::SetOnTheWay(int coins) {
  onTheWay_ = coins;
  SetDisplayedText(Shown(CurrencyManager::GetCurrency()));
}

void CoinView::OnStart() {
  Instance();  // sets the instance now, even while hidden
  CurrencyManager::CurrencyChanged.Add(this, &CoinView::OnCurrencyChanged);
  FSMManager::onGamePhaseChanged.Add(this, &CoinView::OnPhaseChanged);
  const Ref<FSMManager> phases = FSMManager::Instance();
  const GamePhase now = phases ? phases->CurrentPhase : GamePhase::MAIN_MENU;
  OnPhaseChanged(now, now);
}

void CoinView::SetDisplayedText(int value) {
  if (currencyText) currencyText->SetText(AbbrevationUtility::AbbreviateCoins(value));
}

void CoinView::SetCurrency(int value, bool scaleFeedback) {
  if (Object().IsActive()) AppearAtOnce();
  Write(value, scaleFeedback);
}

void CoinView::Write(int value, bool scaleFeedback) {
  SetDisplayedText(value);
  if (!scaleFeedback) return;
  FinishTweens(Place());
  Place().ScaleTo(1.2f, 0.15f).BackAndForth(2).Play(this);
}

void CoinView::SetDisplayedCurrency(int value, bool scaleFeedback) {
  Object().SetActive(true);
  SetCurrency(value, scaleFeedback);
}

void CoinView::OnCurrencyChanged(int value) {
  if (CoinsOfWin() > 0) return SetDisplayedText(Shown(value));
  Write(Shown(value), true);
  if (Config<CurrencyConfig>().CoinsEnabled) AppearAtOnce();
}

void CoinView::Appear() {
  if (!isVisible()) Show();
}
// Shows the coins without a fade, which would still hide the jump.
void CoinView::AppearAtOnce() {
  Appear();
  if (group && group->Alpha() < 1) FinishTransition();
}

void CoinView::OnPhaseChanged(GamePhase, GamePhase phase) {
  if (phase == GamePhase::GAME) return Hide();
  // The wallet now has the coins of the win. The coins of a word found in a lost level are never paid.
  if (phase == GamePhase::SUCCESS || phase == GamePhase::MAIN_MENU)
    SetDisplayedText(Shown(CurrencyManager::GetCurrency()));
  const LevelStartUIConfig& start = Config<LevelStartUIConfig>();
  const bool hasCoins = Config<CurrencyConfig>().CoinsEnabled;
  if (!start.enabled) {
    if (hasCoins) Appear();
  } else if (phase == GamePhase::MAIN_MENU && start.coinWalletEnabled && hasCoins) {
    Appear();
  } else {
    Hide();
  }
}

}  // namespace game
