// The symbol event: its bar, its popup, and what its steps have paid.
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Stack.h"
#include "game/master/panels/EventCollectionBar.h"
#include "game/master/panels/PanelCollectionEventSagaPopupController.h"
#include "game/master/panels/PanelSymbolRewardsController.h"
#include "game/ui/LocalizationManager.h"
#include "scenes/hud/Purse.h"
#include "scenes/kit/Kit.h"
#include "scenes/master/panels/MasterPanels.h"

namespace scenes {
using namespace game;

EventCollectionBar& AddEventBar(Rect& parent, const Layout& layout) {
  Rect& area = parent.AddPanel("EventBar", layout);
  auto& bar = area.Object().Add<EventCollectionBar>();
  bar._slider = kit::AddBar(area, "Bar", Layout::Fill(), 6);
  bar._barText = kit::AddText(area, "Text", Layout::Fill(), kit::Title(42));
  bar._leftIcon = kit::AddPicture(area, "Symbol", Layout::At({0, 0.5f}, {100, 100}, {-50, 0}), "icons/shell!");
  bar._rightIcon = kit::AddPicture(area, "Prize", Layout::At({1, 0.5f}, {100, 100}, {-50, 0}), "icons/money-bag!");
  bar._rightIconText = kit::AddText(area, "Worth", Layout::At({1, 0}, {130, 44}, {-64, -34}), kit::Title(36));
  bar._eventTimerText = kit::AddText(area, "Time", Layout::Bottom({240, 40}, -42), kit::Title(30));
  bar._flights = AddCurrencyFly(area);
  return bar;
}

static void MakePopup(Component& panel) {
  panel.Get<GSUIPanel>()->HasBack = true;
  panel.Get<GSUIPanel>()->containerType = GSUIPanel::PanelType::PopupModal;
}

static void AddEventPopup(Rect& panels) {
  auto& popup = AddPanelOf<PanelCollectionEventSagaPopupController>(panels, "PanelCollectionEventSagaPopup");
  MakePopup(popup);
  Rect& panel = kit::AddPanel(*popup.Get<Rect>(), "Panel", Layout::Center({920, 1080}), " ", Hue::Lagoon);
  popup._title = panel.Object().FindBelow<Label>();
  popup._title->Place().Parent()->Get<Rect>()->SetSize({690, 132});
  for (int i = 0; i < 3; ++i) {
    const float x = static_cast<float>(i - 1) * 270, size = 150 + static_cast<float>(i) * 20;
    Rect& field = kit::AddRow(panel, "Symbols", Layout::Center({246, 290}, {x, 250}), Hue::Lagoon);
    popup._icons.push_back(kit::AddPicture(field, "Icon", Layout::Center({size, size}, {0, 36}), "icons/shell"));
    const Layout below = Layout::Bottom({230, 70}, 14);
    popup._iconAmounts.push_back(kit::AddText(field, "Amount", below, kit::Plain(60), "", kit::Ink));
  }
  TextStyle text = kit::Plain(52);
  text.wraps = true;
  popup._description = kit::AddText(panel, "Text", Layout::Center({800, 150}, {0, 0}), text, "", kit::Ink);
  popup._bar = AddEventBar(panel, Layout::Center({600, 84}, {0, -160}));
  const std::string play = LocalizationManager::GetString("PLAY");
  popup._playButton = kit::AddButton(panel, "Go", Layout::Bottom({470, 150}, 60), Hue::Mango, play);
  popup._closeButton = kit::AddCloseButton(panel);
}

static void AddRewards(Rect& panels) {
  auto& rewards = AddPanelOf<PanelSymbolRewardsController>(panels, "PanelSymbolRewards");
  MakePopup(rewards);
  const std::string title = LocalizationManager::Capitals(LocalizationManager::GetString("REWARDS"));
  Rect& panel = kit::AddPanel(*rewards.Get<Rect>(), "Panel", Layout::Center({920, 760}), title, Hue::Grape);
  Stack& row = panel.AddChild<Stack>("Rewards", Layout::Center({840, 320}, {0, 60}));
  row.direction = Stack::Direction::Right;
  row.centered = true;
  for (int i = 0; i < 3; ++i) {
    Rect& field = kit::AddRow(row.Area(), "Reward", Layout::Center({250, 310}));
    auto& element = field.Object().Add<SymbolRewardElement>();
    element._icon = kit::AddPicture(field, "Icon", Layout::Center({180, 180}, {0, 40}), "icons/money-bag");
    element._text = kit::AddText(field, "Amount", Layout::Bottom({230, 80}, 14), kit::Plain(64), "", kit::Ink);
    rewards._elements.push_back(element);
  }
  const std::string claim = LocalizationManager::GetString("CLAIM");
  rewards._collectButton = kit::AddButton(panel, "Collect", Layout::Bottom({470, 150}, 60), Hue::Mango, claim);
}

void AddEventPanels(Rect& panels) {
  AddEventPopup(panels);
  AddRewards(panels);
}

}  // namespace scenes
