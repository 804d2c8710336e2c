#pragma once
#include <string>

#include "game/Game.h"

namespace game {

// Lets the button on its object, or whoever calls Show, open a popup that belongs to no scene. One in a popup opens the
// other above it.
class PopupLauncher : public Component {
 public:
  std::string popupId;
  void Show();

 private:
  void OnCreated() override;
};

}  // namespace game
