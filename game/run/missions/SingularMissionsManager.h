#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "base/Event.h"
#include "engine/tween/Tween.h"
#include "game/common/Game.h"
#include "game/run/flow/SurvivesLevelChange.h"

namespace game {
class SingularMissionConfig;
class SingularMissionsConfiguration;
enum class GamePhase;

// Runs one small mission at a time, and counts events for it. Progress in a level counts when it is won. A completed
// mission pays at the win, and the next one begins.
class SingularMissionsManager : public Component, public SurvivesLevelChange {
 public:
  struct MissionWinResult {
    std::string Title, Objective;
    int Reward = 0;  // already paid
  };

  static Ref<SingularMissionsManager> Instance() { return instance_; }  // the latest instance

  SingularMissionsConfiguration* Configuration = nullptr;  // lives as long as the program

  inline static Event<std::string_view, int> Reported;  // raised by each Report, whatever mission is running
  // Counts for the running mission if `missionEvent` matches. Also works without a manager.
  static void Report(std::string_view missionEvent, int count) {
    Reported.Raise(missionEvent, count);
    if (const Ref<SingularMissionsManager> manager = Instance()) manager->AddMissionProgress(missionEvent, count);
  }

  LevelChangeOrder OrderAtLevelChange() const override { return LevelChangeOrder::SingularMissions; }
  void PrepareForNewLevel() override;
  void LevelWon() override { FinalizeWin(); }
  void WinScored() override { FinalizeWin(); }
  bool IsActive() const { return isActive_; }  // counts events
  void AddMissionProgress(std::string_view missionEvent, int count);
  const SingularMissionConfig* CurrentMission() const { return currentMission_; }
  // Commits this level's progress, and returns the mission that the win has completed, if any. Call it again at the end
  // of the run if the win was saved earlier: later events may have completed the mission. Pays each mission only once.
  const std::optional<MissionWinResult>& FinalizeWin();
  int WinReward() const { return winResult_ ? winResult_->Reward : 0; }  // of the completed mission, or 0

  // ---- for callers outside this game ----
  void CompleteMission();  // for testers; pays when the level is won

 private:
  void OnCreated() override { instance_ = this; }
  void OnStart() override;
  void OnDestroyed() override;

  void Initialize(bool isActive, int firstTimeAppearLevel);
  void HideView();
  void SetMission(SingularMissionConfig& mission, bool animate);
  void UpdateProgress(bool animate);
  void PayForgottenMission();
  void OnGamePhaseRequested(GamePhase previous, GamePhase phase);
  void Track(const char* event, int reward) const;

  inline static Ref<SingularMissionsManager> instance_;
  SingularMissionConfig* currentMission_ = nullptr;
  std::optional<MissionWinResult> winResult_;
  Playback completionSequence_;
  bool isActive_ = false;
  bool initialized_ = false;
};

}  // namespace game
