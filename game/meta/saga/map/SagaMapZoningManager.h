#pragma once
#include <string>
#include <vector>

#include "engine/tween/Tween.h"
#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {
class SagaMapCameraController;

// Divides the map into zones of five levels, each with scenery, a name on a ribbon and a water colour. From the level
// at which the player first meets them, zones replace the scenery of single levels.
class SagaMapZoningManager : public SingletonMB<SagaMapZoningManager> {
 public:
  // ---- set in the scene ----
  Ref<Transform> zonesParent;                        // null: the zones do not move
  std::vector<Ref<GameObject>> zonesRuntimeObjects;  // in the order of the path
  std::vector<Color> zonesColors;                    // one for each zone
  std::vector<std::string> zonesNames;
  Vec3 progressionOffset;
  float maxZoneDistanceFromCamera = 25;  // along Z
  Vec3 zoneSwitchOffset = {0, 0, -4};
  int cameraDependantSkipCount = 10;  // frames between two checks of the camera
  Ref<Material> waterGround;          // fades from "_OldColor" to "_NewColor" with "_ColorFade"
  Ref<Label> zoneNameText;
  Ref<Transform> zoneRibbon;
  Ref<Picture> zoneRibbonImage;
  // The first zone is visible before the player reaches it; false: zones do not move until then.
  bool liesAhead = false;

  bool beginsWithOwn = false;  // shows the player's zone until the map has scrolled there

  void InitZoning();                         // call when the levels are placed, and for each new one
  bool HasSceneryAt(int levelNumber) const;  // replaces the level's own scenery
  static int userZoningAppeaLevel();         // where the player first met zones; 0 before

  // ---- the zone nearest to the camera ----
  std::string currentZoneName;
  Color currentZoneColor;

  // ---- internal steps ----
  float currentZone = 0;  // the player's, with the finished fraction; below 0 before the first
  void AlignZoning();     // moves the player's zone to the player; after the last zone, the first follows
  float CalculatePreciseProgress(float zone) const;  // Z of the zones that moves `zone` to the player
  void HideZonesFarFromCamera();
  void UpdateZoneNameAndColor();
  void AppearRibbon();
  void DisappearRibbon();

 private:
  void OnFrame() override;
  bool MeetZones() const;  // true if the player has reached the level from which zones are shown
  void ScaleRibbon(float size);
  Vec3 PlaceToName(const SagaMapCameraController& camera);

  bool zonesActivated_ = false;
  bool hasArrived_ = false;
  int currentCameraDependantSkipCount_ = 0;
  Ref<GameObject> lockSwitchForObject_;  // the nearest zone
  Playback colorTween_, textTween_;
};

}  // namespace game
