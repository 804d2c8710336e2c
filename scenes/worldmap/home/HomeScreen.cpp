/*
 * Builds the home screen with the country that is being filled, and fills in the fields of the
 * WorldV3HomeView that runs it. The country and the buttons get a canvas each, so a least height
 * can be set for the country without scaling the buttons. A small component on the same object
 * greets the player whenever the screen is enabled.
 */
#include "scenes/worldmap/home/HomeScreen.h"

#include "engine/scene/GameObject.h"
#include "engine/ui/Canvas.h"
#include "game/flow/SagaMapStartupEventsRunner.h"
#include "game/meta/rewards/ChestRoadManager.h"
#include "game/meta/worldmap/WorldV3CountryFillView.h"
#include "game/meta/worldmap/WorldV3HomeView.h"
#include "game/ui/LocalizationManager.h"
#include "game/ui/NavBarFollowers.h"
#include "scenes/kit/Kit.h"
#include "scenes/map/MapButtons.h"

namespace scenes {
using namespace game;

namespace {
// What waits for the player here, as on the map of levels.
class HomeGreetings : public Component {
  void OnEnabled() override { StartRoutine(Greet()); }
  Routine Greet() {
    co_await RealSeconds(1);  // he may only pass by
    // Awaited, so that the chest is offered only after the startup event has run its course. If
    // there is no runner, the chest's turn comes at once.
    if (const auto events = First<SagaMapStartupEventsRunner>()) co_await events->RunFirst();
    if (const auto chests = ChestRoadManager::Instance()) chests->TryShowEventChest();
  }
};

void AddCountry(WorldV3HomeView& view, Rect& safe) {
  view.flag = safe.AddChild<Picture>("Flag", Layout::Top({168, 126}, 210));
  view.flag->SetRounding(30);
  view.title = kit::AddText(safe, "Country name", Layout::Top({1000, 120}, 350), kit::Title(88));
  view.countryFillView = safe.AddChild<WorldV3CountryFillView>("Country", Layout::Center({960, 960}, {0, 90}));
  view.percentage = kit::AddText(view.countryFillView->Area(), "Percent", Layout::Center({600, 220}, {0, 30}),
                                 kit::Outlined(160, "8A3F06", "6E3004"));
}

void AddButtons(WorldV3HomeView& view, Rect& safe) {
  // The layout wants the lower edge, so the height of 184 is subtracted to put the upper edge at
  // playButtonTop.
  Rect& place = safe.AddPanel("Play button", Layout::Bottom({1080, 184}, playButtonTop - 184));
  // Sits on the strip and not on the button, so the level and the world button move along with the
  // play button.
  place.Object().Add<NavBarBannerOffsetFollower>();
  view.play =
      kit::AddButton(place, "Play", Layout::Center({560, 184}), Hue::Mango, LocalizationManager::GetString("PLAY"));
  view.play->Object().FindBelow<Label>()->SetStyle(kit::Title(100, Hue::Mango));
  kit::Breathe(*view.play);
  view.level = kit::AddText(place, "Level", Layout::Center({560, 60}, {0, 140}), kit::Title(50));
  // The strip is 1080 wide and centered. This button spans 334 to 466 right of its middle, clear
  // of the play button, which ends at 280, and of the strip's end at 540.
  view.world = kit::AddRoundButton(place, "World", Layout::Center({132, 132}, {400, 0}), Hue::Lagoon,
                                   "glyphs/globe-hemisphere-west");
}
}  // namespace

WorldV3HomeView& AddHomeScreen(GameObject& worldMap) {
  GameObject& object = worldMap.AddChild("Country home");
  // Must come before HomeGreetings is added, because enabling the object is what starts a
  // greeting.
  object.SetActive(false);
  WorldV3HomeView& view = object.Add<WorldV3HomeView>();
  object.Add<HomeGreetings>();
  Canvas& land = object.AddChild("Country").Add<Canvas>();
  land.SetLeastHeight(2100);  // it stays above the buttons
  AddCountry(view, land.SafeArea());
  Rect& safe = object.AddChild("Buttons").Add<Canvas>().SafeArea();
  AddHomeTop(safe);
  AddButtons(view, safe);
  return view;
}

}  // namespace scenes
