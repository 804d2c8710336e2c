#include "game/meta/rewards/leagues/LeagueInfoPanel.h"

#include <algorithm>

#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/flow/SceneLoader.h"
#include "game/kits/HapticController.h"
#include "game/meta/rewards/leagues/LeagueLeaderboardView.h"
#include "game/meta/rewards/leagues/LeaguesManager.h"
#include "game/meta/saga/profiles/PlayerProfile.h"
#include "game/sound/SagaMapSoundManager.h"
#include "game/texts/LocalizationManager.h"

namespace game {

static std::string TopPlayers(const League& league) {
  return LocalizationManager::GetString("LEAGUE_TOP", Format("{}", league.usersPercentage));
}

void LeagueInfoPanel::OnCreated() {
  closeButton->Clicked.Add(this, [] {
    if (const auto scenes = SceneLoader::Instance(); scenes && scenes->LeaveScreenForHome()) return;
    LeaguesManager::Instance()->CloseLeagueTab();
  });
}

void LeagueInfoPanel::Show(const LeaguesManager& leagues) {
  closeButton->Object().SetActive(true);
  StandAt(leagues, leagues.GetCurrentLeagueIndex());
}

void LeagueInfoPanel::ShowRankUp(const LeaguesManager& leagues) {
  closeButton->Object().SetActive(false);
  StandAt(leagues, std::max(leagues.GetCurrentLeagueIndex() - 1, 0));
  StartRoutine(Climb(leagues));
}

Routine LeagueInfoPanel::Climb(const LeaguesManager& leagues) {
  constexpr float glance = 0.5f, way = 1;
  const int current = leagues.GetCurrentLeagueIndex();
  const Vec2 place = slots[static_cast<std::size_t>(current)].area->Position();
  co_await Seconds(glance);
  SagaMapSoundManager::Play(SagaMapSoundEffectType::Swoosh);
  for (const Ref<Rect>& mark : {highlightMask, avatarIndicator}) mark->MoveTo(place, way).Ease(Ease::InBack).Play(this);
  co_await Seconds(way);
  SagaMapSoundManager::Play(SagaMapSoundEffectType::BigStar);
  HapticController::Play(HapticPreset::Medium, HapticPreset::Selection);
  StandAt(leagues, current);
}

void LeagueInfoPanel::StandAt(const LeaguesManager& leagues, int current) {
  const League& league = leagues.GetLeagueData(current);
  sky->SetUpView(leagues.GetLeagueData());
  playersPercentageText->SetText(TopPlayers(league));
  avatar->SetSprite(PlayerProfileGenerator::GetOwnProfile().Picture);
  for (int i = 0; i < static_cast<int>(slots.size()); ++i) {
    SetUpSlot(slots[static_cast<std::size_t>(i)], leagues.GetLeagueData(i), i - current);
  }
  const Rect& own = *slots[static_cast<std::size_t>(current)].area;
  for (const Ref<Rect>& mark : {highlightMask, avatarIndicator}) mark->SetPosition(own.Position());
}

void LeagueInfoPanel::SetUpSlot(const LeagueInfoSlot& slot, const League& league, int distance) {
  slot.leagueName->SetText(league.NameInWords());
  slot.playersPercentage->SetText(TopPlayers(league));
  slot.trophy->SetSprite(distance == 0 ? league.trophy + "!" : league.trophy);  // on gold it needs an edge
  slot.chest->SetSprite("sprites/moulded/" + league.chest + (distance < 0 ? "-open" : ""));
  StopTweens(slot.area);
  slot.area->Place().SetScale(1);
  if (distance == 0) slot.area->Place().ScaleTo(1.07f, 0.4f).Ease(Ease::OutBack).Play(slot.area);
}

}  // namespace game
