#include <algorithm>
#include <utility>

#include "engine/input/Pointer.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Interface.h"
#include "game/common/config/Config.h"
#include "game/common/config/WorldConfigs.h"
#include "game/common/helpers/Orders.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/common/helpers/Rotate.h"
#include "game/home/bonusandbosslevels/ExoticLevelManager.h"
#include "game/home/greetings/SagaMapStartupEventsRunner.h"
#include "game/home/mapchests/ChestRoadManager.h"
#include "game/home/races/RaceModeRaceProgressUI.h"
#include "game/home/tabs/NavBarFollowers.h"
#include "game/parts/islandcommands/GSUIEventHandler.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/PopupHandle.h"
#include "game/parts/widgets/TapGuard.h"
#include "game/run/flow/IWorldMap.h"
#include "game/run/flow/LevelBreak.h"
#include "game/run/flow/SceneLoader.h"
#include "game/world/WorldV3Controller.h"
#include "game/world/country/PaintBucketInMainMenuButtonView.h"
#include "game/world/country/PanelWorldMapController.h"
#include "game/world/country/WorldV3CountryFillIndicatorView.h"
#include "game/world/country/WorldV3CountryFillView.h"
#include "game/world/country/WorldV3HomeView.h"
#include "game/world/quests/WorldV3QuestController.h"
#include "game/world/rivals/WorldV3SimulationController.h"
#include "scenes/home/races/RaceBar.h"
#include "scenes/home/sagamap/MapButtons.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"
#include "scenes/run/ballskins/BallPictures.h"
#include "scenes/world/WorldTemplates.h"
#include "scenes/world/country/FillingCountry.h"

namespace scenes {
using namespace game;

namespace {
// Shows the home screen's pending messages, like the map of levels does.
class HomeGreetings : public Component {
  void OnEnabled() override { StartRoutine(Greet()); }
  Routine Greet() {
    if (IWorldMap::IsNew()) co_return TellNews();
    if (const auto chests = ChestRoadManager::Instance()) chests->OfferAgain();
    if (const auto events = First<SagaMapStartupEventsRunner>()) co_await events->RunFirst(1);
    if (const auto chests = ChestRoadManager::Instance()) chests->TryShowAtHome();
  }

  static void TellNews() {
    const auto news = GamePopupRequests::Show(GamePopupRequests::WorldNews);
    if (!news) return;
    news->Opened.Add([](PopupHandle&) {
      Preferences::Set(PlayerPrefsKeys::WORLD_NEWS_SHOWED, 1);
      LevelBreak::Note(LevelBreak::Screen::WorldNews);
    });
    news->Completed.Add([](PopupHandle& ended) {
      if (ended.Completion == PopupCompletion::Closed) ShowWorld();
    });
  }
  // Opens the world map once, to show the player what there is to win. Closing the map leads back home.
  static void ShowWorld() {
    const auto scenes = SceneLoader::Instance();
    const auto world = IWorldMap::Instance();
    if (world && scenes && !scenes->IsAway()) world->ShowWorldMapView();
  }
};

// The player's ball, hopping on the coast. Rests if the screen was not touched for a while, so that the game need not
// draw new frames.
class HoppingBall : public Component {
 public:
  Ref<Picture> picture;

 private:
  static constexpr double patience = 20;  // seconds

  void OnEnabled() override {
    touched_ = Clock::RealTime();
    Wear();
  }
  void OnFrame() override {
    if (Pointer::IsHeld()) touched_ = Clock::RealTime();
    if (!hops_.IsPlaying() && !IsLeftAlone()) Hop();
  }
  bool IsLeftAlone() const { return Clock::RealTime() - touched_ > patience; }

