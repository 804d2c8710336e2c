#pragma once
#include <optional>
#include <vector>

#include "base/Event.h"
#include "base/Routine.h"
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"
#include "game/world/WorldV3WorldOpenModel.h"
#include "game/world/country/WorldV3AbstractCountryFillScreen.h"
#include "game/world/state/WorldV3PersistenceController.h"
#include "game/world/state/WorldV3PickableCountries.h"

namespace game {

// Leads the player through the world: which country is being filled, what a level adds, what follows a full country,
// and when the rivals act. Add this component to the object of WorldV3SimulationController. Keep this object active
// while the home screen is loaded. WorldMapController reports levels.
class WorldV3Controller : public SingletonMB<WorldV3Controller> {
 public:
  static constexpr float fullCountry = 0.995f;  // from this progress on, the country belongs to the player

  // ---- set in the scene; each may be null ----
  Ref<WorldV3AbstractCountryFillScreen> countryFillScreen, countryFillScreenCountryMilestones;  // plain; with gifts
  std::vector<Ref<GameObject>> worldBgs;                                                        // backgrounds
  // Seconds after a choice: while clouds close over the map, and while they still cover the home screen.
  float secondsToHome = 1.9f, secondsBehindClouds = 1.5f;

  // ---- events ----
  Event<bool, const WorldV3WorldOpenModel&> Open;  // the map of the world opens; false: it closes
  Event<const WorldV3CountryModel&> OnCountryComplete;
  Event<> OnAnimationStart;     // a video, the fill screen or the choice of a country is about to cover the home screen
  Event<> OnAnimationComplete;  // the home screen can return

  // ---- the player's state ----
  static bool IsActive();
  static bool IsCountryActive(const WorldV3CountryModel& country) { return country.IsActive(); }
  static std::vector<const WorldV3CountryModel*> AllActiveCountries() { return WorldV3Atlas::ActiveCountries(); }
  static const WorldV3CountryModel* GetCountryByCode(const std::string& code) { return WorldV3Atlas::Find(code); }
  const WorldV3CountryModel* CurrentPlayerFillingCountry() const;  // null before the world is created
  // Returns the quest's country during the level of a quest, otherwise CurrentPlayerFillingCountry.
  const WorldV3CountryModel* CurrentPlayerPlayingCountry() const;
  float CurrentPlayerFillingProgress() const;  // 0 to 1; 0 in a completed world
  // True in the first levels, which fill no country. Always false if countries have gifts.
  bool IsFirstTimeUserExperience() const;
  bool IsInWorldCompletedMode() const;  // the player owns every country
  bool IsRoundArena() const { return IsFirstTimeUserExperience() || IsInWorldCompletedMode(); }  // shows a round island

  // ---- actions ----
  void Initialize();  // loads or creates the world, if this has not happened yet
  void TryCreateWorld();
  // The country in which the player lives, according to the device.
  const WorldV3CountryModel& GetPlayerStartCountry() const;
  void OnGameEnd(bool isLost = false);  // adds ServiceLocator::LastCompletedPercent to the country
  void OnMainMenuOpened();
  // Shows a video that fills the fraction `bucket` of the country, and calls `watched` if the player has watched it.
  // Does nothing if the country is full or no video is ready.
  void PaintForVideo(float bucket, std::function<void()> watched = {});
  void OpenWorld(WorldV3WorldOpenModel openModel);
  void OpenWorldChooseCountryInstantly() { OpenWorld({.openType = WorldV3WorldOpenTypes::ChooseInstantly}); }
  void OnFooterMenuClicked();  // opens the map for looking around
  void CloseWorld();
  void SetBGVisibility(bool isVisible);

 private:
  void OnStart() override;
  void OnDisabled() override;
  Ref<WorldV3AbstractCountryFillScreen> CurrentFillScreen() const;

  struct Fill {  // progress of a country by a level or a paint bucket
    const WorldV3CountryModel* country = nullptr;
    float points = 0;  // in percent of the country
    float from = 0, to = 0;
    bool isFirstTime = false, isQuest = false, isPaint = false;
  };
  void LetRivalsAttack();
  void TakeIn(float points, bool isPaint);
  void FillCountry(float points, bool isPaint);
  float CountFirstGame();
  void ChooseNext(const WorldV3CountryModel& taken);
  void TakeInQuest(float points);
  void TrySimulateWorldStep();
  void LeaveWorldCompletedMode();
  void ShowFill(const Fill& fill);
  void OnCountryFillContinueClicked();
  void OnCountryPaintbucketClicked();

  bool OwnsWorld() const;  // true if no country is left to fill
  void GiveToPlayer(const WorldV3CountryModel& country);
  void WinCountry(const WorldV3CountryModel& country);
  std::optional<WorldV3PendingContinentUnlockModel> FinishCountry(const WorldV3CountryModel& country);
  void FinishCountryOfLastStart();
  void OnFillCountryClicked(const WorldV3CountryModel& country, const WorldV3WorldOpenModel& openModel);
  void ShowUnseenContinent(WorldV3WorldOpenModel& openModel);
  void OnMapClosed();
  Routine MoveTo(const WorldV3CountryModel* chosen);
  Routine StartGame();

  WorldV3PersistenceController stored_;
  bool isInitialized_ = false, isOpened_ = false;
  bool hasTakenIn_ = false;  // true if a level or a video has added progress since the program start
  bool isFrozen_ = false;
  bool isLevelLost_ = false;  // the latest level that was added was lost
  Fill fill_;                 // what the fill screen shows
  // A continent that was opened by a quest's country from an earlier start. The map shows this when it opens next.
  std::optional<WorldV3PendingContinentUnlockModel> unseenContinent_;
};

}  // namespace game
