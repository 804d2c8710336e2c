#pragma once
#include "game/Game.h"

namespace game {

// Holds the island where a screen of any shape has room for it: above the panel with its buildings.
class IslandPlace : public Component {
 public:
  bool isLow = false;  // no panel is there, but a title

 private:
  void OnFrame() override;
  Vec2 screen_;
  bool wasLow_ = false;
};

}  // namespace game
