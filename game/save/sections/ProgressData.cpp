#include "game/save/sections/ProgressData.h"

#include <algorithm>
#include <optional>

#include "engine/platform/Preferences.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/common/helpers/PlayerPrefsLong.h"
#include "game/save/sections/PrefsIO.h"

namespace game {
using engine::Preferences;

RECORD_FIELDS_WITH_BASE(ProgressData, SaveDataBase, CurrentLevel, MaxLevel, BestScore, BonusEndPlatformsCount,
                        DynamicDifficultyState, MaxOpenedChest, ZoningAppearLevel, BonusLevels, BossLevels, Mission,
                        CurrentBonusLevels, CurrentBossLevels, BonusTry, BossTry, ShowedPopup, LastBonus, LastBoss,
                        DeclinedChest, FirstCoinChest)

static constexpr const char *bestScore = PlayerPrefsKeys::VORTEL_BEST_SCORE,
                            *difficulty = PlayerPrefsKeys::DYNAMIC_DIFFICULTY;

static constexpr int last = ProgressData::LastLevel, notCounted = ProgressData::NotCounted,
                     noChest = ProgressData::NoChest, noZones = ProgressData::NoZones;
static const PrefsIO::Mirrored<ProgressData> numbers[] = {
    {PlayerPrefsKeys::VORTEL_CURRENT_LEVEL.Key(), &ProgressData::CurrentLevel, 0, last},
    {PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, &ProgressData::MaxLevel, 0, last},
    {PlayerPrefsKeys::BONUSEND_PLATFORMS.Key(), &ProgressData::BonusEndPlatformsCount, 0, last},
    {PlayerPrefsKeys::VORTEL_CURRENT_MAX_OPENNED_CHEST, &ProgressData::MaxOpenedChest, -1, last},
    {PlayerPrefsKeys::SAGAMAP_ZONING_APPEAR_LEVEL, &ProgressData::ZoningAppearLevel, noZones, last, noZones},
    {PlayerPrefsKeys::EXOTIC_BONUS_CURRENT_LEVEL.Key(), &ProgressData::CurrentBonusLevels, 0, last},
    {PlayerPrefsKeys::EXOTIC_BOSS_CURRENT_LEVEL.Key(), &ProgressData::CurrentBossLevels, 0, last},
    {PlayerPrefsKeys::EXOTIC_BONUS_TRY, &ProgressData::BonusTry, 0},
    {PlayerPrefsKeys::EXOTIC_BOSS_TRY, &ProgressData::BossTry, 0},
    {PlayerPrefsKeys::EXOTIC_SHOWED_POPUP, &ProgressData::ShowedPopup},
    {PlayerPrefsKeys::EXOTIC_LAST_BONUS, &ProgressData::LastBonus, notCounted, last, notCounted},
    {PlayerPrefsKeys::EXOTIC_LAST_BOSS, &ProgressData::LastBoss, notCounted, last, notCounted},
    {PlayerPrefsKeys::SAGAMAP_DECLINED_CHEST, &ProgressData::DeclinedChest, noChest, last, noChest},
    {PlayerPrefsKeys::SAGAMAP_FIRST_COIN_CHEST, &ProgressData::FirstCoinChest, noChest, last, noChest},
};

// Kinds of levels that may come next. Without its preference, a kind does not come. For a mission, 0 means that one has
// been requested.
static const struct {
  const char* key;
  bool ProgressData::* field;
} nextLevel[] = {
    {PlayerPrefsKeys::EXOTIC_BONUS_LEVELS.Key(), &ProgressData::BonusLevels},
    {PlayerPrefsKeys::EXOTIC_BOSS_LEVELS.Key(), &ProgressData::BossLevels},
    {PlayerPrefsKeys::MISSION.Key(), &ProgressData::Mission},
};

namespace {
// Merges what two devices store about the bonus levels, or the boss levels, that the player has taken.
struct Exotic {
  bool ProgressData::* isChosen;
  int ProgressData::*lostTries, ProgressData::*last;

