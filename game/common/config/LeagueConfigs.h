#pragma once
#include "base/Record.h"
#include "game/common/config/Config.h"

// Leagues and leaderboards. Field names are keys of the tuning.
namespace game {

struct KWZLeagueConfig {
  bool Enabled = true;
  bool AbbreviateNumbers = true;
  int MaxNameCharacters = 9;
  bool UseProfilePicture = true;
  bool TestProgress = false;
  bool UseCTAInfoScreen = false;
  static const base::Record& Fields();
};

struct WorldLeaderboardConfig {
  bool IsEnabled = true;
  int AppearLevel = 0;
  int StartingRank = 15000;
  static const base::Record& Fields();
};

}  // namespace game
