/*
 * Builds three league popups and connects the managers they belong to. A builder starts with
 * AddLeaguePage, puts labels, pictures and buttons on the page's content, and stores references to
 * them in a panel component, which is what the game code works with. AddLeaguePopups registers the
 * builders under popup ids, and AddLeagues ties the same ids to members of the managers, so an id
 * must agree in both places. Within a page, what is added later lies in front, so the order of the
 * calls matters.
 */
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "game/home/leaderboard/DynamicLeaderboardController.h"
#include "game/home/leaderboard/DynamicLeaderboardScreen.h"
#include "game/home/leagues/LeagueInfoPanel.h"
#include "game/home/leagues/LeagueLeaderboardView.h"
#include "game/home/leagues/LeagueRewardPanel.h"
#include "game/home/leagues/LeagueTab.h"
#include "game/home/leagues/LeaguesManager.h"
#include "game/home/leagues/ParallaxUI.h"
#include "game/home/leagues/RankUpPanel.h"
#include "game/home/mapchests/TrophyChest.h"
#include "game/parts/popups/BoundPopupView.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/PopupContentScale.h"
#include "game/parts/popups/ScenePopupBindings.h"
#include "game/parts/widgets/Confetti.h"
#include "game/run/ballskins/SeasonalSkinPreview.h"
#include "game/run/ballskins/SkinRewardButtonsTypeSwitch.h"
#include "scenes/PopupTemplates.h"
#include "scenes/home/leagues/LeagueSky.h"
#include "scenes/home/leagues/LeagueTemplates.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"
#include "scenes/run/ballskins/BallPictures.h"

