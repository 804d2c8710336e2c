#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/scene/Template.h"
#include "game/common/Game.h"
#include "game/parts/islandcommands/GSEvents.h"
#include "game/parts/islanddata/Economy.h"
#include "game/parts/islanddata/PlayerInfo.h"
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

// The island in the second mode: either the player's own island, where the player builds and repairs, or the island of
// an attacked rival. VortelMaster selects the island. The player's actions arrive as commands on "BASE".
class VortelBase : public Component {
 public:
  // ---- set in the scene ----
  Ref<IslandPlace> dioramaContainer;
  Template dioramaPrefab;
  Template vfxBuild, vfxDamaged, vfxHit, attackerCalloutPrefab;  // may be null, like the camera
  Ref<GameCamera> camera;
  // For attacks only.
  Ref<SlingShot> slingShot;
  Ref<BallInAttack> ball;
  Ref<engine::Animator> shield;  // appears during the flight of a ball that it will block

  // ---- the player's island ----
  void ShowBase();
  void SetCameraTarget();
  void Build(int segmentIndex);     // builds the next level, or repairs; opens the lobby if the player cannot afford it
  void Reset();                     // returns to the first island
  bool ShouldUpgradeTower() const;  // true if the island is complete
  bool IsCelebrating() const { return celebration_.IsRunning(); }  // true while a complete island is celebrated

  // ---- a rival's island ----
  void ShowEnemy(bool isRevenge);
  void PutShotAway();  // hides slingshot and ball for a steal
  void Attack(int segmentIndex);
  void RVDone(bool isWatched);  // continues the attack after the offer of a video that breaks the shield
  int GetLastAttackReward() const { return lastAttackReward_; }

  void ResumeTutorial();
  void ShowUI();
  void Steal() {}  // does nothing: the panel of the steal does the work
  void Block(bool) {}
  void Pause(bool isPaused) {
    Send("WORLD", "SHOW", isPaused ? "false" : "true");
  }  // hides or shows panels over buildings

  Ref<Diorama> Shown() const { return diorama_; }
  Ref<Transform> JustBuilt() const { return justBuilt_; }  // the building whose effect is being created

 private:
  void OnStart() override;

  // The visible island.
  void ShowDiorama(int index, const std::vector<int>& levels, const std::vector<DamageBuildingData>& damages);
  void ShowDamage(int segmentIndex, const std::string& attackerID);
  void RemoveDamage(int segmentIndex);
  void ShowBuildEffect(int segmentIndex);
  void ShowForAWhile(const Template& effect, Vec3 place);
  GameObject& ShowEffect(const Template& effect, Transform& parent, Vec3 place);

  // After a purchase.
  static bool IsAllBuilt();  // ignores damage
  void UpgradeSegment(int segmentIndex, bool isRepair, int repairedDamage, int paid);
  void ReportBuild(int segmentIndex, bool isRepair, int repairedDamage, int paid) const;
  Routine FocusSegment(int segmentIndex, bool isRepair);
  TowerRewardInfo PaySegment(int segmentIndex);
  bool TakeTowerReward(bool isRepair);                // returns true once for a complete island
  void CompleteTower(const TowerRewardInfo& reward);  // pays the reward and begins the next island
  Routine CelebrateTower(TowerRewardInfo reward);
  void UpdateReward(const TowerRewardInfo& reward, bool isCompletion);
  Routine StartRewardCoroutine(TowerRewardInfo reward, Vec3 position);

  // Attacks.
  int RewardOf(bool isHit) const;  // before it is multiplied by the bet
  void Owe() const;                // stores the reward in case the program ends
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
  bool isShield_ = false;  // a shield will block the ball
  bool isStartRv_ = false, isRvWatched_ = false;
  int tempSegmentIndex_ = 0;
  sdk::Properties tempAttackEventParam_;
  int fullReward_ = 0;  // for a hit
  int lastAttackReward_ = 0;
};

}  // namespace game
