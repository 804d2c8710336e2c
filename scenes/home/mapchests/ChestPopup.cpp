/*
 * Builds the popup in which the player gets a chest from the map, and the managers that handle it
 * on the home screen. Build assembles the chest, the offer with its buttons, the ball and the
 * coins in one frame, and stores references to them in a TrophyChestPanel. The offer and the
 * prizes use partly the same places, so they depend on the panel to show the right ones.
 * AddChestsOnMap ties the popup and its buttons to TrophiesRoadManager by id and member, without
 * needing the popup itself.
 */
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "game/home/mapchests/ChestRoadManager.h"
#include "game/home/mapchests/TrophiesRoadManager.h"
#include "game/home/mapchests/TrophyChest.h"
#include "game/home/mapchests/TrophyChestPanel.h"
#include "game/home/mapchests/TrophyRoadCoinPanel.h"
#include "game/parts/popups/BoundPopupView.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/ScenePopupBindings.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/parts/widgets/Confetti.h"
#include "game/run/ballskins/SeasonalSkinPreview.h"
#include "game/run/ballskins/SkinRewardButtonsTypeSwitch.h"
#include "scenes/PopupTemplates.h"
#include "scenes/home/mapchests/ChestTemplates.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"
#include "scenes/run/ballskins/BallPictures.h"
#include "scenes/run/hud/Purse.h"

