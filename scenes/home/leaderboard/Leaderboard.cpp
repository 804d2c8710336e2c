/*
 * Assembles the leaderboard popup: a league page with sky and medal, a drum of rows and the
 * buttons below it. The parts are made by helpers and then handed to DynamicLeaderboardScreen,
 * LeaderboardDrum and the league view, which share references to the same objects. AddLeaguePage
 * has to run first, because it supplies the content area and the BoundPopupView that the last step
 * uses.
 */
#include <numbers>

#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "game/home/leaderboard/DynamicLeaderboardScreen.h"
#include "game/home/leaderboard/LeaderboardDrum.h"
#include "game/home/leaderboard/LeaderboardPlayerListItemView.h"
#include "game/home/leagues/LeagueLeaderboardView.h"
#include "game/parts/popups/BoundPopupView.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/widgets/Confetti.h"
#include "game/parts/widgets/RVLoadingSprite.h"
#include "game/parts/widgets/TapGuard.h"
#include "scenes/PopupTemplates.h"
#include "scenes/home/leaderboard/LeaderboardRows.h"
#include "scenes/home/leagues/LeagueSky.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"

namespace scenes {
using namespace game;

namespace {
// Paints an arrow to the left.
void PaintArrow(Brush& brush, Vec2 size) {
  constexpr float half = 34, thick = 30, rim = 9, drop = 9;
  // Draws two round-ended bars, turned 45 degrees either way. Their middles lie 34 * 0.707 = 24
  // above and below the centre, just as far as a turned bar rises over half its length, so their
  // left ends meet in the tip. The margin widens the rounding too and keeps the ends round.
  const auto bars = [&](float height, float margin, Color color) {
    const Vec2 reach = Vec2{half + thick / 2, thick / 2} + Vec2{margin, margin};
    for (const float side : {-1.0f, 1.0f}) {
      const Vec2 middle = size * 0.5f + Vec2{0, height} + Vec2{0, half * std::numbers::sqrt2_v<float> / 2} * side;
      brush.Box(middle - reach, middle + reach,
                {.top = color, .bottom = color, .rounding = reach.y, .turn = 45 * side});
    }
  };
  // Both bars of a pass are finished before the next pass starts; otherwise the outline of one bar
  // would cut across the fill of the other at the tip.
  bars(-drop, rim, Hue::Mango.outline);
  bars(0, rim, Hue::Mango.outline);
  bars(0, 0, Hue::Mango.top);
}

// Adds an arrow on both sides of the medal, pointing at it.
void AddArrows(LeaguePage& page, float belowTop) {
  Rect& arrows = page.content.AddPanel("Arrows", Layout::Top({760, 130}, belowTop));
  for (const float side : {-1.0f, 1.0f}) {
    Rect& place = arrows.AddPanel("Arrow", Layout::Center({130, 130}, {side * 315, 0}));
    // The painted arrow points left, which is right for the one at +315. The one at -315 is
    // mirrored by a scale of -1 and so points right, also at the medal.
    place.Place().SetScale({side, 1, 1});
    kit::AddGround(place, PaintArrow);
  }
  // With no width the arrows stay unseen until the transform handed to the league view is widened.
  arrows.Place().SetScale({0, 1, 1});
  page.league.highlightArrows = arrows.Place();
}

void BuildLeaderboard(GameObject& object) {
  LeaguePage page = AddLeaguePage(object, 240);
  Rect& screen = page.content;
  DynamicLeaderboardScreen& board = object.Add<DynamicLeaderboardScreen>();
  board.league = page.league;

  constexpr float header = 500, ways = 436, scoreFoot = 150;
  // The drum keeps 436 free below and 500 above: in a content area 1920 high it is 984 high and
  // reaches from 436 to 1420.
  LeaderboardDrum& rows =
      screen.AddChild<LeaderboardDrum>("Rows", {{0, 0}, {1, 1}, {0.5f, 0}, {0, ways}, {0, -header - ways}});
  constexpr int rivals = 18;
  for (int i = 0; i < rivals; ++i) rows.items.push_back(AddRivalRow(rows.Area()));
  board.content = rows;
  board.playerListItem = AddPlayerRow(rows.Area());
  // The player's row is kept apart from items, which holds the rivals only.
  rows.playerItem = *board.playerListItem->Get<Rect>();
  AddArrows(page, 150);
  AddLeagueMedal(page, 24, 440);
  board.confettiParticles = rows.Area().AddChild<Confetti>("Confetti", Layout::Center({10, 10}));
  board.secondsAtTheTop = 0.9f;

  board.plusScoreText =
      kit::AddText(screen, "Level's score", Layout::Bottom({900, 190}, scoreFoot), kit::Gold(150), "", kit::GoldTop);
  // The distance from the foot of the score text up to the foot of the rows, 436 - 150 = 286. It
  // is derived, so it follows when either is moved.
  board.overWaysOn = ways - scoreFoot;

  // The negative inset lets the tap area reach 600 beyond the content on each side.
  board.skipButton = screen.AddChild<Button>("Skip", Layout::Fill(-600));
  board.multiplierButton = kit::AddButton(screen, "Climb again", Layout::Bottom({640, 138}, 276), Hue::Grape,
                                          Say("CLIMB_AGAIN"), "icons/clapper-board!");
  board.multiplierButton->Object().Add<RVLoadingSprite>().colorOnGrey = kit::Soft;
  // The offer of a video appears at once below a finger that taps to skip the climb.
  board.multiplierButton->Object().Add<GuardedGroup>().seconds = TapGuard::unexpected;
  board.noThanksButton = kit::AddButton(screen, "Go on", Layout::Bottom({460, 160}, 92), Hue::Mango, Say("NEXT"));
  object.Get<BoundPopupView>()->backButton = board.noThanksButton;
}
}  // namespace

void AddLeaderboardPopup(Templates& templates) {
  templates.Add(GamePopupRequests::LeagueLeaderboard, BuildLeaderboard);
}

}  // namespace scenes