  void Hop() {
    constexpr float height = 62, time = 0.4f;
    Transform& ball = picture->Place();
    hops_ = Sequence()
                .Then(ball.MoveTo({0, height, 0}, time).Ease(Ease::OutQuad))
                .Then(ball.MoveTo({}, time).Ease(Ease::InQuad))
                .Call([this] { Land(); })
                .Repeat(Tween::Forever)
                .Play(this);
  }
  void Land() {
    Wear();  // the player may have changed the ball here
    if (IsLeftAlone()) hops_.Stop();
  }
  void Wear() {
    constexpr int pixels = 256;
    const SkinData* const worn = WornSkin();
    if (!worn || std::exchange(shown_, worn) == worn) return;
    ShowBall(*picture, "ball at home", *worn, pixels);
  }

  Playback hops_;
  double touched_ = 0;  // real time
  const SkinData* shown_ = nullptr;
};

Rect& AddBall(Rect& country) {
  constexpr float width = 96;
  Rect& place = country.AddPanel("Ball", {{0, 0}, {0, 0}, {0.5f, 0.28f}, {}, {width, width}});
  Picture& shade = kit::AddPicture(place, "Shade", Layout::Bottom({width * 1.2f, 36}, -14), "sprites/dot");
  shade.SetTint(kit::Ink.WithAlpha(0.5f));
  HoppingBall& ball = place.Object().Add<HoppingBall>();
  ball.picture = AddBallPicture(place, width);
  return place;
}

// Keeps the country in the middle of the screen, also when the screen's shape changes. Moves wide countries aside for a
// race's bar at the left edge.
class CountryPlace : public Component {
 public:
  Ref<WorldV3HomeView> home;
  Ref<Rect> rays, glow;
  Ref<GameObject> race;

  void LayOut() {
    constexpr float smaller = 0.84f, aside = 45;
    height_ = Canvas::ScreenSize().y;
    const float room = RoomForCountry();
    const float tight = std::clamp((1700 - height_) / 260, 0.0f, 1.0f);  // 1 on tablets
    const Vec2 middle{0, 60 - room * 0.35f + tight * 34};
    rays->SetLayout(Layout::Center({2600, 2600}, middle));
    glow->SetLayout(Layout::Center({1500, 1500}, middle));
    const Vec2 flag = Vec2{168, 126} * (1 - 0.22f * tight);  // leaves room for the purses
    home->flag->Area().SetLayout(Layout::Top(flag, 360 + room * 0.2f + tight * 4 - flag.y));
    home->title->Area().SetLayout(Layout::Top({660, 120}, 368 + room * 0.2f));  // between the buttons
    const float width = 960 + room * 0.4f - tight * 90;
    Rect& country = home->countryFillView->Area();
    country.SetLayout(Layout::Center({width, width}, middle + Vec2{hasMadeRoom_ ? aside : 0, 0}));
    country.Place().SetScale(hasMadeRoom_ ? smaller : 1);
    home->lowestIndicator = 250 + tight * 220;
  }

