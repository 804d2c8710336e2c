#include "game/meta/rewards/LeagueInfoPanel.h"

#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/meta/rewards/LeagueLeaderboardView.h"
#include "game/meta/rewards/LeaguesManager.h"
#include "game/ui/LocalizationManager.h"

namespace game {

static std::string TopPlayers(const League& league) {
  return LocalizationManager::GetString("LEAGUE_TOP", Format("{}", league.usersPercentage));
}

void LeagueInfoPanel::OnCreated() {
  closeButton->Clicked.Add(this, [] { LeaguesManager::Instance()->CloseLeagueTab(); });
}

void LeagueInfoPanel::Show(const LeaguesManager& leagues, bool closable) {
  closeButton->Object().SetActive(closable);
  sky->SetUpView(leagues.GetLeagueData());
  playersPercentageText->SetText(TopPlayers(leagues.GetLeagueData()));
  for (int i = 0; i < static_cast<int>(slots.size()); ++i) {
    SetUpSlot(slots[static_cast<std::size_t>(i)], leagues.GetLeagueData(i), i - leagues.GetCurrentLeagueIndex());
  }
}

void LeagueInfoPanel::SetUpSlot(const LeagueInfoSlot& slot, const League& league, int distance) {
  slot.leagueName->SetText(league.NameInWords());
  slot.playersPercentage->SetText(TopPlayers(league));
  slot.trophy->SetSprite(distance == 0 ? league.trophy + "!" : league.trophy);  // on gold it needs an edge
  slot.chest->SetSprite(distance < 0 ? "sprites/moulded/chest-epic-open" : "sprites/moulded/chest-epic");
  slot.highlightBanner->Object().SetActive(distance == 0);
  slot.area->Place().SetScale(1);
  if (distance == 0) slot.area->Place().ScaleTo(1.07f, 0.5f).Ease(Ease::OutBack).Delay(0.3f).Play(this);
}

}  // namespace game
