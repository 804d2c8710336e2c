// The cards of the buildings, below the island.
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "game/master/base/PanelBaseController.h"
#include "game/master/base/SegmentPanel.h"
#include "game/master/ui/GSUITutorialTag.h"
#include "game/ui/LocalizationManager.h"
#include "scenes/kit/Kit.h"
#include "scenes/master/base/IslandPanels.h"
#include "scenes/master/panels/MasterPanels.h"

namespace scenes {
using namespace game;

static void AddCard(Rect& sheet, PanelBaseController& panel, int index) {
  const float x = static_cast<float>(index - 2) * 208;
  Rect& area = kit::AddRow(sheet, "Card", {{0.5f, 0}, {0.5f, 0}, {0.5f, 0}, {x, 244}, {196, 374}});
  SegmentPanel& card = area.Object().Add<SegmentPanel>();
  card._thumbnail = kit::AddPicture(area, "Building", Layout::Top({158, 213}, 10), "sprites/thumbs/plot");
  for (int i = 0; i < 4; ++i) {
    const Layout star = Layout::Bottom({42, 42}, 112);
    Picture& picture = kit::AddPicture(area, "Star", star, "icons/star");
    picture.Area().SetPosition({(static_cast<float>(i) - 1.5f) * 44, 112});
    card._stars.emplace_back(picture);
  }
  const Layout place = Layout::Bottom({180, 88}, 14);
  Button& price = kit::AddPriceButton(area, "Build", place, "icons/coin", "12K");
  Button& grey = kit::AddButton(area, "Earn", place, Hue::Milk, "12K");
  for (Button* button : {&price, &grey}) {
    button->Clicked.Add(&panel, [&panel, index] { panel.OnBuildClick(index); });
  }
  card._upgradeButton = price;
  card._greyButton = grey;
  card._buttonText = price.Object().FindBelow<Label>();
  card._greyText = grey.Object().FindBelow<Label>();
  Rect& complete = area.AddPanel("Complete", Layout::Fill());
  kit::AddPicture(complete, "Tick", Layout::TopRight({72, 72}, {-14, -18}), "icons/check-mark-button");
  TextStyle most = kit::Plain(52);
  most.smallestSize = 24;
  kit::AddText(complete, "Most", place, most, LocalizationManager::GetString("MAX"), Hue::Leaf.lip);
  card._checkMark = complete.Object();
  card._repairIcon = kit::AddPicture(area, "Repair", Layout::TopRight({84, 84}, {-14, -18}), "icons/hammer!").Object();
  GSUITutorialTag& tag = area.Object().Add<GSUITutorialTag>();
  tag._tag = "building_" + std::to_string(index);
  tag._button = price;
  panel._segmentPanels.emplace_back(card);
}

void AddBasePanel(Rect& panels) {
  auto& panel = AddPanelOf<PanelBaseController>(panels, "PanelBase");
  Canvas& canvas = panel.Object().Add<Canvas>();
  canvas.SetLeastHeight(1920);
  Drawing& sheet = canvas.Area().AddChild<Drawing>("Sheet", {{0, 0}, {1, 0}, {0.5f, 0}, {0, -80}, {0, 832}});
  sheet.SetPainter([](Brush& brush, Vec2 size) {
    brush.Box({}, size, {.top = Color::White, .bottom = Color::Hex("F1EDFF"), .rounding = 72});
  });
  sheet.SetTakesTouches(true);
  Rect& area = canvas.Area().AddPanel("Cards", {{0, 0}, {1, 0}, {0.5f, 0}, {}, {0, 752}});
  Drawing& ribbon = area.AddChild<Drawing>("Ribbon", Layout::Top({760, 110}, -52));
  ribbon.SetPainter([](Brush& brush, Vec2 size) { Moulded(brush).Ribbon({}, size, Hue::Coral); });
  TextStyle title = kit::Title(56, Hue::Coral);
  title.smallestSize = 30;
  panel._txtTitle = kit::AddText(ribbon.Area(), "Title", Layout::Fill(24), title);
  panel._slider = kit::AddBar(area, "Progress", {{0.5f, 1}, {0.5f, 1}, {0.5f, 1}, {-30, -66}, {900, 52}}, 6);
  kit::AddPicture(area, "Prize", Layout::TopRight({100, 105}, {26, 40}), "sprites/moulded/chest-epic");
  for (int i = 0; i < 5; ++i) AddCard(area, panel, i);
}

}  // namespace scenes
