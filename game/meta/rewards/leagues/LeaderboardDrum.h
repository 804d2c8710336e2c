#pragma once
#include <functional>
#include <vector>

#include "engine/ui/Rect.h"
#include "game/meta/rewards/leagues/LeaderboardListItemView.h"

namespace game {

// The rivals' rows, as if they lay on a drum that rolls past the player's own one. What leaves it at one end comes back
// at the other as somebody else.
class LeaderboardDrum : public Element {
 public:
  std::vector<Ref<LeaderboardListItemView>> items;  // enough for the highest screen
  Ref<Rect> playerItem;                             // on the same parent, in its middle

  void SetClimb(const LeaderboardClimb& shown);
  void ShowPlace(float row);  // the one that the player covers, also between two

 private:
  void Arranges(Vec2 size) override;
  LeaderboardListItemModel RivalIn(int row) const;
  void Arrange(std::size_t item, float middle, float reach);

  const LeaderboardClimb* climb_ = nullptr;
  std::vector<int> rows_;  // that the items show
  float place_ = 0;
};

}  // namespace game
