#pragma once
#include "game/Game.h"

namespace game {

// The player's face, while there is a world map. Lies above the picture's object.
class WorldV3PlayerProfileView : public Component {
 public:
  Ref<Picture> playerPic;  // placed by the author

  void SetPic();  // as he wants to be seen now

 private:
  void OnEnabled() override;
};

}  // namespace game
