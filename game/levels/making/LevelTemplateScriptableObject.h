#pragma once
#include <string>
#include <vector>

#include "base/Record.h"
#include "game/levels/PlatformData.h"

namespace game {
struct PlatformsPoolScriptableObject;

// The mix of rings from which LevelMaker makes levels of one kind. `boostChances` and `rewardChances` are in percent,
// for each ring. Both maximal lengths are exclusive.
struct LevelTemplateScriptableObject {
  struct Rule {
    int pool = 0;
    int chances = 1;  // how often each ring of the pool is in the list from which LevelMaker draws
    static const base::Record& Fields();
  };

  std::string name;
  std::vector<Rule> rules;
  float YOffset = -15;
  int minLevelLength = 20, maxLevelLength = 30;
  int boostChances = 0;
  int maxBoostsPerLevel = 0;
  int minPlatformsBetweenBoosts = 0;
  int rewardChances = 0;  // chance for a row of rings whose wide gaps form a soft curve
  int rewardAfter = 0;
  int rewardMinLength = 3, rewardMaxLength = 5;
  int maxRewardPerLevel = 0;
  int minPlatformsBetweenRewards = 0;
  static const base::Record& Fields();

  std::vector<PlatformData> platforms = {};  // the rings to draw from; Shuffle fills it, files do not contain it

  void Shuffle(const std::vector<const PlatformsPoolScriptableObject*>& pools);
  PlatformData GetRandomPlatform() const;
  bool GetBoostChance() const;
  bool GetRewardChance() const;
  int GetRewardLength() const;
  int GetLevelLength() const;
};

}  // namespace game
