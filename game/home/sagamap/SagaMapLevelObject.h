#pragma once
#include <vector>

#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace game {
class BaseSagaMapLevelObjectChest;
class BaseSagaMapLevelObjectTopChanger;
class LevelPlatformSelectedFeedbacks;
class PadLockAnimation;
class SagaMapView;
enum class ESagaMapObjectState;
enum class SagaMapDynamicElementType;

// Scenery for a single level.
struct LevelObjectItemData {
  int levelNumber = 0;
  Ref<GameObject> itemObjectRef;
  Vec3 itemRelativePosition;
};

// A level on the map, with all that can stand beside it. SagaMapView reuses the object for other levels.
class SagaMapLevelObject : public Component {
 public:
  // ---- set in the scene ----
  Ref<Label> levelNumberText;
  Ref<BaseSagaMapLevelObjectTopChanger> topChanger;
  std::vector<Ref<Transform>> vortelPlatforms;  // the first two are rotated at random for each level
  Ref<Transform> visualParent;                  // its children are the pieces of scenery, which are shown in turn
  int visualLevelOffset = 1;
  std::vector<LevelObjectItemData> manualVisualItemIDPerLevel;
  bool autoVisualItem = false;
  int itemLevelCountSeperator = 4;  // 4: every fourth level has a piece of scenery
  bool randomizeRotation = true;
  // True: the automatic scenery stands in the place of the chest and of the bonus or boss level, and is hidden while
  // one of these is shown. The same happens if the configuration `SagaMapRework` is on.
  bool hasOnePlaceBeside = false;
  Ref<BaseSagaMapLevelObjectChest> sagaMapLevelObjectChest;
  Ref<GameObject> bonusLevelPlatform, bossLevelPlatform;  // each has a SagaMapLevelObjectDumb
  Ref<LevelPlatformSelectedFeedbacks> levelPlatformSelectedFeedbacks;
  Ref<GameObject> padLock;
  Ref<PadLockAnimation> padLockAnimation;
  Ref<GameObject> raceStartLineVisual, raceFinishLineVisual;

  // ---- for the map's view ----
  int levelObjectNumber = 0;  // from 0
  bool isUnlocked = false;
  float currentDistanceFromCamera = 0;
  Ref<SagaMapView> sagaMapView;
  void VisualSetup(int levelNumber, bool unlocked, bool chestLevel, bool bonusLevel, bool bossLevel);
  // `fromGameplay`: the player comes back from a level, and may have unlocked this level there.
  virtual void UpdateVisualStatus(bool unlocked, bool fromGameplay);
  void SetSagaMapView(SagaMapView& view);
  void UpdateStatusMaterial();
  void SetSelected(bool moveCamera);
  void PlayChainAnimation();  // opens the padlock
  void HideLastVisualItem();  // hides the level's scenery

  ESagaMapObjectState CurrentState() const;
  Ref<GameObject> ShownChest() const;  // the chest beside the level; null if none is shown
  bool IsChestShown() const { return static_cast<bool>(ShownChest()); }
  bool IsChestClosed(int levelNumber) const;
  bool IsAboutToOpen() const;                                                       // the player can open its chest now
  const LevelObjectItemData* TryGetLevelObjectItemForLevel(int levelNumber) const;  // null if it has none

  void HandleTap();
  bool CanHandleMouseUp() const;  // all necessary objects exist
  void BounceShake();             // call when the ball lands on the level

  // ---- for callers outside this game ----
  void SetBonusLevelVisual();  // updates only the bonus or boss level beside this level

 protected:
  virtual void Choose();  // called for a valid tap
  void ShowChosen(bool moveCamera);
  bool haveChest_ = false, haveBossLevel_ = false, haveBonusLevel_ = false;

 private:
  void OnFrame() override;
  void ShowLocked();  // shakes the padlock when the player taps a locked level

  void UpdateExoticPlatform(SagaMapDynamicElementType type, Ref<GameObject> visual, bool scheduled, bool fromGameplay);
  void UpdateChestVisual();
  void UpdateRaceLines();

  void ShowVisualItem(int number);
  void SetAutoItem(int number);
  bool SharesPlace() const;
  void ShowVisualCorrectSide(GameObject& object, bool turned, bool aligned);
  void RandomizeVortelPlatformsRot();

  Ref<GameObject> lastVisualItem_;
  Playback refusal_, swing_;  // animations of the padlock, and of the level number
};

}  // namespace game
