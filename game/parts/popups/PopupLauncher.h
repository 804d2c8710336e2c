#pragma once
#include <string>

#include "game/common/Game.h"

namespace game {

// Opens a popup when the player presses the button on the same object, or when Show is called. The popup waits until no
// other is open. A button inside a popup uses GamePopupRequests::ShowAbove instead. Popups that a manager of a scene
// fills are opened with ScenePopupBindings.
class PopupLauncher : public Component {
 public:
  std::string popupId;
  void Show();

 private:
  void OnCreated() override;
};

}  // namespace game
