/*
 * Puts the race into its two places, the map and the levels. Each gets a progress bar and a
 * manager, and the manager is passed as the RaceHost to the same two functions that bind the
 * popups. The bar comes from RaceBar and starts inactive.
 */
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Group.h"
#include "game/home/races/RaceModeManager.h"
#include "game/home/races/RaceModeRaceProgressUI.h"
#include "game/home/races/RaceModeSagaMapManager.h"
#include "game/home/races/RaceModeUIDuringGameplay.h"
#include "game/home/sagamap/SagaMapView.h"
#include "game/parts/popups/ScenePopupBindings.h"
#include "game/run/hud/UI.h"
#include "scenes/home/races/RaceBar.h"
#include "scenes/home/races/RaceTemplates.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"

namespace scenes {
using namespace game;

void AddRaceOnMap(GameObject& managers, Rect& screen, SagaMapView& view) {
  GameObject& object = managers.AddChild("Race");  // inactive if races are off
  RaceModeSagaMapManager& race = object.Add<RaceModeSagaMapManager>();
  race.sagaMapView = view;
  race.progressUI = AddRaceBarOnHome(screen, 1, 232);
  ScenePopupBindings& popups = object.Add<ScenePopupBindings>();
  BindRaceOffer(popups, race);
  BindRaceResults(popups, race);

  Rect& place = screen.AddPanel("Race button", Layout::TopRight({132, 160}, {29, 222}));
  // The function returns the button's label, so the button itself is looked up above it. The
  // manager gets the whole panel, which stays hidden until it is switched on.
  const Label& text =
      kit::AddEventButton(place, "Race", Layout::Top({132, 132}, 0), Hue::Coral, "icons/chequered-flag", Say("RACE"));
  text.FindAbove<Button>()->Clicked.Add(&race, &RaceModeSagaMapManager::ShowStartPopup);
  race.raceButton = place.Object();
  place.Object().SetActive(false);
}

// `hud` must have a UI whose `belowSettings` is already set.
void AddRaceInLevels(Scene& scene, GameObject& hud) {
  constexpr float size = 0.82f;  // keeps the tower visible
  Rect& screen = hud.Get<UI>()->belowSettings->Area();
  Rect& place = screen.AddPanel("Race", Layout::At({0, 0.5f}, raceBarSize * size, {8, 0}));
  // Sits on the place and not on the bar, which AddRaceBar leaves inactive, so this component can
  // still run.
  place.Object().Add<RaceModeUIDuringGameplay>();
  RaceModeRaceProgressUI& bar = AddRaceBar(place, Layout::Center(raceBarSize));
  bar.Place().SetScale(size);

  GameObject& object = scene.AddObject("Race");
  RaceModeManager& race = object.Add<RaceModeManager>();
  race.progressUI = bar;
  ScenePopupBindings& popups = object.Add<ScenePopupBindings>();
  BindRaceOffer(popups, race);
  BindRaceResults(popups, race);
}

}  // namespace scenes
