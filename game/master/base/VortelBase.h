#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/scene/Template.h"
#include "game/Game.h"
#include "game/master/bus/GSEvents.h"
#include "game/master/data/Economy.h"
#include "game/master/data/PlayerInfo.h"
#include "sdk/analytics/Properties.h"

namespace engine {
class Animator;
}

namespace game {
class BallInAttack;
class Diorama;
class GameCamera;
class IslandPlace;
class SlingShot;

// The island of the second mode: the player's own, where he builds and repairs, or that of a rival whom he attacks.
// VortelMaster says which one is seen; what the player wants comes as commands on "BASE".
class VortelBase : public Component {
 public:
  // ---- placed by the author ----
  Ref<IslandPlace> dioramaContainer;
  Template dioramaPrefab;
  Template vfxBuild, vfxDamaged, vfxHit, attackerCalloutPrefab;  // these may be missing, and the camera
  Ref<GameCamera> camera;
  // For attacks only.
  Ref<SlingShot> slingShot;
  Ref<BallInAttack> ball;
  Ref<engine::Animator> shield;  // seen while it blocks the ball

  // ---- the player's island ----
  void ShowBase();
  void SetCameraTarget();
  void Build(int segmentIndex);  // its next level, or its repair; without the cash for it the player is sent to earn it
  void Reset();                  // back to the first island
  bool ShouldUpgradeTower() const;                                 // it is complete
  bool IsCelebrating() const { return celebration_.IsRunning(); }  // that it is; what is new has to wait

  // ---- a rival's island ----
  void ShowEnemy(bool isRevenge);
  void PutShotAway();  // a steal needs no slingshot
  void Attack(int segmentIndex);
  void RVDone(bool isWatched);  // the video that breaks a shield
  int GetLastAttackReward() const { return lastAttackReward_; }

  void ResumeTutorial();
  void ShowUI();
  void Steal() {}  // its panel does everything
  void Block(bool) {}
  void Pause(bool isPaused) { Send("WORLD", "SHOW", isPaused ? "false" : "true"); }  // seen or not

  Ref<Diorama> Shown() const { return diorama_; }
  Ref<Transform> JustBuilt() const { return justBuilt_; }  // the middle of a building, while its effect is made

 private:
  void OnStart() override;

  // The island that is seen.
  void ShowDiorama(int index, const std::vector<int>& levels, const std::vector<DamageBuildingData>& damages);
  void ShowDamage(int segmentIndex, const std::string& attackerID);
  void RemoveDamage(int segmentIndex);
  void ShowBuildEffect(int segmentIndex);
  void ShowForAWhile(const Template& effect, Vec3 place);
  GameObject& ShowEffect(const Template& effect, Transform& parent, Vec3 place);

  // What follows a purchase.
  static bool IsAllBuilt();  // whatever is damaged
  void UpgradeSegment(int segmentIndex, bool isRepair, int repairedDamage, int paid);
  void ReportBuild(int segmentIndex, bool isRepair, int repairedDamage, int paid) const;
  Routine FocusSegment(int segmentIndex, bool isRepair);
  TowerRewardInfo PaySegment(int segmentIndex);
  bool TakeTowerReward(bool isRepair);                // true once, when the island is complete
  void CompleteTower(const TowerRewardInfo& reward);  // and on to the next one
  Routine CelebrateTower(TowerRewardInfo reward);
  void UpdateReward(const TowerRewardInfo& reward, bool isCompletion);
  Routine StartRewardCoroutine(TowerRewardInfo reward, Vec3 position);

  // An attack.
  int RewardOf(bool isHit) const;  // without the bet
  void Owe() const;                // it is paid also when the game is closed now
  void LoadSlingShot();
  void Shoot();
  void FlyUp();
  void ContinueAttack();
  void BreakShield();
  void HitShield();
  void HitBuilding();
  void Destroy(int segmentIndex);
  void OnReward(bool isHit);

  void Send(const char* channel, const char* action, const std::string& parameter = "") const;

  GSEvents* events_ = &GSEvents::Tower();
  Ref<Diorama> diorama_;
  Ref<Transform> justBuilt_;
  RoutineHandle celebration_;
  struct DamageMarker {
    Ref<GameObject> callout, effect;
  };
  std::map<int, DamageMarker> damagedBuildingVfxs_;

  int currentEnemyTowerLevel_ = 0;
  std::vector<int> currentEnemyTowerSegmentLevels_;
  std::vector<DamageBuildingData> damagedBuilding_;
  bool isRevengeAttack_ = false;
  bool isShield_ = false;  // it will block the ball
  bool isStartRv_ = false, isRvWatched_ = false;
  int tempSegmentIndex_ = 0;
  sdk::Properties tempAttackEventParam_;
  int fullReward_ = 0;  // of a hit
  int lastAttackReward_ = 0;
};

}  // namespace game
