#pragma once
#include <string>
#include <vector>

#include "base/Event.h"
#include "base/Record.h"
#include "base/Time.h"
#include "game/common/Game.h"
#include "game/parts/islanddata/Economy.h"

namespace game {

// A theme of the symbol event: its look, from "tables/island/symbols.json", and the steps, each of which pays a prize.
// The steps come from the Economy, and are the same in all themes.
struct SymbolCollectionData {
  std::string eventName;
  std::string iconAsString;                             // the symbol's sprite in texts, and prefix of its pictures
  int lowAmount = 0, mediumAmount = 0, highAmount = 0;  // unused: Economy::symbolPayTable has the amounts
  std::string mainColor, secondColor, particleColor;
  static const base::Record& Fields();

  float duration = 48;  // hours
  std::vector<SymbolEventReward> symbolEventRewards;
  float cashSeriesEffort = 1, cashSeriesReward = 1, energySeriesEffort = 1, energySeriesReward = 1;
  // After the last step of the list come further steps. They pay energy and cash in turn, and get larger and larger.
  SymbolEventReward GetSymbolEventReward(int level) const;
};

struct RewardSprite {  // picture for a type of reward
  DiskLuckReward::RewardType type = DiskLuckReward::RewardType::CASH;
  std::string sprite;
  static const base::Record& Fields();
};

// What the player has reached in an event.
struct SymbolEventProgress {
  int actualEventID = -1;       // increased with each event
  int currentEventIndex = 0;    // index of the theme
  int currentRewardIndex = -1;  // the current step
  int currentRewardCollected = 0;
  bool IsNewEventPresented = false;  // the player has seen the popup
  base::Date eventStartedDateTime = base::Date::UtcNow();
  static const base::Record& Fields();
};

// An event of two days. The player collects symbols, and each step pays cash or energy. The themes take turns.
// Before the event is unlocked, only its clock runs. PlayerInfo loads the event. When its time is over, the next event
// begins on the home screen or in the lobby of the second mode. If an event has ended too early, since the device's
// clock was ahead, it continues there when the clock is right again.
class SymbolCollectionEvent : public SymbolEventProgress {
 public:
  static SymbolCollectionEvent& Instance();

  Event<> OnChanged, OnEventEnded, OnEventStarted;
  Event<int> OnEventStepCompleted;

  bool IsUnlocked = false;
  bool IsShouldEventEnd = false;                 // another event must run now; call TriggerNextEvent
  std::vector<SymbolEventProgress> endedEvents;  // the last two that have ended

  void LoadData(bool isSnapshot);
  void SaveData(bool isSnapshot) const;
  void ResetAllData();
  // Sets the steps of all themes, their growth after the last step, and the hours of an event; 0 means 48.
  void SetData(const std::vector<SymbolEventReward>& symbolEventRewards, float cashSeriesEffort, float cashSeriesReward,
               float energySeriesEffort, float energySeriesReward, int duration);
  void SetData(const Economy& economy);

  void Unlock();  // begins the current event with its first step; its clock restarts only if less than 4 hours are left
  std::vector<SymbolEventReward> Collect(int amount);  // returns the completed steps, which the caller must pay
  std::string GetRemainingTime();                      // such as "47:59:59"; also updates the event's state
  void TriggerNextEvent();                             // ends the event, and begins the one that must run now

  const SymbolCollectionData& GetSymbolEvent(int index) const;
  const SymbolCollectionData& GetCurrentSymbolEvent() const { return GetSymbolEvent(currentEventIndex); }
  int GetActualEventID() const { return actualEventID; }
  const std::string& GetRewardSprite(DiskLuckReward::RewardType type) const;  // logs unknown types, and returns ""

  static const base::Record& Fields();

 private:
  SymbolCollectionEvent();
  void InitValues();
  void StartNextEvent();
  void Begin();
  void NextTheme();  // selects the theme of the event that runs now, and sets when that event began
  void UpdateEventData();
  double Duration() const;  // in seconds
  bool IsOver() const;
  void MendStart();
  std::vector<SymbolEventProgress>::const_iterator EndedTooEarly() const;
  std::vector<SymbolCollectionData> symbolCollectionData_;
  std::vector<RewardSprite> rewardSprites_;
};

}  // namespace game
