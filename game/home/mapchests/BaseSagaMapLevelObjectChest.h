#pragma once
#include <string>

#include "game/common/Game.h"

namespace game {

// The chest beside a level. ChestRoadManager offers it to the player when the ball lands on that level.
class BaseSagaMapLevelObjectChest : public Component {
 public:
  Ref<GameObject> chestPlatform;  // shown and hidden with the chest
  int LevelIndex = -1;
  bool Declined = false;  // declined: stays closed and still

  virtual std::string ValidateReferences() const;  // lists references that are missing in the scene; empty if none is
  virtual void ActivateClosedChest() = 0;
  virtual void ActivateOpenedChest() = 0;

  void HidePlatform();
  void ChestSizeChange();  // enlarges and lowers the chest; for maps without SagaMapLevelObject::hasOnePlaceBeside
  // `levelObjectNumber`: the level beside the chest, from 0. `haveChest`: whether the map shows a chest there.
  // CheckIfShouldOpenChest offers the chest to the player if IsAboutToOpen is true, and returns `haveChest`.
  bool CheckIfShouldOpenChest(int levelObjectNumber, bool haveChest) const;
  bool IsAboutToOpen(int levelObjectNumber, bool haveChest) const;

 protected:
  bool isChestOpened_ = false;  // the state that is shown
};

}  // namespace game
