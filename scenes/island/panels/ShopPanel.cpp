/*
 * Builds the shop: a banner with free energy for a video, then one section of packs for energy and
 * one for cash, all in a scrolling sheet. AddMasterPanelTemplates registers the two kinds of pack
 * under names, and AddShopPanel hands these templates to the controller together with the empty
 * containers they belong in. Nothing here creates a pack or fills in prices and amounts; the texts
 * start empty. Clicks go directly to methods of ShopItem and PanelShopController.
 */
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ScrollArea.h"
#include "game/island/panels/PanelShopController.h"
#include "game/parts/widgets/RVLoadingSprite.h"
#include "scenes/island/panels/MasterPanels.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"

namespace scenes {
using namespace game;

// ---- a pack ----

static void BuildItem(GameObject& object, const Hue& hue, const char* sprite) {
  Button& button = object.Add<Button>();
  button.Area().SetLayout(Layout::TopLeft({300, 324}, {}));
  Rect& card = kit::AddRow(button.Area(), "Card", Layout::Fill(), hue);
  ShopItem& item = object.Add<ShopItem>();
  Rect& heap = card.AddPanel("Heap", Layout::Top({280, 150}, 16));
  constexpr Vec2 places[] = {{0, -8}, {-50, 4}, {50, 4}, {0, 26}, {-92, -12}, {92, -12}};
  for (const Vec2 place : places) {
    // The list is empty only in the first round, so the front piece is 124 wide and the five
    // behind it are 96.
    const float size = item.pieces.empty() ? 124 : 96;
    Picture& piece = kit::AddPicture(heap, "Icon", Layout::Center({size, size}, place), sprite);
    piece.Place().SetChildIndex(0);  // behind the earlier pieces
    item.pieces.emplace_back(piece);
  }
  item.textAmount = kit::AddText(card, "Amount", Layout::Top({280, 62}, 162), kit::Plain(56), "", kit::Ink);
  Button& price = kit::AddButton(card, "Price", Layout::Bottom({256, 76}, 20), Hue::Leaf, "");
  // The button was made with an empty text, and its label is looked up so that the item can write
  // the price into it.
  item.textPrice = price.Object().FindBelow<Label>();
  TextStyle digits = kit::Title(48, Hue::Leaf);
  digits.smallestSize = 28;
  item.textPrice->SetStyle(digits);
  item.card = button;
  item.buyButton = price;
  // Card and price share one handler, so a tap anywhere on the pack does the same as one on the
  // price.
  button.Clicked.Add(&item, &ShopItem::OnButton);
  price.Clicked.Add(&item, &ShopItem::OnButton);
}

// These names must match the ones that AddShopPanel looks up.
void AddMasterPanelTemplates(Templates& templates) {
  templates.Add("MasterEnergyPack", [](GameObject& object) { BuildItem(object, Hue::Lagoon, "icons/high-voltage!"); });
  templates.Add("MasterCashPack", [](GameObject& object) { BuildItem(object, Hue::Leaf, "icons/cash3!"); });
}

// ---- the shop ----

static Transform& AddPacks(Rect& content, const char* title, float from, const Hue& hue) {
  // The title is used twice, as the name of the ribbon's object and as the key of the text that
  // Say looks up.
  kit::AddRibbon(content, title, Layout::Top({0, 0}, from), Say(title), hue, 700);
  // Has room for three columns and two rows of the 300 by 324 packs with gaps of 20: 3 * 300 + 2 *
  // 20 = 940 and 2 * 324 + 20 = 668.
  return content.AddPanel("Packs", Layout::Top({940, 668}, from + 164)).Place();
}

static void AddBanner(Rect& content, PanelShopController& shop) {
  Rect& banner = kit::AddRow(content, "Banner", Layout::Top({940, 190}, 0), Hue::Grape);
  kit::AddPicture(banner, "Icon", Layout::At({0, 0.5f}, {130, 130}, {30, 0}), "icons/high-voltage");
  shop.textRewardBannerEnergy = kit::AddText(banner, "Energy", Layout::At({0, 0.5f}, {340, 90}, {180, 24}),
                                             kit::Left(kit::Grouped(kit::Plain(72))), "", kit::Ink);
  shop.rewardBannerFormat = "+{0}";
  kit::AddText(banner, "Text", Layout::At({0, 0}, {390, 50}, {180, 26}), kit::Left(kit::Note(34)), Say("ENERGY_FREE"),
               kit::Soft);
  // Shared by the video button and the time, which lie in the same place, so only one of them
  // should be visible at once.
  const Layout right = Layout::At({1, 0.5f}, {310, 118}, {34, 0});
  Button& video = kit::AddButton(banner, "Video", right, Hue::Grape, Say("FREE"), "icons/clapper-board!");
  video.Clicked.Add(&shop, &PanelShopController::OnRVItem);
  shop.buttonRewardBanner = video.Object();
  video.Object().Add<RVLoadingSprite>();
  shop.textRewardBannerTime = kit::AddText(banner, "Time", right, kit::Plain(56), "", kit::Soft);
}

void AddShopPanel(Rect& panels) {
  auto& shop = AddPanelOf<PanelShopController>(panels, "PanelShop");
  Rect& screen = shop.Object().Add<Canvas>().SafeArea();
  // Stretched over the safe area, less 40 in width and 440 in height. Moving it up by 10 leaves
  // 210 above and 230 below.
  Rect& sheet = kit::AddPanel(screen, "Sheet", {{0, 0}, {1, 1}, {0.5f, 0.5f}, {0, 0}, {-40, -440}}, "");
  sheet.SetPosition({0, 10});
  ScrollArea& window = sheet.AddChild<ScrollArea>("Window", Layout::Fill(28));
  // The length has to follow the offsets below: the cash section starts at 1090, its packs at
  // 1254, and they end at 1922, which leaves 38 at the bottom. The energy packs end at 1052, just
  // before the cash ribbon.
  window.SetLength(1960);
  Rect& content = window.Content();
  AddBanner(content, shop);
  shop.shopItemPrefab = Template::Named("MasterEnergyPack");
  shop.shopCashItemPrefab = Template::Named("MasterCashPack");
  shop.shopItemContainer = AddPacks(content, "ENERGY", 220, Hue::Lagoon);
  shop.shopCashItemContainer = AddPacks(content, "CASH", 1090, Hue::Leaf);
}

}  // namespace scenes
