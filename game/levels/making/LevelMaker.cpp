/*
 * Builds levels by appending rings and boosts to one working level, `level_`, while
 * `constructAngle_` carries the angle from ring to ring. Each recipe starts an empty level, checks
 * with Has that its pools contain rings, and only then draws from them. The recipes return a copy
 * of the working level, but the batch functions ignore that copy: MakeBatch calls a recipe, then
 * reads `level_` itself, names it if needed and stores it. Angle, template position and level
 * number outlive a single level, so the order of calls affects the result.
 */
#include "game/levels/making/LevelMaker.h"

#include <algorithm>

#include "base/Log.h"
#include "base/Random.h"
#include "game/common/helpers/PerlinNoise.h"
#include "game/levels/LevelGeneratorSettings.h"
#include "game/levels/RingBands.h"

namespace game {

namespace {
constexpr int stairPool = 4, bonusPool = 5, gatePool = 6;
// Vertical offsets of rings; negative because the tower is built downwards.
constexpr float usual = -15, close = -4.5f;
constexpr float aboveRing = 5;  // height of boosts above their ring
}  // namespace

void LevelMaker::GenerateNewLevel(const std::string& name) {
  // Clears the level but not `constructAngle_`, so a recipe that needs a fixed first angle must
  // set it afterwards, as Legacy does.
  level_ = {};
  level_.name = name;
}

bool LevelMaker::Has(std::initializer_list<int> wanted) const {
  for (const int pool : wanted) {
    const auto index = static_cast<std::size_t>(pool);
    // Stops at the first pool that is out of range, null or empty. Draw indexes and dereferences
    // without checks, so recipes must call this first.
    if (index < pools_.size() && pools_[index] && !pools_[index]->platforms.empty()) continue;
    LogError("Cannot make a level: pool {} has no rings.", pool);
    return false;
  }
  return true;
}

int LevelMaker::Draw(int pool) const {
  return Random::Shared().Below(static_cast<int>(pools_[static_cast<std::size_t>(pool)]->platforms.size()));
}

void LevelMaker::AddPlatform(int difficulty, int id, float angle, float offset) {
  level_.AddPlatform({difficulty, id, angle, offset});
}

void LevelMaker::AddBoost(Vec3 position, const Rotation& rotation) { level_.AddBoost({0, position, rotation}); }

bool LevelMaker::FrequencyChance(float frequency) { return Random::Shared().Between(0.0f, 1.0f) < frequency; }

PlatformType LevelMaker::PoolIdToPlatformType(int pool) {
  // The first pools have the same numbers as the enum values up to Boss; negative and higher
  // numbers become Special.
  const bool isBand = pool >= 0 && pool <= static_cast<int>(PlatformType::Boss);
  return isBand ? static_cast<PlatformType>(pool) : PlatformType::Special;
}

void LevelMaker::GenerateBonusPart(int length, float offset) {
  const float seed = Random::Shared().Between(1.0f, 500.0f);
  for (int i = 0; i < length; ++i) {
    // Sets the angle instead of adding to it: a noise value of 0.75 gives 45 degrees. Small steps
    // of 0.25 through the noise keep neighbouring rings close, and the random seed gives each run
    // another path. The ring after the run continues from its last angle.
    constructAngle_ = (PerlinNoise(0.25f * static_cast<float>(i), seed) - 0.5f) * 180;
    AddPlatform(0, 1, constructAngle_, offset);
  }
}

void LevelMaker::GenerateStairs(int pool, int id, int length, float angle, int direction, float offset,
                                float lastOffset) {
  for (int i = 1; i <= length; ++i) {
    AddPlatform(pool, id, constructAngle_, i < length ? offset : lastOffset);
    // Turns after adding, so the angle ends one step beyond the last ring: five rings from 0 in
    // steps of 15 lie at 0, 15, 30, 45 and 60, and leave 75 for the next call.
    constructAngle_ += static_cast<float>(direction) * angle;
  }
}

LevelScriptableObject LevelMaker::FromTemplate(LevelTemplateScriptableObject wanted) {
  GenerateNewLevel(wanted.name);
  // Works on the by-value copy, so the caller's template keeps its rules. This must come before
  // Shuffle, which builds the drawing list from the remaining rules.
  std::erase_if(wanted.rules, [this](const auto& rule) { return !Has({rule.pool}); });
  wanted.Shuffle(pools_);
  if (wanted.platforms.empty()) LogError("The template '{}' names no rings.", wanted.name);
  // Pool 0 is needed even if no rule names it, because GenerateBonusPart takes its rings from
  // there.
  if (wanted.platforms.empty() || !Has({0})) return level_;

  int left = wanted.GetLevelLength();
  int boosts = 0, lastBoost = 0, runs = 0, lastRun = 0;
  for (int i = 0; i < left; ++i) {
    // `lastBoost` starts at 0, so the first boost also has to wait for the minimal distance. The
    // random draw comes last and happens only if the other conditions hold.
    if (i - lastBoost >= wanted.minPlatformsBetweenBoosts && boosts < wanted.maxBoostsPerLevel &&
        wanted.GetBoostChance()) {
      AddBoost({0, wanted.YOffset * static_cast<float>(i) + aboveRing, 0}, Rotation::Yaw(constructAngle_));
      lastBoost = i;
      ++boosts;
    }
    if (wanted.GetRewardChance() && i >= wanted.rewardAfter && i - lastRun >= wanted.minPlatformsBetweenRewards &&
        runs < wanted.maxRewardPerLevel) {
      const int length = wanted.GetRewardLength();
      // Rings of the run count towards the level length: with 25 wanted and a run of 4 at i = 10,
      // the loop ends after 21 single rings. A run near the end can still make the level longer
      // than wanted.
      left -= length;
      GenerateBonusPart(length, wanted.YOffset);
      lastRun = i;
      ++runs;
    }
    const PlatformData ring = wanted.GetRandomPlatform();
    AddPlatform(ring.PlatformDifficulty(), ring.PlatformID(), constructAngle_, wanted.YOffset);
    constructAngle_ += RingBands::Turn(20, 60);
  }
  return level_;
}

LevelScriptableObject LevelMaker::Legacy(int index) {
  GenerateNewLevel("");
  constructAngle_ = -20;
  // Only the lookup uses the clamped index; the message and the choice of a bonus run below use
  // the index as given.
  const auto rings = RingBands::RingsOfLevel(tower_, std::clamp(index, 0, RingBands::LastLevel));
  if (!rings) LogError("Cannot make a level as hard as level {}: the tower has no such level.", index);
  if (!rings || !Has({0, 1, 2, 3})) return level_;
  float height = 0;
  for (int band = 0, i = 0; band < RingBands::Count; ++band) {
    // The tower turns after each ring of the two easier bands, and before each ring of the other bands.
    for (int left = rings->Of(band); left > 0; --left, ++i) {
      if (band >= 2) constructAngle_ += RingBands::TurnAfter(band);
      const int pool = RingBands::Draw(band);
      AddPlatform(pool, Draw(pool), constructAngle_, usual);
      if (band < 2) constructAngle_ += RingBands::TurnAfter(band);
      height += usual;
      // A chance of 5 percent for each ring, but none for the last six: with 30 rings, the last
      // possible i is 23.
      if (Random::Shared().Below(100) < 5 && i < rings->Total() - 6) {
        AddBoost({0, height + aboveRing, 0}, Rotation::Yaw(constructAngle_));
      }
    }
  }
  constexpr int runEvery = 5, runLength = 10;
  // Indexes 1, 6, 11 and so on end with a run of ten more rings.
  if (index % runEvery == 1) GenerateBonusPart(runLength, usual);
  constructAngle_ += RingBands::Turn(90, 180);
  return level_;
}

LevelScriptableObject LevelMaker::Boss() {
  // Each part has 5 stairs, 4 single rings and a gate, and a last stair follows: 6 * 10 + 5 = 65
  // rings.
  constexpr int parts = 6, ringsBetween = 4;
  GenerateNewLevel("");
  if (!Has({2, stairPool, gatePool})) return level_;
  for (int part = 0; part < parts; ++part) {
    GenerateStairs(stairPool, Draw(stairPool), 5, 15, 1, close, usual);
    for (int i = 0; i < ringsBetween; ++i) {
      constructAngle_ += RingBands::Turn(90, 180);
      AddPlatform(2, Draw(2), constructAngle_, usual);
    }
    AddPlatform(gatePool, Draw(gatePool), constructAngle_, usual);
    // The gate has the angle of the ring above it. Stepping back lets the next stair start 15
    // degrees before the gate: after a gate at 100, the stair lies at 85, 100, 115, 130 and 145.
    constructAngle_ -= 15;
  }
  GenerateStairs(stairPool, Draw(stairPool), 5, 15, 1, close, usual);
  level_.LevelType = LevelType::BOSS;
  return level_;
}

LevelScriptableObject LevelMaker::Bonus() {
  constexpr int groups = 15, rest = 3;
  GenerateNewLevel("");
  if (!Has({bonusPool})) return level_;
  // With a single ring, the loop below that looks for a different id would never end.
  if (pools_[bonusPool]->platforms.size() < 2) {
    LogError("Cannot make a bonus level: it needs two kinds of rings in pool {}.", bonusPool);
    return level_;
  }
  for (int group = 0, id = 0; group < groups; ++group) {
    const int count = Random::Shared().Between(5, 15), before = id;
    while (id == before) id = Draw(bonusPool);
    // Each group turns one way, rests, turns back equally far and rests, so it ends at the angle
    // where it began. With a count of 5 from 0, the rows start at 0, 50, 50 and 0, and the group
    // has 16 rings. Only its last ring has the wider offset, which sets groups apart.
    GenerateStairs(bonusPool, id, count, 10, 1, close, close);
    GenerateStairs(bonusPool, id, rest, 10, 0, close, close);
    GenerateStairs(bonusPool, id, count, 10, -1, close, close);
    GenerateStairs(bonusPool, id, rest, 10, 0, close, usual);
  }
  level_.isBonus = true;
  level_.LevelType = LevelType::ASRM;
  return level_;
}

// ---- batches of levels ----

bool LevelMaker::HasTemplate() const {
  // Also protects the callers' modulo by the number of templates from a division by zero.
  if (!templatesComposition.empty()) return true;
  LogError("Level Template is missing ! Please Assign a Template in LevelGenerator");
  return false;
}

// `make` must leave its level in `level_`. It may set a name; an empty one becomes the folder name
// plus the number. Levels that failed stay in the batch as empty levels.
LevelMaker::Batch LevelMaker::MakeBatch(const std::string& folderName, const std::function<void(int number)>& make) {
  Batch batch{.folderName = folderName, .levels = {}};
  for (int i = 0; i < numberOfLevels; ++i, ++fileNameStartAt) {
    make(fileNameStartAt);
    if (level_.name.empty()) level_.name = folderName + std::to_string(fileNameStartAt);
    batch.levels.push_back(level_);
  }
  return batch;
}

LevelMaker::Batch LevelMaker::GenerateLevelsFromTemplate() {
  if (!HasTemplate()) return {};
  if (groupName.empty() || fileNameStartAt < 0 || numberOfLevels <= 0 || bonusLevelEvery < 0) {
    LogError("Incorrect Inputs");
    return {};
  }
  return MakeBatch("LevelGroup_" + groupName, [this](int number) {
    // The position is kept between batches: with three templates, a first batch of ten ends on the
    // first, and the next batch starts with the second.
    const LevelTemplateScriptableObject& wanted = templatesComposition[templateIndex_++ % templatesComposition.size()];
    FromTemplate(wanted);
    level_.name = wanted.name + std::to_string(number);
  });
}

LevelMaker::Batch LevelMaker::GenerateLegacyLevels() {
  if (!HasTemplate()) return {};
  bool isRun = false;
  return MakeBatch("Legacy_" + groupName, [this, isRun](int number) mutable {
    // Flips before the test, so each batch starts with a bonus level. The lambda's own copy of the
    // flag keeps its state between calls, hence `mutable`.
    isRun = !isRun;
    if (!isRun) return void(Legacy(number));
    // Takes only length and offset from the template and does not advance `templateIndex_`, so all
    // bonus levels of a batch use the same template.
    const auto& wanted = templatesComposition[templateIndex_ % templatesComposition.size()];
    GenerateNewLevel("");
    if (Has({0})) GenerateBonusPart(wanted.GetLevelLength(), wanted.YOffset);
    level_.isBonus = true;
  });
}

LevelMaker::Batch LevelMaker::GenerateBossLevels() {
  return MakeBatch("Boss_" + groupName, [this](int) { Boss(); });
}

LevelMaker::Batch LevelMaker::GenerateASMRLevels() {
  return MakeBatch("ASMR_" + groupName, [this](int) { Bonus(); });
}

}  // namespace game
