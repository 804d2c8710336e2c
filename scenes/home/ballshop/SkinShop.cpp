// The shop for balls: the chosen ball on a stage, and below it a page for each way to win other balls.
#include <algorithm>

#include "base/Record.h"
#include "engine/render/Graphics.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/ScrollArea.h"
#include "engine/ui/Stack.h"
#include "game/common/helpers/Table.h"
#include "game/home/ballshop/CasualUIManager.h"
#include "game/home/ballshop/Skin.h"
#include "game/home/ballshop/SkinButtonHolder.h"
#include "game/home/ballshop/SkinBuyButtons.h"
#include "game/home/ballshop/SkinManager.h"
#include "game/home/ballshop/SkinParent.h"
#include "game/home/ballshop/SkinShopTabNotificationWidget.h"
#include "game/home/ballshop/SkinShopView.h"
#include "game/levels/Prizes.h"
#include "game/parts/popups/BoundPopupView.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/ScenePopupBindings.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/parts/widgets/Confetti.h"
#include "game/run/ball/mc.h"
#include "game/run/ballskins/SkinDatabase.h"
#include "game/save/CurrencyManager.h"
#include "scenes/PopupTemplates.h"
#include "scenes/home/ballshop/BallShopTemplates.h"
#include "scenes/home/sagamap/MapSculptor.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"
#include "scenes/run/ballskins/BallPictures.h"
#include "scenes/run/hud/Purse.h"

namespace scenes {
using namespace game;

namespace {
struct Prices {
  std::vector<CurrencyData> prices;
  int m_GainCurrency = 100, m_RVTimerInMinutes = 30;
  static const Record& Fields();
  static const Prices& All();
  const CurrencyData& Of(ESkinType type) const {
    static const CurrencyData usual;
    const auto found = std::ranges::find(prices, type, &CurrencyData::m_SkinType);
    return found == prices.end() ? usual : *found;
  }
};
RECORD_FIELDS(Prices, prices, m_GainCurrency, m_RVTimerInMinutes)
const Prices& Prices::All() {
  static const Prices& all = ReadTable<Prices>("tables/skins.json");
  return all;
}

// ---- the stage ----

void PaintSky(Brush& brush, Vec2 size) {
  constexpr float belowScreen = -2000;
  const Color top = Color::Hex("6A4BFF"), bottom = Color::Hex("A57CFF");
  // Also fills the area behind the sheet, to hide the world.
  brush.Box({0, belowScreen}, size, {.top = bottom, .bottom = bottom});
  brush.Box({}, size, {.top = top, .bottom = bottom});
  const Color disc = Color::White.WithAlpha(0.1f);
  const Vec2 middle{size.x / 2, size.y * 0.547f};
  for (const float radius : {437.0f, 337.0f, 237.0f}) kit::PaintDisc(brush, middle, radius, disc);
}

void BuildPedestal(GameObject& object) {
  static Mesh& mesh = []() -> Mesh& {
    MapSculptor sculptor;
    const auto add = [&](const char* color, float radius, float height, float bevel, float foot, float gloss) {
      sculptor.Stand({{0, foot, 0}});
      sculptor.paint = {Color::Hex(color), gloss};
      sculptor.AddPuck(radius, height, bevel, 72, 5);
    };
    add("EFE8FF", 3.6f, 0.8f, 0.28f, -2.0f, 0.4f);
    add("FFC22E", 3.05f, 0.55f, 0.18f, -1.1f, 0.6f);
    add("FFDB70", 2.5f, 0.04f, 0.02f, -0.55f, 0.4f);
    return sculptor.Finish("pedestal");
  }();
  Renderer& renderer = object.AddChild("Pucks", {.rotation = Rotation::Euler(11, 0, 0)}).Add<Renderer>();
  renderer.SetMesh(mesh);
  renderer.SetMaterial(Material::Named("toy"));
}

// Shows the player's ball and its name.
class ChosenBall : public Component {
 public:
  Ref<Picture> ball;
  Ref<Label> title;
  Ref<Confetti> confetti;

