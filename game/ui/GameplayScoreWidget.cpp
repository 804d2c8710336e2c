#include "game/ui/GameplayScoreWidget.h"

#include "engine/ui/Label.h"
#include "game/config/Config.h"
#include "game/config/ServiceConfigs.h"
#include "game/presentation/ScoreStreak.h"
#include "game/tower/PlayerScoreSystem.h"
#include "game/ui/AbbrevationUtility.h"

namespace game {

void GameplayScoreWidget::OnEnabled() {
  PlayerScoreSystem::ScoreChanged.Add(this, &GameplayScoreWidget::OnScoreChanged);
  ScoreStreak::DisplayChanged.Add(this, &GameplayScoreWidget::Refresh);
  Refresh();
}
void GameplayScoreWidget::OnDisabled() {
  PlayerScoreSystem::ScoreChanged.Remove(this, &GameplayScoreWidget::OnScoreChanged);
  ScoreStreak::DisplayChanged.Remove(this, &GameplayScoreWidget::Refresh);
}
void GameplayScoreWidget::Refresh() { SetCurrentScore(PlayerScoreSystem::Total() - ScoreStreak::Unshown); }

void GameplayScoreWidget::SetCurrentScore(std::int64_t score) {
  const bool abbreviates = Config<VTL_NumberAbbreviationConfig>().abbreviateScore;
  if (!_currentScoreLabel || (displayedScore == score && displayedAbbreviation == abbreviates)) return;
  displayedScore = score;
  displayedAbbreviation = abbreviates;
  _currentScoreLabel->SetText(AbbrevationUtility::AbbreviateScore(static_cast<double>(score)));
}

}  // namespace game
