#pragma once
#include <array>
#include <string>
#include <vector>

#include "game/common/helpers/OfPlayer.h"
#include "game/parts/islanddata/BetMultiplier.h"
#include "game/parts/islanddata/DamageBuildingPlayerInfo.h"
#include "game/parts/islanddata/Resource.h"
#include "game/parts/islanddata/TimelineRaidInfo.h"

namespace game {
class Dioramas;
class Economy;
class SymbolCollectionEvent;
class RaidData;

// The player's data in the second mode: resources, the island with five buildings, progress in the lessons, and timers.
// Loaded at the program start. Most methods store what they change; after setting a field, call SaveData. Islands are
// also called dioramas or towers, and buildings are also called segments. Both are numbered from 0.
class PlayerInfo : public Referable {
 public:
  enum class ResourceType { NONE, CASH, STAR, ENERGY, TOKEN, SHIELD, SYMBOL };
  static PlayerInfo& Instance();

  Event<> OnTimeChange;          // raised every second while the mode is open
  Event<bool> OnAutoPlayChange;  // IsAutoPlayRequested has changed
  Event<> OnTowerInfoChanged;    // the island or its buildings have changed

  Resource cashResource{1000}, starResource, energyResource{50}, tokenResource, shieldResource;
  BetMultiplier betMultiplier;
  DamageBuildingPlayerInfo damageBuildingPlayerInfo;
  TimelineRaidInfo timelineRaidInfo;

  // The current step of each series of lessons; "DONE" at the end.
  std::string towerTutorial, attackTutorial, betTutorial, autoPlayTutorial, stealTutorial;
  const std::string& GetAttackTutorial() const { return attackTutorial; }
  bool HasLearnedToFight() const { return attackTutorial == "DONE" && stealTutorial == "DONE"; }

  // ---- related objects ----
  const Economy& economy() const;  // prices and rewards; the tuning selects their table at the program start
  const RaidData& raidData() const;
  SymbolCollectionEvent& GetSymbolEvent() const;
  DamageBuildingPlayerInfo& GetDamageBuildingPlayerInfo() { return damageBuildingPlayerInfo; }
  TimelineRaidInfo& GetRaidTimelineInfo() { return timelineRaidInfo; }

  int currentTowerLevel = 0;
  std::vector<int> currentTowerSegmentLevels = std::vector<int>(5);
  // Rounds on this island: begun, ended (won or lost), won.
  int playCount = 0, fixedRewardCount = 0, successfulPlayCount = 0;
  bool isTowerRewardOwed = false;  // all buildings are complete; the reward follows when none is damaged

  // ---- loading, and snapshots for lessons ----
  // Call when another player begins. Changes of resources are then not stored until LoadData.
  // The snapshot is a second copy of the data, stored when a step of a lesson begins. If the game starts during the
  // first lessons, it loads the snapshot and repeats the step. So purchases and video rewards must be in both copies.
  void LoadData(bool isSnapshot);
  void SaveData(bool isSnapshot) const;
  // Stores a snapshot if a hint of the first lessons is shown in the lobby. Rounds end and buildings grow below these
  // hints, and the next start loads the snapshot.
  void KeepDuringHints() const;
  void ResetAllData();
  void InitValuesFromEconomy();  // sets the initial amounts, and removes all raids and damage

  // ---- island ----
  void UpgradeTower();  // to the next island; does nothing on the last one
  void UpgradeTowerSegment(int segmentIndex);
  void RepairTowerSegment(int dioramaId, int segmentIndex);
  // Adds one hit, whatever `damage` is.
  void DamageBuilding(int dioramaId, const std::string& attackerUsername, int segmentIndex, int damage = 1);
  void ResetTowerProgress();                                                   // returns to the first island
  float GetTowerProgress(const std::vector<int>& currentSegmentLevels) const;  // 0 to 1

  // ---- resources ----
  Resource* ResourceOf(ResourceType type);  // null for types without an amount
  void UpdateResourceVisibleAmount(ResourceType type, int amount, bool isStart);
  void StartResourceAnimation(const std::string& name);  // `name`: such as "CASH"; updates the displayed amount
  bool ConsumeOneShield();                               // returns false if there is none
  static constexpr int MostShields = 3;

