// The room with nine chests, which three keys open.
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "game/common/helpers/Orders.h"
#include "game/common/helpers/Table.h"
#include "game/levels/Prizes.h"
#include "game/parts/popups/BoundPopupView.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/widgets/RVLoadingSprite.h"
#include "game/run/chestroom/Chest.h"
#include "game/run/chestroom/ChestRoomAdapter.h"
#include "game/run/chestroom/ChestRoomCoinRewardEffect.h"
#include "game/run/chestroom/ChestRoomView.h"
#include "scenes/PopupTemplates.h"
#include "scenes/home/leagues/LeagueSky.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"
#include "scenes/run/hud/Purse.h"

namespace scenes {
using namespace game;

namespace {
struct RewardsTable {
  struct Room {
    int keysMax = 3, chestsMax = 9;
    std::vector<RewardInfo> defaultRewards;
    RewardInfo defaultBestReward;
    static const base::Record& Fields();
  } chestRoom;
  static const base::Record& Fields();
};
RECORD_FIELDS(RewardsTable::Room, keysMax, chestsMax, defaultRewards, defaultBestReward)
RECORD_FIELDS(RewardsTable, chestRoom)

const RewardsTable::Room& Rewards() {
  static const RewardsTable& table = ReadTable<RewardsTable>("tables/rewards.json");
  return table.chestRoom;
}

GameObject& AddTile(Rect& place, const char* name, const char* top, const char* bottom, const char* lip) {
  const BoxStyle side{.top = Color::Hex(lip), .bottom = Color::Hex(lip), .rounding = 46};
  const BoxStyle face{.top = Color::Hex(top),
                      .bottom = Color::Hex(bottom),
                      .rounding = 46,
                      .edge = 6,
                      .edgeColor = Color::White.WithAlpha(0.45f)};
  const Color inlay = Mix(face.top, Color::White, 0.35f);
  Drawing& tile = place.AddChild<Drawing>(name, Layout::Fill());
  tile.SetPainter([side, face, inlay](Brush& brush, Vec2 size) {
    constexpr float height = 16, edge = 22;
    Moulded(brush).Shadow({0, -12}, size, 46, 24, kit::Ink.WithAlpha(0.3f));
    brush.Box({}, {size.x, size.y - height}, side);
    brush.Box({0, height}, size, face);
    brush.Box({edge, height + edge}, size - Vec2{edge, edge},
              {.top = inlay.WithAlpha(0.75f), .bottom = inlay.WithAlpha(0.3f), .rounding = 30});
    Moulded(brush).Shadow({56, height + 42}, {size.x - 106, 34}, 17, 18, side.top.WithAlpha(0.55f));
  });
  return tile.Object();
}

Ref<Chest> AddChest(Rect& grid, int index) {
  constexpr Vec2 size{312, 318};
  constexpr float gap = 26;
  const Vec2 place{static_cast<float>(index % 3 - 1) * (size.x + gap),
                   static_cast<float>(1 - index / 3) * (size.y + gap)};
  Rect& area = grid.AddPanel("Chest", Layout::Center(size, place));
  Chest& chest = area.Object().Add<Chest>();
  chest.closedTile = AddTile(area, "Closed", "C3AEFF", "9D7BFA", "4F2DBE");
  chest.openTile = AddTile(area, "Open", "FFF8DF", "FFE3A0", "E0A43A");
  Rect& closed = *chest.closedTile->Get<Rect>();
  Rect& open = *chest.openTile->Get<Rect>();
  chest.closedChest = kit::AddPicture(closed, "Picture", Layout::Center({330, 348}, {0, 32}), "sprites/moulded/chest");
  chest.openChest = kit::AddPicture(open, "Picture", Layout::Center({290, 306}, {0, 50}), "sprites/moulded/chest-open");
  chest.amount = kit::AddText(open, "Amount", Layout::Bottom({300, 100}, 4), kit::Gold(80), "", kit::GoldTop);
  chest.amountFormat = "+{0}";
  chest.thing = open.AddChild<Picture>("Thing", Layout::Center({170, 170}, {0, 20}));
  chest.button = area.AddChild<Button>("Open chest", Layout::Fill());
  return chest;
}

void AddBestPrize(ChestRoomView& room, Rect& frame) {
  kit::AddPicture(frame, "Glow", Layout::Center({900, 900}, {0, 700}), "sprites/glow")
      .SetColor(Color::Hex("FFF0C8").WithAlpha(0.95f));
  kit::AddSpark(frame, {-210, 790}, 76);
  kit::AddSpark(frame, {236, 806}, 92);
  kit::AddSpark(frame, {-190, 620}, 50);
  room.bestRewardImage =
      kit::AddPicture(frame, "Prize", Layout::Center({390, 412}, {0, 712}), "sprites/large/chest-epic-open");
  Label& amount =
      kit::AddText(frame, "Best prize", Layout::Center({330, 150}, {290, 670}), kit::Gold(104), "", kit::GoldTop);
  amount.Place().SetLocalRotation(Rotation::Euler(0, 0, 4));
  room.bestReward = amount;
  Rect& ribbon = kit::AddRibbon(frame, "Ribbon", Layout::Center({}, {0, 500}), Say("BEST_PRIZE"), Hue::Coral, 800);
  ribbon.Place().SetScale(0.86f);
  const Layout atItsEnd = Layout::At({1, 0.5f}, {124, 124}, {-64, 14});
  room.bestRewardTaken = kit::AddPicture(ribbon, "Taken", atItsEnd, "icons/check-mark-button!").Object();
}

void AddKeys(ChestRoomView& room, Rect& frame, Vec2 place) {
  Rect& area = frame.AddPanel("Keys", Layout::Center({620, 190}, place));
  room.keyArea = area.Object();
  kit::AddGround(area, [](Brush& brush, Vec2 size) { Moulded(brush).Button({}, size, Hue::Milk); });
  const int slots = Rewards().keysMax;
  for (int i = 0; i < slots; ++i) {
    const float x = 186 * (static_cast<float>(i) - static_cast<float>(slots - 1) / 2);
    Rect& slot = area.AddPanel("Slot", Layout::Center({148, 148}, {x, 8}));
    Picture& disc = slot.AddChild<Picture>("Ground", Layout::Fill());
    disc.SetColor(Color::Hex("E4DCFA"));
    disc.SetRounding(74);
    Picture& outline = kit::AddPicture(slot, "Used", Layout::Center({84, 84}), "glyphs/key");
    outline.SetTint(Color::Hex("BDB2E6"));
    room.keys.push_back({kit::AddPicture(slot, "Key", Layout::Center({148, 148}), "icons/key!")});
  }
}

void Build(GameObject& object) {
  Rect& screen = kit::AddPopup(object);
  const SkyColors sky{Color::Hex("3D1FB4"), Color::Hex("8C66EE"), Color::Hex("FFD9A8")};
  AddPrizeSky(screen, [sky] { return sky; }, 260);
  kit::AddRays(screen, Layout::Center({3000, 3000}, {0, 700}), 0.3f);
  Rect& frame = kit::AddShrinking(screen);

  ChestRoomAdapter& adapter = screen.Object().Add<ChestRoomAdapter>();
  adapter.defaultRewards = Rewards().defaultRewards;
  adapter.defaultBestReward = Rewards().defaultBestReward;
  for (RewardInfo& reward : adapter.defaultRewards) reward.amount = Prizes::Grown(reward.amount);
  adapter.defaultBestReward.amount = Prizes::Grown(adapter.defaultBestReward.amount);
  adapter.secondsToNoThanks = 1;
  adapter.secondsWithoutVideo = 0;
  ChestRoomView& room = frame.Object().Add<ChestRoomView>();
  room.adapter = adapter;
  adapter.chestRoomView = room;
  AddBestPrize(room, frame);
  Rect& grid = frame.AddPanel("Grid", Layout::Center({988, 1006}, {0, -103}));
  for (int i = 0; i < Rewards().chestsMax; ++i) room.chests.push_back(AddChest(grid, i));

  constexpr Vec2 below{0, -770};
  AddKeys(room, frame, below);
  adapter.rvButton =
      kit::AddButton(frame, "More keys", Layout::Center({560, 144}, {0, -712}), Hue::Grape,
                     "+" + std::to_string(Rewards().keysMax) + " <sprite name=\"icons/key!\">", "icons/clapper-board!");
  adapter.rvButton->Object().Add<RVLoadingSprite>().colorOnGrey = kit::Soft;
  adapter.noThanksButton =
      kit::AddButton(frame, "No thanks", Layout::Center({420, 100}, {0, -850}), Hue::Milk, Say("NO_THANKS"));
  object.Get<BoundPopupView>()->backButton = adapter.noThanksButton;

  Label& count = kit::AddPurse(screen, "Purse", Layout::TopLeft({290, 72}, {56, 80}), "icons/coin");
  Rect& purse = *count.Place().Parent()->Get<Rect>();
  ChestRoomCoinRewardEffect& coins = purse.Object().Add<ChestRoomCoinRewardEffect>();
  coins.coinTxt = count;
  coins.coinFlyTarget = purse.Object().FindBelow<Picture>()->Area();
  coins.coinFly = AddCurrencyFly(screen);
  adapter.coins = coins;
}

// For use without a popup: above everything.
void BuildAlone(GameObject& object) {
  Canvas& canvas = object.Add<Canvas>();
  canvas.SetOrder(CanvasOrder::Clouds - 1);
  Build(canvas.SafeArea().Object().AddChild("Room"));
}
}  // namespace

void AddChestRoomPopup(Templates& templates) {
  templates.Add(GamePopupRequests::ChestRoom, Build);
  templates.Add("Chest room", BuildAlone);
}

}  // namespace scenes
