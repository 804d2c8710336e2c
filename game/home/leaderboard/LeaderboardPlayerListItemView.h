#pragma once
#include "game/home/leaderboard/LeaderboardListItemView.h"

namespace game {

// The player's row, whose numbers run during the climb.
class LeaderboardPlayerListItemView : public LeaderboardListItemView {
 public:
  Ref<GameObject> places;  // number of gained places, shown from the first one on; may be null
  Ref<Label> placesText;

  void CompleteTweens() override;
  void RankUp(const LeaderboardClimb& climb, double share);  // `share`: progress of the climb, 0 to 1
};

}  // namespace game
