#pragma once
#include <functional>

#include "base/Maths.h"

namespace engine {
class Drawing;
class GameObject;
class Rect;
}  // namespace engine
namespace game {
class LeagueLeaderboardView;
}

namespace scenes {

// Fills the screen, also beyond its safe area: a light behind what is won, and clouds below.
struct SkyColors {
  base::Color top, bottom, glow;
};
engine::Drawing& AddPrizeSky(engine::Rect& screen, std::function<SkyColors()> colors, float lightBelowTop);

// A popup that fills the screen with the sky of a league. Its content is as large as on the usual phone, and shrinks on
// short screens. Where something is won, the sky is deeper, from 0 to 1, so that the light behind it shines.
struct LeaguePage {
  engine::Rect& content;
  game::LeagueLeaderboardView& league;
};
LeaguePage AddLeaguePage(engine::GameObject& popup, float raysBelowTop, float depth = 0);

// The league's medal, and its name on a ribbon over the medal's lower edge.
void AddLeagueMedal(LeaguePage& page, float belowTop, float size);
void AddLeagueName(LeaguePage& page, float belowTop);  // only the ribbon

}  // namespace scenes
