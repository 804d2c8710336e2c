#pragma once
#include <memory>
#include <vector>

#include "game/Game.h"
#include "game/meta/worldmap/WorldV3WorldOpenModel.h"
#include "game/meta/worldmap/map/WorldV3CameraController.h"
#include "game/meta/worldmap/map/WorldV3CountryView.h"
#include "game/meta/worldmap/map/WorldV3MapSights.h"
#include "game/meta/worldmap/rules/WorldV3PickableCountries.h"

namespace game {
class Confetti;
class WorldV3ContinentMapView;
class WorldV3PlayerBubbleIndicatorView;
class WorldV3PlayerSkinView;
class WorldV3QuestBubbleIndicatorView;

// Draws the map of the world anew whenever it opens or a country changes hands, and plays what the player shall see
// first: a country that is taken, a continent that opens, the countries to choose from. Lies on the map's object.
class WorldV3MapView : public Component {
 public:
  // ---- placed by the author ----
  Ref<WorldV3MapSights> sights;
  Ref<WorldV3CameraController> camera;
  Ref<WorldV3ContinentMapView> continentMapView;
  Ref<WorldV3PlayerSkinView> playerSkinView;
  Ref<WorldV3PlayerBubbleIndicatorView> playerBubbleIndicatorView;
  Ref<WorldV3QuestBubbleIndicatorView> questBubbleIndicatorView;
  Ref<GameObject> footerContainer;     // all buttons and panels
  Ref<Rect> chooseCountryToFillPanel;  // asks the player to choose
  Ref<Confetti> confetti;
  float confettiBurstCountMultiplier = 0.03f;  // more of it over large countries, up to four times
  bool showsTakenFirst = false;  // a full country from nearby, before the choice; else from where both are in sight
  WorldV3CameraController::Margins aroundChoice, aroundCountry;  // of the marks there

  void UpdateView(const WorldV3CountryModel* playerCountry, const WorldV3WorldOpenModel& openModel);
  void Clear();
  const std::vector<std::unique_ptr<WorldV3CountryView>>& AllCountries();
  WorldV3CountryView* GetCountryView(const WorldV3CountryModel* country);  // null: it is not on the map

  void UpdateQuest();  // also while the map is open: another one may have begun

  // ---- the choice ----
  const WorldV3Countries& ChoosableCountries() const { return choosablePlayerCountries_; }
  void ShowChoosableCountriesPickIndicators();
  bool IsChoiceInSight() const;  // one of them is enough
  void LookAtChoice();           // flies to where all of them are seen
  void HidePickIndicatorsExceptFor(const WorldV3CountryModel& country);

  // ---- what lies over it ----
  void ToggleUI(bool isShown);
  void SetBubblesEnabled(bool player, bool quest);  // that point to what is not seen
  void ShowIndicatorsForCountry(WorldV3CountryView& country, bool instantly);
  void ShowUIAndCountryIndicatorsAnimated();
  Event<> PanelsEnter;  // they come back after something was played

  Routine PlayCountryUnlockAnimation(WorldV3CountryView* country);
  void LightUp(WorldV3CountryView& country);  // its continent has opened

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
  std::vector<Vec2> AroundChoice(const WorldV3CountryModel* taken) const;
  Routine Reward(WorldV3CountryView* taken);
  void Celebrate(const WorldV3CountryView& country);
  void Frame(const WorldV3CountryModel& country);  // with what lies round it

  std::vector<std::unique_ptr<WorldV3CountryView>> countries_;
  WorldV3Countries choosablePlayerCountries_;
  std::vector<Vec2> aroundChosen_;  // them, and where he comes from
  const WorldV3CountryModel* shownQuest_ = nullptr;
  int confettiBurstCountOriginal_ = 0;
  RoutineHandle playing_;
};

}  // namespace game
