#pragma once
#include <optional>

#include "game/common/Game.h"

namespace game {

// Moves a camera by touch over a map in the plane z = 0: the point under the finger stays there. The map glides on
// after a release, two fingers zoom, and the limits are elastic. Disable it to stop the camera.
class WorldV3TouchCamera : public Component {
 public:
  Vec2 boundaryMin, boundaryMax;  // for the map's point in the middle of the screen
  Vec2 zoomMinMax;                // distances from the map

  // Call these for touches of one finger on the map. Two fingers need no call.
  void Press(Vec2 pixel);
  void Drag(Vec2 pixel);
  void Release();
  bool WasHalted() const { return wasHalted_; }  // the latest touch stopped a gliding map: it is no tap on a country

  std::optional<Vec2> PointUnder(Vec2 pixel) const;  // unset above the horizon
  Vec2 Middle() const;                               // the map's point in the middle of the screen

 private:
  void OnFrame() override;
  void OnDisabled() override;
  void Halt();
  void Move(Vec2 way);
  void Zoom(Vec2 pixel, float spread);
  void Glide(float seconds);
  void ComeBack(float seconds);
  Vec2 Beyond() const;       // distance of the middle from the limits
  float BeyondZoom() const;  // factor; 1 within the limits

  std::optional<Vec2> held_;  // the map's point under the finger
  Vec2 pixel_;                // position of the finger
  Vec2 moved_;                // in this frame
  Vec2 speed_;                // units per second
  bool wasHalted_ = false;
  float waiting_ = 0;  // logarithm of the zoom that is still to be done
  Vec2 waitingAt_;
};

}  // namespace game
