#pragma once
#include "game/Game.h"

namespace game {
struct PlayerProfile;

// A player as races show him. What is not placed is not shown.
class RacerView : public Component {
 public:
  Ref<Picture> picture, flag;
  Ref<Label> racerName;

  void Show(const PlayerProfile& profile);
};

}  // namespace game
