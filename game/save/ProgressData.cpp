/*
 * Keeps the player's levels, best score, chests and bonus or boss state in step with preferences,
 * and joins two copies of them. The tables `numbers` and `nextLevel` drive the import, refresh,
 * write and key list, while the best score and the difficulty are handled by hand beside them.
 * Merge uses neither table: it names each field, because the rule differs from field to field.
 */
#include "game/save/ProgressData.h"

#include <algorithm>

#include "engine/platform/Preferences.h"
#include "game/kits/PlayerPrefsKeys.h"
#include "game/kits/PlayerPrefsLong.h"
#include "game/save/PrefsIO.h"

namespace game {
using engine::Preferences;

RECORD_FIELDS_WITH_BASE(ProgressData, SaveDataBase, CurrentLevel, MaxLevel, BestScore, BonusEndPlatformsCount,
                        DynamicDifficultyState, MaxOpenedChest, ZoningAppearLevel, BonusLevels, BossLevels, Mission,
                        CurrentBonusLevels, CurrentBossLevels, BonusTry, BossTry, ShowedPopup, LastBonus, LastBoss,
                        DeclinedChest)

static constexpr const char *bestScore = PlayerPrefsKeys::VORTEL_BEST_SCORE,
                            *difficulty = PlayerPrefsKeys::DYNAMIC_DIFFICULTY;

static constexpr int last = ProgressData::LastLevel, notCounted = ProgressData::NotCounted,
                     noChest = ProgressData::NoChest;
// A row added here takes part in import, refresh, write, range correction and the key list at
// once, but Merge needs its own line for the field. BestScore has no row because it is a 64-bit
// number and these fields are int.
static const PrefsIO::Mirrored<ProgressData> numbers[] = {
    {PlayerPrefsKeys::VORTEL_CURRENT_LEVEL.Key(), &ProgressData::CurrentLevel, 0, last},
    {PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, &ProgressData::MaxLevel, 0, last},
    {PlayerPrefsKeys::BONUSEND_PLATFORMS.Key(), &ProgressData::BonusEndPlatformsCount, 0, last},
    {PlayerPrefsKeys::VORTEL_CURRENT_MAX_OPENNED_CHEST, &ProgressData::MaxOpenedChest, -1, last},
    {PlayerPrefsKeys::SAGAMAP_ZONING_APPEAR_LEVEL, &ProgressData::ZoningAppearLevel},
    {PlayerPrefsKeys::EXOTIC_BONUS_CURRENT_LEVEL.Key(), &ProgressData::CurrentBonusLevels, 0, last},
    {PlayerPrefsKeys::EXOTIC_BOSS_CURRENT_LEVEL.Key(), &ProgressData::CurrentBossLevels, 0, last},
    {PlayerPrefsKeys::EXOTIC_BONUS_TRY, &ProgressData::BonusTry, 0},
    {PlayerPrefsKeys::EXOTIC_BOSS_TRY, &ProgressData::BossTry, 0},
    {PlayerPrefsKeys::EXOTIC_SHOWED_POPUP, &ProgressData::ShowedPopup},
    {PlayerPrefsKeys::EXOTIC_LAST_BONUS, &ProgressData::LastBonus, notCounted, last, notCounted},
    {PlayerPrefsKeys::EXOTIC_LAST_BOSS, &ProgressData::LastBoss, notCounted, last, notCounted},
    {PlayerPrefsKeys::SAGAMAP_DECLINED_CHEST, &ProgressData::DeclinedChest, noChest, last, noChest},
};

// What comes next. Whoever ends such a level may delete its preference, which means no.
static const struct {
  const char* key;
  bool ProgressData::* field;
} nextLevel[] = {
    {PlayerPrefsKeys::EXOTIC_BONUS_LEVELS.Key(), &ProgressData::BonusLevels},
    {PlayerPrefsKeys::EXOTIC_BOSS_LEVELS.Key(), &ProgressData::BossLevels},
    {PlayerPrefsKeys::MISSION.Key(), &ProgressData::Mission},
};

// The last one that was taken, by the device that knows more. One that he has chosen and not yet won is only its own.
static int LastTaken(int own, bool isChosen, int others, bool isChosenThere) {
  // If 7 was chosen there but not won, and nothing is chosen here, 7 - 1 + 0 = 6 is the last one
  // taken. If one is chosen here too, the result is 7 again.
  return others == notCounted ? own : others - isChosenThere + isChosen;  // an earlier release does not count
}

void ProgressData::Merge(const ProgressData& other) {
  // Worked out before anything is copied, as it needs this copy's own MaxLevel. At equal levels,
  // say 12 and 12, the newer copy decides only the fields of the second block, and CurrentLevel
  // stays as it is here.
  const bool isLaterThere = other.MaxLevel > MaxLevel || (other.MaxLevel == MaxLevel && IsOlderThan(other));
  // These fields describe one position in the game, so they come together from the copy that is
  // further on; a mixture could fit neither.
  if (other.MaxLevel > MaxLevel) {
    CurrentLevel = other.CurrentLevel;
    BonusEndPlatformsCount = other.BonusEndPlatformsCount;
    DynamicDifficultyState = other.DynamicDifficultyState;
    ZoningAppearLevel = other.ZoningAppearLevel;
    BonusLevels = other.BonusLevels;
    BossLevels = other.BossLevels;
    Mission = other.Mission;
    CurrentBonusLevels = other.CurrentBonusLevels;
    CurrentBossLevels = other.CurrentBossLevels;
    BonusTry = other.BonusTry;
    BossTry = other.BossTry;
    ShowedPopup = other.ShowedPopup;
  }
  if (isLaterThere) {
    // Must follow the block above. If the other copy is ahead, BonusLevels already equals its
    // value, the two corrections cancel out, and its LastBonus is taken unchanged. Only at equal
    // levels can the two choices differ.
    LastBonus = LastTaken(LastBonus, BonusLevels, other.LastBonus, other.BonusLevels);
    LastBoss = LastTaken(LastBoss, BossLevels, other.LastBoss, other.BossLevels);
    ShowedPopup = std::max(ShowedPopup, other.ShowedPopup);  // else he would be asked again, and counted twice
  }
  MaxLevel = std::max(MaxLevel, other.MaxLevel);
  // Records count whichever copy is ahead: level 10 with score 900 and level 12 with score 700
  // give level 12 with score 900.
  BestScore = std::max(BestScore, other.BestScore);
  MaxOpenedChest = std::max(MaxOpenedChest, other.MaxOpenedChest);
  DeclinedChest = std::max(DeclinedChest, other.DeclinedChest);
}

bool ProgressData::BringIntoRange() {
  const bool changed = PrefsIO::BringIntoRange(numbers, *this);
  // Take stands before `||`, so a negative score is raised to 0 even when a number in the table
  // was corrected already.
  return PrefsIO::Take(std::max<std::int64_t>(BestScore, 0), BestScore) || changed;
}

// SaveData deletes these preferences before it puts another copy in place. A key left out here
// could keep its former value.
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
  // Only 1 means yes; a missing preference or any other number gives false.
  for (const auto& [key, field] : nextLevel) this->*field = Preferences::GetInt(key) == 1;
}

