#include "game/ui/shell/spare/WinPanelView.h"

#include <algorithm>

#include "base/Random.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Button.h"
#include "game/config/FeatureManager.h"
#include "game/flow/GameManager.h"
#include "game/kits/PlayerPrefsKeys.h"

namespace game {

EButtonType WinButtonData::GetRandomButtonType() const {
  float value = Random::Shared().Between(0.0f, 100.0f);
  for (const WinButtonChance& chance : m_WinButtonsChance) {
    if (value <= chance.m_Percentage) return chance.m_ButtonType;
    value -= chance.m_Percentage;
  }
  return EButtonType::NONE;
}

void WinPanelView::OnCreated() {
  View::OnCreated();
  ActivateWinButtons(false);
  for (const Ref<Button>& button : {m_ContinueButton, m_SkipButton}) button->Clicked.Add(this, &WinPanelView::Continue);
}
void WinPanelView::OnDisabled() { StopTweens(this); }

void WinPanelView::Show() {
  View::Show();
  lastWasExotic = PlayerPrefsKeys::EXOTIC_BOSS_WAS == 1 || PlayerPrefsKeys::EXOTIC_BONUS_WAS == 1;
  if (Preferences::GetInt(PlayerPrefsKeys::VORTEL_ALREADY_PLAYED_LEVEL) != 0) m_TimerContinueButton /= 2;
  ActivateWinButtons(false);
  if (const Ref<GameObject> extra = GetWinButtonByType(m_WinButtonData.GetRandomButtonType())) extra->SetActive(true);
  m_SkipButton->Object().SetActive(FeatureManager::Config().WorldLeaderboard);
  ShowContinueButton();
}

void WinPanelView::ShowContinueButton() {
  m_ContinueButton->Object().SetActive(false);
  if (m_TimerContinueButton != 0) {
    CallAfter(this, Seconds(m_TimerContinueButton), [this] { OnContinueButtonTimerEnd(); });
  } else if (FeatureManager::Config().WorldLeaderboard) {
    Continue();
  } else {
    if (const Ref<GameManager> game = GameManager::Instance()) game->isFromWorldLeaderboard = false;
    m_ContinueButton->Object().SetActive(true);
    if (m_EventContinueButton) m_EventContinueButton->SetActive(false);
  }
}

void WinPanelView::OnContinueButtonTimerEnd() {
  if (!lastWasExotic) return Continue();
  CallAfter(this, RealSeconds(2), [this] { Continue(); });
}

void WinPanelView::Continue() {
  if (const Ref<GameManager> game = GameManager::Instance()) game->RestartGame();
}

void WinPanelView::Hide() {
  View::Hide();
  m_ContinueButton->Object().SetActive(false);
}

void WinPanelView::ShowEventButtons() {
  m_ContinueButton->Object().SetActive(false);
  if (m_EventContinueButton) m_EventContinueButton->SetActive(true);
}

void WinPanelView::ActivateWinButtons(bool active) {
  for (const WinButton& button : m_WinButtons) {
    if (button.object) button.object->SetActive(active);
  }
}

Ref<GameObject> WinPanelView::GetWinButtonByType(EButtonType type) const {
  const auto found = std::ranges::find(m_WinButtons, type, &WinButton::m_ButtonType);
  return found == m_WinButtons.end() || type == EButtonType::NONE ? nullptr : found->object;
}

}  // namespace game
