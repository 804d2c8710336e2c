#pragma once
#include <array>
#include <string>
#include <vector>

#include "game/master/data/BetMultiplier.h"
#include "game/master/data/DamageBuildingPlayerInfo.h"
#include "game/master/data/Resource.h"
#include "game/master/data/TimelineRaidInfo.h"

namespace game {
class Dioramas;
class Economy;
class SymbolCollectionEvent;
class RaidData;

// What the player has in the second mode: cash and energy, his island with five buildings, how far the lessons have led
// him, and whatever runs with time. Loaded once at the start; stored with every change. Islands are also called
// dioramas and towers, buildings segments; both count from 0.
class PlayerInfo : public Referable {
 public:
  enum class ResourceType { NONE, CASH, STAR, ENERGY, TOKEN, SHIELD, SYMBOL };
  static PlayerInfo& Instance();

  Event<> OnTimeChange;          // once a second while the mode is open
  Event<bool> OnAutoPlayChange;  // IsAutoPlayRequested was set
  Event<> OnTowerInfoChanged;    // the island or its buildings

  Resource cashResource{1000}, starResource, energyResource{50}, tokenResource, shieldResource;
  BetMultiplier betMultiplier;
  DamageBuildingPlayerInfo damageBuildingPlayerInfo;
  TimelineRaidInfo timelineRaidInfo;

  // How far each row of lessons is; "DONE" when it is over.
  std::string towerTutorial, attackTutorial, betTutorial, autoPlayTutorial, stealTutorial;
  const std::string& GetAttackTutorial() const { return attackTutorial; }
  bool HasLearnedToFight() const { return attackTutorial == "DONE" && stealTutorial == "DONE"; }

  // ---- what belongs to it ----
  const Economy& economy() const;  // the tables that count now
  const RaidData& raidData() const;
  const Dioramas& GetDioramas() const;
  SymbolCollectionEvent& GetSymbolEvent() const;
  DamageBuildingPlayerInfo& GetDamageBuildingPlayerInfo() { return damageBuildingPlayerInfo; }
  TimelineRaidInfo& GetRaidTimelineInfo() { return timelineRaidInfo; }

  int currentTowerLevel = 0;
  std::vector<int> currentTowerSegmentLevels = std::vector<int>(5);
  int playCount = 0, fixedRewardCount = 0, successfulPlayCount = 0;  // rounds on this island: begun, ended, won
  bool isTowerRewardOwed = false;  // all is built, but something was damaged ever since

  // ---- start, and the lessons ----
  // The snapshot is what the last step of a lesson has left; loading it makes it the present state.
  void Forget() { isLoaded_ = false; }  // another player begins: nothing is stored until LoadData
  void LoadData(bool isSnapshot);
  void SaveData(bool isSnapshot) const;
  void ResetAllData();
  void InitValuesFromEconomy();  // the start amounts, with no raids and no damage
  void SetAttackTutorial(const std::string& key) { attackTutorial = key; }  // stored with the next change

  // ---- the island ----
  void UpgradeTower();  // to the next one; nothing happens on the last
  void UpgradeTowerSegment(int segmentIndex);
  void RepairTowerSegment(int dioramaId, int segmentIndex);
  // One hit, whatever the damage.
  void DamageBuilding(int dioramaId, const std::string& attackerUsername, int segmentIndex, int damage = 1);
  void ResetTowerProgress();                                                   // back to the first one
  float GetTowerProgress(const std::vector<int>& currentSegmentLevels) const;  // 0 to 1

  // ---- resources ----
  Resource* ResourceOf(ResourceType type);  // null for those without an amount
  void UpdateResourceVisibleAmount(ResourceType type, int amount, bool isStart);
  void StartResourceAnimation(const std::string& name);  // "CASH": shows what there is
  bool ConsumeOneShield();                               // false when there is none

  // ---- energy ----
  bool ConsumeEnergy(int amount);  // false, and nothing happens, when there is too little
  int UpdateCurrentEnergy();       // with all that is due by now; the caller has to add it, since it comes only once
  void AddDueEnergy();             // before other energy comes: above the maximum nothing is due
  std::string GetRemainingTime();  // until the next energy: "00:59:59"; adds what is due
  void SetNextBetMultiplier();
  bool IsUnlimitedEnergy = false;  // for tests
  int energyMax = 50, energyFillAmount = 5, energyTime = 60;
  Date lastEnergyUpdate = Date::UtcNow();  // when the running wait for energy began

  // ---- rounds ----
  void IncreasePlayCount();
  void IncreaseFixedRewardCount();
  void IncreaseSuccessfulPlayCount();
  bool IsAutoplayEnabled = false;    // by the configuration
  bool IsAutoPlayRequested = false;  // by the player
  void SetIsAutoPlayRequested(bool requested);

  // ---- videos: each offer comes back after 12 hours; revenge three times within them ----
  bool IsAttackRV = false, IsStealRV = false, IsRevengeRV = false;  // by the configuration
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
  void SetLastRVShopTime();                    // now
  Date lastAttackRVUpdate, lastStealRVUpdate;  // when the next one may come
  Date lastRevengeRVUpdate;                    // when the twelve hours end
  int revengeRVCount = 0;                      // within them

  // ---- raids and time ----
  void SaveRaid(const std::string& attackerID, TimelineRaidData::RaidType type, Date date, int amount);
  void UpdateRaidCheckTimer();    // now
  void UpdateLastTimelineOpen();  // now
  void UpdateTimer() { OnTimeChange.Raise(); }
  Date lastOpenedTimeline, lastShopRVUpdate;  // year 1: never
  Date lastRaidCheckTimer = Date::UtcNow();   // raids up to here are known

  static int GetSagaMaxPlayedLevel();  // of the classic game
  int coin = 0;                        // stored, but nothing pays with it

  // ---- for tests ----
  void SetDebugDioramaLevel(int increase);
  void SetDebugEnergyTime();  // the next energy comes in half a minute
  void SetDebugRVTime(int minutes);
  void SetDebugRaidCheckTimer(double seconds);
  void ResetDebugAttackRVTime();  // its next video is there; the same for the others
  void ResetDebugStealRVTime();
  void ResetDebugRevengeRVTime();

  static const base::Record& Fields();

 private:
  PlayerInfo();
  void InitValues();
  void InitTimes();
  void Mend();
  void MendTimes();
  void SaveChange();
  void SaveTokens(int amount);
  void BeginTower(int level);
  std::array<Resource*, 5> Resources();

  bool isLoaded_ = false;
};

}  // namespace game
