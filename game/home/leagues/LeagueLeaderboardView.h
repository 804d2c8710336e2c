#pragma once
#include "game/common/Game.h"

namespace engine {
class Drawing;
}

namespace game {
class Confetti;
struct League;

// The colours of a league's background.
struct LeaderboardBackgroundData {
  Color bottomColor, topColor, glowColor;
  Color iconTint;  // of the ribbon
};

// Shows a league: its medal, its name on a ribbon, and its sky. HighlightArrowsAnim lets arrows point at the league for
// some seconds. Each reference may be null.
class LeagueLeaderboardView : public Component {
 public:
  Ref<Label> leagueName;
  Ref<Picture> trophy, gems, header, leafLeft, leafRight;
  Ref<Drawing> sky, ribbon;
  Ref<Transform> highlightArrows;
  Ref<Confetti> gemFx;     // plays when a league is shown, in `darkColor`
  bool colorsName = true;  // the name is in `darkColor`, with an orange outline; false: its outline is in `darkColor`
  Color topColor, bottomColor, glowColor;  // of the sky
  Color stoneColor, darkColor;             // of the ribbon

  void SetUpView(const League& league);
  static LeaderboardBackgroundData GetLeagueBackgroundData(const League& league);
  void ApplyLeagueBackground(const LeaderboardBackgroundData& data);
  void HighlightArrowsAnim();
  void SkipHighlightArrows();
};

}  // namespace game
