#pragma once
#include "game/common/Game.h"

namespace game {

// The player's picture, shown if there is a world map. Add this component to a parent of the picture's object.
class WorldV3PlayerProfileView : public Component {
 public:
  Ref<Picture> playerPic;  // set in the scene

  void SetPic();  // shows the current picture

 private:
  void OnEnabled() override;
};

}  // namespace game
