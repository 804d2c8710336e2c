#include "game/run/hud/GameplayScoreWidget.h"

#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Label.h"
#include "game/common/config/ModeConfigs.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/common/helpers/PlayerPrefsLong.h"
#include "game/parts/texts/AbbrevationUtility.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/run/ball/PlayerScoreSystem.h"
#include "game/run/finish/ScoreStreak.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/tower/EndlessGenerator.h"

namespace game {

void GameplayScoreWidget::OnEnabled() {
  PlayerScoreSystem::ScoreChanged.Add(this, &GameplayScoreWidget::OnScoreChanged);
  ScoreStreak::DisplayChanged.Add(this, &GameplayScoreWidget::Refresh);
  EndlessGenerator::OnStateChanged.Add(this, &GameplayScoreWidget::RefreshBest);
  EndlessGenerator::OnEndlessLevelIncrease.Add(this, &GameplayScoreWidget::RefreshBest);
  FSMManager::onGamePhaseChanged.Add(this, &GameplayScoreWidget::OnPhaseChanged);
  const Ref<FSMManager> phases = FSMManager::Instance();
  ShowForPhase(phases ? phases->CurrentPhase : GamePhase::MAIN_MENU);
  RefreshBest();
  Refresh();
}
void GameplayScoreWidget::OnDisabled() {
  PlayerScoreSystem::ScoreChanged.Remove(this, &GameplayScoreWidget::OnScoreChanged);
  ScoreStreak::DisplayChanged.Remove(this, &GameplayScoreWidget::Refresh);
  EndlessGenerator::OnStateChanged.Remove(this, &GameplayScoreWidget::RefreshBest);
  EndlessGenerator::OnEndlessLevelIncrease.Remove(this, &GameplayScoreWidget::RefreshBest);
  FSMManager::onGamePhaseChanged.Remove(this, &GameplayScoreWidget::OnPhaseChanged);
}
void GameplayScoreWidget::OnFrame() {
  if (Config<VTL_NumberAbbreviationConfig>().abbreviateScore != displayedAbbreviation_) Refresh();
}
void GameplayScoreWidget::Refresh() { SetCurrentScore(PlayerScoreSystem::Total() - ScoreStreak::Unshown); }

void GameplayScoreWidget::SetCurrentScore(std::int64_t score) {
  const bool abbreviates = Config<VTL_NumberAbbreviationConfig>().abbreviateScore;
  if (!currentScoreLabel || (displayedScore_ == score && displayedAbbreviation_ == abbreviates)) return;
  displayedScore_ = score;
  displayedAbbreviation_ = abbreviates;
  currentScoreLabel->SetText(AbbrevationUtility::AbbreviateScore(static_cast<double>(score)));
}

// ---- the best score ----

void GameplayScoreWidget::ShowForPhase(GamePhase phase) {
  const bool showsBest =
      topScoreLabel && phase == GamePhase::MAIN_MENU && Config<VTL_SimplerUIConfig_Extensions>().ShowHighScore;
  if (topScoreLabel) topScoreLabel->Object().SetActive(showsBest);
  if (currentScoreLabel) currentScoreLabel->Object().SetActive(!showsBest);
}

void GameplayScoreWidget::SetTopScore(std::int64_t score) {
  if (!topScoreLabel) return;
  const std::string text = AbbrevationUtility::AbbreviateScore(static_cast<double>(score));
  const bool endless = Config<EndlessModeConfig>().IsEnabled;
  const std::string title = Format("<color=#FFFFFF>{} :\n</color>", LocalizationManager::GetString("HIGH_SCORE"));
  topScoreLabel->SetText((endless ? "<sprite name=\"icons/crown\"> " : title) + text);
}

void GameplayScoreWidget::HideTopScore() {
  if (topScoreLabel) topScoreLabel->Object().SetActive(false);
}

// Shows the player's own best score, which is synced between phones. GetGameHighestScore of the analytics belongs to
// this phone and includes all its players.
void GameplayScoreWidget::RefreshBest() {
  SetTopScore(PlayerPrefsLong::Get(PlayerPrefsKeys::VORTEL_BEST_SCORE, 0));
  const Ref<EndlessGenerator> endless = EndlessGenerator::Instance();
  if (!endlessLevelScoreLabel) return;
  const bool counts = endless && EndlessGenerator::IsSelected() && endless->level > 1;
  endlessLevelScoreLabel->Object().SetActive(counts);
  if (counts) endlessLevelScoreLabel->SetText(Format("x{}", endless->level));
}

void GameplayScoreWidget::ResetForNewLevel() {
  displayedScore_.reset();
  ShowForPhase(GamePhase::MAIN_MENU);
  RefreshBest();
  Refresh();
}

}  // namespace game
