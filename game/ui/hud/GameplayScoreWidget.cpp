#include "game/ui/hud/GameplayScoreWidget.h"

#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Label.h"
#include "game/config/ModeConfigs.h"
#include "game/config/ServiceConfigs.h"
#include "game/flow/FSMManager.h"
#include "game/kits/PlayerPrefsKeys.h"
#include "game/kits/PlayerPrefsLong.h"
#include "game/presentation/levelend/ScoreStreak.h"
#include "game/texts/AbbrevationUtility.h"
#include "game/texts/LocalizationManager.h"
#include "game/tower/EndlessGenerator.h"
#include "game/tower/ball/PlayerScoreSystem.h"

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
void GameplayScoreWidget::Refresh() { SetCurrentScore(PlayerScoreSystem::Total() - ScoreStreak::Unshown); }

void GameplayScoreWidget::SetCurrentScore(std::int64_t score) {
  const bool abbreviates = Config<VTL_NumberAbbreviationConfig>().abbreviateScore;
  if (!_currentScoreLabel || (displayedScore == score && displayedAbbreviation == abbreviates)) return;
  displayedScore = score;
  displayedAbbreviation = abbreviates;
  _currentScoreLabel->SetText(AbbrevationUtility::AbbreviateScore(static_cast<double>(score)));
}

// ---- the best score ----

void GameplayScoreWidget::ShowForPhase(GamePhase phase) {
  const bool showsBest =
      _topScoreLabel && phase == GamePhase::MAIN_MENU && Config<VTL_SimplerUIConfig_Extensions>().ShowHighScore;
  if (_topScoreLabel) _topScoreLabel->Object().SetActive(showsBest);
  if (_currentScoreLabel) _currentScoreLabel->Object().SetActive(!showsBest);
}

void GameplayScoreWidget::SetTopScore(std::int64_t score) {
  if (!_topScoreLabel) return;
  const std::string text = AbbrevationUtility::AbbreviateScore(static_cast<double>(score));
  const bool endless = Config<EndlessModeConfig>().IsEnabled;
  const std::string title = LocalizationManager::GetString("HIGH_SCORE") + ":\n";
  _topScoreLabel->SetText((endless ? "<sprite name=\"icons/crown\"> " : title) + text);
}

void GameplayScoreWidget::HideTopScore() {
  if (_topScoreLabel) _topScoreLabel->Object().SetActive(false);
}

void GameplayScoreWidget::RefreshBest() {
  SetTopScore(PlayerPrefsLong::Get(PlayerPrefsKeys::VORTEL_BEST_SCORE, 0));
  const Ref<EndlessGenerator> endless = EndlessGenerator::Instance();
  if (!_endlessLevelScoreLabel) return;
  const bool counts = endless && EndlessGenerator::IsSelected() && endless->level > 1;
  _endlessLevelScoreLabel->Object().SetActive(counts);
  if (counts) _endlessLevelScoreLabel->SetText(Format("x{}", endless->level));
}

void GameplayScoreWidget::ResetForNewLevel() {
  displayedScore.reset();
  ShowForPhase(GamePhase::MAIN_MENU);
  RefreshBest();
  Refresh();
}

}  // namespace game
