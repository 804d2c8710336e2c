#pragma once
#include <optional>

#include "game/meta/worldmap/rules/WorldV3ContinentSegmentationController.h"

namespace game {

// What the player does on the map.
enum class WorldV3WorldOpenTypes {
  Default = 0,             // looks around
  Choose = 1,              // his country is full: he sees it taken, and chooses the next one
  RewardForLastQuest = 2,  // sees the country that he won in a quest
  ChooseInstantly = 3,     // chooses; he has seen the rest before
};

struct WorldV3WorldOpenModel {
  WorldV3WorldOpenTypes openType = WorldV3WorldOpenTypes::Default;
  bool wasQuestFailed = false;
  std::optional<WorldV3PendingContinentUnlockModel> unlockContinent = {};  // has just opened, and is shown now

  bool IsChoice() const {
    return openType == WorldV3WorldOpenTypes::Choose || openType == WorldV3WorldOpenTypes::ChooseInstantly;
  }
};

}  // namespace game
