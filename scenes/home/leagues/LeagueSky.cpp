/*
 * Provides the backdrop and the heading of a league page. AddLeaguePage puts the views on the
 * popup, adds the sky and the turning rays, and returns the content area with the league view;
 * AddLeagueMedal and AddLeagueName then add to that page. The sky and the ribbon read their
 * colours from the league view when they are painted, not when they are built. AddPrizeSky takes
 * its colours from a function, so it also works without a league.
 */
#include "scenes/home/leagues/LeagueSky.h"

#include <span>
#include <utility>

#include "engine/ui/Group.h"
#include "game/common/helpers/Rotate.h"
#include "game/home/leagues/LeagueLeaderboardView.h"
#include "game/parts/popups/BoundPopupView.h"
#include "scenes/kit/Kit.h"

namespace scenes {
using namespace game;

namespace {
constexpr float beyond = 400;  // distance outside the safe area

// Paints two rows of clouds above the lower edge. The front row is lighter.
void PaintClouds(Brush& brush, float width, Color sky) {
  // Each puff is its distance from the middle, its height above the safe area's lower edge, and
  // its radius. The distances don't grow with the width: the front puffs reach from -770 to 850,
  // and farther out only the flat band is seen.
  const Vec3 far[] = {{-620, 420, 320}, {-170, 330, 250}, {230, 300, 230}, {640, 440, 340}};
  const Vec3 near[] = {{-440, 60, 330}, {60, 20, 300}, {520, 90, 330}};
  const auto paint = [&](std::span<const Vec3> row, float foot, Color color) {
    brush.Box({0, 0}, {width, beyond + foot}, {.top = color, .bottom = color});
    for (const Vec3& puff : row) kit::PaintDisc(brush, {width / 2 + puff.x, beyond + puff.y}, puff.z, color);
  };
  // The far row goes first so that the near one covers its lower part.
  paint(far, 400, Mix(sky, Color::White, 0.3f));
  paint(near, 120, Mix(sky, Color::White, 0.6f));
}

}  // namespace

Drawing& AddPrizeSky(Rect& screen, std::function<SkyColors()> colors, float lightBelowTop) {
  Drawing& sky = screen.AddChild<Drawing>("Sky", Layout::Fill(-beyond));
  sky.SetTakesTouches(true);
  sky.SetPainter([colors = std::move(colors), lightBelowTop](Brush& brush, Vec2 size) {
    const SkyColors color = colors();
    // The drawing is 400 larger on each side, so the safe area runs from beyond to size.y -
    // beyond. With 1920 between them the horizon lies at 400 + 806 = 1206.
    const float horizon = beyond + (size.y - 2 * beyond) * 0.42f;
    // Flat colour fills the whole area first, then the part above the safe area. The gradient
    // between them ends in the same two colours, so no seam shows.
    brush.Box({}, size, {.top = color.bottom, .bottom = color.bottom});
    brush.Box({0, size.y - beyond}, size, {.top = color.top, .bottom = color.top});
    brush.Box({0, horizon}, {size.x, size.y - beyond}, {.top = color.top, .bottom = color.bottom});
    const Vec2 light{size.x / 2, size.y - beyond - lightBelowTop};
    kit::PaintDisc(brush, light, 430, color.glow.WithAlpha(0.55f), 400);
    // Inside a radius of 336 both discs overlap, which makes the middle brighter than the outer
    // ring.
    for (const float radius : {436.0f, 336.0f}) kit::PaintDisc(brush, light, radius, Color::White.WithAlpha(0.12f));
    PaintClouds(brush, size.x, color.bottom);
  });
  return sky;
}

LeaguePage AddLeaguePage(GameObject& popup, float raysBelowTop, float depth) {
  Rect& screen = popup.Add<Group>().Area();
  popup.Add<BoundPopupView>();
  LeagueLeaderboardView& league = popup.Add<LeagueLeaderboardView>();
  league.colorsName = false;  // the ribbon has that colour instead
  // Takes the league by reference, so later changes of its colours reach the sky. At a depth of 0
  // the lower colour is bottomColor alone; towards 1 it becomes stoneColor.
  const auto colors = [&league, depth] {
    return SkyColors{league.topColor, Mix(league.bottomColor, league.stoneColor, depth), league.glowColor};
  };
  league.sky = AddPrizeSky(screen, colors, raysBelowTop);
  // The sky stays outside this area, so shrinking the content doesn't uncover the edges of the
  // screen.
  Rect& content = kit::AddShrinking(screen, 0.5f);
  Rect& middle = content.AddPanel("Light", Layout::Top({10, 10}, raysBelowTop));
  kit::AddRays(middle, Layout::Center({3000, 3000}), 0.24f).Object().Add<Rotate>().eulerAngles = {0, 0, 4};
  return {content, league};
}

void AddLeagueMedal(LeaguePage& page, float belowTop, float size) {
  page.league.trophy = page.content.AddChild<Picture>("Medal", Layout::Top({size, size}, belowTop));
  // The ribbon starts at four fifths of the medal: for 440 at 24 below the top that is 24 + 352 =
  // 376, across the medal's lowest part.
  AddLeagueName(page, belowTop + size * 0.8f);
}

void AddLeagueName(LeaguePage& page, float belowTop) {
  Rect& ribbon = page.content.AddPanel("League", Layout::Top({640, 112}, belowTop));
  // Refers to the league itself and not to the page, which may be a local of the caller and gone
  // by the time the ribbon is painted.
  page.league.ribbon = kit::AddGround(ribbon, [&league = page.league](Brush& brush, Vec2 area) {
    const Color stone = league.stoneColor, dark = league.darkColor;
    Moulded(brush).Ribbon({}, area, {Mix(stone, Color::White, 0.15f), Mix(stone, dark, 0.4f), dark, dark});
  });
  page.league.leagueName = kit::AddText(ribbon, "Name", Layout::Fill(24), kit::Title(60));
}

}  // namespace scenes
