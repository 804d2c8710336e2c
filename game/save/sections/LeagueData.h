#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "game/save/sections/SaveDataBase.h"

namespace game {

// The player's league, and the leaderboard that is shown after a win.
class LeagueData final : public SaveSection<LeagueData> {
 public:
  static constexpr int NoValue = -1, UnknownChest = -2;

  int CurrentLeague = 0;
  bool Maxed = false;  // the player has won the top league
  int CurrentRank = NoValue;
  int LeaderboardRank = NoValue;
  std::int64_t LeaderboardScore = 0;
  // The completed league whose chest the player has not opened yet, or NoValue. Chests that have only coins are not
  // stored here: they wait on the device on which they were won. UnknownChest in a copy of an earlier release, which
  // stores no chest at all.
  int WaitingChest = UnknownChest;

  std::string Name() const override { return "league"; }
  bool IsEmpty() const override;
  void Merge(const LeagueData& other);
  bool BringIntoRange() override;

  std::vector<std::string> PlayerPrefsKeys() const override;
  void ImportFromPlayerPrefs() override;
  void RefreshFromPlayerPrefs() override;
  void WriteToPlayerPrefs() const override;

  static const base::Record& Fields();
};

}  // namespace game