  // Returns the number of the last finished level. A level that was chosen and not yet won is not finished. Empty for a
  // save of an earlier release, which did not count them.
  std::optional<int> Done(const ProgressData& save) const {
    return save.*last == notCounted ? std::nullopt : std::optional(save.*last - (save.*isChosen ? 1 : 0));
  }
  void Merge(ProgressData& leading, const ProgressData& other) const {
    const std::optional<int> here = Done(leading), there = Done(other), done = std::max(here, there);
    if (!done) return;
    if (here < there) {  // the other device may have offered the next level
      leading.ShowedPopup = std::max(leading.ShowedPopup, other.ShowedPopup);
    }
    if (leading.*isChosen && here && here < there) {  // chosen here, and already won on the other device
      leading.*isChosen = false;
      leading.*lostTries = 0;
    }
    leading.*last = *done + (leading.*isChosen ? 1 : 0);
  }
};
constexpr Exotic exotics[] = {{&ProgressData::BonusLevels, &ProgressData::BonusTry, &ProgressData::LastBonus},
                              {&ProgressData::BossLevels, &ProgressData::BossTry, &ProgressData::LastBoss}};
}  // namespace

void ProgressData::Merge(const ProgressData& other) {
  // The player goes on from the device with more progress, or from the one that was used last. Both devices must get
  // the same result, or they would upload forever.
  const bool isBehind = MaxLevel < other.MaxLevel || (MaxLevel == other.MaxLevel && IsOlderThan(other));
  const ProgressData behind = isBehind ? *this : other;
  if (isBehind) {
    *this = other;
    SaveDataBase::operator=(behind);  // keeps the stamps of this device's file
  }
  for (const Exotic& kind : exotics) kind.Merge(*this, behind);
  if (ZoningAppearLevel == NoZones) ZoningAppearLevel = behind.ZoningAppearLevel;
  BestScore = std::max(BestScore, behind.BestScore);
  MaxOpenedChest = std::max(MaxOpenedChest, behind.MaxOpenedChest);
  DeclinedChest = std::max(DeclinedChest, behind.DeclinedChest);
  const auto [first, second] = std::minmax(FirstCoinChest, behind.FirstCoinChest);
  FirstCoinChest = first == NoChest ? second : first;
}

bool ProgressData::ReadJson(std::string_view text, bool* isWhole) {
  bool isUndamaged = true;
  if (!SaveSection::ReadJson(text, &isUndamaged)) return false;
  if (isUndamaged) return true;
  MaxLevel = std::max(MaxLevel, CurrentLevel);
  if (isWhole) *isWhole = false;
  return true;
}

bool ProgressData::BringIntoRange() {
  const bool changed = PrefsIO::BringIntoRange(numbers, *this);
  return PrefsIO::Take(std::max<std::int64_t>(BestScore, 0), BestScore) || changed;
}

std::vector<std::string> ProgressData::PlayerPrefsKeys() const {
  std::vector<std::string> keys = {bestScore, difficulty};
  PrefsIO::AddKeys(numbers, keys);
  for (const auto& [key, field] : nextLevel) keys.push_back(key);
  return keys;
}

void ProgressData::ImportFromPlayerPrefs() {
  PrefsIO::Import(numbers, *this);
  BestScore = PlayerPrefsLong::Get(bestScore);
  DynamicDifficultyState = Preferences::GetText(difficulty);
  for (const auto& [key, field] : nextLevel) this->*field = Preferences::GetInt(key) == 1;
}

void ProgressData::RefreshFromPlayerPrefs() {
  bool changed = PrefsIO::Pull(numbers, *this);
  changed |= PrefsIO::PullLong(bestScore, BestScore);
  changed |= PrefsIO::Take(Preferences::GetText(difficulty), DynamicDifficultyState);
  for (const auto& [key, field] : nextLevel) changed |= PrefsIO::Take(Preferences::GetInt(key) == 1, this->*field);
  if (changed) Changed();
}

void ProgressData::WriteToPlayerPrefs() const {
  PrefsIO::Write(numbers, *this);
  Preferences::Delete(PlayerPrefsKeys::EXOTIC_COUNTED_LEVEL);  // the other device has counted these levels
  PrefsIO::SetLong(bestScore, BestScore);
  PrefsIO::SetString(difficulty, DynamicDifficultyState);
  for (const auto& [key, field] : nextLevel) this->*field ? Preferences::Set(key, 1) : Preferences::Delete(key);
}

}  // namespace game
