#pragma once
#include "game/Game.h"

namespace game {

// The island of buildings, the player's or a rival's. BaseEventHandler hands the commands of the channel "BASE" to it.
class VortelBase : public Component {
 public:
  void Reset();
  void Build(int segment);
  void Block(bool val);
  void Attack(int segment);
  void Steal();
  void RVDone(bool watched);
};

}  // namespace game
