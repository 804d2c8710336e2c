#include "game/home/leaderboard/LeaderboardPlayerListItemView.h"

#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Label.h"

namespace game {

void LeaderboardPlayerListItemView::CompleteTweens() {
  LeaderboardListItemView::CompleteTweens();
  FinishTweens(this);
}

void LeaderboardPlayerListItemView::RankUp(const LeaderboardClimb& climb, double share) {
  const int won = RoundToInt(share * climb.Places());
  ShowRank(climb.startPosition - won);
  ShowScore(static_cast<double>(climb.totalScore) - (1 - share) * static_cast<double>(climb.score));
  if (!places) return;
  places->SetActive(won > 0);
  placesText->SetText(Format("{}", won));
}

}  // namespace game
