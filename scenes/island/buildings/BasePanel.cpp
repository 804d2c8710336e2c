// The building cards below the island.
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "game/island/buildings/PanelBaseController.h"
#include "game/island/buildings/SegmentPanel.h"
#include "game/parts/islandcommands/GSUITutorialTag.h"
#include "scenes/island/buildings/IslandPanels.h"
#include "scenes/island/panels/MasterPanels.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"

namespace scenes {
using namespace game;

namespace {
const Hue stone{Color::Hex("E9E6FF"), Color::Hex("C9C3EE"), Color::Hex("9A91CC"), Color::Hex("6C62A8")};

// Paints complete buildings green, and damaged ones red.
void PaintCard(Brush& brush, Vec2 size, const SegmentPanel& card) {
  const auto hex = [](const char* color) { return Color::Hex(color); };
  const bool isComplete = card.IsComplete(), isDamaged = card.IsDamaged();
  Moulded(brush).Shadow({4, -10}, size - Vec2{8, 0}, 40, 12, hex("6A5BC8").WithAlpha(0.28f));
  brush.Box({}, size,
            {.top = isComplete ? hex("E4FBE2") : Color::White,
             .bottom = hex(isComplete  ? "BDEFC4"
                           : isDamaged ? "FFD9DE"
                                       : "E9E0FC"),
             .rounding = 40,
             .edge = 6});
  const Vec2 from{14, size.y - 220}, to = size - Vec2{14, 14};
  brush.Box(from, to,
            {.top = hex(isComplete  ? "C9F3CF"
                        : isDamaged ? "FFC9D2"
                                    : "E4DAFC"),
             .bottom = hex(isComplete  ? "B2E8BD"
                           : isDamaged ? "FFB4C2"
                                       : "D6C9F8"),
             .rounding = 30});
}
}  // namespace

static void AddCard(Rect& sheet, PanelBaseController& panel, int index) {
  const float x = static_cast<float>(index - 2) * 208;
  Rect& area = sheet.AddPanel("Card", {{0.5f, 0}, {0.5f, 0}, {0.5f, 0}, {x, 54}, {196, 374}});
  SegmentPanel& card = area.Object().Add<SegmentPanel>();
  card.ground = kit::AddGround(area, [&card](Brush& brush, Vec2 size) { PaintCard(brush, size, card); });
  card.thumbnail = kit::AddPicture(area, "Building", Layout::Top({158, 213}, 8), "sprites/thumbs/plot");
  for (int i = 0; i < 4; ++i) {
    Picture& picture = kit::AddPicture(area, "Star", Layout::Bottom({42, 42}, 106), "icons/star");
    picture.Area().SetPosition({(static_cast<float>(i) - 1.5f) * 43, 106});
    card.stars.emplace_back(picture);
  }
  const Layout place = Layout::Bottom({190, 88}, 12);
  Button& price = kit::AddPriceButton(area, "Build", place, "icons/cash", "12K");
  Button& grey = kit::AddButton(area, "Earn", place, stone, "12K", "icons/cash");
  for (Button* button : {&price, &grey}) {
    button->Clicked.Add(&panel, [&panel, index] { panel.OnBuildClick(index); });
    Picture& icon = *button->Object().FindBelow<Picture>();
    icon.Area().SetSize({48, 48});
    card.cashIcons.emplace_back(icon);
  }
  card.upgradeButton = price;
  card.greyButton = grey;
  card.buttonText = price.Object().FindBelow<Label>();
  card.greyText = grey.Object().FindBelow<Label>();
  Rect& complete = area.AddPanel("Complete", Layout::Fill());
  kit::AddTick(complete, Layout::TopRight({68, 68}, {-12, -14}));
  TextStyle most = kit::Plain(54);
  most.smallestSize = 24;
  kit::AddText(complete, "Most", place, most, Say("MAX"), Color::Hex("1F8A48"));
  card.checkMark = complete.Object();
  card.repairIcon = kit::AddPicture(area, "Repair", Layout::TopRight({84, 84}, {-14, -18}), "icons/hammer!").Object();
  GSUITutorialTag& tag = area.Object().Add<GSUITutorialTag>();
  tag.tag = "building_" + std::to_string(index);
  tag.button = price;
  panel.segmentPanels.emplace_back(card);
}

void AddBasePanel(Rect& panels) {
  auto& panel = AddPanelOf<PanelBaseController>(panels, "PanelBase");
  constexpr float bar = 190;  // height of the bottom bar, which covers this area
  Rect& above =
      panel.Object().Add<Canvas>().SafeArea().AddPanel("Above the bar", {{0, 0}, {1, 1}, {0.5f, 1}, {}, {0, -bar}});
  Rect& screen = AddTallScreen(above, 1920 - bar);
  Drawing& sheet = screen.AddChild<Drawing>("Sheet", {{0, 0}, {1, 0}, {0.5f, 0}, {0, -480}, {0, 1042}});
  sheet.SetPainter([](Brush& brush, Vec2 size) {
    Moulded(brush).Shadow({40, 4}, size - Vec2{80, 0}, 72, 40, kit::Ink.WithAlpha(0.45f));
    brush.Box({}, size, {.top = Color::White, .bottom = Color::Hex("EFE8FF"), .rounding = 72, .edge = 8});
  });
  sheet.SetTakesTouches(true);
  Rect& area = screen.AddPanel("Cards", {{0, 0}, {1, 0}, {0.5f, 0}, {}, {0, 752 - bar}});
  Drawing& ribbon = area.AddChild<Drawing>("Ribbon", Layout::Top({680, 104}, -50));
  ribbon.SetPainter([](Brush& brush, Vec2 size) { Moulded(brush).Ribbon({}, size, Hue::Coral); });
  TextStyle title = kit::Title(54, Hue::Coral);
  title.smallestSize = 30;
  panel.txtTitle = kit::AddText(ribbon.Area(), "Title", Layout::Fill(24), title);
  panel.slider = kit::AddBar(area, "Progress", Layout::Top({960, 56}, 62), 7);
  kit::AddPicture(panel.slider->Area(), "Prize", Layout::At({1, 0.5f}, {120, 126}, {-36, 10}),
                  "sprites/moulded/chest-epic");
  for (int i = 0; i < 5; ++i) AddCard(area, panel, i);
}

}  // namespace scenes
