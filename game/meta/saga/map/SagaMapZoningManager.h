#pragma once
#include <string>
#include <vector>

#include "engine/tween/Tween.h"
#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {
class SagaMapCameraController;

// Divides the map into zones of five levels: each has its scenery, a name on a ribbon, and colours the water. From the
// level at which a player first meets zones, they take the place of the scenery at single levels.
class SagaMapZoningManager : public SingletonMB<SagaMapZoningManager> {
 public:
  // ---- placed by the author ----
  Ref<Transform> zonesParent;                        // none: the zones stay where they are
  std::vector<Ref<GameObject>> zonesRuntimeObjects;  // in the order of the path
  std::vector<Color> zonesColors;                    // of each zone
  std::vector<std::string> zonesNames;
  Vec3 progressionOffset;
  float maxZoneDistanceFromCamera = 25;  // along Z
  Vec3 zoneSwitchOffset = {0, 0, -4};
  int cameraDependantSkipCount = 10;  // frames from one look at the camera to the next
  Ref<Material> waterGround;          // fades from "_OldColor" to "_NewColor" with "_ColorFade"
  Ref<Label> zoneNameText;
  Ref<Transform> zoneRibbon;
  Ref<Picture> zoneRibbonImage;
  bool liesAhead = false;  // the first zone does before the player is there; else zones stay where they are until then

  bool beginsWithOwn = false;  // until the map has come to the player's level, the zone is that of the level

  void InitZoning();                         // when the levels have their places, and with each new one
  bool HasSceneryAt(int levelNumber) const;  // in place of that level's own
  static int userZoningAppeaLevel();         // where this player met zones first; 0 before

  // ---- the zone nearest to the camera ----
  std::string currentZoneName;
  Color currentZoneColor;

  // ---- steps of the above ----
  float currentZone = 0;  // the player's, with the part of it that he has passed; below 0 before the first
  void AlignZoning();     // puts the zones so that he stands in his own; after the last one they begin again
  float CalculatePreciseProgress(float zone) const;  // Z of all zones, so that he stands in this one
  void HideZonesFarFromCamera();
  void UpdateZoneNameAndColor();
  void AppearRibbon();
  void DisappearRibbon();

 private:
  void OnFrame() override;
  bool MeetZones() const;  // whether the player has come that far
  void ScaleRibbon(float size);
  Vec3 PlaceToName(const SagaMapCameraController& camera);

  bool zonesActivated_ = false;
  bool hasArrived_ = false;
  int currentCameraDependantSkipCount_ = 0;
  Ref<GameObject> lockSwitchForObject_;  // the nearest zone
  Playback colorTween_, textTween_;
};

}  // namespace game
