/*
 * Shows the panel after a won level, perhaps with one extra button drawn at random, and then lets
 * the game go on. Show prepares the buttons and hands over to ShowContinueButton, which chooses
 * between a timed wait, going on at once and waiting for a press. These paths meet in Continue,
 * which stops a pending wait and restarts the game.
 */
#include "spare/home/WinPanelView.h"

#include <algorithm>

#include "base/Random.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/tween/Tween.h"
#include "game/common/config/FeatureManager.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/parts/widgets/Parts.h"
#include "game/run/flow/GameManager.h"

namespace game {

// Subtracts one chance after another from the draw until the rest fits. With chances of 30 and 20,
// a draw of 45 fails the first, leaves 15 and picks the second, while a draw of 70 leaves 20 after
// both and gives NONE.
EButtonType WinButtonData::GetRandomButtonType() const {
  float value = Random::Shared().Between(0.0f, 100.0f);
  for (const WinButtonChance& chance : winButtonsChance) {
    if (value <= chance.percentage) return chance.buttonType;
    value -= chance.percentage;
  }
  return EButtonType::NONE;
}

void WinPanelView::OnCreated() {
  View::OnCreated();
  ActivateWinButtons(false);
  WhenClicked(continueButton, *this, &WinPanelView::Continue);
}

void WinPanelView::Show() {
  View::Show();
  lastWasExotic = PlayerPrefsKeys::EXOTIC_BOSS_WAS == 1 || PlayerPrefsKeys::EXOTIC_BONUS_WAS == 1;
  // This is a whole-number division: 2 becomes 1 and, the next time, 0, with which
  // ShowContinueButton no longer waits.
  if (Preferences::GetInt(PlayerPrefsKeys::VORTEL_ALREADY_PLAYED_LEVEL) != 0) timerContinueButton /= 2;
  // Hides the extra button of an earlier showing before a new one is drawn.
  ActivateWinButtons(false);
  const EButtonType type = winButtonData.GetRandomButtonType();
  const Ref<GameObject> extra = type == EButtonType::NONE ? nullptr : GetWinButtonByType(type);
  game::Show(extra, true);
  const bool canSkip = FeatureManager::Config().WorldLeaderboard;
  game::Show(skipButton, canSkip);
  // The skip button does the same as the continue button, and loses its earlier subscribers.
  if (canSkip && skipButton && continueButton) skipButton->Clicked = continueButton->Clicked;
  ShowContinueButton();
}

void WinPanelView::ShowContinueButton() {
  wait_.Stop();  // stops the wait of an earlier showing
  game::Show(continueButton, false);
  if (timerContinueButton != 0) {
    CallLater(Seconds(timerContinueButton), &WinPanelView::OnContinueButtonTimerEnd);
  } else if (FeatureManager::Config().WorldLeaderboard) {
    Continue();
  } else {
    if (const Ref<GameManager> game = GameManager::Instance()) game->isFromWorldLeaderboard = false;
    game::Show(continueButton, true);
    game::Show(eventContinueButton, false);
  }
}

// Runs only if there was a timer. With a timer of 2, a boss level therefore waits 2 + 2 seconds.
void WinPanelView::OnContinueButtonTimerEnd() {
  if (!lastWasExotic) return Continue();
  CallLater(RealSeconds(2), &WinPanelView::Continue);
}

void WinPanelView::CallLater(Wait wait, void (WinPanelView::*step)()) {
  // Both stages of the wait are kept in `wait_`, so Continue can stop whichever is pending.
  wait_ = CallAfter(this, wait, [this, step] {
    if (IsAwake()) (this->*step)();  // false if the panel was hidden during the wait
  });
}

void WinPanelView::Continue() {
  wait_.Stop();  // the button was pressed before the time was over
  if (const Ref<GameManager> game = GameManager::Instance()) game->RestartGame();
}

void WinPanelView::Hide() {
  View::Hide();
  game::Show(continueButton, false);
}

void WinPanelView::ShowEventButtons() {
  game::Show(continueButton, false);
  game::Show(eventContinueButton, true);
}

void WinPanelView::ActivateWinButtons(bool active) {
  for (const WinButton& button : winButtons) game::Show(button.object, active);
}

Ref<GameObject> WinPanelView::GetWinButtonByType(EButtonType type) const {
  const auto found = std::ranges::find(winButtons, type, &WinButton::buttonType);
  return found == winButtons.end() ? nullptr : found->object;
}

}  // namespace game
