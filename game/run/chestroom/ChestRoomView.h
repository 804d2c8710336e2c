#pragma once
#include <vector>

#include "game/common/Game.h"

namespace game {
class Chest;
class ChestRoomAdapter;
struct RewardInfo;

// A key in its slot. A used key leaves a pale outline.
struct KeyVisual {
  Ref<Picture> key;
  bool isKeyEnable = false;
};

// The content of the chest room: chests, keys and the best prize.
class ChestRoomView : public Component {
 public:
  Ref<ChestRoomAdapter> adapter;
  std::vector<Ref<Chest>> chests;
  std::vector<KeyVisual> keys;
  Ref<GameObject> keyArea;
  Ref<Label> bestReward;
  Ref<Picture> bestRewardImage;
  Ref<GameObject> bestRewardTaken;  // shown when the best prize is won; may be null

  void OnOpen(const RewardInfo& best);
  void FillUpKeys();
  void FillUpKeys(std::size_t count);  // limited to the number of slots
  void ShowKeys(bool shown);
  bool IsChestAvailable() const;
  bool IsAKeyAvailable() const;
  void OpenChest(Chest& chest);  // does nothing without a key
};

}  // namespace game
