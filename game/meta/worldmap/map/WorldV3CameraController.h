#pragma once
#include <optional>
#include <vector>

#include "base/Curve.h"
#include "base/Event.h"
#include "engine/tween/Tween.h"
#include "game/Game.h"
#include "game/kits/SingletonMB.h"
#include "game/meta/worldmap/map/WorldV3Outlines.h"
#include "game/meta/worldmap/map/WorldV3TouchCamera.h"

namespace game {
class WorldV3CountryView;
enum class WorldV3CameraZoomLevels { Close = 0, Mid = 1, Far = 2 };

// The eye over the map: it stands at a negative Z, tilted, and looks along +Z. Fingers move it by its TouchCamera; this
// flies it to countries, and tells what lies on the map how large to be. There is one while the map is open.
class WorldV3CameraController : public SingletonMB<WorldV3CameraController> {
 public:
  // ---- placed by the author ----
  struct ZoomLevelModel {
    WorldV3CameraZoomLevels zoomLevel;
    float distance;  // from the map
  };
  // The nearest first; at least one.
  std::vector<ZoomLevelModel> zoomLevels = {{WorldV3CameraZoomLevels::Close, 0}};
  float cameraMarginPercentage = 1;                 // of FocusCameraOnPoints
  Vec2 cameraOffset, boundsMinSize, boundsPadding;  // the same
  Curve indicatorScaleCurve;                        // from the nearest level to the furthest one
  Vec2 countryIndicatorCameraDistanceMinMax, countryIndicatorScaleMultiplier;
  float farClipPlane = 1500, increasedFarClipPlane = 4000;  // how far it sees: usually, and with widened limits

  Event<WorldV3CameraZoomLevels> ZoomChange;
  Event<float> IndicatorScaleChange;  // in each frame, with the GenericIndicatorScale
  float GenericIndicatorScale = 1, CountryIndicatorScale = 1;

  // ---- flights: while one lasts, others are ignored, and so are fingers ----
  struct Flight {
    std::optional<WorldV3CameraZoomLevels> zoomLevel = {};  // none: it stays as near as it is
    float duration = 0.2f;                                  // 0: it jumps
    float delay = 0;
  };
  void SetLookAt(Vec2 point, Flight flight);
  void SetLookAt(const WorldV3CountryView& country, Flight flight);
  bool IsAnimating() const { return isAnimating_; }
  void SetZoomLevel(WorldV3CameraZoomLevels level);     // at once, on the spot
  float GetYOffsetForCameraHeight(float height) const;  // so much below a point it stands to look at it
  struct Margins {                                      // what else covers of the picture, on a canvas
    float side = 0, top = 0, bottom = 0;
  };
  // Jumps to where all are seen, and gives the box that it shows.
  WorldV3Outlines::Box FocusCameraOnPoints(const std::vector<Vec2>& points, Margins margins);
  void FlyToPoints(const std::vector<Vec2>& points, Margins margins);
  Wait ZoomOutToOverview(const std::vector<Vec2>& points, Margins margins);  // flies there
  Wait ZoomBackIn();
  void PlayShakeAnimation();

  // ---- how far fingers can move it ----
  void SetMobileTouchEnabled(bool isEnabled);
  bool IsMobileTouchEnabled() const { return isMobileTouchEnabled_; }
  void SetTouchInputEnabled(bool isEnabled);            // something else needs the finger; both must let it
  void SetBoundaries(const WorldV3Outlines::Box& box);  // of what can be in the middle, also from far away
  void SetIncreasedCameraMaxZoom();                     // far enough for the whole world
  void ResetBoundaries();

 private:
  void OnCreated() override;
  void OnFrame() override;
  void Initialize();
  float DistanceOf(WorldV3CameraZoomLevels level) const;
  Vec3 PlaceFor(Vec2 point, float distance) const;                        // the point is seen in the middle then
  WorldV3Outlines::Box BoxAround(const std::vector<Vec2>& points) const;  // with what the author adds
  Vec3 PlaceToSee(const std::vector<Vec2>& points, Margins margins) const;
  void ShowZoom();
  void UpdateTouch();
  void JumpTo(Vec3 target);
  void FlyTo(Vec3 target, float duration, float delay);

  Ref<WorldV3TouchCamera> touch_;
  Vec2 boundaryMin_, boundaryMax_, zoomMinMax_;  // as the author has set them
  std::optional<WorldV3CameraZoomLevels> currentZoomLevel_;
  std::optional<Vec3> cameraStartPosBeforeZoomOut_;
  Playback flying_;
  bool isAnimating_ = false, isInitialized_ = false, isMobileTouchEnabled_ = true, isTouchInputEnabled_ = true;
};

}  // namespace game
