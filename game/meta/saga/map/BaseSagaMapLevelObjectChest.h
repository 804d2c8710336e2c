#pragma once
#include <string>

#include "game/Game.h"

namespace game {

// The chest beside a level. It opens through the ChestRoadManager when the ball lands on that level.
class BaseSagaMapLevelObjectChest : public Component {
 public:
  Ref<GameObject> chestPlatform;  // comes and goes
  int LevelIndex = -1;
  bool Declined = false;  // the player did not want it: it stays closed and still

  virtual std::string ValidateReferences() const;  // what the author has forgotten; empty when nothing
  virtual void ActivateClosedChest() = 0;
  virtual void ActivateOpenedChest() = 0;

  void HidePlatform();
  void ChestSizeChange();                                                    // for the older map
  bool CheckIfShouldOpenChest(int levelObjectNumber, bool haveChest) const;  // whether there is one
  bool IsAboutToOpen(int levelObjectNumber, bool haveChest) const;

 protected:
  bool isChestOpened_ = false;  // as it is shown
};

}  // namespace game
