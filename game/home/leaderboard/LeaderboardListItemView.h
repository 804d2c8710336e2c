#pragma once
#include "game/common/Game.h"
#include "game/home/leaderboard/LeaderboardClimb.h"

namespace engine {
class Drawing;
}

namespace game {

// A row of the leaderboard, for a rival or the player. The configuration decides whether it shows a picture.
class LeaderboardListItemView : public Component {
 public:
  // ---- set in the scene ----
  Ref<Label> rankText, playerText, scoreText;
  Ref<GameObject> pictureGroup;  // picture with flag
  Ref<Picture> pictureImage, pictureFlagImage;
  Ref<Picture> flagImage;        // used without a picture
  Ref<Drawing> backgroundImage;  // uses the colours of Shown()

  void UpdateView(const LeaderboardListItemModel& model, bool isPlayer = false);
  const LeaderboardListItemModel& Shown() const { return shown_; }
  void SetColor(const LeaderboardListItemModel& model, float duration);  // fades to the highlight colour of `model`
  virtual void CompleteTweens();
  void ShowRank(int rank);
  void ShowScore(double score);
  // Returns the score as a text, which is abbreviated if KWZLeagueConfig::AbbreviateNumbers is true.
  static std::string InDigits(double score);

 private:
  LeaderboardListItemModel shown_;
};

}  // namespace game
