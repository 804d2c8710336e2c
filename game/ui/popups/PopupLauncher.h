#pragma once
#include <string>

#include "game/Game.h"

namespace game {

// Opens a popup that belongs to no scene, by the button on its object or by Show. The popup waits until no other is
// open. A button inside a popup uses GamePopupRequests::ShowAbove instead.
class PopupLauncher : public Component {
 public:
  std::string popupId;
  void Show();

 private:
  void OnCreated() override;
};

}  // namespace game