namespace scenes {
using namespace game;

namespace {
// Rays, glow and sparks come first so that they stay behind the chest. The stand carries the
// TrophyChest component and the shadow, and only the picture on it is the `chestObject`, so the
// shadow stays put when the picture moves.
TrophyChest& AddChest(Rect& frame) {
  constexpr Vec2 place{0, -80};
  Drawing& rays = kit::AddRays(frame, Layout::Center({3000, 3000}, place), 0.42f);
  kit::AddPicture(frame, "Glow", Layout::Center({1000, 1000}, place), "sprites/glow")
      .SetColor(Color::White.WithAlpha(0.7f));
  kit::AddSpark(frame, {-350, 250}, 84);
  kit::AddSpark(frame, {362, 170}, 100);
  kit::AddSpark(frame, {-380, -120}, 60);
  kit::AddSpark(frame, {330, -210}, 66);
  Rect& stand = frame.AddPanel("Chest", Layout::Center({560, 591}, place));
  TrophyChest& chest = stand.Object().Add<TrophyChest>();
  stand.AddChild<Drawing>("Shade", Layout::Bottom({470, 76}, 10)).SetPainter([](Brush& brush, Vec2 size) {
    Moulded(brush).Shadow({}, size, size.y / 2, 34, kit::Ink.WithAlpha(0.5f));
  });
  const Vec2 foot{0.5f, 0.08f};
  // Anchor and pivot are the same point and the size equals the stand's, so the picture covers the
  // stand exactly. It turns and grows about its foot, 0.08 * 591 = 47 units above the lower edge.
  chest.chestObject = stand.AddChild<Picture>("Picture", {foot, foot, foot, {}, {560, 591}});
  chest.rays = rays.Place();
  return chest;
}

void AddOffer(TrophyChestPanel& panel, Rect& frame) {
  TextStyle large = kit::Gold(140);
  large.arch = 2100;
  panel.title =
      kit::AddText(frame, "Title", Layout::Center({980, 260}, {0, 610}), large, Say("CHEST_FOUND"), kit::GoldTop);
  panel.promise = kit::AddText(frame, "Promise", Layout::Center({900, 90}, {0, 440}), kit::Title(60));
  // Both claim buttons get this one layout, since they are alternatives: at most one of them may
  // be active at a time. Build starts with the one without a video.
  const Layout main = Layout::Center({600, 172}, {0, -520});
  panel.claim = kit::AddButton(frame, "Claim", main, Hue::Mango, Say("CLAIM"));
  panel.claimWithVideo =
      kit::AddButton(frame, "Claim with video", main, Hue::Grape, Say("CLAIM"), "icons/clapper-board!");
  panel.noThanks =
      kit::AddButton(frame, "No thanks", Layout::Center({460, 112}, {0, -710}), Hue::Milk, Say("NO_THANKS"));
}

void AddBall(TrophyChestPanel& panel, Rect& frame) {
  // Holds the title and the ribbon with the ball's name, so that both are switched together
  // through `ballTitle`. The title ends 110 below the top and the ribbon starts at 124, which
  // leaves 14 between them.
  Rect& words = frame.AddPanel("Words", Layout::Center({980, 320}, {0, 706}));
  panel.ballTitle = words.Object();
  kit::AddText(words, "Text", Layout::Top({920, 120}, -10), kit::Gold(110),
               LocalizationManager::Capitals(Say("NEW_SKIN")), kit::GoldTop);
  Label& name = AddBallRibbon(words, Layout::Top({520, 108}, 124));
  panel.ball = AddBallPicture(frame, 330, {0, 356});
  SeasonalSkinPreview& turning = AddTurningBall(*panel.ball, "ball of a chest", 400);
  turning.spinSpeed = 72;
  // Fills in the ball once the skin is known. The captured preview and label belong to this popup,
  // like the panel that keeps the function.
  panel.showBall = [&turning, &name](const SkinData& skin) {
    turning.Show(skin.meshSkinData.meshSkinPrefab);
    name.SetText(NameInWords(skin));
  };
}

void AddCoins(TrophyChestPanel& panel, Rect& frame, Rect& screen) {
  panel.coinGain = kit::AddText(frame, "Gain", Layout::Center({800, 200}, {0, -290}), kit::Gold(170), "", kit::GoldTop);
  // Below the buttons: the text at the top needs the whole width.
  Label& count = kit::AddPurse(screen, "Purse", Layout::Bottom({290, 72}, 70), "icons/coin");
  // AddPurse returns only the number's label, so the purse around it is found as the label's
  // parent, and its icon by searching below that. A change to how the purse is nested would break
  // both steps.
  Rect& purse = *count.Place().Parent()->Get<Rect>();
  panel.purse = purse.Object();
  panel.purseIcon = purse.Object().FindBelow<Picture>()->Area();
  panel.coinCount = purse.Object().Add<TrophyRoadCoinPanel>();
  panel.coinCount->gainCoinCountTxt = count;
  // Added to the screen and not to the frame, like the purse, so neither is affected by the
  // frame's shrinking.
  panel.coinFly = AddCurrencyFly(screen);
  panel.secondsToCoins = 0.15f;
  panel.secondsToRead = 2.75f;
  panel.secondsToBall = 0.1f;
  panel.secondsToCoinsWithBall = 0.9f;
  panel.secondsToNext = 1.1f;
}

// AddChest has to come first: the video sign hangs on the chest's picture, and so moves with it,
// and the later parts must lie in front of the rays.
void Build(GameObject& object) {
  Rect& screen = kit::AddPopup(object);
  Rect& frame = kit::AddShrinking(screen);
  TrophyChestPanel& panel = screen.Object().Add<TrophyChestPanel>();
  panel.chest = AddChest(frame);
  // Stands on the same corner as on the map.
  panel.videoSign = kit::AddPicture(panel.chest->chestObject->Area(), "Video", Layout::At({1, 1}, {170, 170}, {-6, 30}),
                                    "icons/clapper-board!")
                        .Object();
  AddOffer(panel, frame);
  AddBall(panel, frame);
  // Covers heights from -710 to -410, where the claim buttons also are, so the two sets must not
  // be shown together.
  panel.nextEquipButtons = AddTakeOrWear(frame, Layout::Center({1000, 300}, {0, -560}));
  AddCoins(panel, frame, screen);
  panel.claimWithVideo->Object().SetActive(false);
  // Added last, so that the confetti is in front of everything else in the frame.
  panel.chest->coinsParticles = frame.AddChild<Confetti>("Confetti", Layout::Center({10, 10}));
}
}  // namespace

void AddChestPopup(Templates& templates) { templates.Add(GamePopupRequests::TrophyChest, Build); }

void AddChestsOnMap(GameObject& home, Rect& screen, Button& play) {
  // Not below `home`, since the chests must also work when a country is the home screen.
  GameObject& object = home.HomeScene().AddObject("Chests");
  ChestRoadManager& road = object.Add<ChestRoadManager>();
  road.playButton = play.Object();
  // Invisible but takes touches, so while it is active nothing under it can be tapped. It reaches
  // 400 units beyond each edge of the screen's area and covers what was added to `screen` before.
  Picture& blocker = screen.AddChild<Picture>("Blocker", Layout::Fill(-400));
  blocker.SetColor(Color::Clear);
  blocker.SetTakesTouches(true);
  road.clickBlocker = blocker.Object();

  TrophiesRoadManager& chests = object.Add<TrophiesRoadManager>();
  ScenePopupBindings& popups = object.Add<ScenePopupBindings>();
  constexpr const char* id = TrophiesRoadManager::popup;
  popups.Bind(id, chests, &TrophiesRoadManager::panel);
  // Both claim buttons lead to the same method, while declining has its own.
  popups.BindClick(id, &TrophyChestPanel::claim, chests, &TrophiesRoadManager::ClaimChest);
  popups.BindClick(id, &TrophyChestPanel::claimWithVideo, chests, &TrophiesRoadManager::ClaimChest);
  popups.BindClick(id, &TrophyChestPanel::noThanks, chests, &TrophiesRoadManager::DeclineChest);
}

}  // namespace scenes
