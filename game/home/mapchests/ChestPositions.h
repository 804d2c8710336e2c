#pragma once

namespace game {

// Tells which levels of the map have a chest beside them. Level indices count from 0.
class ChestPositions {
 public:
  // `chestSpacing`: SagaMapView::levelCountBetweenChest. With 5, the levels 5, 10, 15 and so on have a chest.
  static bool IsChestPosition(int levelIndex, int chestSpacing);
  // Tells whether the chest is visible now: the player has met chests, the chest stands at most `aheadRange` levels
  // ahead of the player, and is not far behind. `unlocked`: the player has reached the level.
  static bool ShouldShowChest(int levelIndex, bool unlocked, bool isChestPosition, int chestSpacing, int aheadRange);
};

}  // namespace game
