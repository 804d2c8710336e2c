#include "scenes/worldmap/home/HomeScreen.h"

#include "engine/scene/GameObject.h"
#include "engine/ui/Canvas.h"
#include "game/meta/saga/map/SagaMapCurrency.h"
#include "game/meta/worldmap/WorldV3CountryFillView.h"
#include "game/meta/worldmap/WorldV3HomeView.h"
#include "game/ui/GamePopupRequests.h"
#include "game/ui/LocalizationManager.h"
#include "game/ui/NavBarFollowers.h"
#include "game/ui/PopupLauncher.h"
#include "scenes/kit/Kit.h"
#include "scenes/map/MapButtons.h"

namespace scenes {
using namespace game;

namespace {
void AddTop(Rect& safe) {
  Rect& coins = safe.AddPanel("Coins", Layout::TopLeft({290, 72}, {34, 80}));
  coins.Object().Add<SagaMapCurrency>().currencyText =
      kit::AddPurse(coins, "Purse", Layout::Center({290, 72}), "icons/coin");
  kit::AddRoundButton(safe, "Settings", Layout::TopRight({104, 104}, {28, 64}), Hue::Milk, "glyphs/gear-six")
      .Object()
      .Add<PopupLauncher>()
      .popupId = GamePopupRequests::Settings;
}

void AddCountry(WorldV3HomeView& view, Rect& safe) {
  view.flag = safe.AddChild<Picture>("Flag", Layout::Top({168, 126}, 210));
  view.flag->SetRounding(30);
  view.title = kit::AddText(safe, "Country name", Layout::Top({1000, 120}, 350), kit::Title(88));
  view.countryFillView = safe.AddChild<WorldV3CountryFillView>("Country", Layout::Center({960, 960}, {0, 90}));
  view.percentage = kit::AddText(view.countryFillView->Area(), "Percent", Layout::Center({600, 220}, {0, 30}),
                                 kit::Outlined(160, "8A3F06", "6E3004"));
}

void AddButtons(WorldV3HomeView& view, Rect& safe) {
  Rect& place = safe.AddPanel("Play button", Layout::Bottom({1080, 184}, playButtonTop - 184));
  place.Object().Add<NavBarBannerOffsetFollower>();
  view.play =
      kit::AddButton(place, "Play", Layout::Center({560, 184}), Hue::Mango, LocalizationManager::GetString("PLAY"));
  view.play->Object().FindBelow<Label>()->SetStyle(kit::Title(100, Hue::Mango));
  kit::Breathe(*view.play);
  view.level = kit::AddText(place, "Level", Layout::Center({560, 60}, {0, 140}), kit::Title(50));
  view.world = kit::AddRoundButton(place, "World", Layout::Center({132, 132}, {400, 0}), Hue::Lagoon,
                                   "glyphs/globe-hemisphere-west");
}
}  // namespace

WorldV3HomeView& AddHomeScreen(GameObject& worldMap) {
  GameObject& object = worldMap.AddChild("Country home");
  object.SetActive(false);
  WorldV3HomeView& view = object.Add<WorldV3HomeView>();
  Canvas& land = object.AddChild("Country").Add<Canvas>();
  land.SetLeastHeight(2100);  // it stays above the buttons
  AddCountry(view, land.SafeArea());
  Rect& safe = object.AddChild("Buttons").Add<Canvas>().SafeArea();
  AddTop(safe);
  AddButtons(view, safe);
  return view;
}

}  // namespace scenes
