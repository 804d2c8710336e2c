#pragma once
#include "game/Game.h"

namespace engine {
class Drawing;
}

namespace game {
class Confetti;
struct League;

// The colours of a league's background.
struct LeaderboardBackgroundData {
  Color bottomColor, topColor, glowColor;
  Color iconTint;  // of pictures on the background
};

// Shows a league: its medal, its name on a ribbon, and its sky. Arrows point at it for a while. Each reference may be
// null.
class LeagueLeaderboardView : public Component {
 public:
  Ref<Label> leagueName;
  Ref<Picture> trophy, gems, header, leafLeft, leafRight;
  Ref<Drawing> sky, ribbon;
  Ref<Transform> highlightArrows;
  Ref<Confetti> gemFx;     // plays when the league is shown, in its dark colour
  bool colorsName = true;  // the name is in the dark colour, its outline orange; false: the outline is dark
  Color topColor, bottomColor, glowColor;  // of the sky
  Color stoneColor, darkColor;             // of the ribbon

  void SetUpView(const League& league);
  static LeaderboardBackgroundData GetLeagueBackgroundData(const League& league);
  void ApplyLeagueBackground(const LeaderboardBackgroundData& data);
  void HighlightArrowsAnim();
  void SkipHighlightArrows();
};

}  // namespace game
