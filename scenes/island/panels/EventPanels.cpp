// The symbol event: its bar, its popups, and the rewards of its steps.
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Group.h"
#include "engine/ui/Stack.h"
#include "game/island/panels/EventCollectionBar.h"
#include "game/island/panels/EventNavButton.h"
#include "game/island/panels/PanelCollectionEventSagaPopupController.h"
#include "game/island/panels/PanelSymbolRewardsController.h"
#include "game/parts/texts/LocalizationManager.h"
#include "scenes/island/panels/MasterPanels.h"
#include "scenes/island/panels/Paint.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"
#include "scenes/run/hud/Purse.h"

namespace scenes {
using namespace game;

// ---- the bar ----

EventCollectionBar& AddEventBar(Rect& parent, const Layout& layout) {
  Rect& area = parent.AddPanel("EventBar", layout);
  auto& bar = area.Object().Add<EventCollectionBar>();
  bar.slider = kit::AddBar(area, "Bar", Layout::Fill());
  bar.slider->SetPainter(PaintEventBar);
  bar.barText = kit::AddText(area, "Text", Layout::Fill(8), kit::Title(40, Hue::Leaf));
  bar.leftIcon = kit::AddPicture(area, "Symbol", Layout::At({0, 0.5f}, {100, 100}, {-46, 2}), "icons/shell!");
  bar.rightIcon = kit::AddPicture(area, "Prize", Layout::At({1, 0.5f}, {100, 100}, {-46, 6}), "icons/cash2!");
  bar.rightIconText = kit::AddText(area, "Worth", Layout::At({1, 0}, {130, 46}, {-61, -24}), kit::Title(38));
  bar.fireWorksFx = area.AddChild<Emitter>("Fireworks", Layout::Fill());
  bar.flights = AddCurrencyFly(area);
  CurrencyFlyAnimationConfig& symbols = bar.flights->defaultConfig;
  symbols.hitSound.clear();  // the channel SOUND plays the sounds
  symbols.hapticOnHit = false;
  symbols.visual = {.texture = "icons/shell", .trail = Color::White};
  symbols.lifetime = {0.45f, 0.7f};  // the first symbol lands when the bar begins to fill
  return bar;
}

void AddEventTimer(EventCollectionBar& bar) {
  Rect& area = *bar.Get<Rect>();
  Picture& ground = area.AddChild<Picture>("Timer", Layout::At({0, 0}, {176, 38}, {10, -44}));  // beside the ball
  ground.SetColor(kit::Ink.WithAlpha(0.78f));
  ground.SetRounding(19);
  TextStyle digits = kit::Note(28);
  digits.wraps = false;
  bar.eventTimerParent = ground.Object();
  bar.eventTimerText = kit::AddText(ground.Area(), "Time", Layout::Fill(6), digits);
  bar.touches = area.Object().Add<Group>();
  // The bar with its two pictures, and the timer below it, are one button for the player.
  bar.wholeBarButton = area.AddChild<Button>("Info", {{0, 0}, {1, 1}, {0.5f, 0.5f}, {}, {92, 36}});
  ground.Area().AddChild<Button>("InfoTime", Layout::Fill(-8)).Clicked.Add(&bar, &EventCollectionBar::OnInfoClick);
}

// ---- its buttons ----

void FillEventNavButton(EventNavButton& button) {
  button.timerText =
      kit::AddEventButton(*button.Get<Rect>(), "Symbols", Layout::Top({132, 132}, 0), Hue::Lagoon, "icons/shell", "");
  button.button = button.timerText->FindAbove<Button>();
  button.buttonImage = button.button->Object().FindBelow<Picture>();
}

Label& AddTooltip(EventNavButton& button, const std::string& text) {
  const Layout beside{{1, 0.6f}, {1, 0.6f}, {0, 0.5f}, {18, 0}, {680, 96}};
  Rect& place = button.Get<Rect>()->AddPanel("Tooltip", beside);
  button.tooltipRectTransform = place;
  return kit::AddTip(place, "Tip", Layout::Fill(), text, {0, 0.5f});
}

// ---- its popups ----

static void MakePopup(Component& panel) {
  panel.Get<GSUIPanel>()->HasBack = true;
  panel.Get<GSUIPanel>()->containerType = GSUIPanel::PanelType::PopupModal;
}

static void AddSymbols(Rect& panel, CollectionEventPopup& popup) {
  for (int i = 0; i < 3; ++i) {
    const float x = static_cast<float>(i - 1) * 270, size = 150 + static_cast<float>(i) * 22;
    Drawing& field = panel.AddChild<Drawing>("Symbols", Layout::Center({250, 300}, {x, 230}));
    field.SetPainter([](Brush& brush, Vec2 area) {
      const Color pale = CollectionEventPopup::SecondColors().bottom;
      brush.Box({}, area,
                {.top = Mix(Color::White, pale, 0.55f), .bottom = Mix(Color::White, pale, 0.95f), .rounding = 44});
    });
    popup.colored.emplace_back(field);
    popup.icons.push_back(kit::AddPicture(field.Area(), "Icon", Layout::Center({size, size}, {0, 36}), "icons/shell!"));
    const Layout below = Layout::Bottom({230, 76}, 14);
    popup.iconAmounts.push_back(kit::AddText(field.Area(), "Amount", below, kit::Plain(64), "", kit::Ink));
  }
}

template <class Popup>
static void AddEventPopup(Rect& panels, const char* name, const char* play) {
  auto& popup = AddPanelOf<Popup>(panels, name);
  MakePopup(popup);
  Rect& panel = kit::AddPanel(*popup.template Get<Rect>(), "Panel", Layout::Center({920, 1120}), "");
  ComeAndGo(panel);
  Drawing& ribbon = panel.AddChild<Drawing>("Ribbon", {{0.5f, 1}, {0.5f, 1}, {0.5f, 0.5f}, {}, {690, 132}});
  ribbon.SetPainter(
      [](Brush& brush, Vec2 size) { Moulded(brush).Ribbon({}, size, CollectionEventPopup::MainColors()); });
  popup.colored.emplace_back(ribbon);
  popup.title = kit::AddText(ribbon.Area(), "Title", Layout::Fill(24), kit::Title(76));

  Rect& time = panel.AddPanel("Time", Layout::Top({330, 60}, 92));
  Picture& clock = kit::AddPicture(time, "Clock", Layout::At({0, 0.5f}, {52, 52}, {37, 0}), "glyphs/clock");
  clock.SetTint(kit::Muted);
  popup.timerText =
      kit::AddText(time, "Text", Layout::At({0, 0.5f}, {230, 56}, {102, 0}), kit::Left(kit::Plain(46)), "", kit::Muted);

  AddSymbols(panel, popup);
  popup.description = kit::AddText(panel, "Text", Layout::Center({800, 130}, {0, -12}), kit::Lines(52), "", kit::Ink);
  popup.bar = AddEventBar(panel, Layout::Center({600, 72}, {0, -170}));
  popup.playButton = kit::AddButton(panel, "Go", Layout::Bottom({560, 156}, 76), Hue::Mango, Say(play));
  kit::Breathe(*popup.playButton);
  popup.closeButton = kit::AddCloseButton(panel);
}

void AddEventPopupOnMap(Rect& panels) {
  AddEventPopup<PanelCollectionEventClassicPopupController>(panels, "PanelCollectionEventClassicPopup", "EVENT_GO");
}

// ---- rewards of steps ----

static void AddRewards(Rect& panels) {
  auto& rewards = AddPanelOf<PanelSymbolRewardsController>(panels, "PanelSymbolRewards");
  MakePopup(rewards);
  Rect& screen = *rewards.Get<Rect>();
  kit::AddRays(screen, Layout::Center({1500, 1500}, {0, 60}), 0.28f);
  const std::string title = LocalizationManager::Capitals(Say("REWARDS"));
  Rect& panel = kit::AddPanel(screen, "Panel", Layout::Center({920, 760}), title, Hue::Grape);
  ComeAndGo(panel);
  Stack& row = panel.AddChild<Stack>("Rewards", Layout::Center({840, 320}, {0, 60}));
  row.direction = Stack::Direction::Right;
  row.centered = true;
  for (int i = 0; i < 3; ++i) {
    Rect& field = kit::AddRow(row.Area(), "Reward", Layout::Center({256, 316}));
    auto& element = field.Object().Add<SymbolRewardElement>();
    element.icon = kit::AddPicture(field, "Icon", Layout::Center({186, 186}, {0, 40}), "icons/cash2!");
    const TextStyle digits = kit::Grouped(kit::Plain(64));
    element.text = kit::AddText(field, "Amount", Layout::Bottom({230, 80}, 14), digits, "", kit::Ink);
    rewards.elements.push_back(element);
  }
  const std::string claim = Say("CLAIM");
  rewards.collectButton = kit::AddButton(panel, "Collect", Layout::Bottom({470, 150}, 60), Hue::Mango, claim);
}

void AddEventPanels(Rect& panels) {
  AddEventPopup<PanelCollectionEventSagaPopupController>(panels, "PanelCollectionEventSagaPopup", "PLAY");
  AddRewards(panels);
}

}  // namespace scenes
