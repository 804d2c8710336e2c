/*
 * Puts a LeaderboardListItemModel into the labels and pictures of one row. The last model stays in
 * shown_, both to notice new colours and for the background, which is painted in the colours of
 * Shown().
 */
#include "game/meta/rewards/leagues/LeaderboardListItemView.h"

#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/meta/rewards/leagues/LeaguesManager.h"
#include "game/texts/AbbrevationUtility.h"

namespace game {

void LeaderboardListItemView::UpdateView(const LeaderboardListItemModel& model, bool isPlayer) {
  // Compared before shown_ is overwritten, or a change of colour would never be noticed.
  const bool isRecoloured = model.NameBackgroundColor != shown_.NameBackgroundColor ||
                            model.RankBackgroundColor != shown_.RankBackgroundColor ||
                            model.PictureFrameColor != shown_.PictureFrameColor;
  shown_ = model;
  // Ranks of zero or less lie above the first place, so a rival's row is hidden there; the
  // player's own stays.
  Object().SetActive(model.Rank > 0 || isPlayer);
  ShowRank(model.Rank);
  ShowScore(static_cast<double>(model.Score));
  playerText->SetText(model.Profile.Name);
  const bool hasFace = LeaguesManager::useProfilePicture();
  if (pictureGroup) pictureGroup->SetActive(hasFace);
  if (flagImage) flagImage->Object().SetActive(!hasFace);
  if (pictureImage) pictureImage->SetSprite(model.Profile.Picture);
  for (const Ref<Picture>& flag : {flagImage, pictureFlagImage}) {
    if (flag) flag->SetSprite(model.Profile.Flag());
  }
  if (!isRecoloured || !backgroundImage) return;
  scoreText->SetColor(model.RankBackgroundColor);
  backgroundImage->Repaint();
}

void LeaderboardListItemView::ShowRank(int rank) { rankText->SetText(Format("#{}", rank)); }
void LeaderboardListItemView::ShowScore(double score) {
  // A score with a fraction is rounded down before it is shortened: 99.9 goes on as 99.
  scoreText->SetText(AbbrevationUtility::AbbreviateScore(std::floor(score)));
}

}  // namespace game
