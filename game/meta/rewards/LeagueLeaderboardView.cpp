#include "game/meta/rewards/LeagueLeaderboardView.h"

#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/meta/rewards/League.h"

namespace game {

void LeagueLeaderboardView::SetUpView(const League& league) {
  topColor = Color::Hex(league.topColor);
  bottomColor = Color::Hex(league.bottomColor);
  glowColor = Color::Hex(league.primaryColor);
  if (leagueName) leagueName->SetText(league.NameInWords());
  if (trophy) trophy->SetSprite(league.trophy);
  if (sky) sky->Repaint();
}

}  // namespace game
