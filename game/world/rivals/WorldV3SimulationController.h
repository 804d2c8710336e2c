#pragma once
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "base/Event.h"
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"
#include "game/parts/namesandphotos/PseudoPool.h"
#include "game/world/state/WorldV3PickableCountries.h"
#include "game/world/state/WorldV3StateModel.h"

namespace game {
class WorldV3BoundsModel;

// The world: the player, the generated rivals, and the owner of each country. Change owners with SetCountryOwner. Call
// Save after changes.
class WorldV3SimulationController : public SingletonMB<WorldV3SimulationController> {
 public:
  PseudoPool nicknames;  // of rivals
  // Rivals get their first countries in different regions. If this list is empty, or if the player has to open
  // continents first, the continents are the regions.
  std::vector<Ref<WorldV3BoundsModel>> regionBounds;
  Event<> Change;                                   // owners were changed for a test
  Event<const WorldV3CountryModel&> ShieldsChange;  // the player has broken a shield of the country's owner
  Event<> ShieldReplenish;                          // the player has got new shields

  // ---- creating the world ----
  void Load();  // loads the stored world; call it after all subscriptions
  bool IsCreated() const { return isCreated_; }
  void Create(const WorldV3CountryModel& playerStartCountry);  // keeps a world that exists or is stored
  // Adds rivals to an existing world without them, if they are enabled and the player is filling a country.
  void WelcomeOpponents();
  // The lowest priority is called first. Calls back immediately if the world exists.
  Subscription SubscribeOnCreated(int priority, const std::function<void()>& callback);
  void Save();  // at the end of the frame, with the preferences; immediately while this object is inactive

  // ---- players and countries ----
  const WorldV3StateModel& StateModel() const { return state_; }
  WorldV3StateModel& ChangeState() { return state_; }  // only for the other rules of the world map
  const WorldV3PlayerModel& LocalPlayer() const { return state_.localPlayer; }
  std::vector<WorldV3PlayerModel*> AllOpponents();
  std::vector<WorldV3PlayerModel*> AllPlayers();  // the player is last
  WorldV3PlayerModel* GetCountryOwner(const WorldV3CountryModel& country);
  // For countries that the player owns or has owned.
  WorldV3CountryUpgradeModel& GetCountryUpgradeState(const WorldV3CountryModel& country);
  WorldV3CountryUpgradeModel* TryCreateUpgradeStateForCountry(const WorldV3CountryModel& country);  // null if it exists
  bool HasPendingNotifications() const { return !state_.attackLogPendingEntries.empty(); }
  // Returns up to ten countries that the player can fill next, roughly by distance from the player's latest country. A
  // quest's country only counts if no other is left.
  WorldV3Countries GetPickableCountries(bool excludePlayerCurrentFillingCountry, bool excludeLockedContinents) const;

  // ---- changes ----
  // `player` may be null: no owner. Returns 1 if a rival has taken the country from the player, otherwise 0.
  int SetCountryOwner(const WorldV3CountryModel& country, WorldV3PlayerModel* player);
  void Step(bool canInteractWithPlayer);  // the rivals' turn
  // Rivals attack the player this many times, whatever the distance: each time the rival and the country that the
  // activity log names least. Two countries are safe: the one that the player is filling, and the only one that the
  // player has left. Shields work as in Step.
  void AttackPlayer(int attacks);
  // `restartsWaiting`: the wait for the next new shield begins again.
  void AddUserShields(int shields, bool restartsWaiting = false);
  void TryReplenishShields();
  void SetGoldenShieldActive(bool active);
  void AddPendingActivityLogEntry(const WorldV3CountryModel& country, const WorldV3PlayerModel& player,
                                  WorldV3AttackLogEntryTypes type);
  int ReadActivityLog();  // moves pending entries to the history, and returns their number

  // ---- for tools ----
  static void DeleteStored();                             // deletes the stored world; the next start begins a new one
  static void SetStored(const WorldV3StateModel& state);  // the next start continues this world
  void Restore(const WorldV3StateModel& state);           // replaces the running world

  // ---- for testers ----
  void DebugSetAllCountriesOwned();            // except the rivals' countries
  void DEBUG_SetAllCountriesOwnedExceptOne();  // also except the country that is being filled
  void DebugSetAllCountriesOwnedIncludingOpponentsMinusOne();
  // Gives the player one or two countries and coins, then the rivals act.
  void DebugStepPlayerAndOpponents();
  void DebugStepOpponents();
  void DebugGivePlayerShields() { AddUserShields(WorldV3PlayerModel::mostShields); }
  void DebugClearPlayerShields() { AddUserShields(-WorldV3PlayerModel::mostShields); }
  void DebugSetBackReplenishDateForOneShield();
  void DebugReset();  // creates a new world

  // ---- for callers outside this game ----
  double RemainingShieldReplenishTime() const;  // in seconds
  void UnsubscribeOnCreated(Subscription subscription);

 private:
  void OnLateFrame() override { Store(); }
  void OnPause(bool paused) override;
  void OnDisabled() override { Store(); }
  void Store();
  static void DropChanges();  // changes that are not stored yet
  struct Turn;                // what the rivals may still do in a Step or AttackPlayer
  void RunCreatedCallbacks();
  void OwnAllFreeCountries(const WorldV3CountryModel* except);
  void SpawnOpponents(int amount, const WorldV3CountryModel& playerStart);
  struct Region;  // a place where rivals begin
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
