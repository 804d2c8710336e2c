#pragma once
#include <vector>

#include "base/Event.h"
#include "game/Game.h"
#include "game/kits/BaseSceneManager.h"
#include "game/levels/rings/PlatformType.h"

namespace game {
class BonusEndControllerBase;
class BonusEndPlatformView;
class LevelCelebrationController;
struct TowerConfig;

// The tower: the trunk, the start platform and the rings of the current level, from top to bottom. Chooses the builder
// of the level, and stores the index of the current level for the whole game.
class Base : public BaseSceneManager<Base> {
 public:
  inline static Event<> OnBaseInitialized;  // a level was built

  static int currentLevel();               // from 0
  static void SetCurrentLevel(int index);  // an index below 0 selects the first level
  static int analyticsLevel();             // from 1; -1 in endless mode
  // adds those that `target` lacks
  static void AddUnique(std::vector<Template>& target, const std::vector<Template>& additions);
  static bool HasMultipliers();  // below the finish of the present level
  static int PlatformCount();    // of the tower in the scene; 0 if there is none

  Base();
  ~Base() override;

  TowerConfig* config = nullptr;  // lives as long as the game; its bands grow with the levels
  std::vector<Ref<GameObject>> platforms;
  std::vector<Ref<GameObject>> boosters;
  Ref<GameObject> mainBranch, improvedBranchGraphic,
      defaultBranchGraphic;  // the trunk that is shown, and its two looks
  Ref<Material> trunkTransparentMaterial;
  Ref<GameObject> startPlatform;
  Ref<GameObject> coinSetInstance;
  Ref<BonusEndControllerBase> bonusEnd;
  std::vector<Ref<BonusEndPlatformView>> bonusEndPlatforms;
  float currentYOffset = 0;
  float finishCoordY = 0;
  float constructAngle = 0;
  float trunkScale = 9.9f;
  float trunkBelow = 0;  // length of the trunk below the finish
  int boostCount = 0;
  int bonusCoinCounter = 0;
  bool isRewardLevel = false;
  bool transitionSuspended = false;

  // From the configuration; empty without one.
  const Template& reviveBlock() const;
  const Template& finish() const;
  const std::vector<Template>& begin() const;
  const std::vector<Template>& easy() const;
  const std::vector<Template>& mid() const;
  const std::vector<Template>& hard() const;
  const std::vector<Template>& beginAddnew() const;
  const std::vector<Template>& easyAddnew() const;
  const std::vector<Template>& midAddnew() const;
  const std::vector<Template>& hardAddnew() const;
  const std::vector<int>& beginCount() const;
  const std::vector<int>& easyCount() const;
  const std::vector<int>& midCount() const;
  const std::vector<int>& hardCount() const;
  float gameStartOnMovementMargin() const;

  int GetCurrentLevel() const { return currentLevel(); }
  Ref<BonusEndControllerBase> BonusEnd() const;
  Ref<LevelCelebrationController> Celebrations();
  void GenerateSelectedLevel();
  void CreateLevel(int index);  // of the older kind, from the bands of the configuration
  Ref<GameObject> GeneratePlatform(const Template& ring, PlatformType type);  // below the last one
  void CreateRewardLevel(int length);  // with this many start platforms, and a finish
  Template GetBonusEndPrefab() const;
  void CreateBonusEnd();
  void StartBonusEnd(bool inFever);
  void BreakInitialEndPlatform(bool inFever);
  void Revive(int index);            // adds a block to stand on before that ring, and hides the ring
  bool IsReplaced(int index) const;  // true if such a block replaces the ring
  void PlayStart();
  bool CountsStart() const;  // true if the start platform counts as the first ring
  void ClearLevel();
  void ClearBrokenPieces();                            // those that are out of view
  void RegisterDetachedLevelObject(GameObject& item);  // a piece that left the tower, to be cleared with the level

  // Steps of a level change within the same scene, in this order.
  void SuspendForLevelTransition();
  void ClearGeneratedObjects();
  void PrepareForNewLevel();  // throws if the start platform cannot be restored
  void ResumeAfterLevelTransition() { transitionSuspended = false; }

  // ---- for callers outside this game ----
  Color GetPlatformSpecularColor() const;
  void ClearGeneratedLevel();  // the first two

 protected:
  void OnCreated() override;
  void OnStart() override;
  void OnFrame() override;

 private:
  struct StartingPlatformPart;
  void ReadSelectedLevel();
  void GenerateOtherLevel();  // than a mission
  void AddAdditionalPlatforms();
  void ResolveTrunkGraphic();
  void AddRing(PlatformType band, float leastTurn, float mostTurn, float drop);
  Ref<GameObject> PlaceRing(const Template& ring, float yaw);
  void StretchTrunk();
  const TowerConfig& Authored() const;

  Ref<LevelCelebrationController> celebrations_;
  std::vector<Ref<Transform>> authoredChildren_;
  std::vector<Ref<GameObject>> detachedLevelObjects_;
  std::vector<Ref<GameObject>> replacedRings_;
  std::vector<StartingPlatformPart> startingPlatformParts_;
  Pose initialPose_;
  bool startedByMovement_ = false;  // the view was turned far enough to start
};

}  // namespace game
