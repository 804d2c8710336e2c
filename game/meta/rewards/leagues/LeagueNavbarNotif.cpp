/*
 * Hides the badge on the leagues' button once the player has pressed it in his current league, and
 * in the high leagues regardless.
 */
#include "game/meta/rewards/leagues/LeagueNavbarNotif.h"

#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Button.h"
#include "game/meta/rewards/leagues/LeaguesManager.h"

namespace game {

static constexpr const char* VisitedKey = "LeagueLadderVisited";  // in how many leagues he has looked at it

static int League() { return Preferences::GetInt(LeaguesManager::CurrentLeagueKey); }

void LeagueNavbarNotif::OnStart() {
  leagueButton->Clicked.Add(this, &LeagueNavbarNotif::Visited);
  constexpr int farUp = 3;
  // A visit in league 2 stores 3, so the badge stays hidden up to index 2, returns at 3 and is
  // gone from 4 on.
  if (League() > farUp || Preferences::GetInt(VisitedKey) > League()) Object().SetActive(false);
}

void LeagueNavbarNotif::Visited() {
  Preferences::Set(VisitedKey, League() + 1);
  Object().SetActive(false);
}

}  // namespace game
