#pragma once
#include "game/Game.h"

namespace game {

// Holds the island where a screen of any shape has room for it: above the panel with its buildings. It comes towards a
// camera that slides there from the tower, so that no empty sky lies between the two.
class IslandPlace : public Component {
 public:
  enum class Room { AboveCards, BelowTitle };
  Room room = Room::AboveCards;

 private:
  void OnFrame() override;
  Vec2 screen_;
  Room shown_ = Room::AboveCards;
  float away_ = -1;  // the camera: 0 when it is there, 1 at the tower
};

}  // namespace game
