#pragma once
#include <string>

#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace game {
class ChestRoomView;
struct RewardInfo;

// A chest in the chest room.
class Chest : public Component {
 public:
  bool isOpen = false;
  Ref<Button> button;
  Ref<GameObject> closedTile, openTile;  // what the chest stands on
  Ref<Picture> closedChest, openChest;
  Ref<Label> amount;
  std::string amountFormat = "{0}";
  Ref<Picture> thing;         // for a reward with a picture
  float timeBetweenLoop = 2;  // seconds between two wiggles

  void SetUp(ChestRoomView& view, float delay);  // closes the chest; it appears after `delay` seconds
  void Open(const RewardInfo& reward);
  void Clean();  // stops a chest that appears, wiggles or opens

 private:
  void OnCreated() override;
  void OnDisabled() override { Clean(); }
  Routine Giggle(float delay);
  void ShowContent(const RewardInfo& reward);

  Ref<ChestRoomView> room_;
  RoutineHandle idle_;
  Playback steps_, wiggle_;
};

}  // namespace game
