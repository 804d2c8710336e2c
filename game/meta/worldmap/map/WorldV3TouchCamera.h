#pragma once
#include <optional>

#include "game/Game.h"

namespace game {

// Moves a camera over a map in the plane z = 0: what lies under the finger stays there. It glides on when it is let go,
// and two fingers change its distance. At its limits it gives way a little, and comes back. Disabled it stands still.
class WorldV3TouchCamera : public Component {
 public:
  Vec2 boundaryMin, boundaryMax;  // of the point of the map in the middle of the screen
  Vec2 zoomMinMax;                // how far from the map

  // What the finger does on the map, in pixels.
  void Press(Vec2 pixel);
  void Drag(Vec2 pixel);
  void Release();
  bool WasHalted() const { return wasHalted_; }  // by the latest touch, while it glided: that is no tap on a country

  std::optional<Vec2> PointUnder(Vec2 pixel) const;  // none above the horizon
  Vec2 Middle() const;                               // the point of the map in the middle of the screen

 private:
  void OnFrame() override;
  void OnDisabled() override;
  void Halt();
  void Move(Vec2 way);
  void Zoom(Vec2 pixel, float spread);
  void Glide(float seconds);
  void ComeBack(float seconds);
  Vec2 Beyond() const;       // how far the middle lies outside of the boundary
  float BeyondZoom() const;  // as a factor: 1 within the limits

  std::optional<Vec2> held_;  // the point of the map under the finger
  Vec2 pixel_;                // of the finger
  Vec2 moved_;                // in this frame
  Vec2 speed_;                // units per second
  bool wasHalted_ = false;
  float waiting_ = 0;  // of a zoom that came in one step: its logarithm
  Vec2 waitingAt_;
};

}  // namespace game
