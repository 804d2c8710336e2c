#pragma once
#include <optional>

#include "game/world/state/WorldV3ContinentSegmentationController.h"

namespace game {

// Why the map of the world is opened.
enum class WorldV3WorldOpenTypes {
  Default = 0,             // to look around
  Choose = 1,              // the country is full: shows that it is taken, then offers the next ones
  RewardForLastQuest = 2,  // shows the country won by a quest
  ChooseInstantly = 3,     // only offers the next countries
};

struct WorldV3WorldOpenModel {
  WorldV3WorldOpenTypes openType = WorldV3WorldOpenTypes::Default;
  bool wasQuestFailed = false;
  // A continent that has just opened. The map draws it closed until Choose or RewardForLastQuest shows how it opens.
  std::optional<WorldV3PendingContinentUnlockModel> unlockContinent = {};

  bool IsChoice() const {
    return openType == WorldV3WorldOpenTypes::Choose || openType == WorldV3WorldOpenTypes::ChooseInstantly;
  }
};

}  // namespace game