  // ---- energy ----
  bool ConsumeEnergy(int amount);  // returns false and takes nothing if there is too little
  // Returns the present energy plus the energy that has become due. Sets `lastEnergyUpdate`, so that this energy is not
  // due again, but does not change `energyResource`: the caller must store the result there.
  int UpdateCurrentEnergy();
  void AddDueEnergy();             // call before adding other energy: above the maximum, the due energy would be lost
  std::string GetRemainingTime();  // until the next energy, such as "00:59:59"; also adds energy that is due
  void SetNextBetMultiplier();
  bool IsUnlimitedEnergy = false;                             // for tests
  int energyMax = 50, energyFillAmount = 5, energyTime = 60;  // `energyFillAmount` comes every `energyTime` minutes
  Date lastEnergyUpdate = Date::UtcNow();                     // start of the current delay

  // ---- rounds ----
  void IncreasePlayCount();
  void IncreaseFixedRewardCount();
  void IncreaseSuccessfulPlayCount();
  bool IsAutoplayEnabled = false;    // set by the configuration
  bool IsAutoPlayRequested = false;  // set by the player
  void SetIsAutoPlayRequested(bool requested);

  // ---- videos: 12 hours between two offers, except in the shop; revenge up to three times in 12 hours ----
  bool IsAttackRV = false, IsStealRV = false, IsRevengeRV = false;  // set by the configuration
  void SetAttackRV(bool enabled) { IsAttackRV = enabled; }
  void SetStealRV(bool enabled) { IsStealRV = enabled; }
  void SetRevengeRV(bool enabled) { IsRevengeRV = enabled; }
  bool IsAttackRVAvailable() const;
  void SetAttackRVSeen();
  bool IsStealRVAvailable() const;
  void SetStealRVSeen();
  bool IsRevengeAvailable() const { return revengeRVCount < 3 && IsRevengeRV; }
  void TryResetRevengeRVTime();
  void SetRevengeComplete(const std::string& avengeAttackerID);
  void SetLastRVShopTime();                    // sets the current time
  Date lastAttackRVUpdate, lastStealRVUpdate;  // time of the next offer
  Date lastRevengeRVUpdate;                    // end of the current 12 hours
  int revengeRVCount = 0;                      // in the current 12 hours

  // ---- raids and timers ----
  void SaveRaid(const std::string& attackerID, TimelineRaidData::RaidType type, Date date, int amount);
  void UpdateRaidCheckTimer();    // sets the current time
  void UpdateLastTimelineOpen();  // sets the current time
  void UpdateTimer() { OnTimeChange.Raise(); }
  Date lastOpenedTimeline, lastShopRVUpdate;  // year 1: never
  Date lastRaidCheckTimer = Date::UtcNow();   // raids up to this time are already generated

  static int GetSagaMaxPlayedLevel();  // the highest level that was reached outside the second mode
  int coin = 0;                        // stored, but unused

  // ---- for tests ----
  void SetDebugDioramaLevel(int increase);
  void SetDebugEnergyTime();  // the next energy comes in 30 seconds
  void SetDebugRVTime(int minutes);
  void SetDebugRaidCheckTimer(double seconds);
  void ResetDebugAttackRVTime();  // the three ResetDebug functions allow the next video
  void ResetDebugStealRVTime();
  void ResetDebugRevengeRVTime();

  static const base::Record& Fields();

  // ---- for callers outside this game ----
  const Dioramas& GetDioramas() const;
  void SetAttackTutorial(const std::string& key) { attackTutorial = key; }  // stored with the next change

 private:
  PlayerInfo();
  void InitValues();
  void InitTimes();
  void Mend();
  void MendTimes();
  void UndoEarlyRaids();
  void SaveChange();
  void SaveTokens(int amount);
  void BeginTower(int level);
  std::array<Resource*, 5> Resources();

  OfPlayer<bool> isLoaded_;
};

}  // namespace game
