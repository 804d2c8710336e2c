#pragma once
#include "game/Game.h"
#include "game/meta/rewards/leagues/LeaderboardClimb.h"

namespace engine {
class Drawing;
}

namespace game {

// A rival's row. Its ground has the colours of the league.
class LeaderboardListItemView : public Component {
 public:
  Ref<Label> rankText, playerText, scoreText;
  Ref<Picture> flagImage, pictureImage;
  Ref<Drawing> backgroundImage;
  const League* league = nullptr;

  void UpdateView(const LeaderboardListItemModel& model, const League& inLeague);
  void ShowRank(int rank);
  void ShowScore(double score);
};

}  // namespace game
