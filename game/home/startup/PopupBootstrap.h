#pragma once
#include "game/common/Game.h"
#include "game/parts/popups/PopupCatalog.h"

namespace game {
class PopupManager;

// Starts the popup system. Call Initialize once, before the first scene of the game. It subscribes OnSceneLoaded, which
// calls PopupManager::Resume after a scene has replaced all others: new popups may open then.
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
