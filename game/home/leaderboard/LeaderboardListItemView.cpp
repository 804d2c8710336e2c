#include "game/home/leaderboard/LeaderboardListItemView.h"

#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/config/LeagueConfigs.h"
#include "game/home/leagues/LeaguesManager.h"
#include "game/parts/namesandphotos/PlayerProfileView.h"
#include "game/parts/texts/AbbrevationUtility.h"

namespace game {

void LeaderboardListItemView::UpdateView(const LeaderboardListItemModel& model, bool isPlayer) {
  const bool isRecoloured = model.NameBackgroundColor != shown_.NameBackgroundColor ||
                            model.RankBackgroundColor != shown_.RankBackgroundColor ||
                            model.BackgroundColor != shown_.BackgroundColor ||
                            model.PictureFrameColor != shown_.PictureFrameColor;
  shown_ = model;
  Object().SetActive(model.Rank > 0 || isPlayer);
  ShowRank(model.Rank);
  ShowScore(static_cast<double>(model.Score));
  PlayerProfileView::ShowName(*playerText, model.Profile.Name);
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

void LeaderboardListItemView::SetColor(const LeaderboardListItemModel& model, float duration) {
  if (!backgroundImage) return;
  const auto show = [this, from = shown_, to = model](double share) {
    const auto part = static_cast<float>(share);
    shown_.NameBackgroundColor = Mix(from.NameBackgroundColor, to.NameBackgroundColor, part);
    shown_.BackgroundColor = Mix(from.BackgroundColor, to.BackgroundHighlightColor, part);
    backgroundImage->Repaint();
  };
  Change(0, 1, duration, show).Play(backgroundImage);
}
void LeaderboardListItemView::CompleteTweens() {
  if (backgroundImage) FinishTweens(backgroundImage);
}

void LeaderboardListItemView::ShowRank(int rank) { rankText->SetText(Format("#{}", rank)); }
void LeaderboardListItemView::ShowScore(double score) { scoreText->SetText(InDigits(score)); }
std::string LeaderboardListItemView::InDigits(double score) {
  score = std::floor(score);
  const bool isShort = Config<KWZLeagueConfig>().AbbreviateNumbers;
  return isShort ? AbbrevationUtility::AbbreviateScore(score) : AbbrevationUtility::AbbreviateNumber(score, false, 0);
}

}  // namespace game
