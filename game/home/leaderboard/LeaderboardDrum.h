#pragma once
#include <functional>
#include <vector>

#include "engine/ui/Rect.h"
#include "game/home/leaderboard/LeaderboardListItemView.h"

namespace game {

// The rivals' rows, which roll past the player's row as on a drum. A row that leaves at one end returns at the other
// with another rival.
class LeaderboardDrum : public Element {
 public:
  std::vector<Ref<LeaderboardListItemView>> items;  // enough for the tallest screen
  // The player's row, a child of the drum like `items`. The drum keeps this row in the middle, but moves it up near the
  // first place.
  Ref<Rect> playerItem;

  void SetClimb(const LeaderboardClimb& shown);  // `shown` is not copied, and must live until the next call
  void ShowPlace(float row);                     // number of places that the player has climbed; may be fractional

 private:
  void Arranges(Vec2 size) override;
  LeaderboardListItemModel RivalIn(int row) const;
  void Arrange(std::size_t item, float middle, float reach);

  const LeaderboardClimb* climb_ = nullptr;
  std::vector<int> rows_;  // shown by the items
  float place_ = 0;
};

}  // namespace game
