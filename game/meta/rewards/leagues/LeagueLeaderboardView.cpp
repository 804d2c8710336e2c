/*
 * Gives the colours, name and medal of a league to those parts of the view that are present.
 */
#include "game/meta/rewards/leagues/LeagueLeaderboardView.h"

#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/meta/rewards/leagues/League.h"

namespace game {

void LeagueLeaderboardView::SetUpView(const League& league) {
  topColor = Color::Hex(league.topColor);
  bottomColor = Color::Hex(league.bottomColor);
  glowColor = Color::Hex(league.primaryColor);
  stoneColor = Color::Hex(league.pictureFrameColor);
  darkColor = Color::Hex(league.secondaryColor);
  if (leagueName) {
    // A copy is changed and set back, so the rest of the label's style stays as it was.
    TextStyle style = leagueName->Style();
    style.outlineColor = style.dropColor = darkColor;
    leagueName->SetStyle(style);
    leagueName->SetText(league.NameInWords());
  }
  if (trophy) trophy->SetSprite(league.trophy);
  // Repainted last, when the colour fields above already belong to the new league.
  for (const Ref<Drawing>& painted : {sky, ribbon}) {
    if (painted) painted->Repaint();
  }
}

}  // namespace game
