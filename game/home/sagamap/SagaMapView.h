#pragma once
#include <vector>

#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"

namespace game {
class SagaMapCameraController;
class SagaMapLevelObject;
class SagaMapPlayerAvatar;
class SceneLoader;

// The path of levels. A few level objects stand for all levels: an object that leaves the screen returns at the other
// end with the next number. Knows the highest reached level, and tells SceneLoader which level PLAY starts.
class SagaMapView : public Component {
 public:
  // ---- set in the scene ----
  std::vector<Ref<SagaMapLevelObject>> allLevelObject;  // in the order of the path, with equal distances along Z
  float zLevelObjectSpacing = 0;
  Ref<SagaMapCameraController> cameraController;  // null: uses the one in the scene
  Ref<Material> waterMat;                         // its "_LevelNumber" follows the player's progress
  Ref<GameObject> playButton;
  Ref<GameObject> goToMaxLevelButtonDown,
      goToMaxLevelButtonUp;  // lead back to the player's level, from above and from below it
  Ref<SagaMapPlayerAvatar> sagaMapPlayerAvatar;
  // Range of the visible levels, relative to the highest reached level. The second number must be at least the number
  // of level objects; otherwise the map ends too early.
  Vec2 relativeLevelRange = {-5, 10};
  bool useDebugMaxLevel = false;
  int debugMaxLevel = 42;
  bool reverseLevelCount = false;  // true: the numbers of the levels decrease along Z
  bool autoSelectBonusLevelOnUnlock = true;
  // True: after wins, the ball hops from level to level to the newest one. False: it waits for the camera to arrive
  // there, and then makes a single hop.
  bool walksFromLevelToLevel = false;
  int levelCountBetweenChest = 5;
  int chestPreviewBuffer = 5;

  void ConnectTo(SceneLoader& flow);  // call once; from then on, the map follows the changes of scenes

  // ---- for the scene flow, and changes of the player's progress ----
  // Unlocks the levels after new wins. Call with false when the map is shown again.
  void UpdateCurrentMax(bool startup);
  void RefreshLevelObjects(bool fromGameplay);
  void SelectLastPossibleLevel();
  void StartAutoMoveToMaxLevel();  // callback of the two buttons that lead back to the player's level

  int ChestPreviewRange() const;  // how many levels beyond the highest reached one show their chests
  bool IsAboutToOpen() const;     // true if the player can open a chest now
  int CurrentMaxLevel() const { return currentMaxLevel_; }

  // ---- for the parts of the map ----
  void LevelObjectSelected(SagaMapLevelObject& levelObject);
  void OnAutoMoveOver();
  void ShowPlayButton();  // replaces the buttons that lead back to the player's level
  Ref<SagaMapLevelObject> FindIfMaxLevelAlreadySpawned();
  Ref<SagaMapLevelObject> currentLevelObjectInSweetSpot;  // the level object in front of the camera

  // ---- for callers outside this game ----
  Vec3 GetLevelNumberPosition(int levelNumber) const;  // (0, 0, -1) if no object stands for the level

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

  Vec2 currentLevelRange_ = {-1, -1};  // first and last level that the objects may show
  int lastSet_ = 0;
  int currentMaxLevel_ = 0;
  Ref<SagaMapLevelObject> tmpLevelObject_;  // the object that was moved last
  Ref<SagaMapLevelObject> maxLevelObject_;  // of the highest level, or of the latest tapped level
};

}  // namespace game
