/*
 * Lays the controls over the map and connects them to the scene loader and the map view.
 * AddMapButtons makes one safe-area canvas; balances, settings and events go into a menu panel
 * that fills it, while PLAY and the ways back get places of their own beside that panel. The view
 * receives those places through its fields. PLAY has to exist before the menu manager and the
 * chests are set up, because both receive its button.
 */
#include "scenes/home/sagamap/MapButtons.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Stack.h"
#include "game/home/sagamap/SagaMapCurrency.h"
#include "game/home/sagamap/SagaMapMainMenuManager.h"
#include "game/home/sagamap/SagaMapView.h"
#include "game/home/tabs/NavBarFollowers.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/PopupLauncher.h"
#include "game/run/flow/SceneLoader.h"
#include "game/save/CurrencyManager.h"
#include "scenes/accounts/AccountTemplates.h"
#include "scenes/home/mapchests/ChestTemplates.h"
#include "scenes/home/races/RaceTemplates.h"
#include "scenes/home/sagamap/SagaMapTemplates.h"
#include "scenes/home/wordhuntpopups/HuntTemplates.h"
#include "scenes/island/MasterOnMap.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"
#include "scenes/run/hud/Purse.h"

namespace scenes {
using namespace game;

namespace {
// Shows the purse for gems once the player has a gem.
class SeenWithGems : public Component {
 public:
  Ref<GameObject> purse;

 private:
  // Listens from the outer panel, which AddGems leaves active while the purse inside it is hidden.
  void OnCreated() override { CurrencyManager::GemChanged.Add(this, &SeenWithGems::Show); }
  // Covers gems owned before the scene started. `purse` must be set by then.
  void OnStart() override { Show(CurrencyManager::GetGem()); }
  // Works one way: after 0, 5 and 0 gems the purse stays visible, because nothing here hides it
  // again.
  void Show(int gems) {
    if (gems > 0) purse->SetActive(true);
  }
};

void AddGems(Rect& screen) {
  Rect& place = screen.AddPanel("Gems", Layout::TopLeft({236, 72}, {536, 80}));
  SeenWithGems& rule = place.Object().Add<SeenWithGems>();
  Rect& purse = place.AddPanel("Purse", Layout::Fill());
  AddGemPurse(purse, Layout::Center({236, 72}));
  rule.purse = purse.Object();
  purse.Object().SetActive(false);
}
}  // namespace

void AddHomeTop(Rect& screen) {
  AddProfileButton(screen, Layout::TopLeft({116, 116}, {34, 58}));
  Rect& coins = screen.AddPanel("Coins", Layout::TopLeft({290, 72}, {196, 80}));
  SagaMapCurrency& purse = coins.Object().Add<SagaMapCurrency>();
  purse.currencyText = kit::AddPurse(coins, "Purse", Layout::Center({290, 72}), "icons/coin");
  AddGems(screen);
  kit::AddRoundButton(screen, "Settings", Layout::TopRight({104, 104}, {28, 64}), Hue::Milk, "glyphs/gear-six")
      .Object()
      .Add<PopupLauncher>()
      .popupId = GamePopupRequests::Settings;
  Rect& events = screen.AddPanel("Events", Layout::TopLeft({132, 340}, {29, 222}));
  events.Object().Add<Stack>().gap = 18;
  AddHuntButton(events);
  AddEventButtonOnMap(events);
}

void AddMapButtons(GameObject& home, SagaMapView& view, SceneLoader& flow) {
  Rect& screen = home.AddChild("Buttons").Add<Canvas>().SafeArea();
  Rect& menu = screen.AddPanel("Menu", Layout::Fill());
  AddHomeTop(menu);
  const auto add = [&](const char* name, const Layout& layout) -> Rect& {
    Rect& place = screen.AddPanel(name, layout);
    place.Object().Add<NavBarBannerOffsetFollower>();
    return place;
  };
  // The offset is for the lower edge: 452 - 184 = 268 puts the top at playButtonTop, which the map
  // camera also uses to place the player's level above PLAY.
  Rect& play = add("Play button", Layout::Bottom({560, 184}, playButtonTop - 184));
  const std::string text = Say("PLAY");
  Button& button = kit::AddButton(play, "Play", Layout::Center({560, 184}), Hue::Mango, text);
  button.Object().FindBelow<Label>()->SetStyle(kit::Title(100, Hue::Mango));
  button.Clicked.Add(&flow, &SceneLoader::OnPlayClicked);
  kit::Breathe(button);
  view.playButton = play.Object();
  menu.Object().Add<SagaMapMainMenuManager>().PlayLevelButton = button;

  // The picture is an arrow to the left, so a turn of 90 degrees points it down and -90 up. Both
  // places are centred at a height of 285 + 75 = 360, as PLAY is at 268 + 92, so these buttons
  // cover each other if shown together.
  const auto addBack = [&](const char* name, float turn) -> GameObject& {
    Rect& place = add(name, Layout::Bottom({150, 150}, 285));
    Button& back =
        kit::AddRoundButton(place, "Back to my level", Layout::Center({150, 150}), Hue::Lagoon, "glyphs/arrow-left");
    back.Object().FindBelow<Picture>()->Place().SetLocalRotation(Rotation::Euler(0, 0, turn));
    back.Clicked.Add(&view, &SagaMapView::StartAutoMoveToMaxLevel);
    place.Object().SetActive(false);
    return place.Object();
  };
  view.goToMaxLevelButtonDown = addBack("Down to my level", 90);
  view.goToMaxLevelButtonUp = addBack("Up to my level", -90);
  // The loader's object carries the race's managers, which must stay active while the map is
  // hidden.
  AddRaceOnMap(flow.Object(), screen, view);
  AddChestsOnMap(home, screen, button);
  AddMapZones(home, screen, view.waterMat);
}

}  // namespace scenes
