#include <algorithm>

#include "engine/render/Material.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Stack.h"
#include "game/common/helpers/PoolManager.h"
#include "game/home/navbar/NavBarFollowers.h"
#include "game/home/settings/SettingsMainGameplayUI.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/PopupHandle.h"
#include "game/parts/popups/PopupManager.h"
#include "game/parts/widgets/NotificationBanner.h"
#include "game/run/hud/CoinView.h"
#include "game/run/hud/CollectedCoins.h"
#include "game/run/hud/ComboFeedbackData.h"
#include "game/run/hud/FeedbackUI.h"
#include "game/run/hud/FeedbackUIManager.h"
#include "game/run/hud/GameMainMenuManager.h"
#include "game/run/hud/GameplayHudController.h"
#include "game/run/hud/GameplayProgressBar.h"
#include "game/run/hud/GameplayScoreWidget.h"
#include "game/run/hud/PreStartScreen.h"
#include "game/run/hud/UI.h"
#include "game/run/tower/EndlessModeObjects.h"
#include "game/run/tower/FakeFogCanvas.h"
#include "game/run/tower/ThemeManager.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"
#include "scenes/run/finish/FinishTemplates.h"
#include "scenes/run/hud/HudTemplates.h"
#include "scenes/run/hud/Purse.h"
#include "scenes/run/hud/StartMenu.h"
#include "scenes/run/lives/Lives.h"
#include "scenes/run/missions/MissionWidget.h"