 private:
  void OnCreated() override {
    SkinManager::OnSkinUnlocked.Add(this, [this](SkinData*) {
      confetti->Play();
      SagaMapSoundManager::Play(SagaMapSoundEffectType::BigStar);
    });
    const Ref<SkinManager> skins = SkinManager::Instance();
    if (!skins) return;
    skins->skinChanged.Add(this, [this](Skin* skin) { Show(*skin->CurrentSkinData); });
    if (const SkinData* const worn = skins->GetSkinData()) Show(*worn);
  }
  void Show(const SkinData& skin) {
    if (&skin == shown_) return;
    constexpr int pixels = 512;
    ShowBall(*ball, "chosen skin", skin, pixels);
    title->SetText(NameInWords(skin));
    if (std::exchange(shown_, &skin)) Hop();
  }
  void Hop() {
    StopTweens(ball);
    ball->Place().SetScale({0.7f, 0.7f, 1});
    Sequence steps;
    steps.Then(StretchTo(ball->Place(), {0.94f, 1.08f, 1}, 0.16f).Ease(Ease::OutQuad));
    steps.Then(StretchTo(ball->Place(), {1, 1, 1}, 0.5f).Ease(Ease::OutElastic));
    steps.InRealTime().Play(ball);
  }
  const SkinData* shown_ = nullptr;
};

void AddStage(Rect& stage, Rect& sheet) {
  for (const auto& [place, width] : {std::pair{Vec2{-370, 56}, 84.0f},
                                     {Vec2{340, 86}, 110.0f},
                                     {Vec2{280, -134}, 64.0f},
                                     {Vec2{-308, -174}, 70.0f}}) {
    kit::AddSpark(stage, place, width);
  }
  Graphics::Portray("pedestal", Template::Named("Pedestal"), 4, 768);
  kit::AddPicture(stage, "Pedestal", Layout::Center({753, 753}, {0, -104}), "pedestal");
  Drawing& shade = stage.AddChild<Drawing>("Shade", Layout::Center({250, 250}, {0, -146}));
  shade.SetPainter([](Brush& brush, Vec2 size) {
    Moulded(brush).Shadow({}, size, size.x / 2, 60, Color::Hex("8A4B00").WithAlpha(0.5f));
  });
  shade.Place().SetScale({1, 0.2f, 1});
  ChosenBall& chosen = stage.Object().Add<ChosenBall>();
  chosen.confetti = stage.AddChild<Confetti>("Confetti", Layout::Center({10, 10}, {0, 41}));
  chosen.ball = AddBallPicture(stage, 312, {0, 27});  // leaves room below the title for wings, caps and fins
  Rect& ribbon = sheet.AddPanel("Ribbon", Layout::Top({470, 104}, -54));
  kit::AddGround(ribbon, [](Brush& brush, Vec2 size) { Moulded(brush).Ribbon({}, size, Hue::Coral); });
  chosen.title = kit::AddText(ribbon, "Name", Layout::Fill(22), kit::Title(54, Hue::Coral));
}

// ---- tabs ----

struct Page {
  ESkinType type;
  const char *title, *picture;
};
constexpr Page pages[] = {{ESkinType::CURRENCY, "SKINS_CURRENCY", "icons/coin"},
                          {ESkinType::CURRENCY_NEW, "SKINS_CURRENCY_NEW", "icons/glowing-star"},
                          {ESkinType::RV, "SKINS_RV", "icons/clapper-board"},
                          {ESkinType::ACHIEVEMENT, "SKINS_EVENT", "icons/bullseye"},
                          {ESkinType::TROPHYROAD, "SKINS_TROPHYROAD", "icons/trophy"}};

void PaintTab(Brush& brush, Vec2 size) {
  brush.Box({}, size, {.top = Color::Hex("E9E1FB"), .bottom = Color::Hex("E2D8F8"), .rounding = 36});
}
void PaintOpenTab(Brush& brush, Vec2 size) {
  const Hue& hue = Hue::Grape;
  brush.Box({0, -8}, size - Vec2{0, 8}, {.top = hue.lip, .bottom = hue.lip, .rounding = 36});
  brush.Box({}, size, {.top = hue.top, .bottom = hue.bottom, .rounding = 36, .light = 0.5f, .shade = 0.1f});
}

void AddTab(SkinShopView& view, Rect& row, const Page& page) {
  Button& tab = row.AddChild<Button>(page.title, Layout::Center({190, 118}));
  kit::AddGround(tab.Area(), PaintTab);
  kit::AddPicture(tab.Area(), "Picture", Layout::Center({88, 88}), page.picture);
  Drawing& open = tab.Area().AddChild<Drawing>("Open", Layout::Fill());
  open.SetPainter(PaintOpenTab);
  kit::AddPicture(open.Area(), "Picture", Layout::Center({78, 78}, {0, 17}), std::string(page.picture) + "!");
  kit::AddText(open.Area(), "Title", Layout::Bottom({156, 38}, 4), kit::Title(30), Say(page.title));
  Label& news = kit::AddBadge(tab.Area(), "New", Layout::TopRight({44, 44}, {-10, -14}));
  news.SetText("!");
  view.tabButtons.push_back(tab);
  view.tabCursors.push_back(open.Object());
  SkinShopTabNotificationWidget& badge = tab.Object().Add<SkinShopTabNotificationWidget>();
  badge.skinType = SkinShopView::GetSkinTypeBySkinPageIndex(static_cast<int>(view.tabNotifications.size()));
  badge.notificationObject = news.Place().Parent()->Object();
  view.tabNotifications.push_back(badge);
}

// ---- ways to win a ball ----

constexpr float waysHeight = 236;

// Explains why the shop has opened by itself. Disappears at the player's first action.
class FirstVisit : public Component {
  void OnCreated() override {
    const auto leave = [this](auto...) { Object().SetActive(false); };
    SkinManager::OnSkinUnlocked.Add(this, leave);
    const bool hasEnough = CurrencyManager::GetCurrency() >= Prices::All().Of(ESkinType::CURRENCY).PriceAfter(0);
    if (CasualUIManager::WasSkinShopVisited() || !hasEnough) leave();
  }
  void OnEnabled() override {
    constexpr float timeToRead = 5;
    Place().ScaleTo(0, 0.25f).Ease(Ease::InBack).Delay(timeToRead).Play(this);
  }
};

template <class Kind>
Kind& AddWay(SkinButtonHolder& holder, Button& button) {
  Kind& way = button.Object().Add<Kind>();
  way.SkinType = holder.m_SkinType;
  way.buyButtonTxt = button.Object().FindBelow<Label>();
  holder.skinBuyButtons.push_back(way);
  return way;
}

// The text above a button with the button's reward.
void AddGain(Button& button, const std::string& text) {
  kit::AddText(button.Area(), "What", Layout::Top({800, 46}, -48), kit::Plain(38), text, kit::Soft);
}

void AddCoinWays(SkinButtonHolder& holder, Rect& place) {
  Button& buy = kit::AddButton(place, "Buy", Layout::Center({460, 140}, {-205, -12}), Hue::Leaf, "0", "icons/coin!");
  CurrencySkinBuyButton& way = AddWay<CurrencySkinBuyButton>(holder, buy);
  way.currencyData = Prices::All().Of(holder.m_SkinType);
  way.buyButtonTxt->SetStyle(kit::Grouped(way.buyButtonTxt->Style()));
  AddGain(buy, Say("SKINS_RANDOM"));
  if (holder.m_SkinType == ESkinType::CURRENCY) {
    const Layout above = Layout::At({0.5f, 1}, {640, 100}, {40, -160});  // keeps a distance from the edge of the screen
    const Label& why = kit::AddTip(buy.Area(), "Why", above, Say("SKINS_FIRST"), {0.44f, 0});
    why.Place().Parent()->Parent()->Object().Add<FirstVisit>();  // the object that also contains bubble and arrow
  }
  Button& video = kit::AddButton(place, "Coins for a video", Layout::Center({310, 118}, {280, -12}), Hue::Grape, "+0",
                                 "icons/clapper-board!");
  AddWay<CurrencyRVBuyButton>(holder, video).currencyRvData = {Prizes::Grown(Prices::All().m_GainCurrency)};
}

void AddVideoWay(SkinButtonHolder& holder, Rect& place) {
  constexpr float height = 140;
  Button& button = kit::AddButton(place, "Watch", Layout::Center({560, height}, {0, -12}), Hue::Grape, "");
  AddGain(button, Say("SKINS_VIDEO"));
  RVSkinBuyButton& way = AddWay<RVSkinBuyButton>(holder, button);
  way.buyButtonTxt = nullptr;
  Rect& face = *button.Object().FindBelow<Label>()->Place().Parent()->Get<Rect>();
  Rect& ready = face.AddPanel("Ready", Layout::Fill());
  kit::AddCaption(ready, height, Hue::Grape, Say("UNLOCK"), "icons/clapper-board!");
  kit::AddSpark(ready, {232, 30}, 56);
  kit::AddSpark(ready, {-238, -22}, 40);
  Rect& waiting = face.AddPanel("Waiting", Layout::Fill());
  way.rVTimeText = kit::AddCaption(waiting, height, Hue::Milk, "", "glyphs/clock");
  way.ready = ready.Object();
  way.waiting = waiting.Object();
}

template <class Kind>
void AddHint(SkinButtonHolder& holder, Rect& place) {
  Rect& row = kit::AddRow(place, "Hint", Layout::Center({860, 120}));
  Kind& hint = row.Object().Add<Kind>();
  hint.SkinType = holder.m_SkinType;
  hint.buyButtonTxt = kit::AddText(row, "Text", Layout::Fill(30), kit::Plain(46), "", kit::Soft);
  holder.skinBuyButtons.push_back(hint);
}

void AddSeasonHint(Rect& place) {
  Rect& row = kit::AddRow(place, "Season", Layout::Center({860, 120}));
  kit::AddText(row, "Text", Layout::Fill(30), kit::Plain(46), Say("SKINS_SEASON"), kit::Soft);
}

SkinButtonHolder& AddWays(Rect& page, ESkinType type) {
  Rect& place = page.AddPanel("Ways", Layout::Bottom({1080, waysHeight}, 0));
  SkinButtonHolder& holder = place.Object().Add<SkinButtonHolder>();
  holder.m_SkinType = type;
  if (type == ESkinType::RV) {
    AddVideoWay(holder, place);
  } else if (type == ESkinType::ACHIEVEMENT) {
    AddSeasonHint(place);
    AddHint<AchievementSkinBuyButton>(holder, place);
  } else if (type == ESkinType::TROPHYROAD) {
    AddHint<TrophyRoadBuyButton>(holder, place);
  } else {
    AddCoinWays(holder, place);
  }
  return holder;
}

// ---- pages ----

// Balls fade out below the tabs when scrolled up, and above the buttons when scrolled down.
void PaintHead(Brush& brush, Vec2 size) {
  const Color ground = Color::Hex("FDFCFF");
  brush.Box({}, size, {.top = ground, .bottom = ground.WithAlpha(0)});
}
void PaintFoot(Brush& brush, Vec2 size) {
  const Color ground = Color::Hex("F5F0FF");
  brush.Box({0, size.y - 36}, size, {.top = ground.WithAlpha(0), .bottom = ground});
  brush.Box({0, -400}, {size.x, size.y - 36}, {.top = ground, .bottom = ground});
}

// Low screens, such as tablets, show smaller balls and more in a row.
class Rows : public Element {
 public:
  Ref<SkinParent> balls;
  void Arranges(Vec2) override {
    const float height = Canvas::ScreenSize().y;
    const std::size_t columns = height < 1500 ? 5 : height < 1750 ? 4 : 3;
    if (std::exchange(columns_, columns) == columns) return;
    balls->columns = columns;
    balls->cellScale = columns == 5 ? 0.64f : columns == 4 ? 0.78f : 1;
    balls->cellStep = Vec2{316, 304} * balls->cellScale;
    balls->firstCell = {balls->cellStep.x * -0.5f * static_cast<float>(columns - 1), balls->cellStep.y * 0.5f + 16};
    balls->PlaceSkins();
  }

