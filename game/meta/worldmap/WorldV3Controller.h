#pragma once
#include <optional>
#include <vector>

#include "base/Event.h"
#include "base/Routine.h"
#include "game/Game.h"
#include "game/kits/SingletonMB.h"
#include "game/meta/worldmap/WorldV3WorldOpenModel.h"
#include "game/meta/worldmap/fill/WorldV3AbstractCountryFillScreen.h"
#include "game/meta/worldmap/rules/WorldV3PersistenceController.h"
#include "game/meta/worldmap/rules/WorldV3PickableCountries.h"

namespace game {

// Leads the player through the world: which country he fills, what a level adds to it, what follows when it is full,
// and when the rivals have their turn. Lies beside the WorldV3SimulationController and awake as long as the home screen
// is loaded; WorldMapController tells it about levels.
class WorldV3Controller : public SingletonMB<WorldV3Controller> {
 public:
  static constexpr float fullCountry = 0.995f;  // from here on it is the player's

  // ---- placed by the author; any may be missing ----
  Ref<WorldV3AbstractCountryFillScreen> countryFillScreen, countryFillScreenCountryMilestones;  // without, with gifts
  std::vector<Ref<GameObject>> worldBgs;                                                        // behind all of it
  float secondsToHome = 1.9f, secondsBehindClouds = 1.5f;  // after a choice: while they close, and at home

  // ---- who wants to know ----
  Event<bool, const WorldV3WorldOpenModel&> Open;  // the map of the world opens; false: it is closed
  Event<const WorldV3CountryModel&> OnCountryComplete;
  Event<> OnAnimationStart;     // a level is taken in
  Event<> OnAnimationComplete;  // that is over, and the home screen can come back

  // ---- where the player stands ----
  static bool IsActive();
  static bool IsCountryActive(const WorldV3CountryModel& country) { return country.IsActive(); }
  static std::vector<const WorldV3CountryModel*> AllActiveCountries() { return WorldV3Atlas::ActiveCountries(); }
  static const WorldV3CountryModel* GetCountryByCode(const std::string& code) { return WorldV3Atlas::Find(code); }
  const WorldV3CountryModel* CurrentPlayerFillingCountry() const;  // null before the world begins
  const WorldV3CountryModel* CurrentPlayerPlayingCountry() const;  // the one of his quest while he plays for it
  float CurrentPlayerFillingProgress() const;                      // 0 to 1; 0 when the world is completed
  bool IsFirstTimeUserExperience() const;                          // never with gifts
  bool IsInWorldCompletedMode() const;                             // every country is his
  bool IsRoundArena() const { return IsFirstTimeUserExperience() || IsInWorldCompletedMode(); }  // no country is shown

  // ---- what happens ----
  void Initialize();  // loads or creates the world; once, when the player has come so far
  void TryCreateWorld();
  const WorldV3CountryModel& GetPlayerStartCountry() const;  // where his device says that he lives
  void OnGameEnd();                                          // takes in ServiceLocator::LastCompletedPercent
  void OnMainMenuOpened();
  // Paint for so much of the country, when he watches one. Nothing happens when it is full.
  void PaintForVideo(float bucket, std::function<void()> watched = {});
  void OpenWorld(WorldV3WorldOpenModel openModel);
  void OpenWorldChooseCountryInstantly() { OpenWorld({.openType = WorldV3WorldOpenTypes::ChooseInstantly}); }
  void OnFooterMenuClicked();  // to look round
  void CloseWorld();
  void SetBGVisibility(bool isVisible);

 private:
  void OnStart() override;
  void OnDisabled() override;
  Ref<WorldV3AbstractCountryFillScreen> CurrentFillScreen() const;

  struct Fill {  // what a level or a bucket of paint does to a country
    const WorldV3CountryModel* country = nullptr;
    float points = 0;  // in hundredths of it
    float from = 0, to = 0;
    bool isFirstTime = false, isQuest = false, isPaint = false;
  };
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

  bool OwnsWorld() const;  // nothing is left to fill
  void GiveToPlayer(const WorldV3CountryModel& country);
  void WinCountry(const WorldV3CountryModel& country);
  std::optional<WorldV3PendingContinentUnlockModel> FinishCountry(const WorldV3CountryModel& country);
  void FinishCountryOfLastStart();
  void OnFillCountryClicked(const WorldV3CountryModel& country, const WorldV3WorldOpenModel& openModel);
  void OnMapClosed();
  Routine MoveTo(const WorldV3CountryModel* chosen);
  Routine StartGame();

  WorldV3PersistenceController stored_;
  bool isInitialized_ = false, isOpened_ = false;
  bool hasTakenIn_ = false;  // since the start
  bool isFrozen_ = false;
  Fill fill_;                                                          // what the fill screen shows
  std::optional<WorldV3PendingContinentUnlockModel> unseenContinent_;  // the next look at the map shows that it is open
};

}  // namespace game
