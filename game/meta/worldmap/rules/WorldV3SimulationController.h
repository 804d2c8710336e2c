#pragma once
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "base/Event.h"
#include "game/Game.h"
#include "game/kits/PseudoPool.h"
#include "game/kits/SingletonMB.h"
#include "game/meta/worldmap/rules/WorldV3PickableCountries.h"
#include "game/meta/worldmap/rules/WorldV3StateModel.h"

namespace game {
class WorldV3BoundsModel;

// Owns the world: the player, the made-up rivals, and which country belongs to whom. Only here does a country change
// hands. After a change that shall last, call Save.
class WorldV3SimulationController : public SingletonMB<WorldV3SimulationController> {
 public:
  PseudoPool nicknames;  // of rivals
  // Where rivals begin while there are no continents to open. None: in continents, too.
  std::vector<Ref<WorldV3BoundsModel>> regionBounds;
  Event<> Change;                                   // who owns what was changed for a test
  Event<const WorldV3CountryModel&> ShieldsChange;  // the player has broken a shield of its owner
  Event<> ShieldReplenish;                          // the player has shields again

  // ---- the world begins ----
  void Load();  // what is stored; once everybody has subscribed
  bool IsCreated() const { return isCreated_; }
  void Create(const WorldV3CountryModel& playerStartCountry);  // unless there is a world already, here or stored
  // Rivals come as soon as they are switched on, also to a world that began without them.
  void WelcomeOpponents();
  // The lowest priority first. Subscribing late calls back at once.
  Subscription SubscribeOnCreated(int priority, const std::function<void()>& callback);
  void UnsubscribeOnCreated(Subscription subscription);
  void Save();  // at the end of the frame, as the preferences; at once while this sleeps

  // ---- who is there ----
  const WorldV3StateModel& StateModel() const { return state_; }
  WorldV3StateModel& ChangeState() { return state_; }  // for the other rules of the world
  const WorldV3PlayerModel& LocalPlayer() const { return state_.localPlayer; }
  std::vector<WorldV3PlayerModel*> AllOpponents();
  std::vector<WorldV3PlayerModel*> AllPlayers();  // the player last
  WorldV3PlayerModel* GetCountryOwner(const WorldV3CountryModel& country);
  WorldV3CountryUpgradeModel& GetCountryUpgradeState(const WorldV3CountryModel& country);  // once the player had it
  WorldV3CountryUpgradeModel* TryCreateUpgradeStateForCountry(
      const WorldV3CountryModel& country);  // null: there is one
  bool HasPendingNotifications() const { return !state_.attackLogPendingEntries.empty(); }
  // What the player may fill next: up to ten, the nearest first; that of his quest when nothing else is left.
  WorldV3Countries GetPickableCountries(bool excludePlayerCurrentFillingCountry, bool excludeLockedContinents) const;

  // ---- what happens ----
  // Null: it belongs to nobody. Gives how many countries this took from the player.
  int SetCountryOwner(const WorldV3CountryModel& country, WorldV3PlayerModel* player);
  void Step(bool canInteractWithPlayer);  // the rivals' turn
  // One rival attacks the nearest of the player's countries so many times, however far away it is. The player's last
  // country and the one that the player fills are safe. Shields hold as in Step.
  void AttackPlayer(int attacks);
  void AddUserShields(int shields, bool restartsWaiting = false);
  void TryReplenishShields();
  double RemainingShieldReplenishTime() const;  // in seconds
  void SetGoldenShieldActive(bool active);
  void AddPendingActivityLogEntry(const WorldV3CountryModel& country, const WorldV3PlayerModel& player,
                                  WorldV3AttackLogEntryTypes type);
  int ReadActivityLog();  // the pending entries become history; gives how many

  // ---- for tools ----
  static void DeleteStored();                             // the next start knows of none
  static void SetStored(const WorldV3StateModel& state);  // for the next start
  void Restore(const WorldV3StateModel& state);           // in place of the present world

  // ---- for tests by hand ----
  void DebugSetAllCountriesOwned();            // those of rivals stay theirs
  void DEBUG_SetAllCountriesOwnedExceptOne();  // the same, without the one that the player fills
  void DebugSetAllCountriesOwnedIncludingOpponentsMinusOne();
  // The player takes one or two countries and gets coins, then it is the rivals' turn.
  void DebugStepPlayerAndOpponents();
  void DebugStepOpponents();
  void DebugGivePlayerShields() { AddUserShields(WorldV3PlayerModel::mostShields); }
  void DebugClearPlayerShields() { AddUserShields(-WorldV3PlayerModel::mostShields); }
  void DebugSetBackReplenishDateForOneShield();
  void DebugReset();  // a new world

 private:
  void OnLateFrame() override { Store(); }
  void OnPause(bool paused) override;
  void OnDisabled() override { Store(); }
  void Store();
  static void DropChanges();  // that this frame would still store
  struct Turn;                // of one pool
  void RunCreatedCallbacks();
  void OwnAllFreeCountries(const WorldV3CountryModel* except);
  void SpawnOpponents(int amount, const WorldV3CountryModel& playerStart);
  struct Region;  // in which rivals begin
  std::vector<Region> SpawnRegions(const WorldV3CountryModel& playerStart) const;
  WorldV3Countries DrawStartCountries(int amount, const WorldV3CountryModel& playerStart) const;
  WorldV3PlayerModel CreateOpponent();
  void PlayPool(std::size_t pool, Turn& turn);
  bool TakeACountry(WorldV3PlayerModel& rival, const WorldV3CountryModel& from, Turn& turn);
  bool Attack(WorldV3PlayerModel& rival, const WorldV3CountryModel& country, Turn& turn);
  void BreakOff();
  void UpdateLeader();

  WorldV3StateModel state_;
  struct CreatedCallback {
    Subscription subscription;
    std::function<void()> call;
  };
  std::multimap<int, CreatedCallback> createdCallbacks_;
  std::uint64_t subscriptions_ = 0;
  bool isLoaded_ = false, isCreated_ = false, isChanged_ = false, isGoldenShieldActive_ = false;
};

}  // namespace game
