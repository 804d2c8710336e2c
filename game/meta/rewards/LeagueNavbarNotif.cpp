#include "game/meta/rewards/LeagueNavbarNotif.h"

#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Button.h"
#include "game/meta/rewards/LeaguesManager.h"

namespace game {

void LeagueNavbarNotif::OnStart() {
  leagueButton->Clicked.Add(this, &LeagueNavbarNotif::Visited);
  constexpr int farUp = 3;
  if (Preferences::GetInt(LeaguesManager::CurrentLeagueKey) > farUp) Visited();
}

void LeagueNavbarNotif::Visited() { Object().SetActive(false); }

}  // namespace game