 private:
  void OnFrame() override {
    const bool makesRoom = race && race->IsActiveInScene(), isNewShape = height_ != Canvas::ScreenSize().y;
    if (std::exchange(hasMadeRoom_, makesRoom) == makesRoom && !isNewShape) return;
    LayOut();
    const Ref<Rect> bar = race ? race->Place().Parent()->Get<Rect>() : nullptr;
    home->fillIndicatorView->leftmost = makesRoom && bar ? bar->Center().x + bar->Size().x / 2 : 0;
    if (isNewShape) home->AnimateHomeToCurrent(true, false, 0, Ease::Linear);
    home->UpdateIndicatorPosition();  // its place depends on the edge of the screen
  }
  float height_ = 0;
  bool hasMadeRoom_ = false;
};

void AddCountry(WorldV3HomeView& view, Rect& safe, CountryPlace& place) {
  place.home = view;
  place.rays = kit::AddRays(safe, {}, 0.13f).Area();
  place.rays->Object().Add<Rotate>().eulerAngles = {0, 0, 2};
  Picture& glow = kit::AddPicture(safe, "Glow", {}, "sprites/glow");
  glow.SetColor(Color::White.WithAlpha(0.45f));
  place.glow = glow.Area();
  view.flag = safe.AddChild<Picture>("Flag", {});
  view.flag->SetRounding(22);
  view.flag->SetPaper(8);
  TextStyle name = kit::Headline(88);
  name.smallestSize = 34;
  view.title = kit::AddText(safe, "Country name", {}, name);
  view.countryFillView = AddFillingCountry(safe, {}, true);
  place.LayOut();
  Rect& country = view.countryFillView->Area();
  view.fillIndicatorView = AddFillIndicator(country);
  view.playerAvatar = AddBall(country);
}

PaintBucketInMainMenuButtonView& AddBucket(Rect& place) {
  PaintBucketInMainMenuButtonView& offer = place.Object().Add<PaintBucketInMainMenuButtonView>();
  offer.fillText = kit::AddEventButton(place, "Paint bucket", Layout::Center({132, 132}, {-400, 10}), Hue::Grape,
                                       "icons/bucket", "");
  offer.button = offer.fillText->FindAbove<Button>();
  kit::AddPicture(offer.button->Area(), "Video", Layout::At({1, 1}, {62, 62}, {-14, -14}), "icons/clapper-board!");
  return offer;
}

// A button with the number of waiting levels.
std::pair<Ref<GameObject>, Ref<Label>> AddExtraLevels(Rect& panel, const char* name, float distance, const Hue& hue,
                                                      const char* sprite, const char* text) {
  Rect& place = panel.AddPanel(name, Layout::TopRight({132, 160}, {29, distance}));
  const Label& label = kit::AddEventButton(place, name, Layout::Top({132, 132}, 0), hue, sprite, Say(text));
  Label& count = kit::AddCount(*label.FindAbove<Button>()->Get<Rect>(), "Count", Layout::TopRight({50, 50}, {-8, -8}));
  return {place.Object(), count};
}

// Calls the player to the map of the world while there is something new: rivals have attacked, or a quest runs.
class WorldNews : public Component {
 public:
  Ref<GameObject> badge;

 private:
  void OnEnabled() override { asked_ = 0; }
  void OnFrame() override {
    constexpr double interval = 1;  // seconds
    if (Clock::RealTime() - asked_ < interval) return;
    asked_ = Clock::RealTime();
    const auto world = WorldV3SimulationController::Instance();
    badge->SetActive((world && world->HasPendingNotifications()) || WorldV3QuestController::QuestCountry());
  }
  double asked_ = 0;  // real time
};

PanelWorldMapController& AddPanel(WorldV3HomeView& view, Rect& panel) {
  PanelWorldMapController& controller = panel.Object().Add<PanelWorldMapController>();
  panel.Object().Add<GSUIPanel>().controller = controller;
  controller.countsDeclinedOnly = true;
  ExoticLevelManager::mostWaiting = 3;
  Rect& place = panel.AddPanel("Play button", Layout::Bottom({1080, 184}, playButtonTop - 184));
  place.Object().Add<NavBarBannerOffsetFollower>();
  controller.buttonPlay = kit::AddButton(place, "Play", Layout::Center({560, 184}), Hue::Mango, Say("PLAY"));
  controller.buttonPlay->Object().FindBelow<Label>()->SetStyle(kit::Title(100, Hue::Mango));
  kit::Breathe(*controller.buttonPlay);
  controller.textPlay = kit::AddText(place, "Level", Layout::Center({560, 60}, {0, 140}), kit::Title(50));
  controller.buttonWorld = kit::AddRoundButton(place, "World", Layout::Center({132, 132}, {400, 0}), Hue::Lagoon,
                                               "glyphs/globe-hemisphere-west");
  WorldNews& news = place.Object().Add<WorldNews>();
  Label& mark = kit::AddBadge(controller.buttonWorld->Area(), "News", Layout::TopRight({50, 50}, {-8, -8}));
  mark.SetText("!");
  news.badge = mark.Place().Parent()->Object();
  view.paintBucketInMainMenuButtonView = AddBucket(place);
  std::tie(controller.buttonAsmr, controller.textAsmr) =
      AddExtraLevels(panel, "Bonus levels", 222, Hue::Leaf, "icons/wrapped-gift", "BONUS");
  std::tie(controller.buttonBoss, controller.textBoss) =
      AddExtraLevels(panel, "Boss levels", 412, Hue::Coral, "icons/skull-and-crossbones", "BOSS");

  controller.raceProgressUi = AddRaceBarOnHome(panel, 0.72f, playButtonTop);
  return controller;
}

// Covers the buttons at the upper and lower edge when the player returns from the fill screen or from the map: further
// taps at the same place are still meant for those. A tap elsewhere works at once. PLAY stays free. Enabled only while
// a TapGuard holds.
class ReturnCover : public Component {
 public:
  Ref<GameObject> cover;

