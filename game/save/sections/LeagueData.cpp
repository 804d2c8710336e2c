#include "game/save/sections/LeagueData.h"

#include <algorithm>
#include <utility>

#include "engine/platform/Preferences.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/common/helpers/PlayerPrefsLong.h"
#include "game/save/sections/PrefsIO.h"

namespace game {
using engine::Preferences;

RECORD_FIELDS_WITH_BASE(LeagueData, SaveDataBase, CurrentLeague, Maxed, CurrentRank, LeaderboardRank, LeaderboardScore,
                        WaitingChest)

static constexpr const char *league = PlayerPrefsKeys::LEAGUE_CURRENT, *maxed = PlayerPrefsKeys::LEAGUE_MAXED,
                            *rank = PlayerPrefsKeys::LEAGUE_RANK, *boardRank = PlayerPrefsKeys::LEADERBOARD_RANK,
                            *boardScore = PlayerPrefsKeys::LEADERBOARD_SCORE, *chest = PlayerPrefsKeys::LEAGUE_CHEST,
                            *coinsOnly = PlayerPrefsKeys::LEAGUE_CHEST_COINS_ONLY;

static int ReadWaitingChest() {
  return Preferences::GetInt(coinsOnly) == 1 ? LeagueData::NoValue : Preferences::GetInt(chest, LeagueData::NoValue);
}

bool LeagueData::IsEmpty() const {
  return CurrentLeague <= 0 && !Maxed && CurrentRank == NoValue && LeaderboardRank == NoValue && LeaderboardScore < 1 &&
         WaitingChest <= NoValue;
}

void LeagueData::Merge(const LeagueData& other) {
  // A player only climbs until reaching rank 1 of the top league. Before that, the better rank counts, no matter which
  // device was used last. No rank means that this device has only begun the next climb, and not won a level in it.
  const std::pair here(CurrentLeague, Maxed), there(other.CurrentLeague, other.Maxed);
  const bool isSameClimb = here == there && !Maxed;
  const auto [better, worse] = std::minmax({CurrentRank, other.CurrentRank});
  const int knownChest = std::max(WaitingChest, other.WaitingChest);
  // The chest was opened on one device. The other device may have been used later, without opening it.
  const bool isOpened = here == there && (WaitingChest == NoValue || other.WaitingChest == NoValue);
  if (here < there || (here == there && IsOlderThan(other))) {
    CurrentRank = other.CurrentRank;
    LeaderboardRank = other.LeaderboardRank;
    WaitingChest = other.WaitingChest;
  }
  if (WaitingChest == UnknownChest) WaitingChest = knownChest;
  if (isOpened) WaitingChest = NoValue;
  if (isSameClimb || (here == there && better == NoValue)) CurrentRank = better == NoValue ? worse : better;
  CurrentLeague = std::max(CurrentLeague, other.CurrentLeague);
  LeaderboardScore = std::max(LeaderboardScore, other.LeaderboardScore);
  Maxed = std::max(here, there).second;  // a league may have been added above the one that was won
}

bool LeagueData::BringIntoRange() {
  bool changed = PrefsIO::Take(std::max(CurrentLeague, 0), CurrentLeague);
  changed |= PrefsIO::Take(std::max(CurrentRank, NoValue), CurrentRank);
  changed |= PrefsIO::Take(std::max(LeaderboardRank, NoValue), LeaderboardRank);
  changed |= PrefsIO::Take(std::max<std::int64_t>(LeaderboardScore, 0), LeaderboardScore);
  changed |= PrefsIO::Take(std::max(WaitingChest, UnknownChest), WaitingChest);
  return changed;
}

// Leaves out a chest that has only coins: it is not in this section, and must stay when the section is replaced.
std::vector<std::string> LeagueData::PlayerPrefsKeys() const {
  std::vector<std::string> keys = {league, maxed, rank, boardRank, boardScore};
  if (Preferences::GetInt(coinsOnly) != 1) keys.insert(keys.end(), {chest, coinsOnly});
  return keys;
}

void LeagueData::ImportFromPlayerPrefs() {
  CurrentLeague = Preferences::GetInt(league);
  Maxed = Preferences::GetInt(maxed) == 1;
  CurrentRank = Preferences::GetInt(rank, NoValue);
  LeaderboardRank = Preferences::GetInt(boardRank, NoValue);
  LeaderboardScore = PlayerPrefsLong::Get(boardScore);
  WaitingChest = ReadWaitingChest();
}

void LeagueData::RefreshFromPlayerPrefs() {
  bool changed = PrefsIO::Pull(league, CurrentLeague);
  changed |= PrefsIO::Pull(maxed, Maxed);
  changed |= PrefsIO::Take(Preferences::GetInt(rank, NoValue), CurrentRank);
  changed |= PrefsIO::Take(Preferences::GetInt(boardRank, NoValue), LeaderboardRank);
  changed |= PrefsIO::PullLong(boardScore, LeaderboardScore);
  changed |= PrefsIO::Take(ReadWaitingChest(), WaitingChest);
  if (changed) Changed();
}

static void SetOrDelete(const char* key, int value) {
  value == LeagueData::NoValue ? Preferences::Delete(key) : Preferences::Set(key, value);
}

void LeagueData::WriteToPlayerPrefs() const {
  PrefsIO::SetInt(league, CurrentLeague);
  PrefsIO::SetBool(maxed, Maxed);
  SetOrDelete(rank, CurrentRank);
  SetOrDelete(boardRank, LeaderboardRank);
  PrefsIO::SetLong(boardScore, LeaderboardScore);
  const int waiting = std::max(WaitingChest, NoValue);
  if (ReadWaitingChest() == waiting) return;  // keeps a chest that has only coins
  SetOrDelete(chest, waiting);
  Preferences::Delete(coinsOnly);
}

}  // namespace game
