#pragma once
#include <vector>

#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace game {
class BaseSagaMapLevelObjectChest;
class BaseSagaMapLevelObjectTopChanger;
class LevelPlatformSelectedFeedbacks;
class PadLockAnimation;
class SagaMapView;
enum class ESagaMapObjectState;
enum class SagaMapDynamicElementType;

// Scenery that stands at one level only.
struct LevelObjectItemData {
  int levelNumber = 0;
  Ref<GameObject> itemObjectRef;
  Vec3 itemRelativePosition;
};

// A level on the map with all that can stand at it. The map's view tells it which level it is, again and again.
class SagaMapLevelObject : public Component {
 public:
  // ---- placed by the author ----
  Ref<Label> levelNumberText;
  Ref<BaseSagaMapLevelObjectTopChanger> topChanger;
  std::vector<Ref<Transform>> vortelPlatforms;  // turned anew for each level
  Ref<Transform> visualParent;                  // its children are the scenery, which takes turns
  int visualLevelOffset = 1;
  std::vector<LevelObjectItemData> manualVisualItemIDPerLevel;
  bool autoVisualItem = false;
  int itemLevelCountSeperator = 4;  // levels from one piece of scenery to the next
  bool randomizeRotation = true;
  // A chest, an extra level or scenery stands there, toward the middle, with either map of the configuration.
  bool hasOnePlaceBeside = false;
  Ref<BaseSagaMapLevelObjectChest> sagaMapLevelObjectChest;
  Ref<GameObject> bonusLevelPlatform, bossLevelPlatform;  // each with a SagaMapLevelObjectDumb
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
  // fromGameplay: the player comes from a level, and may have reached this one there.
  virtual void UpdateVisualStatus(bool unlocked, bool fromGameplay);
  void SetBonusLevelVisual();  // only what stands beside it for a bonus or boss level
  void SetSagaMapView(SagaMapView& view);
  void UpdateStatusMaterial();
  void SetSelected(bool moveCamera);
  void PlayChainAnimation();  // the padlock opens
  void HideLastVisualItem();  // its scenery

  ESagaMapObjectState CurrentState() const;
  Ref<GameObject> ShownChest() const;  // the chest beside it; null when it has none, or none that is shown
  bool IsChestShown() const { return static_cast<bool>(ShownChest()); }
  bool IsChestClosed(int levelNumber) const;
  bool IsAboutToOpen() const;                                                       // its chest
  const LevelObjectItemData* TryGetLevelObjectItemForLevel(int levelNumber) const;  // null when it has none

  void HandleTap();               // the player has tapped it
  bool CanHandleMouseUp() const;  // all that this needs is there
  void BounceShake();             // the ball has landed on it

 protected:
  virtual void Choose();  // after a tap that counts
  void ShowChosen(bool moveCamera);
  bool haveChest_ = false, haveBossLevel_ = false, haveBonusLevel_ = false;

 private:
  void OnFrame() override;
  void ShowLocked();  // its padlock answers a tap

  void UpdateExoticPlatform(SagaMapDynamicElementType type, Ref<GameObject> visual, bool scheduled, bool fromGameplay);
  void UpdateChestVisual();
  void UpdateRaceLines();

  void ShowVisualItem(int number);
  void SetAutoItem(int number);
  bool SharesPlace() const;
  void ShowVisualCorrectSide(GameObject& object, bool turned, bool aligned);
  void RandomizeVortelPlatformsRot();

  Ref<GameObject> lastVisualItem_;
  Playback refusal_, swing_;  // of its padlock, of its number
};

}  // namespace game
