#pragma once
#include <vector>

#include "base/Event.h"
#include "game/common/Game.h"
#include "game/common/helpers/BaseSceneManager.h"
#include "game/levels/rings/PlatformType.h"

namespace game {
class BonusEndControllerBase;
class BonusEndPlatformView;
class LevelCelebrationController;
struct TowerConfig;

// The tower: the trunk, the start platform and the rings of the current level, from top to bottom. Chooses the builder
// of the level.
class Base : public BaseSceneManager<Base> {
 public:
  inline static Event<> OnBaseInitialized;  // raised when a level is built

  // The level where the player is; the first one is 0. In a level, it is the one that the tower shows, and stays the
  // same after the win. Everywhere else, it is the next one.
  static int currentLevel();
  static int levelNumber() { return currentLevel() + 1; }  // as the player sees it: the first level is 1
  static void SetCurrentLevel(int index);                  // below 0: the first level. Has no effect in endless mode
  static int analyticsLevel();                             // the first level is 1; -1 in endless mode
  // Adds the templates that `target` does not contain yet.
  static void AddUnique(std::vector<Template>& target, const std::vector<Template>& additions);
  // True from the first level on that has multipliers below its finish. Also true in missions, which have none.
  static bool HasMultipliers();
  static int PlatformCount();  // size of the tower's `platforms`; 0 if the scene has no tower

  Base();
  ~Base() override;

  // Lives as long as the game. From the third level on, its lists `begin`, `easy`, `mid` and `hard` have more rings.
  TowerConfig* config = nullptr;
  std::vector<Ref<GameObject>> platforms;
  std::vector<Ref<GameObject>> boosters;
  // mainBranch is the trunk that is shown. improvedBranchGraphic and defaultBranchGraphic are its two looks.
  Ref<GameObject> mainBranch, improvedBranchGraphic, defaultBranchGraphic;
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

  // Return the fields of `config`, or their defaults if `config` is null.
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
  void CreateLevel(int index);  // builds a classic level: random rings of `begin`, `easy`, `mid` and `hard`
  Ref<GameObject> GeneratePlatform(const Template& ring, PlatformType type);  // adds the ring at `currentYOffset`
  void CreateRewardLevel(int length);  // adds this many start platforms below the last ring, and a finish
  Template GetBonusEndPrefab() const;
  void CreateBonusEnd();
  void StartBonusEnd(bool inFever);
  void BreakInitialEndPlatform(bool inFever);
  // Hides the ring at this index of `platforms`, and inserts a block before it, on which the revived ball can land. The
  // block then has this index, and the ring the next one. Call it when the ball is at the place where it continues.
  void Revive(int index);
  bool IsReplaced(int index) const;  // true if Revive has hidden the ring at this index
  void PlayStart();
  bool CountsStart() const;  // true if the start platform counts as the first ring
  void ClearLevel();
  void ClearBrokenPieces();  // destroys the detached pieces that are inactive
  // Call for each piece that leaves the tower, so that it is destroyed with the level.
  void RegisterDetachedLevelObject(GameObject& item);

  // Steps of a level change within the same scene, in this order. Only for GameplaySceneLifecycle, which also prepares
  // the ball and all managers.
  void SuspendForLevelTransition();
  void ClearGeneratedObjects();
  // Reads the current level from PlayerPrefsKeys::VORTEL_CURRENT_LEVEL, and builds it, or the level that LevelChoice
  // has chosen in its place. Throws if the start platform cannot be restored.
  void PrepareForNewLevel();
  void ResumeAfterLevelTransition() { transitionSuspended = false; }

  // ---- for callers outside this game ----
  Color GetPlatformSpecularColor() const;
  void ClearGeneratedLevel();  // calls SuspendForLevelTransition and ClearGeneratedObjects

 protected:
  void OnCreated() override;
  void OnStart() override;
  void OnFrame() override;

 private:
  struct StartingPlatformPart;
  void ReadSelectedLevel();
  void GenerateOtherLevel();  // any level but a mission
  void AddAdditionalPlatforms();
  void ResolveTrunkGraphic();
  void AddRing(PlatformType band, float leastTurn, float mostTurn, float drop);
  Ref<GameObject> PlaceRing(const Template& ring, float yaw);
  void StretchTrunk();
  const TowerConfig& Authored() const;

  int level_ = 0;  // see currentLevel
  Ref<LevelCelebrationController> celebrations_;
  std::vector<Ref<Transform>> authoredChildren_;
  std::vector<Ref<GameObject>> detachedLevelObjects_;
  std::vector<Ref<GameObject>> replacedRings_;
  std::vector<StartingPlatformPart> startingPlatformParts_;
  Pose initialPose_;
  bool startedByMovement_ = false;  // true once a turn of the tower has called OnPlayClicked
};

}  // namespace game
