/*
 * Starts missions and bonus or boss levels from buttons, and completes or clears missions. The
 * managers are looked up at the press, not when the page is built, because a level can open or
 * close in between. Missions is the gate for all mission buttons, and Play adds the check that the
 * feature is active. PlayExotic has its own checks and starts its level through
 * ExoticLevelManager.
 */
#include "debugger/pages/MissionsPage.h"

#include "base/Log.h"
#include "debugger/CheatsManager.h"
#include "debugger/Screen.h"
#include "game/home/bonusandbosslevels/ExoticLevelManager.h"
#include "game/levels/nextlevel/LevelChoice.h"
#include "game/run/missions/MissionsDatas.h"
#include "game/run/missions/MissionsManager.h"

namespace debugger {

// Null if no level is open.
static Ref<MissionsManager> Missions() {
  // The ball serves as the sign of an open level. A manager without missionsDatas counts as absent
  // too, so callers need only one null check.
  const Ref<MissionsManager> missions = CheatsManager::Ball() ? MissionsManager::Instance() : nullptr;
  if (missions && missions->missionsDatas) return missions;
  LogWarning("Missions are only available in a level: open a level first.");
  return nullptr;
}

// Turns a method of MissionsManager into a button action. Only the method pointer is stored, so
// the action never holds on to the manager of an earlier level.
static std::function<void()> Call(void (MissionsManager::*action)()) {
  return [action] {
    if (const auto missions = Missions()) (missions.Get()->*action)();
  };
}

static void Play(const std::function<void(MissionsManager&)>& load) {
  const auto missions = Missions();
  if (!missions) return;
  // The refresh comes first, so that featureActivated is current when it is read. The debugger
  // closes only after both checks, so a refused request leaves the page open.
  missions->RefreshFeatureAvailability();
  if (!missions->featureActivated) return LogWarning("There are no missions for this player yet.");
  CheatsManager::CloseDebugger();
  load(*missions);
}

static void PlayExotic(LevelType type, int number) {
  const auto offers = First<ExoticLevelManager>();
  if (!offers || !CheatsManager::Ball())
    return LogWarning("Bonus and boss levels replace an open level: open a level first.");
  CheatsManager::CloseDebugger();
  // The number and both flags are set before StartRVLevel. The flags are always opposite: BOSS
  // gives isBossLevel true and isBonusLevel false, and ASRM the reverse.
  LevelChoice::SetNumber(type, number);
  offers->isBossLevel = type == LevelType::BOSS;
  offers->isBonusLevel = !offers->isBossLevel;
  offers->StartRVLevel(true);
}

void MissionsPage::SetupScreen(Screen& screen) {
  screen.ButtonWithIntegerInput("Play offered mission", 0, [](int index) {
    Play([index](MissionsManager& missions) {
      missions.SelectMission(index);
      missions.LoadSelectedLevel();
    });
  });
  screen.ButtonWithIntegerInput("Play mission with ID", 0, [](int uniqueID) {
    Play([uniqueID](MissionsManager& missions) { missions.LoadForcedMission(uniqueID); });
  });
  screen.Button("Play debug mission", [] { Play(&MissionsManager::LoadDebugMission); });
  screen.Button("Complete this mission", Call(&MissionsManager::SetCurrentMissionCompleted));
  screen.Buttons({{"Complete all", Call(&MissionsManager::CompleteAllMissions)},
                  {"Forget all", Call(&MissionsManager::DeleteAllMissionSavedDatas)}});
  screen.Separator(20);
  screen.ButtonWithIntegerInput("Play bonus level", 0, [](int number) { PlayExotic(LevelType::ASRM, number); });
  screen.ButtonWithIntegerInput("Play boss level", 0, [](int number) { PlayExotic(LevelType::BOSS, number); });
}

}  // namespace debugger
