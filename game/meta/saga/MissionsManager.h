/*
 * Keeps a feature switch, off at first, and a reference to the missions tab, and takes the
 * Missions place in the order of a level change. Asked for a mission or its screen manager it
 * answers null, so callers have to check.
 */
#pragma once
#include "base/Log.h"
#include "game/Game.h"
#include "game/flow/SurvivesLevelChange.h"
#include "game/kits/SingletonMB.h"

namespace game {
class MissionLevelScreenManager;
class MissionsTab;
struct LevelScriptableObject;

// The missions tab: levels with a task of their own.
class MissionsManager : public SingletonMB<MissionsManager>, public SurvivesLevelChange {
 public:
  bool featureActivated = false;
  Ref<MissionsTab> missionsTab;

  Ref<MissionLevelScreenManager> GetMissionLevelScreenManager() { return nullptr; }
  const LevelScriptableObject* TryResolveMissionForReuse() const { return nullptr; }
  void GeneratePreparedMissionLevel() { NotBuilt("mission levels"); }
  void SetCurrentMissionCompleted() { NotBuilt("mission levels"); }
  void UpdateMissionStatus() {}

  LevelChangeOrder OrderAtLevelChange() const override { return LevelChangeOrder::Missions; }
};

}  // namespace game
