#pragma once
#include <vector>

#include "base/Event.h"
#include "engine/tween/Tween.h"
#include "game/Game.h"
#include "game/flow/SurvivesLevelChange.h"
#include "game/kits/SingletonMB.h"

namespace game {
class ChallengesOnboardingPopup;
class MissionLevelScreenManager;
class MissionsDatas;
class MissionsTab;
struct LevelScriptableObject;
struct Mission;
enum class GamePhase;

// Leads from a choice in the missions tab to the level of that mission, and knows which missions there are. The choice
// waits in preferences until the next level is prepared. MissionLevelScreenManager, on the same object, has the rest of
// the mission: what the player collects, and how it ends.
class MissionsManager : public SingletonMB<MissionsManager>, public SurvivesLevelChange {
 public:
  // ---- placed by the author ----
  MissionsDatas* missionsDatas = nullptr;  // lives as long as the game
  Ref<MissionsTab> missionsTab;            // without one there are no missions
  Ref<ChallengesOnboardingPopup> onboardingPopup;

  bool featureActivated = false;                  // the player has come far enough
  std::vector<Mission*> currentMissionSelection;  // on offer
  int currentMission = -1;                        // in the selection: asked for, or being played
  Event<> onMissionLevelLoaded;                   // the player sees it

  // ---- for the missions tab ----
  void RefreshFeatureAvailability();
  std::vector<Mission*> GetMissionSelection() const;  // what is on offer now
  void FetchMissions();                               // as currentMissionSelection, where the one that is played stays
  bool IsThereNewMission();
  void SelectMission(int index);  // in the selection
  void LoadSelectedLevel();       // leaves the level for it, once
  void PlayAgain();               // the next level is this mission once more

  // ---- for testers ----
  void LoadDebugMission();               // which cannot be completed
  void LoadForcedMission(int uniqueID);  // whoever is offered it
  void CompleteAllMissions();
  void DeleteAllMissionSavedDatas();

  // ---- for the tower and the level flow ----
  void UpdateMissionStatus();                                // a mission that was asked for begins in a new scene
  bool GeneratePreparedMissionLevel();                       // false: there is none to play
  const LevelScriptableObject* TryResolveMissionForReuse();  // null when none was asked for
  void SetCurrentMissionCompleted();
  Ref<MissionLevelScreenManager> GetMissionLevelScreenManager();

  Mission* GetActiveMissionDatas() const;   // null when no mission is played
  Mission* GetCurrentMissionDatas() const;  // the same among all missions, which do not have that of the testers
  void Tracking(bool status);               // how the mission ended

  LevelChangeOrder OrderAtLevelChange() const override { return LevelChangeOrder::Missions; }
  void SuspendForLevelTransition() override;
  void PrepareForNewLevel() override;
  void CompleteLevelPreparation() override;

 private:
  void OnCreated() override;
  void OnStart() override;
  void OnGamePhaseChanged(GamePhase previous, GamePhase phase);
  void OnPause(bool paused) override;
  Mission* Selected() const;
  void Select(Mission& mission);  // also one that is not on offer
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
