#pragma once
#include <vector>

#include "game/common/Game.h"

namespace game {

// Shows one of the two looks of a ring. The configuration chooses the look.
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
