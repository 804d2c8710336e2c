#pragma once
#include <vector>

#include "game/Game.h"

namespace game {
class Chest;
class ChestRoomAdapter;
struct RewardInfo;

// A key in its slot. A used one leaves its pale outline.
struct KeyVisual {
  Ref<Picture> key;
  bool isKeyEnable = false;
};

// What stands in the chest room: the chests, the keys, and the best prize.
class ChestRoomView : public Component {
 public:
  Ref<ChestRoomAdapter> adapter;
  std::vector<Ref<Chest>> chests;
  std::vector<KeyVisual> keys;
  Ref<GameObject> keyArea;
  Ref<Label> bestReward;
  Ref<Picture> bestRewardImage;
  Ref<GameObject> bestRewardTaken;  // may be missing; shown when the player has opened its chest

  void OnOpen(const RewardInfo& best);
  void FillUpKeys();
  void FillUpKeys(std::size_t count);  // so many; there are no more than slots
  void ShowKeys(bool shown);
  bool IsChestAvailable() const;
  bool IsAKeyAvailable() const;
  void OpenChest(Chest& chest);  // nothing happens without a key
  void DropKeys();               // those that no chest has needed

 private:
  static void Use(KeyVisual& slot);
};

}  // namespace game
