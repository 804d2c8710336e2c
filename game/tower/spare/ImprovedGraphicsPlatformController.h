#pragma once
#include <vector>

#include "game/Game.h"

namespace game {

// Gives a ring one of its two looks, as the configuration wants.
class ImprovedGraphicsPlatformController : public Component {
 public:
  std::vector<Ref<GameObject>> improvedGraphicObjects;
  std::vector<Ref<Renderer>> baseGraphicRenderers;

  void SwitchToImprovedGraphics();
  void SwitchToBaseGraphics();

 protected:
  void OnEnabled() override;
};

}  // namespace game
