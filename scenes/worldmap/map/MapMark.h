#pragma once
#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace scenes {

// Keeps its object over a place on the map of the world.
class MapMark : public engine::Component {
 public:
  base::Vec2 place;
  base::Vec2 offset;             // on the canvas, so that marks do not cover each other
  float size = 1, smallest = 0;  // it shrinks with the distance, and vanishes when it is smaller
  float least = 0;               // it does not shrink further
  float land = 0;                // how far its country reaches: it vanishes when it covers more than that; 0: never
  float shown = 1;               // while it pops up or away
  base::Ref<engine::GameObject> leader;  // to its place, when it stands beside it
  base::Ref<engine::Rect> panel;         // it vanishes where this would cover it
  float raised = 0;                      // so far above its place is what counts there

  base::Vec2 OnCanvas() const;  // its place, without the offset
  engine::Playback Pop(float wanted, float delay = 0);

 private:
  int LateOrder() const override;
  void OnLateFrame() override;
  bool FitsItsLand(float scale) const;
  bool IsCovered(float scale) const;

  std::uint32_t view_ = 0;
  float was_ = -1;
  bool wasPanel_ = false;
  base::Vec2 wasAside_, screen_;
};

}  // namespace scenes
