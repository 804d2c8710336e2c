// The bars of the second mode, and the messages about raids.
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "game/island/buildings/BuildNotifier.h"
#include "game/island/panels/BottomBar.h"
#include "game/island/panels/EventCollectionBar.h"
#include "game/island/panels/EventNavButton.h"
#include "game/island/panels/PanelMenuController.h"
#include "game/island/panels/PanelStartController.h"
#include "game/island/panels/RaidNotificationPopup.h"
#include "game/island/panels/ScreenNotifier.h"
#include "game/island/panels/TopHud.h"
#include "game/parts/islandcommands/GSEvents.h"
#include "game/parts/islandcommands/GSUITutorialTag.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/PopupLauncher.h"
#include "scenes/island/IslandTemplates.h"
#include "scenes/island/panels/MasterPanels.h"
#include "scenes/island/panels/Paint.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"
#include "scenes/run/hud/Purse.h"
#include "scenes/world/WorldTemplates.h"

namespace scenes {
using namespace game;

static void Teach(Component& thing, const char* tag) { thing.Object().Add<GSUITutorialTag>().tag = tag; }
static void SendOnClick(Button& button, std::string channel, std::string action, std::string parameter = "") {
  button.Clicked.Add(&button, [=] { GSEvents::Tower().TriggerEvent(channel, action, parameter); });
}
static Rect& PurseOf(Label& amount) { return *amount.Place().Parent()->Get<Rect>(); }

// ---- top ----

static Rect& AddShields(Rect& screen) {
  Rect& purse = PurseOf(kit::AddPurse(screen, "Shields", Layout::TopLeft({226, 72}, {690, 80}), "icons/shield"));
  for (const char* part : {"CoinIcon", "Amount"}) {
    for (Transform* child : std::vector(purse.Place().Children())) {
      if (child->Object().Name() == part) child->Object().SetActive(false);
    }
  }
  auto& shields = purse.Object().Add<game::Shield>();
  shields.missing = 0.25f;
  for (int i = 0; i < 3; ++i) {
    const Layout place = Layout::At({0, 0.5f}, {74, 74}, {static_cast<float>(i) * 74 + 2, 0});
    Picture& shield = kit::AddPicture(purse, "Shield", place, "icons/shield!");
    shields.shields.push_back(shield);
  }
  return purse;
}

static TopHud& AddTopHud(Rect& screen, PanelMenuController& panel) {
  auto& hud = screen.AddPanel("TopHud", Layout::Fill()).Object().Add<TopHud>();
  Rect& area = *hud.Get<Rect>();
  Label& cash = kit::AddPurse(area, "Cash", Layout::TopLeft({300, 72}, {44, 80}), "icons/cash");
  Label& star = kit::AddPurse(area, "Stars", Layout::TopLeft({216, 72}, {410, 80}), "icons/star");
  Rect& shields = AddShields(area);
  hud.txtCoin = cash;
  hud.txtStar = star;
  hud.cash = AddLooks(PurseOf(cash), {{"normal", true}, {"ingame", true}, {"hide", false}});
  hud.star = AddLooks(PurseOf(star), {{"normal", true}, {"ingame", true}, {"hide", false}});
  hud.shield = AddLooks(shields, {{"normal", true}, {"ingame", true}, {"hide", false}});
  const auto addButton = [&](const char* name, float y, const char* glyph) -> Button& {
    return kit::AddRoundButton(area, name, Layout::TopRight({108, 108}, {34, y}), Hue::Milk, glyph);
  };
  Button& settings = addButton("Settings", 62, "glyphs/gear-six");
  Button& map = addButton("Map", 200, "icons/desert-island!");
  AddHomeSign(*map.Object().FindBelow<Picture>());
  Button& history = addButton("History", 330, "icons/crossed-swords");
  for (const auto& [button, name] :
       {std::pair(&settings, "settings"), std::pair(&map, "map"), std::pair(&history, "history")}) {
    button->Clicked.Add(&panel, [&panel, name] { panel.Report(name); });
  }
  settings.Object().Add<PopupLauncher>().popupId = GamePopupRequests::Settings;
  SendOnClick(map, "SYSTEM", "MAP");
  SendOnClick(history, "UI", "OPEN", "PanelTimeline");
  hud.btnSetting = AddLooks(settings, {{"normal", true}, {"ingame", true}, {"hide", false}});
  SpringIn(map, afterSlide);
  SpringIn(history, afterSlide);
  hud.btnMap = AddLooks(map, {{"normal", true}, {"ingame", false}, {"hide", false}});
  hud.btnHistory = AddLooks(history, {{"normal", true}, {"ingame", false}, {"hide", false}});
  for (Button* button : {&map, &history}) IgnoreRepeatedTaps(*button);  // panels have their closing button there
  EventCollectionBar& events = AddEventBar(area, Layout::Top({480, 64}, 200));
  AddEventTimer(events);
  AddLooks(events, {{"normal", true}, {"hide", false}});
  SpringIn(events, afterSlide);
  hud.collectionBar = events;
  auto& coming = AddEventNavButton<MasterEventNavButton>(area, Layout::TopLeft({132, 160}, {40, 200}));
  coming.tooltipText = AddTooltip(coming, "");
  AddLooks(coming, {{"normal", true}, {"hide", false}});
  SpringIn(coming, afterSlide);
  hud.navButton = coming;
  panel.collectorTargets = {{"CASH", PurseOf(cash).Object()},
                            {"STAR", PurseOf(star).Object()},
                            {"SHIELD", shields.Object()},
                            {"SYMBOL", events.leftIcon->Object()}};
  return hud;
}

// ---- bottom ----

// A tab that rises out of the bar while its screen is shown. Extends below the screen, also on phones with a home bar.
static ObjectActivator& AddTab(Rect& bar, const char* name, float x, const char* icon, const char* text,
                               PanelMenuController& panel, const char* mode) {
  Button& tab = bar.AddChild<Button>(name, Layout::Bottom({216, 190}, 0));
  tab.Area().SetPosition({x, 0});
  tab.Clicked.Add(&panel, [&panel, mode] { panel.OnBottomButton(mode); });
  Drawing& ground = tab.Area().AddChild<Drawing>("Ground", Layout::Top({216, 470}, -44));
  ground.SetPainter(PaintDockTab);
  // Has the colour of the bar, since lessons show the tab without the bar.
  Drawing& paper = tab.Area().AddChild<Drawing>("Paper", Layout::Bottom({200, 176}, 7));
  paper.SetPainter([](Brush& brush, Vec2 size) {
    brush.Box({}, size, {.top = Color::White, .bottom = Color::Hex("F8F5FF"), .rounding = 48});
  });
  TextStyle flat = kit::Note(30);
  flat.wraps = false;
  Label& quiet =
      kit::AddText(tab.Area(), "Quiet", Layout::Bottom({206, 44}, 14), flat, Say(text), Color::Hex("7468A6"));
  Picture& picture = kit::AddPicture(tab.Area(), "Icon", Layout::Center({104, 104}, {0, 19}), icon);
  Picture& large =
      kit::AddPicture(tab.Area(), "Large icon", Layout::Center({136, 136}, {0, 61}), icon + std::string("!"));
  Label& chosen = kit::AddText(tab.Area(), "Chosen", Layout::Bottom({206, 56}, 16), kit::Title(40), Say(text));
  auto& looks = tab.Object().Add<ObjectActivator>();
  for (const bool isActive : {false, true}) {
    const char* state = isActive ? "active" : "normal";
    for (const Component* thing : std::initializer_list<const Component*>{&ground, &large, &chosen}) {
      looks.states.push_back({.name = state, .target = thing->Object(), .isVisible = isActive});
    }
    for (const Component* thing : std::initializer_list<const Component*>{&paper, &quiet, &picture}) {
      looks.states.push_back({.name = state, .target = thing->Object(), .isVisible = !isActive});
    }
  }
  Teach(tab, mode == std::string("build") ? "base" : "shop");
  return looks;
}

// The button that starts a round, with the energy above it.
static Rect& AddPlay(Rect& bar, BottomBar& bottom) {
  Button& play = kit::AddButton(bar, "Play", Layout::Bottom({440, 150}, 19), Hue::Mango, Say("PLAY"));
  play.Object().FindBelow<Label>()->SetStyle(kit::Title(84, Hue::Mango));
  play.Clicked.Add(&bottom, &BottomBar::OnBtnPlay);
  Teach(play, "play");
  Rect& purse = play.Area().AddPanel("Energy", Layout::Top({232, 56}, -34));
  kit::AddGround(purse, [](Brush& brush, Vec2 size) {
    const Color ink = kit::Ink.WithAlpha(0.95f), light = Color::Hex("3A2A78").WithAlpha(0.95f);
    brush.Box({}, size, {.top = ink, .bottom = light, .rounding = 28, .edge = 5});
  });
  kit::AddPicture(purse, "Icon", Layout::At({0, 0.5f}, {76, 76}, {-26, 0}), "icons/high-voltage!");
  auto& energy = purse.Object().Add<PlayButton>();
  TextStyle digits = kit::Grouped(kit::Plain(36));
  digits.align.x = 1;
  const Layout left{{0, 0}, {0.6f, 1}, {0.5f, 0.5f}, {23, 0}, {-50, 0}},
      right{{0.6f, 0}, {1, 1}, {0.5f, 0.5f}, {}, {-8, 0}};
  energy.textCurrentEnergy = kit::AddText(purse, "Now", left, digits);
  energy.textMaxEnergy = kit::AddText(purse, "Most", right, kit::Left(kit::Plain(32)));
  TextStyle note = kit::Title(42);
  note.wraps = false;
  note.smallestSize = 32;
  energy.textTime = kit::AddText(purse, "Time", Layout::Top({520, 56}, -72), note);
  return play.Area();
}

// The energy during a round.
static Rect& AddEnergyTab(Rect& bar) {
  Drawing& tab = bar.AddChild<Drawing>("EnergyTab", Layout::Top({470, 470}, -50));
  tab.SetPainter(PaintDockTab);
  SpringIn(tab);
  Rect& area = tab.Area();
  const Color pale = Color::Hex("E2D5FF");
  kit::AddPicture(area, "Icon", Layout::TopLeft({176, 176}, {-4, 24}), "icons/high-voltage!");
  auto& energy = area.Object().Add<PlayButton>();
  TextStyle large = kit::Grouped(kit::Title(92)), most = kit::Left(kit::Title(52)), note = kit::Note(40);
  large.align.x = 1;
  note.wraps = false;
  note.smallestSize = 28;
  energy.textCurrentEnergy = kit::AddText(area, "Energy", Layout::TopLeft({170, 104}, {140, 20}), large);
  energy.textMaxEnergy = kit::AddText(area, "Most", Layout::TopLeft({130, 70}, {318, 46}), most, "", pale);
  energy.slider = kit::AddBar(area, "Bar", Layout::TopLeft({274, 44}, {158, 130}));
  energy.slider->SetPainter(PaintEnergyBar);
  energy.textTime = kit::AddText(area, "Time", Layout::TopLeft({430, 50}, {20, 181}), note, "", pale);
  return area;
}

// The bet, beside the button that starts a round. During a round it is in the bar.
static constexpr Vec2 betInLobby = {394, 232}, betInRun = {380, 44};

static BetButton& AddBet(Rect& bar, BottomBar& bottom) {
  Button& bet = kit::AddButton(bar, "Bet", Layout::Bottom({236, 124}, 0), Hue::Leaf, "");
  bet.Area().SetPosition(betInLobby);
  bet.Clicked.Add(&bottom, &BottomBar::OnBtnBet);
  Teach(bet, "bet");
  SpringIn(bet, afterSlide);
  IgnoreRepeatedTaps(bet);
  auto& button = bet.Object().Add<BetButton>();
  Rect& face = *bet.Object().FindBelow<Label>()->Place().Parent()->Get<Rect>();
  kit::AddText(face, "Label", Layout::Center({200, 40}, {0, 33}), kit::Title(32, Hue::Leaf), Say("BET"));
  Label& amount = kit::AddText(face, "Amount", Layout::Center({200, 80}, {0, -15}), kit::Title(66, Hue::Leaf));
  button.textCurrentBet = amount;
  auto& looks = bet.Object().Add<ObjectActivator>();
  looks.states = {
      {.name = "normal", .target = bet.Object(), .isVisible = false},
      {.name = "active", .target = bet.Object(), .duration = 0.2f, .position = betInLobby, .isVisible = true},
      {.name = "ingame", .target = bet.Object(), .duration = 0.2f, .position = betInRun, .isVisible = true},
      {.name = "last", .target = amount.Object(), .color = Color::Hex("FFD33D")},
      {.name = "normal_color", .target = amount.Object(), .color = Color::White}};
  return button;
}

static BottomBar& AddBottomBar(Rect& screen, PanelMenuController& panel) {
  Rect& area = screen.AddPanel("BottomBar", Layout::Bottom({1080, 190}, 0));
  Drawing& strip = area.AddChild<Drawing>("Strip", Layout::Top({1200, 340}, 0));
  strip.SetPainter(PaintDock);
  strip.SetTakesTouches(true);
  auto& bottom = area.Object().Add<BottomBar>();
  bottom.btnBase = AddTab(area, "Base", -374, "icons/house", "BASE", panel, "build");
  Rect& count = bottom.btnBase->Get<Rect>()->AddPanel("Count", Layout::TopRight({50, 50}, {30, 0}));
  auto& notifier = count.Object().Add<BuildNotifier>();
  notifier.textNotifier = kit::AddBadge(count, "Badge", Layout::Center({50, 50}));
  notifier.buildNotifier = notifier.textNotifier->Place().Parent()->Object();
  bottom.btnShop = AddTab(area, "Shop", 374, "icons/cash2", "SHOP", panel, "shop");
  Rect& play = AddPlay(area, bottom);
  Rect& energy = AddEnergyTab(area);
  bottom.btnPlay = AddLooks(play, {{"normal", true}, {"active", true}, {"ingame_p", false}});
  // Hidden on the island, where it would cover the prices of buildings.
  GameObject& time = play.Object().FindBelow<PlayButton>()->textTime->Object();
  SpringIn(*time.Get<Label>(), afterSlide);
  bottom.btnPlay->states.push_back({.name = "normal", .target = time, .isVisible = false});
  bottom.btnPlay->states.push_back({.name = "active", .target = time, .isVisible = true});
  for (const Look& look : {Look{"normal", false}, Look{"active", false}, Look{"ingame_p", true}}) {
    bottom.btnPlay->states.push_back({.name = look.name, .target = energy.Object(), .isVisible = look.isVisible});
  }
  bottom.btnBet = AddBet(area, bottom);
  PanelStartController& start = *panel.Place().Parent()->Object().FindBelow<PanelStartController>();
  AddAutoPlay(area, start, *bottom.btnPlay);
  bottom.bar = AddLooks(area, {{"normal", true}, {"ingame", true}, {"attack", false}});
  for (const auto& tab : {bottom.btnBase, bottom.btnShop}) {
    bottom.bar->states.push_back({.name = "normal", .target = tab->Object(), .isVisible = true});
    bottom.bar->states.push_back({.name = "ingame", .target = tab->Object(), .isVisible = false});
  }
  panel.collectorTargets.push_back({"ENERGY", play.Object()});
  start.collectorTargets.push_back({"ENERGY", energy.Object()});  // only one of the targets is visible
  return bottom;
}

// ---- messages ----

static ScreenNotifier& AddNotice(Rect& screen) {
  Rect& place = screen.AddPanel("Notice", Layout::Bottom({1000, 150}, 435));
  auto& group = place.AddChild<Group>("Moving", Layout::Fill());
  auto& notice = group.Object().Add<ScreenNotifier>();
  notice.canvasGroup = group;
  TextStyle style = kit::Title(60);
  style.smallestSize = 34;
  notice.text = kit::AddText(group.Area(), "Text", Layout::Fill(), style);
  return notice;
}

void AddMenuPanel(Rect& panels) {
  auto& panel = AddPanelOf<PanelMenuController>(panels, "PanelMenu");
  Rect& screen = panel.Object().Add<Canvas>().SafeArea();
  Rect& tall = AddTallScreen(screen);  // keeps the ball visible on wide screens
  panel.topHud = AddTopHud(tall, panel);
  panel.bottomBar = AddBottomBar(screen, panel);
  panel.bottomBar->screenNotifier = AddNotice(screen);
  panel.Place().Parent()->Object().FindBelow<PanelStartController>()->notifier = panel.bottomBar->screenNotifier;
  const auto addRaid = [&](const char* name, const Hue& hue) -> RaidNotificationPopup& {
    RaidNotificationPopup& card = AddRivalCard(tall, name, Layout::Top({724, 190}, 330), hue);
    card.Object().SetActive(false);
    return card;
  };
  panel.damagedRaidNotificationPopup = addRaid("Damaged", Hue::Coral);
  panel.shieldedRaidNotificationPopup = addRaid("Shielded", Hue::Lagoon);
  panel.stolenRaidNotificationPopup = addRaid("Stolen", Hue::Coral);
}

}  // namespace scenes
