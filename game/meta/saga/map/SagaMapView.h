#pragma once
#include <vector>

#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {
class SagaMapCameraController;
class SagaMapLevelObject;
class SagaMapPlayerAvatar;

// The path of levels. A few level objects stand for all levels: one that leaves the screen is moved to the other end
// and gets the next number. Knows how far the player has come and which level PLAY would start.
class SagaMapView : public Component {
 public:
  // ---- placed by the author ----
  std::vector<Ref<SagaMapLevelObject>> allLevelObject;  // in the order of the path, equally far apart along Z
  float zLevelObjectSpacing = 0;
  Ref<SagaMapCameraController> cameraController;  // else the one that there is
  Ref<Material> waterMat;                         // its "_LevelNumber" follows the player
  Ref<GameObject> playButton;
  Ref<GameObject> goToMaxLevelButtonDown,
      goToMaxLevelButtonUp;  // the way back, from further on and from further behind
  Ref<SagaMapPlayerAvatar> sagaMapPlayerAvatar;
  // How many levels behind and ahead of the highest one can be seen; ahead no fewer than there are objects, else the
  // map ends before it.
  Vec2 relativeLevelRange = {-5, 10};
  bool useDebugMaxLevel = false;
  int debugMaxLevel = 42;
  bool reverseLevelCount = false;  // numbers fall along Z
  bool autoSelectBonusLevelOnUnlock = true;
  bool walksFromLevelToLevel = false;  // the ball, by way of all that were won; otherwise it follows the camera
  int levelCountBetweenChest = 5;
  int chestPreviewBuffer = 5;

  // ---- for the scene flow and whoever changes the player's progress ----
  void UpdateCurrentMax(bool startup);  // the map is seen again: shows a level that was won meanwhile
  void RefreshLevelObjects(bool fromGameplay);
  void SelectLastPossibleLevel();
  void StartAutoMoveToMaxLevel();  // for the two buttons

  int ChestPreviewRange() const;                       // levels ahead of the highest one in which chests are shown
  bool IsAboutToOpen() const;                          // a chest is
  Vec3 GetLevelNumberPosition(int levelNumber) const;  // (0, 0, -1) for a level without an object
  int CurrentMaxLevel() const { return currentMaxLevel_; }

  // ---- for the pieces of the map ----
  void LevelObjectSelected(SagaMapLevelObject& levelObject);
  void OnAutoMoveOver();
  void ShowPlayButton();  // in place of the way back
  Ref<SagaMapLevelObject> FindIfMaxLevelAlreadySpawned();
  Ref<SagaMapLevelObject> currentLevelObjectInSweetSpot;  // the one that the camera looks at

 private:
  void OnCreated() override;
  void OnStart() override;
  void OnFrame() override;
  void OnDestroyed() override;
  void SetupLevelObjects();
  void ForceLevelGoDownForReverseStart();
  void UpdateLevelObject(SagaMapLevelObject& levelObject, int levelNumber, bool updatePosition, bool goingUp);
  void CheckAllForSweetSpot();
  void VisualUnlockNewLevel();
  void WalkFrom(int levelNumber);
  int ReachedLevel() const;
  Ref<SagaMapLevelObject> FindObjectOf(int levelNumber) const;

  void MoveLevelObjectsOutOfViewRange();
  void Recycle(bool goingUp);
  void UpdateButtons();
  void ShowGoToMaxButton();

  Vec2 currentLevelRange_ = {-1, -1};  // that an object may stand for
  int lastSet_ = 0;
  int currentMaxLevel_ = 0;
  Ref<SagaMapLevelObject> tmpLevelObject_;  // moved last
  Ref<SagaMapLevelObject> maxLevelObject_;  // of the highest level, or what the player has tapped since
};

}  // namespace game
