#include "game/run/tower/ClassicPoolsRuntimeLevelRandomizer.h"

#include <algorithm>
#include <array>
#include <map>
#include <optional>

#include "base/Log.h"
#include "base/Random.h"
#include "game/common/config/Config.h"
#include "game/common/config/LevelConfigs.h"
#include "game/levels/LevelGeneratorSettings.h"
#include "game/levels/LevelGroupScriptableObject.h"
#include "game/levels/LevelScriptableObject.h"
#include "game/levels/RingBands.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/LevelGenerator.h"

namespace game {
namespace {
constexpr const char *ControlGroupName = "LevelGroup_ClassicPools", *WallsGroupName = "LevelGroup_ClassicPoolsWalls";
constexpr std::size_t bandCount = RingBands::Count;
constexpr float StartAngle = -20;
constexpr float StandardOffset = -15, MidOffset = -17.5f, HardOffset = -18;  // distance to the next ring
constexpr float drops[] = {StandardOffset, StandardOffset, StandardOffset, HardOffset},
                dropsWithWalls[] = {StandardOffset, StandardOffset, MidOffset, HardOffset};

// Limits of what the configuration may change.
constexpr int MinimumCurveLevelOffset = -30, MaximumCurveLevelOffset = 30;
constexpr float MinimumLengthMultiplier = 0.5f, MaximumLengthMultiplier = 1.5f;
constexpr float MaximumEasyRingShare = 0.75f;
constexpr float MinimumHardRingMultiplier = 0, MaximumHardRingMultiplier = 2;

// Names of the rings for levels with walls, by band. Some rings are in two bands.
const std::vector<std::string> PoolNames[bandCount] = {
    {"layer begin", "layer begin 1", "layer begin 2", "Add__layer begin 3", "Add__layer begin 4"},
    {"layer easy", "layer easy1", "layer easy 2", "layer easy 1", "Add__layer easy 3", "Add__layer easy 4"},
    {"layer mid", "layer mid 1", "layer mid 2", "layer mid 1 (1)", "layer mid 3", "layer mid 4", "layer mid 5",
     "Add__layer mid 6", "Add__layer mid 7"},
    {"layer hard", "layer hard (2)", "layer hard (3)", "layer hard (4)", "layer mid 5", "layer mid 2", "layer mid 3",
     "layer hard 5", "layer hard 6", "Add__layer hard 7", "Add__layer hard 4"}};

using Pools = std::array<std::vector<Template>, bandCount>;

using Counts = RingBands::Rings;

int Round(float value) { return static_cast<int>(std::nearbyint(value)); }  // rounds halves to the even neighbour

// ---- the pools of rings ----

// Finds the rings by their names among those that the authored levels of the group use.
const Pools* TryResolvePools(const LevelGroupScriptableObject& group) {
  static std::map<const LevelGroupScriptableObject*, Pools> PoolsByGroup;
  if (const auto found = PoolsByGroup.find(&group); found != PoolsByGroup.end()) return &found->second;
  std::map<std::string, Template> used;
  for (const LevelScriptableObject* level : group.levels) {
    if (!level) continue;
    for (const PlatformData& platform : level->GetPlatforms()) {
      if (const Template& ring = platform.PlatformPrefab()) used.try_emplace(ring.Name(), ring);
    }
  }
  Pools pools;
  for (std::size_t band = 0; band < bandCount; ++band) {
    for (const std::string& name : PoolNames[band]) {
      const auto ring = used.find(name);
      if (ring == used.end()) {
        LogError("ClassicPoolsWalls: group is missing APK prefab '{}' required by pool {}.", name, band);
        return nullptr;
      }
      pools[band].push_back(ring->second);
    }
  }
  return &PoolsByGroup.emplace(&group, std::move(pools)).first->second;
}

bool HasControlPools() {
  const Ref<LevelGenerator> generator = LevelGenerator::Instance();
  if (!generator || generator->_pools().size() < bandCount) return false;
  return std::all_of(generator->_pools().begin(), generator->_pools().begin() + bandCount,
                     [](const auto* pool) { return pool && !pool->platforms.empty(); });
}

// ---- the number of rings in each band ----

Counts ScaleCountsToTotal(int total, const Counts& counts) {
  if (counts.Total() < 1) return {0, 0, total, 0};
  const float ratio = static_cast<float>(total) / static_cast<float>(counts.Total());
  const auto scaled = [ratio](int count) { return Round(ratio * static_cast<float>(count)); };
  Counts result{scaled(counts.begin), scaled(counts.easy), 0, scaled(counts.hard)};
  const int missing = std::max(result.Total() - total, 0);
  const int fromEasy = std::min(missing, result.easy);
  result.easy -= fromEasy;
  result.hard = std::max(result.hard - (missing - fromEasy), 0);
  result.mid = total - result.Total();
  return result;
}

Counts ApplyDifficultyConfig(const Counts& counts, const ClassicPoolsDifficultyConfig& config) {
  const float length = std::clamp(config.LengthMultiplier, MinimumLengthMultiplier, MaximumLengthMultiplier);
  const int total = std::max(Round(length * static_cast<float>(counts.Total())), 1);
  Counts result = ScaleCountsToTotal(total, counts);
  const float share = std::clamp(config.MinimumEasyRingShare, 0.0f, MaximumEasyRingShare);
  const int leastEasy = static_cast<int>(std::ceil(share * static_cast<float>(total)));
  result.easy = std::min(std::max(leastEasy, result.easy), total - result.begin);
  const float harder = std::clamp(config.HardRingMultiplier, MinimumHardRingMultiplier, MaximumHardRingMultiplier);
  result.hard = std::clamp(Round(harder * static_cast<float>(result.hard)), 0, total - result.begin - result.easy);
  result.mid = total - result.begin - result.easy - result.hard;
  return result;
}

// ---- the rings ----

void AddControlRing(LevelScriptableObject& level, int band, float& angle) {
  const auto& rings = LevelGenerator::Instance()->_pools()[static_cast<std::size_t>(band)]->platforms;
  const int id = Random::Shared().Below(static_cast<int>(rings.size()));
  level.AddPlatform({band, id, angle, drops[band]});
  angle += RingBands::TurnAfter(band);
}

// In the two easier bands, the turn comes after the ring, in the other bands before it.
void AddWallRing(LevelScriptableObject& level, const Pools& pools, int band, float& angle) {
  if (band >= 2) angle += RingBands::TurnAfter(band);
  const std::vector<Template>& rings = pools[static_cast<std::size_t>(RingBands::Draw(band))];
  const int id = Random::Shared().Below(static_cast<int>(rings.size()));
  level.AddPlatform({rings[static_cast<std::size_t>(id)], angle, dropsWithWalls[band]});
  if (band < 2) angle += RingBands::TurnAfter(band);
}
}  // namespace

std::unique_ptr<const LevelScriptableObject> ClassicPoolsRuntimeLevelRandomizer::TryCreate(
    const LevelGroupScriptableObject& group, const LevelScriptableObject* authored, int currentLevel) {
  const bool hasWalls = group.name == WallsGroupName;
  const auto& config = Config<ClassicPoolsDifficultyConfig>();
  if (!hasWalls && (group.name != ControlGroupName || !config.Enabled)) return nullptr;
  if (!Base::Instance() || !Base::Instance()->config) {
    LogError(
        "ClassicPools: runtime generation could not resolve its difficulty curve. Falling back to the baked level.");
    return nullptr;
  }
  const Pools* const pools = hasWalls ? TryResolvePools(group) : nullptr;
  if (hasWalls && !pools) {
    LogWarning(  // the error before this warning names the ring
        "ClassicPoolsWalls: runtime generation could not resolve its APK prefab pools. Falling back to the baked "
        "level.");
    return nullptr;
  }
  if (!hasWalls && !HasControlPools()) {
    LogError(
        "ClassicPools: runtime generation expected four non-empty platform pools. Falling back to the baked level.");
    return nullptr;
  }
  const int offset =
      config.Enabled ? std::clamp(config.CurveLevelOffset, MinimumCurveLevelOffset, MaximumCurveLevelOffset) : 0;
  const int curveLevel = std::clamp(currentLevel + offset, 0, RingBands::LastLevel);
  std::optional<Counts> counts = RingBands::RingsOfLevel(*Base::Instance()->config, curveLevel);
  if (!counts) {
    LogError("ClassicPools: difficulty curve has no entry for {}. Falling back to the baked level.", curveLevel);
    return nullptr;
  }
  if (config.Enabled) counts = ApplyDifficultyConfig(*counts, config);

  auto level = std::make_unique<LevelScriptableObject>();
  level->name = Format("{}_Runtime_{:02}", group.name, currentLevel + 1);
  if (authored) {
    level->customColorTheme = authored->customColorTheme;
    level->isBonus = authored->isBonus;
    level->LevelType = authored->LevelType;
  }
  float angle = StartAngle;
  for (int band = 0; band < RingBands::Count; ++band) {
    for (int i = 0; i < counts->Of(band); ++i) {
      hasWalls ? AddWallRing(*level, *pools, band, angle) : AddControlRing(*level, band, angle);
    }
  }
  return level;
}

}  // namespace game
