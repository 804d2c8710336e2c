#pragma once
#include <vector>

#include "base/Event.h"
#include "engine/tween/Tween.h"
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"
#include "game/run/flow/SurvivesLevelChange.h"

namespace game {
class ChallengesOnboardingPopup;
class MissionLevelScreenManager;
class MissionsDatas;
class MissionsTab;
struct LevelScriptableObject;
struct Mission;
enum class GamePhase;

// Leads from the missions tab to the level of the chosen mission. The preferences keep the choice until the player sees
// this level. MissionLevelScreenManager, on the same object, runs the level itself.
class MissionsManager : public SingletonMB<MissionsManager>, public SurvivesLevelChange {
 public:
  // ---- set in the scene ----
  MissionsDatas* missionsDatas = nullptr;  // lives as long as the program
  Ref<MissionsTab> missionsTab;            // null: there are no missions
  Ref<ChallengesOnboardingPopup> onboardingPopup;

  bool featureActivated = false;                  // unlocked for the player
  std::vector<Mission*> currentMissionSelection;  // the missions on offer
  int currentMission = -1;                        // requested or running, as an index of the selection; -1: none
  Event<> onMissionLevelLoaded;                   // raised when the player sees the level

  // ---- for the missions tab ----
  void RefreshFeatureAvailability();
  std::vector<Mission*> GetMissionSelection() const;  // the current offer
  void FetchMissions();                               // updates `currentMissionSelection`; keeps a running mission
  bool IsThereNewMission(bool reports);               // `reports`: reports it to analytics
  void SelectMission(int index);                      // index in the selection
  void LoadSelectedLevel();                           // leaves the current level for the selected mission
  // Call after a lost mission: the next level is this mission again, or an ordinary level if the configuration has no
  // button for leaving missions.
  void PlayAgain();

  // ---- for testers ----
  void LoadDebugMission();               // cannot be completed
  void LoadForcedMission(int uniqueID);  // even if it is not on offer
  void CompleteAllMissions();
  void DeleteAllMissionSavedDatas();

  // ---- for the tower and the level flow ----
  void UpdateMissionStatus();           // call in a new scene; chooses a mission level if a mission was requested
  bool GeneratePreparedMissionLevel();  // false if no mission is prepared
  const LevelScriptableObject* TryResolveMissionForReuse();  // the requested mission's level; null if there is none
  void SetCurrentMissionCompleted();
  Ref<MissionLevelScreenManager> GetMissionLevelScreenManager();

  Mission* GetActiveMissionDatas() const;  // the mission of `currentMission`, or null
  void Tracking(bool status);              // reports the end of the mission; true: completed

  LevelChangeOrder OrderAtLevelChange() const override { return LevelChangeOrder::Missions; }
  void SuspendForLevelTransition() override;
  void PrepareForNewLevel() override;
  void CompleteLevelPreparation() override;

  // ---- for callers outside this game ----
  Mission* GetCurrentMissionDatas() const;  // like GetActiveMissionDatas, but null for the testers' mission

 private:
  void OnCreated() override;
  void OnStart() override;
  void OnGamePhaseChanged(GamePhase previous, GamePhase phase);
  void OnPause(bool paused) override;
  Mission* Selected() const;
  void Select(Mission& mission);  // also if it is not on offer
  bool IsDebug(const Mission& mission) const;
  void LoadMission(const char* requestKey, int request);
  Mission* ResolvePendingMission();
  void UpdateTheme(const Mission& mission) const;
  static void ReplaceLevelEndPlatform(const Mission& mission);
  void DoOnboarding();

  Ref<MissionLevelScreenManager> screens_;
  Playback initialization_;
  bool loadLocked_ = false, levelPrepared_ = false, missionGenerated_ = false, missionAnnounced_ = false;
};

}  // namespace game
