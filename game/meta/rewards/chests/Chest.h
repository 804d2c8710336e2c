#pragma once
#include <string>

#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace game {
class ChestRoomView;
struct RewardInfo;

// One chest of the chest room.
class Chest : public Component {
 public:
  bool isOpen = false;
  Ref<Button> button;
  Ref<GameObject> closedTile, openTile;  // what it stands on
  Ref<Picture> closedChest, openChest;
  Ref<Label> amount;
  std::string amountFormat = "{0}";
  Ref<Picture> thing;         // for a reward with a picture
  float timeBetweenLoop = 2;  // seconds from one wiggle to the next

  void SetUp(ChestRoomView& view, float delay);  // closed; it comes after so many seconds
  void Open(const RewardInfo& reward);
  void Clean();  // ends what it is doing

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
