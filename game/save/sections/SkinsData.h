#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "game/save/sections/SaveDataBase.h"

namespace game {

// Which skins the player has, and which one is worn.
class SkinsData final : public SaveSection<SkinsData> {
 public:
  static constexpr int NoSkin = -1;
  // Ranges of the ids whose preferences are read.
  static constexpr int RegularIdLimit = 64, EventIdStart = 1000, EventIdCount = 32;

  struct IdCount {
    int Id = 0, Count = 0;
    static const base::Record& Fields();
    bool operator==(const IdCount&) const = default;
  };

  int SelectedSkin = NoSkin;
  int StartingSkinId = NoSkin;
  int PriceFactor = 0;
  std::int64_t ClickedRvTimerUtc = 0;  // Unix seconds: start of the wait between two videos; 0 without a wait
  std::vector<int> Unlocked;           // Unlocked, SelectedUnlocked and RvCounts are in ascending order
  std::vector<int> SelectedUnlocked;   // skins that were worn at least once
  std::vector<IdCount> RvCounts;       // videos watched for each skin
  std::int64_t SelectionTime = 0;      // when the player chose SelectedSkin, Unix seconds

  int GetRvCount(int id) const;

  std::string Name() const override { return "skins"; }
  bool IsEmpty() const override;
  void Merge(const SkinsData& other);
  bool BringIntoRange() override;

  std::vector<std::string> PlayerPrefsKeys() const override;
  void ImportFromPlayerPrefs() override;
  void RefreshFromPlayerPrefs() override;
  void WriteToPlayerPrefs() const override;
  static std::string UnlockedKey(int id);
  static std::string SelectedUnlockedKey(int id);
  static std::string RvCountKey(int id);

  static const base::Record& Fields();

 private:
  void ClearStamps() override;
  bool SetRvCount(int id, int count);  // like PullSkins, returns true if something has changed
  bool PullSkins();
};

}  // namespace game
