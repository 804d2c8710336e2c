#pragma once
#include "game/meta/rewards/leagues/LeaderboardListItemView.h"

namespace game {

// The player's own row, which counts while he climbs.
class LeaderboardPlayerListItemView : public LeaderboardListItemView {
 public:
  Ref<GameObject> places;  // the places that he has won, if shown; comes with the first one
  Ref<Label> placesText;

  void CompleteTweens() override;
  void RankUp(const LeaderboardClimb& climb, double share);  // share: how far he has come, from 0 to 1
};

}  // namespace game
