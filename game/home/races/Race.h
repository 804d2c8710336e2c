#pragma once
#include <array>
#include <functional>
#include <vector>

#include "game/parts/namesandphotos/PlayerProfile.h"

namespace game {

// Rules for all races, from "tables/rewards.json".
struct RaceRules {
  int raceLenght = 4;                               // levels
  bool changeRacerTimerPerLevelEveryLevel = false;  // a rival that wins a level changes its speed, except on the map
  float freeTryMultiplier = 1.5f;                   // factor for the rivals' time in the player's first race
  std::vector<int> coinPerRank = {0, 0, 0};
  int coinReward = 0;  // if the player is not on the podium

  static const RaceRules& Get();
  static const base::Record& Fields();
};

// The player races against four generated rivals. Each rival wins a level after a certain time. The first to win all
// levels wins the race. The preferences store the race, so that it continues on the map and after a restart of the
// game.
class Race {
 public:
  static constexpr int RacerCount = 4;
  static constexpr int LongestMinutes = 10;
  struct Racer {
    PlayerProfile profile = {};
    int timePerLevel = 0;  // seconds
    int levelTimeRemaining = 0;
    int levelRemaining = 0;  // including the current level
    int rank = 0;            // from 1; 0: running
  };
  std::array<Racer, RacerCount> racers;
  int playerLevelRemaining = 0, playerRank = 0;
  bool allRacersFinished = false;

  // ---- stored state; levels count from 0 ----
  static bool IsInProgress();
  static bool IsOver();       // true if the race has ended and its prize is not claimed yet
  static bool IsTooOld();     // older than LongestMinutes; false while the date of its start is unknown
  static bool HasTimedOut();  // true if the race is over, although the player has not won all its levels
  static bool HasRacedBefore();
  static int StartLevel();
  static int NextLevelToAsk();  // the first level at which the next race may be offered

  // ---- running a race ----
  static void SetCourse(int level);  // stores the levels of the race; call when a race is offered
  static Race Begin(int level, const std::vector<PlayerProfile>& rivals);  // replaces any other race
  static void Refuse(int level);  // the race is offered again some levels later
  static Race Load();
  void Tick(const std::function<void(int racer)>& wonLevel);  // call once in each second
  void ChangePace(int racer);                                 // gives the rival a new time per level
  void WinLevel();                                            // call when the player has won a level
  void GiveUp(int level);                                     // ends the race; the player gets no rank
  void SaveRacerDatas() const;                                // stores what Tick has changed; call when the race pauses
  static void End();                                          // call when the prize is claimed
  static void DeleteRacersDatas();                            // deletes rivals and progress; End calls it, too

  int GetRacerProgress(int racer) const;  // number of levels won
  int GetPlayerProgress() const { return RaceRules::Get().raceLenght - playerLevelRemaining; }
  bool IsPlayerOnPodium() const { return playerRank >= 1 && playerRank <= 3; }

 private:
  void Save() const;
  void ForceRacersEnd();
  static void RaceOver();

  int currentRank_ = 0;  // the last rank that was given
};

}  // namespace game
