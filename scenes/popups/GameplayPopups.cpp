/*
 * Adds to one object the managers that act around the end of a level, and connects them with their
 * popups through a single ScenePopupBindings. Some popups are bound to a field of a view, others
 * have the clicks of their buttons bound to methods of a manager, and the revive popup is only
 * added by its id.
 */
#include "game/flow/SuccessView.h"
#include "game/meta/saga/map/ExoticLevelManager.h"
#include "game/meta/saga/missions/SingularMissionsManager.h"
#include "game/run/LifeSystemManager.h"
#include "game/run/ReviveManager.h"
#include "game/ui/hud/NewWinPanel.h"
#include "game/ui/popups/GamePopupRequests.h"
#include "game/ui/popups/ScenePopupBindings.h"
#include "scenes/hud/MissionWidget.h"
#include "scenes/leagues/Templates.h"
#include "scenes/popups/ExoticLevelPopups.h"
#include "scenes/popups/Templates.h"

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
  // Both offers use the same view type and are declined in the same way, so one handler serves
  // them; only the play buttons differ.
  for (const char* id : {GamePopupRequests::BonusLevel, GamePopupRequests::BossLevel}) {
    popups.BindClick(id, &ExoticLevelOffer::skip, offers, &ExoticLevelManager::ContinueClicked);
  }
  managers.Add<LifeSystemManager>();
  // Takes the address of the missions, so the object that SmallMissions returns must outlive the
  // manager.
  managers.Add<SingularMissionsManager>().Configuration = &SmallMissions();
}

}  // namespace scenes
