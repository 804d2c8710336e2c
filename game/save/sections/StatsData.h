#pragma once
#include <string>
#include <vector>

#include "game/save/sections/SaveDataBase.h"

namespace game {

// The player's statistics: how often the player has failed in levels.
class StatsData final : public SaveSection<StatsData> {
 public:
  int SessionsCount = 0;  // how often the player has left a lost level, to try again or to go home
  int FailsCount = 0;     // failures since the last win

  std::string Name() const override { return "stats"; }
  bool IsEmpty() const override { return SessionsCount < 1 && FailsCount < 1; }
  void Merge(const StatsData& other);

  std::vector<std::string> PlayerPrefsKeys() const override;
  void ImportFromPlayerPrefs() override;
  void RefreshFromPlayerPrefs() override;
  void WriteToPlayerPrefs() const override;

  static const base::Record& Fields();
};

}  // namespace game
