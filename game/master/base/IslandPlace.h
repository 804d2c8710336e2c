#pragma once
#include "game/Game.h"

namespace game {

// Holds the island where a screen of any shape has room for it: above the panel with its buildings.
class IslandPlace : public Component {
 public:
  enum class Room { AboveCards, BelowTitle, Whole };
  Room room = Room::AboveCards;  // it glides to the middle of a whole screen

 private:
  void OnFrame() override;
  Vec2 screen_;
  float middle_ = 0;  // from the top of an ordinary screen
};

}  // namespace game
