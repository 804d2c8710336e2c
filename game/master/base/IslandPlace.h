#pragma once
#include "game/Game.h"

namespace game {

// Holds the island where a screen of any shape has room for it: above the panel with its buildings.
class IslandPlace : public Component {
 public:
  enum class Room { AboveCards, BelowTitle };
  Room room = Room::AboveCards;

 private:
  void OnFrame() override;
  Vec2 screen_;
  Room shown_ = Room::AboveCards;
};

}  // namespace game
