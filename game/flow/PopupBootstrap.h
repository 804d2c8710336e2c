#pragma once
#include "game/Game.h"
#include "game/ui/popups/PopupCatalog.h"

namespace game {
class PopupManager;

// Starts the popups of the game, once, before its first scene. Popups can open again after a scene has replaced all
// others.
class PopupBootstrap {
 public:
  static void Initialize(PopupCatalog catalog);
  static void OnSceneLoaded(Scene& scene);
};

// Hides the navigation bar while a modal popup is open. Place it beside the PopupManager.
class PopupGameUIBlocker : public Component {
  void OnEnabled() override;
  void OnDisabled() override;
  void Follow(PopupManager& manager);

  bool blocked_ = false;
};

}  // namespace game
