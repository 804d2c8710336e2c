#pragma once
#include <memory>
#include <vector>

#include "game/common/Game.h"
#include "game/parts/widgets/TapGuard.h"
#include "game/world/WorldV3WorldOpenModel.h"
#include "game/world/map/WorldV3CameraController.h"
#include "game/world/map/WorldV3CountryView.h"
#include "game/world/map/WorldV3MapSights.h"
#include "game/world/state/WorldV3PickableCountries.h"

namespace game {
class Confetti;
class WorldV3ContinentMapView;
class WorldV3PlayerBubbleIndicatorView;
class WorldV3PlayerSkinView;
class WorldV3QuestBubbleIndicatorView;

// Draws the map of the world when it opens or a country changes its owner. First plays what is new: a taken country, an
// opened continent, the countries to choose. Add this component to the map's object.
class WorldV3MapView : public Component {
 public:
  // ---- set in the scene ----
  Ref<WorldV3MapSights> sights;
  Ref<WorldV3CameraController> camera;
  Ref<WorldV3ContinentMapView> continentMapView;
  Ref<WorldV3PlayerSkinView> playerSkinView;
  Ref<WorldV3PlayerBubbleIndicatorView> playerBubbleIndicatorView;
  Ref<WorldV3QuestBubbleIndicatorView> questBubbleIndicatorView;
  Ref<GameObject> footerContainer;     // buttons and panels; hidden during a choice or a reward
  Ref<Rect> chooseCountryToFillPanel;  // asks the player to choose
  Ref<Confetti> confetti;
  // Large countries get more confetti: each unit of the country's diagonal adds this fraction of the usual number of
  // pieces, up to four times that number in total. The unit is that of `confetti`, whose object is scaled.
  float confettiBurstCountMultiplier = 0.03f;
  bool prefersVisibleCountries = false;  // offers tiny countries only if there are fewer than two others
  // True: the player has just seen the won country fill the screen. So the map begins close to the full country, and
  // flies back until the country has shrunk into its place. False: the map fills the country itself.
  bool shrinksTaken = false;
  // Space for marks, and the space around a won country before it shrinks.
  WorldV3CameraController::Margins aroundChoice, aroundCountry, aroundTaken;

  void UpdateView(const WorldV3CountryModel* playerCountry, const WorldV3WorldOpenModel& openModel);
  void Clear();
  const std::vector<std::unique_ptr<WorldV3CountryView>>& AllCountries();
  WorldV3CountryView* GetCountryView(const WorldV3CountryModel* country);  // null if the country is not on the map

  void UpdateQuest();  // call also while the map is open: a new quest may have begun

  // ---- choosing a country ----
  Event<> BeforeChoice;    // the next countries are about to be offered
  bool isLogOpen = false;  // the activity log covers the map: the offer waits until this is false
  const WorldV3Countries& ChoosableCountries() const { return choosablePlayerCountries_; }
  // False until the player has had time to see the choice. It appears by itself, and cannot be undone.
  bool TakesChoice() const { return !choiceGuard_.IsHolding(); }
  void ShowChoosableCountriesPickIndicators();
  bool IsChoiceInSight() const;  // true if at least one country to choose is visible
  void LookAtChoice();           // flies to where the countries to choose are visible
  void HidePickIndicatorsExceptFor(const WorldV3CountryModel& country);

  // ---- interface ----
  void ToggleUI(bool isShown);
  void SetBubblesEnabled(bool player, bool quest);  // the buttons that point to invisible places
  void ShowIndicatorsForCountry(WorldV3CountryView& country, bool instantly);
  void ShowUIAndCountryIndicatorsAnimated();
  Event<> PanelsEnter;  // the panels return after an animation

  Routine PlayCountryUnlockAnimation(WorldV3CountryView* country);
  void LightUp(WorldV3CountryView& country);  // lights up the country when its continent opens

 private:
  void UpdateOwners();
  void ShowUIAnimated();
  void UpdateViewForOther(const WorldV3CountryModel* playerCountry, const WorldV3WorldOpenModel& openModel);
  void UpdateViewForChoose(const WorldV3CountryModel* playerCountry, bool isFillingCountryUnlocked);
  void Play(Routine steps);
  void ShowOwners(bool instantly);
  void ShowProgress(const WorldV3CountryModel* filling);
  void ShowOtherFlags(const WorldV3CountryModel* taken);
  Routine Choose(WorldV3CountryView* taken, bool isFillingCountryUnlocked);
  Routine KeepChoiceInSight();
  std::vector<Vec2> AroundChoice(const WorldV3CountryModel* taken);
  Routine Reward(WorldV3CountryView* taken);
  void ShowLarge(const WorldV3CountryView& taken);
  Routine ShowTaken(WorldV3CountryView* taken, std::vector<Vec2> around, WorldV3CameraController::Margins margins);
  void Celebrate(const WorldV3CountryView& country);
  // Returns places around the country and, unless it is null, the country of the quest.
  static std::vector<Vec2> Around(const WorldV3CountryModel& country, const WorldV3CountryModel* quest = nullptr);

  std::vector<std::unique_ptr<WorldV3CountryView>> countries_;
  WorldV3Countries choosablePlayerCountries_;
  TapGuard choiceGuard_;
  std::vector<Vec2> aroundChosen_;  // places that are visible during a choice; see AroundChoice
  const WorldV3CountryModel* shownQuest_ = nullptr;
  int confettiBurstCountOriginal_ = 0;
  RoutineHandle playing_;
};

}  // namespace game
