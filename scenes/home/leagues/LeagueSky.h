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

struct SkyColors {
  base::Color top, bottom, glow;
};
// Adds a sky that fills the screen, also outside the safe area. It has a light behind a prize, `lightBelowTop` below
// the top of `screen`, and clouds at the bottom.
engine::Drawing& AddPrizeSky(engine::Rect& screen, std::function<SkyColors()> colors, float lightBelowTop);

// A full-screen popup with the sky of a league. The area `content` covers the screen; what is added to it is drawn
// smaller on small screens. `depth`, from 0 to 1, makes the sky darker, so that the light behind a prize shines.
struct LeaguePage {
  engine::Rect& content;
  game::LeagueLeaderboardView& league;
};
LeaguePage AddLeaguePage(engine::GameObject& popup, float raysBelowTop, float depth = 0);

// The league's medal, with its name on a ribbon across the medal's lower edge.
void AddLeagueMedal(LeaguePage& page, float belowTop, float size);
void AddLeagueName(LeaguePage& page, float belowTop);  // only the ribbon

}  // namespace scenes
