#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "game/save/sections/SaveDataBase.h"

namespace game {

// The race against four made-up players. A race that is over is not stored here: its prize has only coins, and waits on
// the device on which the race has ended. On two devices, the prize could be paid twice.
class RaceData final : public SaveSection<RaceData> {
 public:
  static constexpr int BotCount = 4, NoValue = -1;

  struct Bot {
    int TimePerLevel = 0, LevelTimeRemaining = 0, LevelRemaining = 0, Rank = 0;
    std::string Name, CountryCode, Picture;
    static const base::Record& Fields();
    bool operator==(const Bot&) const = default;
  };

  bool InProgress = false;
  bool JustFinished = false;      // only in copies of earlier releases: the race is over, and its prize waits
  std::int64_t StartTimeUtc = 0;  // Unix seconds; 0 if there is no race
  int StartLevel = 0;
  int EndLevel = 0;
  int NextTimeToAsk = NoValue;
  bool DidFreeTry = false;
  int PlayerLevelRemaining = 0;
  int PlayerRank = 0;
  int CurrentRank = 0;
  bool AllRacersFinished = false;
  std::vector<Bot> Bots = std::vector<Bot>(BotCount);
  std::int64_t EndedRace = 0;  // the StartTimeUtc of the last race that is over

  std::string Name() const override { return "race"; }
  bool IsEmpty() const override;
  void Merge(const RaceData& other);  // keeps one of the two races as a whole
  bool BringIntoRange() override;

  std::vector<std::string> PlayerPrefsKeys() const override;
  void ImportFromPlayerPrefs() override;
  void RefreshFromPlayerPrefs() override;
  void WriteToPlayerPrefs() const override;

  static const base::Record& Fields();

 private:
  void ClearStamps() override;
  bool WasLast(const RaceData& other) const;  // true if the last race that has ended here is the race of `other`
  bool HasEnded(const RaceData& other) const;
  bool IsKeptBeside(const RaceData& other) const;
  void TakeRace(const RaceData& other);
  // These return true if something has changed.
  bool EndRace();
  bool PullRace();
  bool PullBots();
};

}  // namespace game
