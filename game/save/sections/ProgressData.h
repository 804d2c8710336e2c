#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "game/save/sections/SaveDataBase.h"

namespace game {

// The player's progress: levels, records and chests.
class ProgressData final : public SaveSection<ProgressData> {
 public:
  static constexpr int LastLevel = 999'999;  // higher numbers count as damaged
  // NotCounted: LastBonus or LastBoss in a save of an earlier release, which did not record them.
  static constexpr int NotCounted = -2, NoChest = -1, NoZones = -1;

  int CurrentLevel = 0;  // counted from 0
  int MaxLevel = 0;
  std::int64_t BestScore = 0;
  int BonusEndPlatformsCount = 0;
  std::string DynamicDifficultyState;  // as JSON
  int MaxOpenedChest = 0;
  int ZoningAppearLevel = NoZones;  // where the zones of the map begin; NoZones: the player has not seen any
  bool BonusLevels = false;         // the next level is a bonus level
  bool BossLevels = false;
  bool Mission = false;
  int CurrentBonusLevels = 0;  // the number of the next bonus level
  int CurrentBossLevels = 0;
  int BonusTry = 0;
  int BossTry = 0;
  int ShowedPopup = 0;
  // Number of the last bonus or boss level that the player has started; -1 before the first. The home screen offers the
  // next one as soon as it is due.
  int LastBonus = NotCounted;
  int LastBoss = NotCounted;
  int DeclinedChest = NoChest;   // the level of the last chest that the player left closed
  int FirstCoinChest = NoChest;  // the level of the first chest that had coins instead of a ball

  std::string Name() const override { return "progress"; }
  bool IsEmpty() const override { return MaxLevel < 1 && BestScore < 1; }
  // If the highest level cannot be read, takes the current one.
  bool ReadJson(std::string_view text, bool* isWhole = nullptr) override;
  void Merge(const ProgressData& other);
  bool BringIntoRange() override;

  std::vector<std::string> PlayerPrefsKeys() const override;
  void ImportFromPlayerPrefs() override;
  void RefreshFromPlayerPrefs() override;
  void WriteToPlayerPrefs() const override;

  static const base::Record& Fields();
};

}  // namespace game
