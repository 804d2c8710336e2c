#include "debugger/pages/VortelWorldMapDebug.h"

#include "base/Log.h"
#include "debugger/DebuggerCanvas.h"
#include "debugger/Screen.h"
#include "engine/scene/Transform.h"
#include "game/flow/SceneLoader.h"
#include "game/meta/worldmap/WorldMapController.h"
#include "game/meta/worldmap/WorldV3ContinentSegmentationController.h"
#include "game/meta/worldmap/WorldV3Controller.h"
#include "game/meta/worldmap/WorldV3QuestController.h"
#include "game/meta/worldmap/WorldV3SimulationController.h"

namespace debugger {

namespace {
void FillCountry() {
  const Ref<SceneLoader> flow = SceneLoader::Instance();
  const Ref<WorldMapController> map =
      flow && flow->worldMap ? flow->worldMap->FindBelow<WorldMapController>() : nullptr;
  if (!map || flow->IsInLevel() || flow->IsSagaMap()) return LogWarning("The world map is not the home screen now.");
  DebuggerCanvas::Instance->Close();
  map->SetMainViewProgress(100);
}

void CompleteContinent() {
  const auto continents = WorldV3ContinentSegmentationController::Instance();
  if (!continents) return LogWarning("There are no continents in the loaded scenes.");
  continents->forceUnlockContinent = true;
  CallAfter(continents.Get(), RealSeconds(12.5), [continents] { continents->forceUnlockContinent = false; });
  FillCountry();
}

// Does something with the world when there is one, and shows it.
void Change(const std::function<void(WorldV3SimulationController&)>& change) {
  const auto world = WorldV3SimulationController::Instance();
  if (!world || !world->IsCreated()) return LogWarning("The world has not begun yet.");
  change(*world);
  world->Save();
  world->Change.Raise();
}

void TakeAllCountriesButOne() {
  const auto home = WorldV3Controller::Instance();
  const WorldV3CountryModel* playing = home ? home->CurrentPlayerPlayingCountry() : nullptr;
  if (!playing) return LogWarning("The player has no country to play for.");
  Change([playing](auto& world) { world.DEBUG_SetAllCountriesOwnedExceptOne(*playing); });
}

void BeginQuest() {
  if (const auto quests = WorldV3QuestController::Instance()) quests->TrySetQuestAvailable(true);
}
}  // namespace

void VortelWorldMapDebug::SetupScreen(Screen& screen) {
  screen.Button("GAIN PROGRESS IN CURRENT COUNTRY", FillCountry);
  screen.Button("COMPLETE CURRENT CONTINENT", CompleteContinent);
  screen.Button("GET ALL COUNTRIES EXCEPT ONE", TakeAllCountriesButOne);
  screen.Separator(24);
  screen.Button("Let the rivals play", [] { Change([](auto& world) { world.Step(true); }); });
  screen.Button("Get 3 shields", [] { Change([](auto& world) { world.AddUserShields(3); }); });
  screen.Button("Lose 3 shields", [] { Change([](auto& world) { world.AddUserShields(-3); }); });
  screen.Button("Begin a quest", BeginQuest);
}

}  // namespace debugger