namespace scenes {
using namespace game;

namespace {
// Fog over the tower, below everything else.
void AddFog(Rect& screen) {
  Picture& veil = screen.AddChild<Picture>("Fog", Layout::Fill(-400));
  FakeFogCanvas& fog = veil.Object().Add<FakeFogCanvas>();
  fog.image = veil;
  fog.referenceMaterial = Material::Named("trunk");
  fog.alpha = 0.25f;
}

// ---- progress ----

Picture& AddDisc(Rect& parent, const char* name, const Layout& layout, Color color) {
  Picture& disc = parent.AddChild<Picture>(name, layout);
  disc.SetRounding(layout.size.x / 2);
  disc.SetColor(color);
  return disc;
}

Label& AddLevel(Rect& bar, const char* name, float side, const Hue& hue, Ref<Picture>* ground) {
  const Vec2 end{side, 0.5f};
  Picture& edge = AddDisc(bar, name, {end, end, {0.5f, 0.5f}, {}, {100, 100}}, Color::White);
  Picture& disc = AddDisc(edge.Area(), "Ground", Layout::Center({86, 86}), hue.bottom);
  disc.SetMoulded(true);
  if (ground) *ground = disc;
  TextStyle style = kit::Outlined(44, "2A1B5E", "2A1B5E");  // readable on every colour of the bar
  if (&hue == &Hue::Milk) style.outline = style.drop = 0;
  return kit::AddText(edge.Area(), "Number", Layout::Center({78, 60}), style, "",
                      &hue == &Hue::Milk ? hue.outline : Color::White);
}

GameplayProgressBar& AddBar(Rect& place, const Layout& layout, Color color) {
  Rect& bar = place.AddPanel("Progress", layout);
  Rect& track = bar.AddPanel("Track", Layout::Center({720, 42}));
  track.AddChild<Drawing>("Ground", Layout::Fill(-4)).SetPainter([](Brush& brush, Vec2 area) {
    Moulded(brush).Groove({}, area);
  });
  Picture& fill = track.AddChild<Picture>("Fill", Layout::Fill(6));
  fill.SetColor(color);
  fill.SetRounding(15);
  fill.SetMoulded(true);
  fill.SetFill(0);
  GameplayProgressBar& progress = bar.Object().Add<GameplayProgressBar>();
  progress.progressionImage = fill;
  return progress;
}

GameplayProgressBar& AddProgress(Rect& screen) {
  Rect& place = screen.AddPanel("Progress place", Layout::Top({760, 100}, 66));
  GameplayProgressBar& progress = AddBar(place, Layout::Fill(), Color::Hex("FFB21E"));
  Rect& bar = *progress.Get<Rect>();
  progress.fromLevelLabel = AddLevel(bar, "Level", 0, Hue::Mango, &progress.fromLevelBackground);
  progress.toLevelLabel = AddLevel(bar, "Next level", 1, Hue::Milk, nullptr);
  return progress;
}

// ---- texts ----

TextStyle ScoreDigits() {
  TextStyle digits = kit::Grouped(kit::Outlined(140, "2A1B5E", "2A1B5E59"));
  digits.bottomColor = Color::Hex("EAF0FF");
  return digits;
}

Rect& AddScore(Rect& screen) {
  Rect& score = screen.AddPanel("Score", Layout::Top({400, 150}, 176));
  GameplayScoreWidget& widget = score.Object().Add<GameplayScoreWidget>();
  const TextStyle digits = ScoreDigits();
  widget.currentScoreLabel = kit::AddText(score, "Digits", Layout::Fill(), digits);
  widget.endlessLevelScoreLabel =
      kit::AddText(score, "Endless level", Layout::At({0.5f, 1}, {150, 70}, {0, -85}), kit::Gold(54), "", kit::GoldTop);
  TextStyle best = kit::Outlined(58, "2A1B5E", "2A1B5E59");
  best.thousands = digits.thousands;
  widget.topScoreLabel = kit::AddText(score, "High score", Layout::Fill(), best);
  return score;
}

// Visible only above the offer to continue: hidden while any other popup is open.
class ShownOverOffer : public Component {
  void OnStart() override {
    if (const Ref<PopupManager> popups = PopupManager::Instance()) {
      popups->PresentationChanged.Add(this, &ShownOverOffer::Follow);
    }
  }
  void Follow(PopupManager& popups) {
    const auto isOffer = [](const PopupManager::Request& one) {
      return one->Id == GamePopupRequests::Revive || one->Id == GamePopupRequests::MissionRevive;
    };
    Get<Group>()->SetAlpha(std::ranges::all_of(popups.ActivePopups(), isOffer) ? 1.0f : 0.0f);
  }
};

// The progress of a lost run. Stays readable above the offer to continue.
void AddFailure(GameplayHudController& hud, Rect& screen) {
  constexpr int overPopups = 150;
  Canvas& canvas = screen.AddPanel("Failure", Layout::Fill()).Object().Add<Canvas>();
  canvas.SetOrder(overPopups);
  canvas.Object().Add<Group>();
  canvas.Object().Add<ShownOverOffer>();
  hud.scoreAtStake = kit::AddText(canvas.Area(), "Score at stake", Layout::Top({900, 150}, 176), ScoreDigits());
  hud.restartPercentage = kit::AddText(canvas.Area(), "Percentage", Layout::Top({900, 90}, 318), kit::Headline(72));
  Rect& way = canvas.Area().AddPanel("Way", Layout::Top({640, 60}, 414));
  kit::AddGround(way, [](Brush& brush, Vec2 size) { Moulded(brush).Groove({}, size); });
  Picture& done = way.AddChild<Picture>("Done", Layout::Fill(8));
  done.SetColor(Hue::Mango.top);
  done.SetRounding(22);
  done.SetMoulded(true);
  hud.wayDone = done;
  kit::AddPicture(way, "Goal", Layout::At({1, 0.5f}, {112, 112}, {-74, -8}), "icons/chequered-flag!");
  way.Object().SetActive(false);
  hud.newRecord =
      kit::AddText(canvas.Area(), "New record", Layout::Top({900, 96}, 476), kit::Gold(40), "", kit::GoldTop);
  hud.tellsEndlessRecord = false;
}

void AddCoins(UI& ui, Rect& screen) {
  constexpr Vec2 size = {228, 72}, distance = {40, 208};
  constexpr Vec2 corner{1, 1}, coin{0.15f, 0.5f};  // grows away from the score
  const Vec2 place{-distance.x - size.x * (1 - coin.x), -distance.y - size.y * (1 - coin.y)};
  Group& group = screen.AddChild<Group>("Coins", {corner, corner, coin, place, size});
  CoinView& view = group.Object().Add<CoinView>();
  view.currencyText = kit::AddPurse(group.Area(), "Purse", Layout::Center(size), "icons/coin");
  ui.currencyBlock = group.Object().FindBelow<Picture>()->Area();
}

// ---- settings ----

void AddSettings(UI& ui, Rect& screen) {
  constexpr float size = 96, gap = 16;
  const Layout place = Layout::TopLeft({size, size}, {40, 196});
  Button& settings = kit::AddRoundButton(screen, "Settings", place, Hue::Milk, "glyphs/gear-six");
  settings.Clicked.Add(&ui, &UI::SettingsClicked);
  ui.Object().Add<GameMainMenuManager>().settingsSimplerObject = settings.Object();
  Stack& drawer = screen.AddChild<Stack>("Drawer", Layout::TopLeft({size, 4 * (size + gap)}, {40, 196 + size + gap}));
  drawer.gap = gap;  // some buttons may be missing
  const auto add = [&](const char* name, const char* glyph) -> Button& {
    return kit::AddRoundButton(drawer.Area(), name, Layout::Top({size, size}, 0), Hue::Milk, glyph);
  };
  ui.soundButton = add("Sound", "glyphs/speaker-high");
  ui.moreButton = add("More settings", "glyphs/plus");
  ui.moreButton->Object().Add<SettingsMainGameplayUI>().button = ui.moreButton;
  ui.gdprButton = add("Privacy", "glyphs/shield");
  ui.gcButton = add("Leaderboard", "glyphs/ranking");
}

// ---- notifications ----

// Slides in from below the screen.
void AddBanner(Rect& screen) {
  constexpr Vec2 size = {860, 130};
  Rect& banner = screen.AddPanel("Notification", Layout::Bottom(size, -size.y - 400));
  kit::AddGround(banner, [](Brush& brush, Vec2 area) { Moulded(brush).Button({}, area, Hue::Milk); });
  NotificationBanner& notification = banner.Object().Add<NotificationBanner>();
  notification.notificationImage =
      kit::AddPicture(banner, "Picture", Layout::At({0, 0.5f}, {96, 96}, {34, 0}), "icons/bell");
  notification.notificationText =
      kit::AddText(banner, "Text", Layout::At({1, 0.5f}, {660, 90}, {40, 0}), kit::Plain(44), "", kit::Ink);
  notification.notificationData = {
      .notificationBaseText = Say("NEW_SKIN"),
      .apparitionData = {.offset = size.y + 640, .duration = 0.35f, .dissapearDelay = 2.5f}};
}

}  // namespace

void AddRunHud(GameObject& object, Ref<colorSchemen> colours) {
  Canvas& canvas = object.Add<Canvas>();
  canvas.SetLeastHeight(1920);  // keeps the ball visible on wide screens
  Rect& screen = canvas.SafeArea();
  AddFog(screen);
  Rect& score = AddScore(screen);
  GameplayHudController& hud = object.Add<GameplayHudController>();
  hud.everything = object.Add<Group>();
  hud.scoreWidget = score.Get<GameplayScoreWidget>();
  hud.progressBar = AddProgress(screen);
  object.Add<EndlessModeObjectHandler>().gameObject = hud.progressBar->Place().Parent()->Object();
  hud.comboFeedbackData = &ComboPraise();
  Rect& feedback = screen.AddPanel("Feedback", Layout::Top({10, 10}, 292));
  hud.feedbackRoot = feedback;
  AddFailure(hud, screen);
  SingularMissionProgressView& mission = AddMissionWidget(screen, Layout::Bottom({900, 150}, 40));
  mission.Object().Add<StandsOnNavBar>();
  Picture& blocker = screen.AddChild<Picture>("Payment", Layout::Fill(-400));
  blocker.SetColor(Color::Clear);
  blocker.SetTakesTouches(true);
  blocker.Object().SetActive(false);
  mission.InputBlocker = blocker.Object();

  UI& ui = object.Add<UI>();
  ui.safeArea = screen;
  ui.bestText = AddMainMenu(screen);
  AddDragHint(screen);
  ui.preStartScreen = AddPreStartScreen(screen);
  Group& belowSettings = screen.AddChild<Group>("Below settings", Layout::Fill());
  ui.belowSettings = belowSettings;
  // After the mission, so that a breaking heart is above it.
  AddLives(canvas.Area(), screen, belowSettings.Area(), feedback, ui.bestText->Area());
  Rect& bar = screen.AddPanel("Top bar", Layout::Fill());
  ui.topBar = bar.Object();
  AddCoins(ui, bar);
  AddSettings(ui, bar);
  AddExtraLife(screen, belowSettings.Area());
  AddBanner(screen);
  AddLevelEndHud(screen, score, hud.progressBar, colours);
  mission.coinFly = AddCurrencyFly(screen);
  object.Add<PoolGenerator>().poolingObjects = {{"Plus", 4, Template::Named("Plus")},
                                                {"PlusAwesome", 1, Template::Named("PlusAwesome")},
                                                {"levelUpFeedback", 1, Template::Named("levelUpFeedback")}};
  object.Add<FeedbackUIManager>().levelUpPosition = {0, -385};
}

void AddCoinPickup(GameObject& hud, Transform& ball) {
  CollectedCoins& coins = hud.Add<CollectedCoins>();
  coins.coinPickupFly = AddCurrencyFly(hud.Get<Canvas>()->SafeArea());
  coins.originPosition = ball;
  coins.destinationPosition = hud.Get<UI>()->currencyBlock->Place();
  CurrencyFlyAnimationConfig& coin = coins.coinPickupFlyConfig;
  coin.visual = coins.coinPickupFly->defaultConfig.visual;
  coin.circleRadius = 30;
  coin.lifetime = {0.5f, 0.6f};
  coin.startSize = {70, 70};
  coin.hapticOnHit = false;
}

// Replaces the normal progress by a title, and a bar between two pictures.
void AddLevelRibbons(GameObject& hud, ThemeManager& themes) {
  Rect& screen = hud.Get<Canvas>()->SafeArea();
  const auto add = [&](const char* key, const Hue& hue, const char* from, const char* to) -> GameObject& {
    Rect& place = screen.AddPanel(key, Layout::Top({760, 160}, 26));
    GameplayProgressBar& progress = AddBar(place, Layout::Bottom({760, 90}, 0), hue.top);
    hud.Get<GameplayHudController>()->ribbonBars.push_back(progress);
    Rect& bar = *progress.Get<Rect>();
    const auto end = [](float side) { return Layout{{side, 0.5f}, {side, 0.5f}, {0.5f, 0.5f}, {}, {90, 90}}; };
    kit::AddPicture(bar, "From", end(0), from);
    kit::AddPicture(bar, "To", end(1), to);
    const std::string title = Say(key);
    kit::AddRibbon(place, "Ribbon", Layout::Top({}, 0), title, hue, 1000).Place().SetScale(0.56f);
    place.Object().SetActive(false);
    return place.Object();
  };
  themes.asmrRibbon = add("BONUS_LEVEL", Hue::Leaf, "icons/triangular-flag!", "icons/money-bag!");
  themes.bossRibbon = add("BOSS_LEVEL", Hue::Coral, "icons/crossed-swords!", "icons/crown!");
  themes.progressBar = hud.FindBelow<GameplayProgressBar>()->Place().Parent()->Object();
}

// ---- pop-up texts ----

static FeedbackUI& AddFeedback(GameObject& object, Vec2 size, Vec2 offset, const TextStyle& style, Color color) {
  FeedbackUI& feedback = object.Add<FeedbackUI>();
  Rect& area = object.Add<Group>().Area();
  area.SetLayout(Layout::Center({10, 10}));
  Group& panel = area.AddChild<Group>("Panel", Layout::Center(size, offset));
  feedback.newPanel = panel;
  feedback.newText = kit::AddText(panel.Area(), "Text", Layout::Fill(), style, "", color);
  return feedback;
}

void AddHudTemplates(Templates& templates) {
  templates.Add("Plus", [](GameObject& object) {
    FeedbackUI& plus = AddFeedback(object, {306, 160}, {366, -340}, kit::Gold(120), kit::GoldTop);
    plus.newText->Place().SetLocalRotation(Rotation::Euler(0, 0, 8));
  });
  templates.Add("levelUpFeedback", [](GameObject& object) {
    TextStyle text = kit::Gold(96);
    text.arch = 1500;
    AddFeedback(object, {900, 140}, {}, text, kit::GoldTop);
    object.Get<Rect>()->SetLayout(Layout::Top({10, 10}, 0));
  });
  templates.Add("PlusAwesome", [](GameObject& object) {
    TextStyle praise = kit::Outlined(88, "E0287D", "7A0F4C");
    praise.arch = 1500;
    praise.drop = 9;
    praise.bottomColor = Color::Hex("FFE9F4");
    AddFeedback(object, {396, 140}, {}, praise, Color::White);  // leaves room for the points beside the praise
  });
}

}  // namespace scenes
