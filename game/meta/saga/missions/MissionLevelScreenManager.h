#pragma once
#include <cstdint>

#include "base/Turn.h"
#include "engine/tween/Tween.h"
#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {
class MissionLevelEndScreen;
class MissionObjectiveScreen;
class MissionReviveScreen;
struct Mission;
enum class GamePhase;
enum class MissionRewardType;

// A mission level from its beginning to its end: counts what the player collects, pays the boosters when it was enough,
// and has the screens for it. Lies on the object of MissionsManager.
class MissionLevelScreenManager : public SingletonMB<MissionLevelScreenManager> {
 public:
  // ---- over the level ----
  Ref<GameObject> missionProgressViewObject;  // all of the following
  Ref<GameObject> missionRibbon;              // while the level waits, with the way out
  Ref<Label> ribbonText;
  Ref<GameObject> missionTopBarProgression;  // during the run
  Ref<Picture> topBarBooster;
  Ref<Label> topBarBoosterQuantity;
  Ref<Rect> collection;                                                          // how many are collected
  Vec2 collectionProgressionActiveAnchor, collectionProgressionCompletedAnchor;  // its places, until all are and then
  Ref<Picture> collectionProgressionBooster;                                     // what they win
  Ref<Label> collectionText;
  Ref<Picture> collectionProgressionImage;
  Ref<GameObject> collectionProgressionCompleteObject;

  // ---- while their popups are there; a scene without these popups has the screens itself ----
  Ref<MissionObjectiveScreen> missionObjectivePopup;
  Ref<MissionLevelEndScreen> levelEndScreen;
  Ref<MissionReviveScreen> reviveScreen;

  bool restoresScore = false;  // a lost one costs no points, and brings none

  bool MissionReviveDone = false;  // in this level
  void ShowMissionRevive();        // a moment later: the player sees first what happened
  void QuitCurrentMission();       // the player gives up

  void AddCollectibleToProgressionAndCheckCompletion();
  int GetCurrentCollectibleCount() const { return collected_; }
  int GetCurrentCollectibleObjective() const { return objective_; }
  void OnMissionLevelCompleted();                                            // the ball is on the finish
  void MissionFinishAction();                                                // pays the reward, once in a level
  static void GetCorrespondingReward(MissionRewardType type, int quantity);  // pays so many boosters

  // While there is a mission: the pictures of what it brings.
  void SetTopBarBooster(MissionRewardType type);
  void SetCollectionProgressBooster(MissionRewardType type);

  void SuspendForLevelTransition();
  void ResetForNewLevel();               // with as many to collect as the configuration says
  void ResetForNewLevel(int objective);  // or so many

 private:
  void OnCreated() override;
  void OnDestroyed() override { EndMission(); }  // the next level may have a scene of its own
  void EndMission();
  void OnMissionLevelLoaded();
  void OnGamePhaseChanged(GamePhase previous, GamePhase phase);
  void ShowObjective();
  void ShowEndScreen();
  void ShowCount();
  void OfferRevive();

  const Mission* activeMission_ = nullptr;  // lives as long as the game
  int collected_ = 0, objective_ = 0;
  std::int64_t scoreBefore_ = 0;
  bool isWon_ = false;
  Turn level_;
  Playback offer_;  // that is still to come
};

}  // namespace game
