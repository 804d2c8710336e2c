#pragma once
#include <string>

#include "game/Game.h"

namespace game {

// Lets the button on its object, or whoever calls Show, open a popup that belongs to no scene. Like all of these it
// waits until no other is there: a button in a popup opens one above it with GamePopupRequests::ShowAbove.
class PopupLauncher : public Component {
 public:
  std::string popupId;
  void Show();

 private:
  void OnCreated() override;
};

}  // namespace game
