#pragma once
#include <string>

#include "game/Game.h"

namespace game {

// The player's face, framed in the colour of his league. Follows his profile.
class PlayerPortrait : public Component {
 public:
  Ref<Picture> picture, frame;
  std::string placeholder;  // the sprite of those who have chosen no picture

  void Refresh();

 private:
  void OnEnabled() override;
  void OnDisabled() override;
};

}  // namespace game
