#pragma once
#include "game/common/Game.h"

namespace game {

// Places the island for the shape of the screen: above the panel with its buildings, or below the title of an attack.
// While the camera is at the tower, the island is closer to the tower. It moves to its own place while the camera
// slides to the island, so that no empty sky is visible between tower and island.
class IslandPlace : public Component {
 public:
  enum class Room { AboveCards, BelowTitle };
  Room room = Room::AboveCards;

 private:
  void OnFrame() override;
  Vec2 screen_;
  Room shown_ = Room::AboveCards;
  float away_ = -1;  // position of the camera: 0 at the island, 1 at the tower
};

}  // namespace game
