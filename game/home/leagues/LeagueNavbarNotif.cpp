#include "game/home/leagues/LeagueNavbarNotif.h"

#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Button.h"
#include "game/common/helpers/Expected.h"
#include "game/home/leagues/LeaguesManager.h"
#include "game/run/navbarandclouds/NavBarManager.h"

namespace game {

// The league in which the player last opened the page, counted from 1.
static constexpr const char* VisitedKey = "LeagueLadderVisited";

static int League() { return Preferences::GetInt(LeaguesManager::CurrentLeagueKey); }

void LeagueNavbarNotif::OnStart() {
  leagueButton->Clicked.Add(this, &LeagueNavbarNotif::Visited);
  if (const auto bar = Expected<NavBarManager>()) bar->onNavBarShowed.Add(this, &LeagueNavbarNotif::Refresh);
  Refresh();
}

void LeagueNavbarNotif::Refresh() {
  constexpr int farUp = 3;
  const bool isKnown = comesBack ? wasVisited_ : Preferences::GetInt(VisitedKey) > League();
  Object().SetActive(League() <= farUp && !isKnown);
}

void LeagueNavbarNotif::Visited() {
  wasVisited_ = true;
  Preferences::Set(VisitedKey, League() + 1);
  Object().SetActive(false);
}

}  // namespace game
