#pragma once
#include <string>

#include "game/common/Game.h"

namespace game {

// The player's picture, framed in the colour of the player's league. Updates itself when it is enabled, and when
// the profile changes.
class PlayerPortrait : public Component {
 public:
  Ref<Picture> picture, frame;
  std::string placeholder;  // the sprite for players without a picture

  void Refresh();

 private:
  void OnEnabled() override;
  void OnDisabled() override;
};

}  // namespace game
