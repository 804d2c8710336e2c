#include "game/ui/UI.h"

#include "engine/scene/GameObject.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Label.h"
#include "game/kits/PlayerPrefsKeys.h"
#include "game/kits/PlayerPrefsLong.h"
#include "game/meta/saga/LifeSystemView.h"
#include "game/meta/saga/SagaMapSoundManager.h"
#include "game/presentation/BonusEndUI.h"
#include "game/ui/AbbrevationUtility.h"
#include "game/ui/GamePopupRequests.h"
#include "game/ui/GameplayHudController.h"
#include "game/ui/LocalizationManager.h"
#include "game/ui/SoundController.h"

namespace game {
constexpr float blockingSeconds = 0.3f;

void UI::OnCreated() {
  CallAfter(this, Seconds(blockingSeconds), [this] { TryCloseBlockingOverlay(); });
}

void UI::OnStart() {
  SoundController::ApplyVolume();
  ShowBest();
}

void UI::ShowBest() {
  const std::int64_t best = PlayerPrefsLong::Get(PlayerPrefsKeys::VORTEL_BEST_SCORE, 0);
  const std::string text = AbbrevationUtility::AbbreviateScore(static_cast<double>(best));
  if (m_BestText) m_BestText->SetText(best > 0 ? LocalizationManager::GetString("BEST", text) : "");
}

Ref<GameplayHudController> UI::Hud() {
  if (!hud) hud = Get<GameplayHudController>();
  return hud;
}

void UI::HideTopBar() {
  if (topBar) topBar->SetActive(false);
}
void UI::TryCloseBlockingOverlay() {
  if (blockingOverlay) blockingOverlay->SetActive(false);
}

void UI::SettingsClicked() {
  SagaMapSoundManager::Play(SagaMapSoundEffectType::Select);
  GamePopupRequests::Show(GamePopupRequests::Settings);
}

void UI::SuspendForLevelTransition() {
  if (Hud()) hud->SuspendForLevelTransition();
  if (const Ref<BonusEndUI> offer = BonusEndUI::Instance()) offer->SuspendForLevelTransition();
  if (const Ref<LifeSystemView> lives = Object().FindBelow<LifeSystemView>()) lives->SuspendForLevelTransition();
  StopTweens(this);
}

void UI::ResetForNewLevel() {
  SuspendForLevelTransition();
  if (const Ref<BonusEndUI> offer = BonusEndUI::Instance()) offer->ResetForNewLevel();
  TryCloseBlockingOverlay();
  if (topBar) topBar->SetActive(true);
  ShowBest();
  if (Hud()) hud->ResetForNewLevel();
}

}  // namespace game
