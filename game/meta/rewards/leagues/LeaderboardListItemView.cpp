#include "game/meta/rewards/leagues/LeaderboardListItemView.h"

#include "base/Text.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/meta/rewards/leagues/League.h"
#include "game/texts/AbbrevationUtility.h"

namespace game {

void LeaderboardListItemView::UpdateView(const LeaderboardListItemModel& model, const League& inLeague) {
  ShowRank(model.Rank);
  ShowScore(static_cast<double>(model.Score));
  playerText->SetText(model.Profile.Name);
  pictureImage->SetSprite(model.Profile.Picture);
  flagImage->SetSprite(model.Profile.Flag());
  if (std::exchange(league, &inLeague) == league) return;
  const Color dark = Color::Hex(league->secondaryColor);
  if (backgroundImage) {
    scoreText->SetColor(dark);
    backgroundImage->Repaint();
  }
}

void LeaderboardListItemView::ShowRank(int rank) { rankText->SetText(Format("#{}", rank)); }
void LeaderboardListItemView::ShowScore(double score) {
  scoreText->SetText(AbbrevationUtility::AbbreviateScore(std::floor(score)));
}

}  // namespace game
