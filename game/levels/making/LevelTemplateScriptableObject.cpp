/*
 * Makes the random choices that a template describes. Shuffle must run first, because it expands
 * the rules into the weighted list from which GetRandomPlatform draws; the other getters depend
 * only on the template's numbers.
 */
#include "game/levels/making/LevelTemplateScriptableObject.h"

#include "base/Random.h"
#include "game/common/helpers/Collections.h"
#include "game/levels/LevelGeneratorSettings.h"

namespace game {
RECORD_FIELDS(LevelTemplateScriptableObject::Rule, pool, chances)
RECORD_FIELDS(LevelTemplateScriptableObject, name, rules, YOffset, minLevelLength, maxLevelLength, boostChances,
              maxBoostsPerLevel, minPlatformsBetweenBoosts, rewardChances, rewardAfter, rewardMinLength,
              rewardMaxLength, maxRewardPerLevel, minPlatformsBetweenRewards)

static int Between(int first, int end) { return end > first ? Random::Shared().Between(first, end) : first; }
// Draws 0 to 99, so 0 percent never succeeds and 100 always does.
static bool Chance(int percent) { return Random::Shared().Below(100) < percent; }

// Does not randomize the order; the chance lies in the later draw. A pool of 3 rings with chances
// 2 adds ids 0, 1, 2, 0, 1, 2. Weights count per ring, so with equal chances a pool of 9 rings is
// drawn three times as often as one of 3.
void LevelTemplateScriptableObject::Shuffle(const std::vector<const PlatformsPoolScriptableObject*>& pools) {
  platforms.clear();
  for (const auto& [pool, chances] : rules) {
    // A negative pool becomes a huge index and is skipped by the range check.
    const auto index = static_cast<std::size_t>(pool);
    if (index >= pools.size() || !pools[index]) continue;
    const int count = static_cast<int>(pools[index]->platforms.size());
    for (int i = 0; i < chances * count; ++i) platforms.emplace_back(pool, i % count, 0.0f, 0.0f);
  }
}

PlatformData LevelTemplateScriptableObject::GetRandomPlatform() const { return GetRandomValue(platforms); }

bool LevelTemplateScriptableObject::GetBoostChance() const { return Chance(boostChances); }
bool LevelTemplateScriptableObject::GetRewardChance() const { return Chance(rewardChances); }
int LevelTemplateScriptableObject::GetRewardLength() const { return Between(rewardMinLength, rewardMaxLength); }

int LevelTemplateScriptableObject::GetLevelLength() const {
  const int length = Between(minLevelLength, maxLevelLength);
  return length > 0 ? length : minLevelLength;
}

}  // namespace game
