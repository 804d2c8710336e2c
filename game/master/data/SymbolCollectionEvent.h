#pragma once
#include <string>
#include <vector>

#include "base/Event.h"
#include "base/Record.h"
#include "base/Time.h"
#include "game/Game.h"
#include "game/master/data/Economy.h"

namespace game {

// A theme of the event, from "tables/symbols.json", and its steps.
struct SymbolCollectionData {
  std::string eventName;
  std::string iconAsString;  // the symbol within texts, and the beginning of its pictures' names
  int lowAmount = 0, mediumAmount = 0, highAmount = 0;  // on the disks
  std::string mainColor, secondColor, particleColor;
  static const base::Record& Fields();

  float duration = 48;  // hours
  std::vector<SymbolEventReward> symbolEventRewards;
  float cashSeriesEffort = 1, cashSeriesReward = 1, energySeriesEffort = 1, energySeriesReward = 1;
  // The steps past the list grow, cash and energy in turn.
  SymbolEventReward GetSymbolEventReward(int level) const;
};

struct RewardSprite {  // the picture of a kind of reward
  DiskLuckReward::RewardType type = DiskLuckReward::RewardType::CASH;
  std::string sprite;
  static const base::Record& Fields();
};

// For two days the player collects symbols, and each step pays cash or energy. Then the next theme begins. Until the
// event is unlocked only its clock runs. The PlayerInfo loads it; the lobby ends it when its time is over.
class SymbolCollectionEvent {
 public:
  static SymbolCollectionEvent& Instance();

  Event<> OnChanged, OnEventEnded, OnEventStarted;
  Event<int> OnEventStepCompleted;

  int actualEventID = -1;       // one more with each event
  int currentEventIndex = 0;    // its theme
  int currentRewardIndex = -1;  // the step that is being collected
  int currentRewardCollected = 0;
  bool IsUnlocked = false;
  bool IsNewEventPresented = false;  // the player has seen its popup
  bool IsShouldEventEnd = false;     // its time is over
  base::Date eventStartedDateTime = base::Date::UtcNow();

  void LoadData(bool isSnapshot);
  void SaveData(bool isSnapshot) const;
  void ResetAllData();
  // The steps of all themes, how they grow past the last one, and the hours of an event; 0 is 48.
  void SetData(const std::vector<SymbolEventReward>& symbolEventRewards, float cashSeriesEffort, float cashSeriesReward,
               float energySeriesEffort, float energySeriesReward, int duration);
  void SetData(const Economy& economy);

  void Unlock();                                       // starts the present theme anew
  std::vector<SymbolEventReward> Collect(int amount);  // the steps that this completes; paying them is the caller's
  std::string GetRemainingTime();                      // "47:59:59"; also moves the event's clock
  void TriggerNextEvent();

  const SymbolCollectionData& GetSymbolEvent(int index) const;
  const SymbolCollectionData& GetCurrentSymbolEvent() const { return GetSymbolEvent(currentEventIndex); }
  int GetActualEventID() const { return actualEventID; }
  const std::string& GetRewardSprite(DiskLuckReward::RewardType type) const;  // empty, with a line in the log, for none

  static const base::Record& Fields();

 private:
  SymbolCollectionEvent();
  void InitValues();
  void StartNextEvent();
  void NextTheme();  // and when its time began
  void UpdateEventData();
  double Duration() const;  // in seconds
  void MendStart();
  std::vector<SymbolCollectionData> symbolCollectionData_;
  std::vector<RewardSprite> rewardSprites_;
};

}  // namespace game
