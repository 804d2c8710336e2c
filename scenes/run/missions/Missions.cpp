#include <algorithm>

#include "base/Log.h"
#include "engine/scene/GameObject.h"
#include "game/common/helpers/Table.h"
#include "game/levels/LevelLibrary.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/ScenePopupBindings.h"
#include "game/run/missions/MissionLevelEndScreen.h"
#include "game/run/missions/MissionLevelScreenManager.h"
#include "game/run/missions/MissionObjectiveScreen.h"
#include "game/run/missions/MissionReviveScreen.h"
#include "game/run/missions/MissionsDatas.h"
#include "game/run/missions/MissionsManager.h"
#include "game/run/missions/MissionsPanel.h"
#include "game/run/missions/MissionsTab.h"
#include "game/run/missions/SingularMissionsConfiguration.h"
#include "scenes/levels/Levels.h"
#include "scenes/run/missions/MissionTemplates.h"

namespace scenes {
using namespace game;

static const LevelScriptableObject* LevelOf(const Mission& mission) {
  for (const LevelScriptableObject* level : LevelLibrary::Group("missions").levels) {
    if (level->name == "missions " + mission.levelScriptableObject) return level;
  }
  LogError("The mission {} has no level {}.", mission.missionName, mission.levelScriptableObject);
  return nullptr;
}

static MissionsDatas Read() {
  LevelThemes();  // levels refer to them by name
  MissionsDatas missions = ReadTable<MissionsDatas>("tables/missions.json");
  const auto complete = [](Mission& mission) {
    mission.level = LevelOf(mission);
    mission.missionColorTheme = mission.level ? mission.level->customColorTheme : nullptr;
    mission.levelEndPlatformPrefab = Template::Named("Mission finish");
  };
  std::ranges::for_each(missions.allMissions, complete);
  complete(missions.debugMission);
  return missions;
}
MissionsDatas& AllMissions() {
  static MissionsDatas missions = Read();
  return missions;
}

SingularMissionsConfiguration& SmallMissions() {
  static auto& missions = ReadTable<SingularMissionsConfiguration>("tables/smallmissions.json");
  return missions;
}

void AddMissionManagers(GameObject& managers) {
  ScenePopupBindings& popups = *managers.Get<ScenePopupBindings>();
  MissionsManager& missions = managers.Add<MissionsManager>();
  missions.missionsDatas = &AllMissions();
  missions.missionsTab = managers.Add<MissionsTab>();
  popups.Bind(GamePopupRequests::Missions, *missions.missionsTab, &MissionsTab::panel);
  MissionLevelScreenManager& screens = managers.Add<MissionLevelScreenManager>();
  screens.restoresScore = true;
  popups.Bind(GamePopupRequests::MissionObjective, screens, &MissionLevelScreenManager::missionObjectivePopup);
  popups.Bind(GamePopupRequests::MissionEnd, screens, &MissionLevelScreenManager::levelEndScreen);
  popups.Bind(GamePopupRequests::MissionRevive, screens, &MissionLevelScreenManager::reviveScreen);
}

}  // namespace scenes