namespace scenes {
using namespace game;

namespace {
Confetti& AddConfetti(Rect& parent, Vec2 place) {
  return parent.AddChild<Confetti>("Confetti", Layout::Center({10, 10}, place));
}

// ---- the ladder ----

constexpr float slotStep = 236;

// Paints the shadow of an object on a slot.
void PaintFoot(Brush& brush, Vec2 middle, float width, Color color) {
  // `middle` is the centre: the shadow reaches half of `width` to both sides and 12 up and down,
  // so a width of 130 at x = 500 covers 435 to 565.
  Moulded(brush).Shadow(middle - Vec2{width / 2, 12}, {width, 24}, 12, 16, color);
}

// Paints from back to front: a soft shadow, a lip that starts 12 lower, and the face over it, so
// that just the lowest 12 units of the lip show as a thick edge. Lip and shadows are derived from
// the league's own two colours, so a league needs no others.
void PaintSlot(Brush& brush, Vec2 size, const League& league) {
  const Color dark = Color::Hex(league.SlotDarkColor()), light = Color::Hex(league.SlotLightColor());
  const Color lip = Mix(light, dark, 0.38f);
  Moulded(brush).Shadow({8, -22}, size - Vec2{16, 0}, 54, 22, dark.WithAlpha(0.45f));
  brush.Box({0, -12}, size, {.top = lip, .bottom = lip, .rounding = 54});
  brush.Box({}, size, {.bottom = Mix(light, Color::White, 0.45f), .rounding = 54, .edge = 6});
  // Lies under the chest that AddSlot puts at the right end: the chest's middle is 36 + 186 / 2 =
  // 129 from the edge, the shadow's 128.
  PaintFoot(brush, {size.x - 128, 42}, 130, dark.WithAlpha(0.4f));
}
// Built like PaintSlot but in fixed colours. It needs no league, so one drawing can serve at any
// place on the ladder.
void PaintHighlight(Brush& brush, Vec2 size) {
  const Hue& hue = Hue::Mango;
  brush.Box({0, -12}, size, {.top = hue.lip, .bottom = hue.lip, .rounding = 54});
  brush.Box({}, size, {.top = Color::Hex("FFE066"), .bottom = Color::Hex("FFA21E"), .rounding = 54, .edge = 8});
  PaintFoot(brush, {size.x - 136, 42}, 140, hue.lip.WithAlpha(0.6f));
}

// A layout as wide as the ladder.
Layout SlotAt(float height, Vec2 larger = {}) {
  // Anchored to both lower corners, so the width is the ladder's plus `larger.x`, and `height` is
  // where the slot's middle lies above the lower edge. With {64, 14} the highlight juts out 32 at
  // each side and is 220 high instead of 206.
  return {{0, 0}, {1, 0}, {0.5f, 0.5f}, {0, height}, Vec2{0, 206} + larger};
}

// Makes the contents of a slot without its ground, which BuildInfo adds separately. The texts are
// still empty and the pictures blank, so the caller must keep the returned references in the order
// of the leagues, from the lowest slot up.
LeagueInfoSlot AddSlot(Rect& list, float height) {
  const Vec2 left{0, 0.5f};
  LeagueInfoSlot slot;
  Rect& area = list.AddPanel("Slot", SlotAt(height));
  slot.area = area;
  slot.trophy = area.AddChild<Picture>("Medal", Layout::At({0, 0.5f}, {216, 216}, {4, 2}));
  slot.leagueName =
      kit::AddText(area, "Name", {left, left, left, {230, 32}, {440, 80}}, kit::Left(kit::Plain(52)), "", kit::Ink);
  slot.playersPercentage = kit::AddText(area, "Players", {left, left, left, {230, -34}, {440, 54}},
                                        kit::Left(kit::Plain(38)), "", kit::Soft);
  slot.chest = area.AddChild<Picture>("Chest", Layout::At({1, 0.5f}, {186, 196}, {36, 8}));
  return slot;
}

void BuildInfo(GameObject& object) {
  LeaguePage page = AddLeaguePage(object, 150);
  Rect& screen = page.content;
  // Scales by height, since the ladder needs the whole height.
  screen.FindAbove<PopupContentScale>()->matchWidthOrHeight = 1;
  LeagueInfoPanel& info = object.Add<LeagueInfoPanel>();
  info.sky = page.league;
  info.selectedScale = 1.07f;  // the largest size that fits
  info.explainsPercentages = true;
  info.percentageScale = 1.125f;
  info.percentageComesFirst = true;  // the page closes before a later animation would be seen
  kit::AddText(screen, "Title", Layout::Top({700, 130}, 60), kit::Title(100), Say("LEAGUES"));
  info.playersPercentageText = kit::AddText(screen, "Players", Layout::Top({860, 70}, 186), kit::Title(52));
  info.closeButton =
      kit::AddRoundButton(screen, "Back", Layout::TopLeft({108, 108}, {40, 62}), Hue::Milk, "glyphs/arrow-left");
  object.Get<BoundPopupView>()->backButton = info.closeButton;
  // Six steps of 236 make 1416 units, enough for six leagues: their middles are at 118, 354 and so
  // on up to 1298, with a gap of 30 between slots of 206. A seventh would stand above the ladder's
  // upper edge.
  Rect& list = screen.AddPanel("Ladder", {{0, 0.5f}, {1, 0.5f}, {0.5f, 0.5f}, {0, -40}, {-180, 6 * slotStep}});
  const std::vector<League>& leagues = LeagueLadder::Get().leagues;
  // The grounds get a loop of their own, before the highlight and the contents. So the highlight
  // covers a ground but not a medal, name or chest, wherever it is moved.
  for (std::size_t i = 0; i < leagues.size(); ++i) {
    const League& league = leagues[i];
    // The painter can run long after this loop, and it holds a reference into the list of
    // LeagueLadder. That list must not change its elements' places while the popup exists.
    list.AddChild<Drawing>("Ground", SlotAt(slotStep * (static_cast<float>(i) + 0.5f)))
        .SetPainter([&league](Brush& brush, Vec2 size) { PaintSlot(brush, size, league); });
  }
  // Height 0 is only a start, centred on the ladder's lower edge and not on a slot. The panel gets
  // the area through `highlightMask`, and the marker with the avatar starts in the same way.
  Drawing& highlight = list.AddChild<Drawing>("Here", SlotAt(0, {64, 14}));
  highlight.SetPainter(PaintHighlight);
  info.highlightMask = highlight.Area();
  for (std::size_t i = 0; i < leagues.size(); ++i) {
    info.slots.push_back(AddSlot(list, slotStep * (static_cast<float>(i) + 0.5f)));
  }
  Rect& marker = list.AddPanel("You", SlotAt(0));
  info.avatarIndicator = marker;
  info.avatar = kit::AddAvatar(marker, "Face", Layout::TopRight({108, 108}, {-50, -50}), "");
  info.placeText = kit::AddText(screen, "Place", Layout::Bottom({700, 130}, 60), kit::Gold(110), "", kit::GoldTop);
  info.infoTabAdapted =
      kit::AddText(screen, "Hint", Layout::Bottom({900, 80}, 90), kit::Plain(52), Say("LEAGUES_TEXT"), kit::Ink)
          .Object();
  info.infoTabCTA = kit::AddButton(screen, "Back to the game", Layout::Bottom({440, 130}, 36), Hue::Mango, Say("PLAY"));
}

// ---- the chest ----

void BuildReward(GameObject& object) {
  LeaguePage page = AddLeaguePage(object, 1040, 0.55f);
  Rect& screen = page.content;
  LeagueRewardPanel& panel = object.Add<LeagueRewardPanel>();
  panel.league = page.league;
  AddLeagueMedal(page, 30, 300);
  panel.title = kit::AddText(screen, "Title", Layout::Top({920, 150}, 392), kit::Gold(110), "", kit::GoldTop);
  Rect& stage = screen.AddPanel("Stage", Layout::Center({700, 700}, {0, -90}));
  panel.bgRenderer = kit::AddPicture(stage, "Glow", Layout::Center({1250, 1250}, {0, -40}), "sprites/glow");
  kit::AddSpark(stage, {-390, 190}, 96);
  kit::AddSpark(stage, {400, 110}, 112);
  kit::AddSpark(stage, {-420, -210}, 72);
  kit::AddSpark(stage, {380, -290}, 80);
  stage.AddChild<Drawing>("Shade", Layout::Center({500, 76}, {6, -316})).SetPainter([](Brush& brush, Vec2 size) {
    Moulded(brush).Shadow({}, size, size.y / 2, 34, Color::Hex("5A2A6E").WithAlpha(0.5f));
  });
  const Vec2 middle{0.5f, 0.5f}, foot{0.5f, 0.08f};  // the chest rocks on its foot
  panel.chest = stage.Object().Add<TrophyChest>();
  // The foot is 355 below the middle of the stage. Another 8% of 654, about 52, lies under it, so
  // the picture ends about 407 below the middle.
  panel.chest->chestObject = stage.AddChild<Picture>("Chest", {middle, middle, foot, {0, -355}, {620, 654}});
  panel.prize = stage.AddPanel("Prize", Layout::Center({600, 600}, {0, 345}));  // above the open chest
  // The margin leaves 600 - 2 * 64 = 472 units for the ball. The coin text below has the same
  // middle, so the two would overlap if both were shown.
  Picture& ball = panel.prize->AddChild<Picture>("Ball", Layout::Fill(64));
  // A child of the ball, so it appears and disappears with `panel.ball`. From the middle of the
  // stage it is at 345 - 695 = -350.
  Label& name = AddBallRibbon(ball.Area(), Layout::Center({520, 108}, {0, -695}));  // in front of the chest
  panel.ball = ball.Object();
  SeasonalSkinPreview& turning = AddTurningBall(ball, "league skin", 400);
  // Called later, so it holds references to the preview and the label. Both are part of the same
  // popup as the panel that keeps the function.
  panel.showBall = [&turning, &name](const SkinData& skin) {
    turning.Show(skin.meshSkinData.meshSkinPrefab);
    name.SetText(NameInWords(skin));
  };
  panel.coinPanel = kit::AddText(*panel.prize, "Coins", Layout::Center({700, 240}), kit::Gold(190), "", kit::GoldTop);
  panel.chest->coinsParticles = AddConfetti(stage, {0, 60});
  panel.claimButton = kit::AddButton(screen, "Claim", Layout::Bottom({560, 172}, 150), Hue::Mango, Say("CLAIM"));
  kit::Breathe(*panel.claimButton);
  panel.nextEquipButtons = AddTakeOrWear(screen, Layout::Bottom({1080, 300}, 90));
  panel.otherSkinType = ESkinType::RV;
  panel.secondsToCoins = 1.2f;
  panel.secondsToBall = 0;
  // Reaches 600 units beyond each edge of the content, so that a tap outside the content counts
  // too.
  panel.closeArea = screen.AddChild<Button>("Close", Layout::Fill(-600));
}

// ---- the next league ----

// A glow, the medal and sparks, one in front of the other.
ParallaxUIController& AddArtwork(LeaguePage& page, float belowTop, float size) {
  // The controller sits on the outer area and the tilt on an inner one of the same size, so moving
  // the layers leaves the artwork's own place alone.
  Rect& artwork = page.content.AddPanel("Artwork", Layout::Top({size, size}, belowTop));
  ParallaxUIController& controller = artwork.Object().Add<ParallaxUIController>();
  ParallaxUI& tilt = artwork.AddPanel("Tilt", Layout::Fill()).Object().Add<ParallaxUI>();
  tilt.distanceBetweenLayers = 120;
  Rect& layers = *tilt.Get<Rect>();
  controller.frameGlowImage = kit::AddPicture(layers, "Glow", Layout::Fill(-120), "sprites/glow");
  controller.trophyImage = layers.AddChild<Picture>("Medal", Layout::Fill());
  // One picture with two users: the controller and the page's league view both refer to it.
  page.league.trophy = controller.trophyImage;
  // The places grow with `size`: for 760 the first spark is about 319 to the left of the middle
  // and 258 above it.
  kit::AddSpark(layers, {-size * 0.42f, size * 0.34f}, 90);
  kit::AddSpark(layers, {size * 0.44f, size * 0.1f}, 110);
  controller.parallaxUI = tilt;
  return controller;
}

// The artwork must come before the name, or the medal would cover the ribbon. The medal reaches
// from 500 to 1260 below the top with its middle at 880, near the light at 860, and the ribbon is
// at 500 + 760 * 0.8 = 1108.
void BuildRankUp(GameObject& object) {
  LeaguePage page = AddLeaguePage(object, 860, 0.55f);
  RankUpPanel& panel = object.Add<RankUpPanel>();
  panel.league = page.league;
  panel.RankUpText =
      kit::AddText(page.content, "Title", Layout::Top({980, 240}, 240), kit::Gold(140), Say("LEAGUE_UP"), kit::GoldTop);
  constexpr float belowTop = 500, medal = 760;
  panel.parallaxUIController = AddArtwork(page, belowTop, medal);
  AddLeagueName(page, belowTop + medal * 0.8f);
  panel.ParticlesFx = AddConfetti(page.content, {0, 100});
  panel.secondsToNewLeague = 0.94f;
  panel.secondsToNext = 0.6f;
  panel.secondsToLeave = 0;
  panel.NextButton = kit::AddButton(page.content, "Next", Layout::Bottom({470, 160}, 150), Hue::Mango, Say("NEXT"));
  object.Get<BoundPopupView>()->backButton = panel.NextButton;
}
}  // namespace

// `managers` must already have a ScenePopupBindings, since it is used without a check. A binding
// takes a popup's id, a manager and a member of that manager, so the popup itself need not exist
// yet.
void AddLeagues(GameObject& managers) {
  ScenePopupBindings& popups = *managers.Get<ScenePopupBindings>();
  LeaguesManager& leagues = managers.Add<LeaguesManager>();
  popups.Bind(GamePopupRequests::LeagueReward, leagues, &LeaguesManager::leagueRewardPanel);
  popups.Bind(GamePopupRequests::LeagueRankUp, leagues, &LeaguesManager::rankUpPanel);
  DynamicLeaderboardController& board = managers.Add<DynamicLeaderboardController>();
  board.rivalDraws = 16;
  board.hasUnevenScores = true;
  board.offersVideoNearTop = true;
  board.waitsForShop = true;
  popups.Bind(GamePopupRequests::LeagueLeaderboard, board,
              &DynamicLeaderboardController::leaguesDynamicLeaderboardScreen);
  popups.Bind(GamePopupRequests::LeagueInfo, managers.Add<LeagueTab>(), &LeagueTab::infoTab);
}

void AddLeaguePopups(Templates& templates) {
  templates.Add(GamePopupRequests::LeagueInfo, BuildInfo);
  templates.Add(GamePopupRequests::LeagueReward, BuildReward);
  templates.Add(GamePopupRequests::LeagueRankUp, BuildRankUp);
}

}  // namespace scenes
