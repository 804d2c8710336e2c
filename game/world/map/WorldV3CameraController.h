#pragma once
#include <optional>
#include <vector>

#include "base/Curve.h"
#include "base/Event.h"
#include "engine/tween/Tween.h"
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"
#include "game/world/map/WorldV3Outlines.h"
#include "game/world/map/WorldV3TouchCamera.h"

namespace game {
class WorldV3CountryView;
enum class WorldV3CameraZoomLevels { Close = 0, Mid = 1, Far = 2 };

// The camera over the map. It has a negative Z and looks along +Z, tilted. WorldV3TouchCamera moves it by touch. This
// class flies it to countries and sets the size of marks. Exists while the map is open.
class WorldV3CameraController : public SingletonMB<WorldV3CameraController> {
 public:
  // ---- set in the scene ----
  struct ZoomLevelModel {
    WorldV3CameraZoomLevels zoomLevel;
    float distance;  // from the map
  };
  // Sorted, the nearest first; not empty.
  std::vector<ZoomLevelModel> zoomLevels = {{WorldV3CameraZoomLevels::Close, 0}};
  // For all functions that show several points. The picture has room for the box around the points, which is at least
  // `boundsMinSize`, plus `boundsPadding`, times `cameraMarginPercentage`.
  float cameraMarginPercentage = 1;
  Vec2 cameraOffset, boundsMinSize, boundsPadding;
  Curve indicatorScaleCurve;  // from the nearest to the furthest zoom level
  Vec2 countryIndicatorCameraDistanceMinMax, countryIndicatorScaleMultiplier;
  float farClipPlane = 1500, increasedFarClipPlane = 4000;  // normal, and with extended zoom

  Event<WorldV3CameraZoomLevels> ZoomChange;
  Event<float> IndicatorScaleChange;  // raised in each frame with GenericIndicatorScale
  float GenericIndicatorScale = 1, CountryIndicatorScale = 1;

  // ---- flights; while SetLookAt or FlyToPoints moves the camera, touches and further calls of both are ignored ----
  struct Flight {
    std::optional<WorldV3CameraZoomLevels> zoomLevel = {};  // unset: keeps the distance
    float duration = 0.2f;                                  // 0: jumps
    float delay = 0;
  };
  void SetLookAt(Vec2 point, Flight flight);
  void SetLookAt(const WorldV3CountryView& country, Flight flight);
  bool IsAnimating() const { return isAnimating_; }
  // Returns how far below a point (in Y) the tilted camera must be to have this point in the middle. `height`: distance
  // of the camera from the map.
  float GetYOffsetForCameraHeight(float height) const;
  struct Margins {  // covered borders of the picture, in units of the canvas
    float side = 0, top = 0, bottom = 0;
    float raised = 0.5f;  // where the points stand if there is more space: 0 at the bottom, 1 at the top
  };
  // Jumps to where all points are visible. Returns the box around them, with the padding set in the scene.
  WorldV3Outlines::Box FocusCameraOnPoints(const std::vector<Vec2>& points, Margins margins);
  void FlyToPoints(const std::vector<Vec2>& points, Margins margins, float seconds = 0.6f, Ease ease = Ease::OutQuad);
  Wait ZoomOutToOverview(const std::vector<Vec2>& points, Margins margins);  // ZoomBackIn returns from there
  Wait ZoomBackIn();
  void PlayShakeAnimation();

  // ---- limits for touches ----
  void SetMobileTouchEnabled(bool isEnabled);
  bool IsMobileTouchEnabled() const { return isMobileTouchEnabled_; }
  void SetTouchInputEnabled(bool isEnabled);  // separate from SetMobileTouchEnabled; both must be true
  void SetIncreasedCameraMaxZoom();           // allows a view of the whole world
  void ResetBoundaries();                     // undoes SetIncreasedCameraMaxZoom and SetBoundaries

  // ---- for callers outside this game ----
  void SetZoomLevel(WorldV3CameraZoomLevels level);     // at once, without moving sideways
  void SetBoundaries(const WorldV3Outlines::Box& box);  // limits the middle of the screen

 private:
  void OnCreated() override;
  void OnFrame() override;
  void Initialize();
  float DistanceOf(WorldV3CameraZoomLevels level) const;
  Vec3 PlaceFor(Vec2 point, float distance) const;                        // camera position with `point` in the middle
  WorldV3Outlines::Box BoxAround(const std::vector<Vec2>& points) const;  // with minimum size and padding
  Vec3 PlaceToSee(const std::vector<Vec2>& points, Margins margins) const;
  void ShowZoom();
  void UpdateTouch();
  void JumpTo(Vec3 target);
  void FlyTo(Vec3 target, float duration, float delay, Ease ease = Ease::OutQuad);

  Ref<WorldV3TouchCamera> touch_;
  Vec2 boundaryMin_, boundaryMax_, zoomMinMax_;  // original limits
  std::optional<WorldV3CameraZoomLevels> currentZoomLevel_;
  std::optional<Vec3> cameraStartPosBeforeZoomOut_;
  Playback flying_;
  bool isAnimating_ = false, isInitialized_ = false, isMobileTouchEnabled_ = true, isTouchInputEnabled_ = true;
};

}  // namespace game