 private:
  void OnCreated() override {
    if (const auto world = WorldV3Controller::Instance()) world->OnAnimationComplete.Add(this, &ReturnCover::Show);
    Interface::BeforePress.Add(this, &ReturnCover::Watch);
  }
  void Show() {
    constexpr double seconds = 0.8;  // shorter than for a popup, since the player knows this screen
    guard_.Begin(seconds, {.reaction = 0});
    cover->SetActive(true);
    SetEnabled(true);
  }
  void OnFrame() override { Watch(); }
  void Watch() {
    if (!guard_.IsHolding()) return;
    guard_.Update();
    if (guard_.IsHolding()) return;
    cover->SetActive(false);
    SetEnabled(false);
  }
  TapGuard guard_;
};

void AddReturnCover(GameObject& worldMap) {
  constexpr float top = 440, bottom = playButtonTop - 190, beyond = 300;  // also covers the area beyond the safe one
  GameObject& object = worldMap.AddChild("Return");
  Canvas& canvas = object.Add<Canvas>();
  canvas.SetOrder(CanvasOrder::NavBar + 1);
  Rect& cover = canvas.SafeArea().AddPanel("Cover", Layout::Fill());
  const auto add = [&](const char* name, const Layout& layout) -> Picture& {
    Picture& strip = cover.AddChild<Picture>(name, layout);
    strip.SetColor(Color::Clear);
    strip.SetTakesTouches(true);
    return strip;
  };
  add("Top", {{0, 1}, {1, 1}, {0.5f, 1}, {0, beyond}, {0, top + beyond}});
  add("Bottom", {{0, 0}, {1, 0}, {0.5f, 0}, {0, -beyond}, {0, bottom + beyond}})
      .Object()
      .Add<NavBarBannerOffsetFollower>();
  cover.Object().SetActive(false);
  ReturnCover& guard = object.Add<ReturnCover>();
  guard.cover = cover.Object();
  guard.SetEnabled(false);
}
}  // namespace

WorldV3HomeView& AddHomeScreen(GameObject& worldMap) {
  GameObject& object = worldMap.AddChild("Country home");
  object.SetActive(false);
  WorldV3HomeView& view = object.Add<WorldV3HomeView>();
  object.Add<HomeGreetings>();
  Canvas& land = object.AddChild("Country").Add<Canvas>();
  land.SetLeastHeight(leastHomeHeight);
  CountryPlace& place = land.Object().Add<CountryPlace>();
  AddCountry(view, land.SafeArea(), place);
  AddHomeTop(object.AddChild("Top").Add<Canvas>().SafeArea());

  GameObject& panels = worldMap.AddChild("Home panels");
  Rect& safe = panels.Add<Canvas>().SafeArea();
  place.race = AddPanel(view, safe.AddPanel("PanelWorldMap", Layout::Fill())).raceProgressUi->Object();
  GSUIEventHandler& handler = panels.Add<GSUIEventHandler>();
  handler.events = &GSEvents::World();
  handler.panelContainer = safe.Place();
  AddReturnCover(worldMap);
  return view;
}

}  // namespace scenes