 private:
  std::size_t columns_ = 0;
};

constexpr float tabsHeight = 184;

// Gives the page to the balls alone when all of them are won and no buttons remain below.
class RoomForBalls : public Component {
 public:
  Ref<Rect> window, foot;
  bool keepsWays = false;

 private:
  static constexpr float cheer = 1;  // seconds for the last ball's effect, before other balls move
  void SetWays(float height) {
    ways_ = height;
    window->SetPosition({0, height});
    window->SetSize({0, -tabsHeight - height});
    foot->SetSize({0, height + 36});
  }
  float WantedWays() const { return !keepsWays && window->Get<SkinParent>()->CheckAllUnlockedSkin() ? 0 : waysHeight; }
  void OnCreated() override {
    SkinManager::OnSkinUnlocked.Add(this, [this](SkinData*) {
      if (!Object().IsActiveInScene() || WantedWays() == ways_) return;
      const auto set = [this](double height) { SetWays(static_cast<float>(height)); };
      Change(ways_, WantedWays(), 0.3f, set).Ease(Ease::OutQuad).Delay(cheer).InRealTime().Play(this);
    });
  }
  void OnEnabled() override { SetWays(WantedWays()); }
  float ways_ = waysHeight;
};

void AddPage(SkinShopView& view, Rect& sheet, const Page& what) {
  Rect& page = sheet.AddPanel("Page", Layout::Fill());
  Rect& window = page.AddPanel("Window", {{0, 0}, {1, 1}, {0.5f, 0}, {}, {}});
  SkinParent& balls = window.Object().Add<SkinParent>();
  balls.m_SkinType = what.type;
  balls.scroll = window.AddChild<ScrollArea>("Balls", Layout::Fill());
  Rows& rows = window.Object().Add<Rows>();
  rows.balls = balls;
  rows.Arranges({});  // the balls are added before the first frame
  page.AddChild<Drawing>("Head", {{0, 1}, {1, 1}, {0.5f, 1}, {0, -tabsHeight}, {0, 26}}).SetPainter(PaintHead);
  Drawing& foot = page.AddChild<Drawing>("Foot", {{0, 0}, {1, 0}, {0.5f, 0}, {}, {}});
  foot.SetPainter(PaintFoot);
  balls.buttonHolder = AddWays(page, what.type);
  RoomForBalls& room = page.Object().Add<RoomForBalls>();
  room.window = window;
  room.foot = foot.Area();
  room.keepsWays = what.type == ESkinType::ACHIEVEMENT;  // the text of this page is still right when all balls are won
  page.Object().SetActive(false);
  view.pageObjects.push_back(page.Object());
}

void PaintSheet(Brush& brush, Vec2 size) {
  Moulded(brush).Shadow({0, 4}, size, 72, 40, kit::Ink.WithAlpha(0.45f));
  brush.Box({-8, -400}, size + Vec2{8, 0}, {.bottom = Color::Hex("F4EEFF"), .rounding = 72, .edge = 8});
}

// Divides the height between stage and sheet on every screen.
class Halves : public Element {
 public:
  Ref<Rect> stage, sheet;

