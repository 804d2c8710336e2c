#pragma once
#include <array>
#include <functional>
#include <vector>

#include "game/meta/saga/profiles/PlayerProfile.h"

namespace game {

// What holds for every race, in "tables/rewards.json".
struct RaceRules {
  int raceLenght = 4;                               // levels
  bool changeRacerTimerPerLevelEveryLevel = false;  // rivals are now faster, now slower
  float freeTryMultiplier = 1.5f;                   // rivals need so much longer in the player's first race
  std::vector<int> coinPerRank = {0, 0, 0};
  int coinReward = 0;  // beside the podium

  static const RaceRules& Get();
  static const base::Record& Fields();
};

// The player and four made-up rivals, who each win a level every so many seconds. Who has won all levels of the race
// first is first. The preferences hold it between the map, the levels and the next start of the game.
class Race {
 public:
  static constexpr int RacerCount = 4;
  struct Racer {
    PlayerProfile profile = {};
    int timePerLevel = 0;  // seconds
    int levelTimeRemaining = 0;
    int levelRemaining = 0;  // with the present one
    int rank = 0;            // from 1; 0 while running
  };
  std::array<Racer, RacerCount> racers;
  int playerLevelRemaining = 0, playerRank = 0;
  bool allRacersFinished = false;

  // ---- what the preferences know; levels count from 0 ----
  static bool IsInProgress();
  static bool IsOver();    // and its prize waits for the player
  static bool IsTooOld();  // it began more than ten minutes ago; false while nobody knows
  static bool HasRacedBefore();
  static int StartLevel();
  static int NextLevelToAsk();  // from this level on a race may be offered

  // ---- its life ----
  static void SetCourse(int level);                                        // from there on, when one is offered
  static Race Begin(int level, const std::vector<PlayerProfile>& rivals);  // in place of any other
  static void Refuse(int level);                                           // it is offered again some levels later
  static Race Load();
  void Tick(const std::function<void(int racer)>& wonLevel);  // a second has passed
  void ChangePace(int racer);                                 // from now on he needs another time for each level
  void WinLevel();                                            // the player has
  void GiveUp(int level);                                     // the player is last
  void SaveRacerDatas() const;                                // what Tick has changed; the rest stores itself
  static void End();                                          // the player has the prize
  static void DeleteRacersDatas();                            // who took part and how it stood; End does, too

  int GetRacerProgress(int racer) const;  // levels won
  int GetPlayerProgress() const { return RaceRules::Get().raceLenght - playerLevelRemaining; }
  bool IsPlayerOnPodium() const { return playerRank >= 1 && playerRank <= 3; }

 private:
  void Save() const;
  void ForceRacersEnd();
  static void RaceOver();

  int currentRank_ = 0;  // the last one that somebody got
};

}  // namespace game
