#pragma once
#include "game/Game.h"

namespace game {
struct PlayerProfile;

// Shows a player: his face, flag and name. What is not placed is not shown.
class PlayerProfileView : public Component {
 public:
  Ref<Picture> picture, flag;
  Ref<Label> name;

  void Show(const PlayerProfile& profile);
};

}  // namespace game