 private:
  void Arranges(Vec2 size) override {
    constexpr float usual = 772, title = 160;
    const float height = std::clamp(size.y * 0.402f, 540.0f, 860.0f);
    const float scale = (height - title) / (usual - title);
    stage->SetPosition({0, scale * usual / 2 - height});
    stage->Place().SetScale(scale);
    sheet->SetSize({0, -height});
  }
};

void BuildShop(GameObject& object) {
  TakeSkinPictures();
  Rect& screen = kit::AddPopup(object);
  Drawing& sky = screen.AddChild<Drawing>("Sky", {{0, 1}, {1, 1}, {0.5f, 1}, {0, 200}, {0, 1400}});
  sky.SetPainter(PaintSky);
  sky.SetTakesTouches(true);
  Halves& halves = screen.Object().Add<Halves>();
  Rect& stage = screen.AddPanel("Stage", {{0.5f, 1}, {0.5f, 1}, {0.5f, 0.5f}, {}, {1080, 772}});
  Drawing& sheet = screen.AddChild<Drawing>("Sheet", {{0, 0}, {1, 1}, {0.5f, 0}, {}, {}});
  sheet.SetPainter(PaintSheet);
  sheet.SetTakesTouches(true);
  halves.stage = stage;
  halves.sheet = sheet.Area();

  SkinShopView& view = screen.Object().Add<SkinShopView>();
  view.rootObject = screen.Object();
  AddStage(stage, sheet.Area());
  Rect& tabs = sheet.Area().AddPanel("Tabs", Layout::Top({1060, 118}, 62));
  Stack& row = tabs.Object().Add<Stack>();
  row.direction = Stack::Direction::Right;
  row.centered = true;
  for (const Page& page : pages) {
    AddPage(view, sheet.Area(), page);
    AddTab(view, tabs, page);
  }
  view.closeButton =
      kit::AddRoundButton(screen, "Back", Layout::TopLeft({108, 108}, {40, 62}), Hue::Milk, "glyphs/arrow-left");
  object.Get<BoundPopupView>()->backButton = view.closeButton;
  kit::AddText(screen, "Title", Layout::Top({290, 110}, 58), kit::Title(88), Say("SKINS"));
  view.coinIcon = AddCoinPurse(screen, {{1, 1}, {1, 1}, {0.5f, 0.5f}, {-183, -116}, {290, 72}}).Place();
  view.coinCounter = view.coinIcon->Parent();
  AddCurrencyFly(screen);
  Picture& blocker = screen.AddChild<Picture>("Blocker", Layout::Fill());
  blocker.SetColor(Color::Clear);
  blocker.SetTakesTouches(true);
  blocker.Object().SetActive(false);
  view.stopClickPanelObject = blocker.Object();
}
}  // namespace

void AddSkinShop(Scene& scene, GameObject& hud, mc& ball) {
  CasualUIManager& shop = hud.Add<CasualUIManager>();
  shop.firstPrice = Prices::All().Of(ESkinType::CURRENCY).PriceAfter(0);
  ScenePopupBindings& popups = scene.AddObject("Skin shop").Add<ScenePopupBindings>();
  popups.Bind(CasualUIManager::popup, shop, &CasualUIManager::view);
  popups.Bind(CasualUIManager::popup, shop, &CasualUIManager::skinShopCoinFly);
  const Ref<SkinManager> skins = ball.Get<SkinManager>();
  skins->casualUiSkinItemPrefab = Template::Named("Skin cell");
  skins->casualUiSkinItemRvPrefab = Template::Named("Video skin cell");
  skins->m_RVTimerInMinutes = Prices::All().m_RVTimerInMinutes;
}

void AddSkinShopPopup(Templates& templates) {
  AddSkinCells(templates);
  templates.Add("Pedestal", BuildPedestal);
  templates.Add(GamePopupRequests::SkinShop, BuildShop);
}

}  // namespace scenes
