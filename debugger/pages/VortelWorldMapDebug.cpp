#include "debugger/pages/VortelWorldMapDebug.h"

#include "base/Log.h"
#include "debugger/DebuggerCanvas.h"
#include "debugger/Screen.h"
#include "game/common/config/Config.h"
#include "game/common/config/WorldConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/run/flow/SceneLoader.h"
#include "game/world/WorldMapController.h"
#include "game/world/WorldV3DebugOptions.h"
#include "game/world/quests/WorldV3QuestController.h"
#include "game/world/rivals/WorldV3SimulationController.h"
#include "game/world/state/WorldV3ContinentSegmentationController.h"
#include "game/world/state/WorldV3PersistenceController.h"

namespace debugger {

namespace {
// Logs a warning and returns null if the map is not visible.
Ref<WorldMapController> MapAtHome() {
  const Ref<SceneLoader> flow = SceneLoader::Instance();
  const Ref<WorldMapController> map =
      flow && flow->worldMap ? flow->worldMap->FindBelow<WorldMapController>() : nullptr;
  if (map && !flow->IsInLevel() && !flow->IsSagaMap()) return map;
  LogWarning("This works only while the world map is the home screen.");
  return nullptr;
}

void FillCountry() {
  const Ref<WorldMapController> map = MapAtHome();
  if (!map) return;
  DebuggerCanvas::Instance()->Close();
  map->SetMainViewProgress(100);
}

// Returns a configuration in which a single level fills the rest of the country, and reaches all gifts on the way.
VortelWorldMapConfig WithLargeLevels() {
  VortelWorldMapConfig config = Config<VortelWorldMapConfig>();
  config.worldMapFillPoint0 = config.worldMapFillPoint1 = config.worldMapFillPoint2 = 0;
  config.worldMapFillPoint3 = (1 - WorldV3PersistenceController().CurrentCountryProgress()) * 100;
  return config;
}

void CompleteContinent() {
  const auto continents = WorldV3ContinentSegmentationController::Instance();
  if (!continents) return LogWarning("There are no continents in the loaded scenes.");
  if (!MapAtHome()) return;
  continents->forceUnlockContinent = true;
  static Playback unforced;  // restarted by each press, since a tester may complete several continents in a row
  unforced.Stop();
  unforced = CallAfter(continents, RealSeconds(12.5), [continents] { continents->forceUnlockContinent = false; });
  const ConfigOverride aLevelIsEnough(WithLargeLevels());
  FillCountry();
}

using World = WorldV3SimulationController;

// Adds a button that calls `change` if there is a world.
void AddButton(Screen& screen, const std::string& label, void (World::*change)()) {
  screen.Button(label, [change] {
    const Ref<World> world = World::Instance();
    if (!world || !world->IsCreated()) return LogWarning("The world map has not been created yet.");
    (world.Get()->*change)();
  });
}

void BeginQuest() {
  if (const auto quests = Expected<WorldV3QuestController>()) quests->TrySetQuestAvailable(true);
}
void OwnEnoughForContinent() {
  const auto continents = WorldV3ContinentSegmentationController::Instance();
  if (continents) continents->DebugOwnAllCountriesUntilUnlockRequirementMet(false);
}
}  // namespace

void VortelWorldMapDebug::SetupScreen(Screen& screen) {
  screen.Button("GAIN PROGRESS IN CURRENT COUNTRY", FillCountry);
  screen.Button("COMPLETE CURRENT CONTINENT", CompleteContinent);
  AddButton(screen, "GET ALL COUNTRIES EXCEPT ONE", &World::DEBUG_SetAllCountriesOwnedExceptOne);
  screen.Separator(24);
  AddButton(screen, "Get all countries", &World::DebugSetAllCountriesOwned);
  AddButton(screen, "Get the rivals' countries, too", &World::DebugSetAllCountriesOwnedIncludingOpponentsMinusOne);
  screen.Button("Get enough for the next continent", OwnEnoughForContinent);
  screen.Button("Begin a quest", BeginQuest);
  AddButton(screen, "Let the player and rivals play", &World::DebugStepPlayerAndOpponents);
  AddButton(screen, "Let the rivals play", &World::DebugStepOpponents);
  AddButton(screen, "Get all shields", &World::DebugGivePlayerShields);
  AddButton(screen, "Lose all shields", &World::DebugClearPlayerShields);
  AddButton(screen, "Make the next shield due", &World::DebugSetBackReplenishDateForOneShield);
  AddButton(screen, "Reset the world map", &World::DebugReset);
  const auto world = Expected<World>();
  if (!world) return;
  screen.OpenFoldout("Rivals", false);
  for (const WorldV3PlayerModel* rival : world->AllOpponents()) {
    screen.Person(rival->profilePicture, [id = rival->id] { return WorldV3DebugOptions::RowOf(id); });
  }
  screen.CloseFoldout();
}

}  // namespace debugger
