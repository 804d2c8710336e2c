#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "game/common/helpers/Table.h"
#include "game/run/flow/SceneLoader.h"
#include "game/world/WorldMapController.h"
#include "game/world/WorldMapLink.h"
#include "game/world/WorldV3Controller.h"
#include "game/world/country/CountryMilestonesController.h"
#include "game/world/country/CountryShapesController.h"
#include "game/world/country/WorldV3CountryFillScreen.h"
#include "game/world/country/WorldV3HomeController.h"
#include "game/world/country/WorldV3HomeView.h"
#include "game/world/map/WorldV3PlayerProfilePictureController.h"
#include "game/world/quests/WorldMapQuestManager.h"
#include "game/world/quests/WorldMapQuestTaskManager.h"
#include "game/world/quests/WorldV3QuestController.h"
#include "game/world/rivals/WorldV3GoldenShieldController.h"
#include "game/world/rivals/WorldV3SimulationController.h"
#include "game/world/state/WorldV3ContinentSegmentationController.h"
#include "game/world/state/WorldV3EconomyController.h"
#include "game/world/state/WorldV3UsaStatesAsCountriesController.h"
#include "scenes/world/WorldTemplates.h"

namespace scenes {
using namespace game;

namespace {
struct RewardsTable {
  struct Countries {  // limits of the coins that wait for a player who is away, see WorldV3EconomyController
    int mostHours = 1, mostWaiting = 0;
    static const base::Record& Fields();
  } countries;
  static const base::Record& Fields();
};
RECORD_FIELDS(RewardsTable::Countries, mostHours, mostWaiting)
RECORD_FIELDS(RewardsTable, countries)
}  // namespace

void AddWorldMap(Scene& scene, SceneLoader& flow) {
  GameObject& rules = scene.AddObject("World rules");
  rules.Add<WorldV3SimulationController>();
  rules.Add<WorldV3ContinentSegmentationController>();
  WorldV3EconomyController& economy = rules.Add<WorldV3EconomyController>();
  static const RewardsTable::Countries& countries = ReadTable<RewardsTable>("tables/rewards.json").countries;
  economy.mostHours = countries.mostHours;
  economy.mostWaiting = countries.mostWaiting;
  rules.Add<WorldV3GoldenShieldController>();
  rules.Add<WorldMapQuestManager>();
  rules.Add<WorldMapQuestTaskManager>();
  rules.Add<WorldV3QuestController>();
  rules.Add<WorldV3PlayerProfilePictureController>();
  rules.Add<WorldV3UsaStatesAsCountriesController>();
  rules.Add<CountryShapesController>();
  WorldV3Controller& world = rules.Add<WorldV3Controller>();
  world.countryFillScreen = AddFillScreen(scene, false);
  world.countryFillScreenCountryMilestones = AddFillScreen(scene, true);
  world.secondsToHome = 1;
  world.secondsBehindClouds = 0.2f;
  AddFullMap(rules);
  rules.Add<WorldMapLink>();

  GameObject& view = scene.AddObject("World map");
  view.SetActive(false);
  view.Add<WorldMapController>();
  WorldV3HomeController& home = rules.Add<WorldV3HomeController>();
  home.homeView = AddHomeScreen(view);
  home.countsGames = true;
  rules.Add<CountryMilestonesController>();
  flow.worldMap = view;
}

}  // namespace scenes
