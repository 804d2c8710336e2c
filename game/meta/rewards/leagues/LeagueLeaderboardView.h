#pragma once
#include "game/Game.h"

namespace engine {
class Drawing;
}

namespace game {
class Confetti;
struct League;

// The colours of a league's sky.
struct LeaderboardBackgroundData {
  Color bottomColor, topColor, glowColor;
  Color iconTint;  // of what is on it
};

// Shows a league: its medal, its name on a ribbon, and its sky. Arrows point at it for a while. What is not placed is
// not shown.
class LeagueLeaderboardView : public Component {
 public:
  Ref<Label> leagueName;
  Ref<Picture> trophy, gems, header, leafLeft, leafRight;
  Ref<Drawing> sky, ribbon;
  Ref<Transform> highlightArrows;
  Ref<Confetti> gemFx;                     // bursts out as the league is shown, in its dark colour
  bool colorsName = true;                  // the name is in its dark colour, with an orange edge; else the edge is
  Color topColor, bottomColor, glowColor;  // for the sky's painter
  Color stoneColor, darkColor;             // for the ribbon's

  void SetUpView(const League& league);
  static LeaderboardBackgroundData GetLeagueBackgroundData(const League& league);
  void ApplyLeagueBackground(const LeaderboardBackgroundData& data);
  void HighlightArrowsAnim();
  void SkipHighlightArrows();
};

}  // namespace game