void ProgressData::RefreshFromPlayerPrefs() {
  bool changed = PrefsIO::Pull(numbers, *this);
  changed |= PrefsIO::PullLong(bestScore, BestScore);
  changed |= PrefsIO::Take(Preferences::GetText(difficulty), DynamicDifficultyState);
  // Take instead of Pull, because Pull would skip a deleted preference and leave the field true.
  // `|=` evaluates its right side each time, so no value is left out after a first change.
  for (const auto& [key, field] : nextLevel) changed |= PrefsIO::Take(Preferences::GetInt(key) == 1, this->*field);
  if (changed) Changed();
}

void ProgressData::WriteToPlayerPrefs() const {
  PrefsIO::Write(numbers, *this);
  // Also 0: without it the map takes the player for one who meets its zones only now.
  if (MaxLevel > 0) Preferences::Set(PlayerPrefsKeys::SAGAMAP_ZONING_APPEAR_LEVEL, ZoningAppearLevel);
  PrefsIO::SetLong(bestScore, BestScore);
  PrefsIO::SetString(difficulty, DynamicDifficultyState);
  // A false makes no new preference, and the next refresh reads the missing one as false again.
  for (const auto& [key, field] : nextLevel) PrefsIO::SetBool(key, this->*field);
}

}  // namespace game
