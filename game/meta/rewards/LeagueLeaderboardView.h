#pragma once
#include "game/Game.h"

namespace engine {
class Drawing;
}

namespace game {
struct League;

// Shows a league: its medal, its name and its sky. What is not placed is not shown.
class LeagueLeaderboardView : public Component {
 public:
  Ref<Label> leagueName;
  Ref<Picture> trophy;
  Ref<Drawing> sky;
  Color topColor, bottomColor, glowColor;  // for its painter

  void SetUpView(const League& league);
};

}  // namespace game
