#pragma once
#include <cstdint>

#include "base/Turn.h"
#include "engine/tween/Tween.h"
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"

namespace game {
class MissionLevelEndScreen;
class MissionObjectiveScreen;
class MissionReviveScreen;
struct Mission;
enum class GamePhase;
enum class MissionRewardType;

// Runs a mission level: counts the collected pick-ups, pays the boosters if enough were collected, and shows the
// mission's screens. Add this component to the object of MissionsManager.
class MissionLevelScreenManager : public SingletonMB<MissionLevelScreenManager> {
 public:
  // ---- shown over the level ----
  Ref<GameObject> missionProgressViewObject;  // parent of the ribbon and the bar
  Ref<GameObject> missionRibbon;              // shown before the run, with the button to leave the mission
  Ref<Label> ribbonText;
  Ref<GameObject> missionTopBarProgression;  // shown during the run
  Ref<Picture> topBarBooster;
  Ref<Label> topBarBoosterQuantity;
  Ref<Rect> collection;  // number of collected pick-ups
  // The positions of `collection` before and after enough pick-ups were collected.
  Vec2 collectionProgressionActiveAnchor, collectionProgressionCompletedAnchor;
  Ref<Picture> collectionProgressionBooster;  // the booster to win
  Ref<Label> collectionText;
  Ref<Picture> collectionProgressionImage;
  Ref<GameObject> collectionProgressionCompleteObject;

  // Each is null while its popup is closed. A scene without these popups places the screens itself, and sets them here.
  Ref<MissionObjectiveScreen> missionObjectivePopup;
  Ref<MissionLevelEndScreen> levelEndScreen;
  Ref<MissionReviveScreen> reviveScreen;

  bool restoresScore = false;  // true: after a lost mission, the score is the same as before it

  bool MissionReviveDone = false;  // the player was already revived in this level
  void ShowMissionRevive();        // offers a revive after a moment, so that the player first sees the failure
  void QuitCurrentMission();       // call when the player gives up

  void AddCollectibleToProgressionAndCheckCompletion();
  int GetCurrentCollectibleCount() const { return collected_; }
  int GetCurrentCollectibleObjective() const { return objective_; }
  void OnMissionLevelCompleted();  // call when the ball has reached the finish
  void MissionFinishAction();      // pays the reward, once in a level
  static void GetCorrespondingReward(MissionRewardType type, int quantity);  // pays `quantity` boosters

  // Set the pictures of the mission's reward.
  void SetTopBarBooster(MissionRewardType type);
  void SetCollectionProgressBooster(MissionRewardType type);

  void SuspendForLevelTransition();
  void ResetForNewLevel();               // with the configured number to collect
  void ResetForNewLevel(int objective);  // `objective`: number to collect

 private:
  void OnCreated() override;
  void OnDestroyed() override { EndMission(); }  // the next level may have another scene
  void EndMission();
  void OnMissionLevelLoaded();
  void OnGamePhaseChanged(GamePhase previous, GamePhase phase);
  void ShowObjective();
  void ShowEndScreen();
  void ShowCount();
  void OfferRevive();

  const Mission* activeMission_ = nullptr;  // lives as long as the program
  int collected_ = 0, objective_ = 0;
  std::int64_t scoreBefore_ = 0;
  bool isWon_ = false;
  Turn level_;
  Playback offer_;  // a revive offer that is still to come
};

}  // namespace game
