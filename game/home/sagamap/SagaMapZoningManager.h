#pragma once
#include <string>
#include <vector>

#include "engine/tween/Tween.h"
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"

namespace game {
class SagaMapCameraController;

// Divides the map into zones of five levels, each with scenery, a name on a ribbon and a water colour. The zones begin
// at the level that userZoningAppeaLevel returns, and replace the scenery of single levels from there on.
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
  Ref<Material> waterGround;          // fades between "_OldColor" and "_NewColor" with "_ColorFade"
  Ref<Label> zoneNameText;
  Ref<Transform> zoneRibbon;
  Ref<Picture> zoneRibbonImage;
  // Before the player has reached the first zone: if true, this zone already lies beside its own levels. If false, the
  // zones stay where the scene has placed them.
  bool liesAhead = false;

  bool beginsWithOwn = false;  // shows the name of the player's zone until the map has scrolled to the player

  // Stores where the zones begin for this player, if the player has not seen zones before. Call it before the levels of
  // the map are set up.
  void MeetZones();
  void InitZoning();                         // call it when the map is built, and when the player reaches a new level
  bool HasSceneryAt(int levelNumber) const;  // true if a zone replaces the scenery of this level
  static int userZoningAppeaLevel();         // this player's first level with zones, from 0; also 0 if not known yet

  // ---- the zone nearest to the camera ----
  std::string currentZoneName;
  Color currentZoneColor;

  // ---- internal steps ----
  float currentZone = 0;  // the player's zone: 2.4 is two levels into the third zone; below 0 before the zones
  void AlignZoning();     // moves the zones so that the player's level is in the right zone; they repeat
  // Returns the Z that `zonesParent` needs so that the player's zone lies beside its levels. `zone` is a value like
  // currentZone; below 0, it stands for the first zone.
  float CalculatePreciseProgress(float zone) const;
  void HideZonesFarFromCamera();
  void UpdateZoneNameAndColor();
  void AppearRibbon();
  void DisappearRibbon();

 private:
  void OnFrame() override;
  bool HasZones() const;  // true if the map has zones for this player, maybe only at later levels
  void ScaleRibbon(float size);
  Vec3 PlaceToName(const SagaMapCameraController& camera);

  bool zonesActivated_ = false;
  bool hasArrived_ = false;
  int currentCameraDependantSkipCount_ = 0;
  Ref<GameObject> lockSwitchForObject_;  // the zone whose name is shown
  Playback colorTween_, textTween_;
};

}  // namespace game
