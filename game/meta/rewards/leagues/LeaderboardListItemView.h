#pragma once
#include "game/Game.h"
#include "game/meta/rewards/leagues/LeaderboardClimb.h"

namespace engine {
class Drawing;
}

namespace game {

// A row of the leaderboard: a rival, or the player. The configuration decides whether it has a face.
class LeaderboardListItemView : public Component {
 public:
  // ---- placed by the author ----
  Ref<Label> rankText, playerText, scoreText;
  Ref<GameObject> pictureGroup;  // with face and flag
  Ref<Picture> pictureImage, pictureFlagImage;
  Ref<Picture> flagImage;        // without a face
  Ref<Drawing> backgroundImage;  // in the colours of Shown()

  void UpdateView(const LeaderboardListItemModel& model, bool isPlayer = false);
  const LeaderboardListItemModel& Shown() const { return shown_; }
  void SetColor(const LeaderboardListItemModel& model, float duration);  // its background becomes that of another place
  virtual void CompleteTweens();
  void ShowRank(int rank);
  void ShowScore(double score);
  static std::string InDigits(double score);  // as leaderboards write it, short unless the configuration says otherwise

 private:
  LeaderboardListItemModel shown_;
};

}  // namespace game
