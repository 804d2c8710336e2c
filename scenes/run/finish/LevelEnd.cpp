#include "game/home/bonusandbosslevels/ExoticLevelManager.h"
#include "game/home/leaderboard/SuccessView.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/ScenePopupBindings.h"
#include "game/run/finish/NewWinPanel.h"
#include "game/run/lives/LifeSystemManager.h"
#include "game/run/lives/ReviveManager.h"
#include "game/run/missions/SingularMissionsManager.h"
#include "scenes/home/bonusandbosslevels/ExoticLevelPopups.h"
#include "scenes/home/leagues/LeagueTemplates.h"
#include "scenes/run/finish/FinishTemplates.h"
#include "scenes/run/missions/MissionTemplates.h"

namespace scenes {
using namespace game;

void AddLevelEnd(GameObject& managers) {
  ScenePopupBindings& popups = managers.Add<ScenePopupBindings>();
  popups.Bind(GamePopupRequests::WinFlow, managers.Add<SuccessView>(), &SuccessView::newWinPanel);
  AddLeagues(managers);
  managers.Add<ReviveManager>().secondsToSeeDeath = 0.45f;
  popups.Add(GamePopupRequests::Revive);
  ExoticLevelManager& offers = managers.Add<ExoticLevelManager>();
  offers.showEvenWithSagaMap = true;
  popups.BindClick(GamePopupRequests::BonusLevel, &ExoticLevelOffer::play, offers,
                   &ExoticLevelManager::PlayBonusClicked);
  popups.BindClick(GamePopupRequests::BossLevel, &ExoticLevelOffer::play, offers, &ExoticLevelManager::PlayBossClicked);
  for (const char* id : {GamePopupRequests::BonusLevel, GamePopupRequests::BossLevel}) {
    popups.BindClick(id, &ExoticLevelOffer::skip, offers, &ExoticLevelManager::ContinueClicked);
  }
  managers.Add<LifeSystemManager>();
  managers.Add<SingularMissionsManager>().Configuration = &SmallMissions();
}

}  // namespace scenes
