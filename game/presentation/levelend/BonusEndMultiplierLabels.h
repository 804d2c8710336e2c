#pragma once
#include <string>

#include "game/Game.h"
#include "game/kits/Orders.h"

namespace game {

// "5x" in thick letters, lying on a platform of the bonus end.
class BonusEndMultiplierPlatformLabel : public Component {
 public:
  Ref<Renderer> label;

  void SetText(const std::string& text);
};

// The same, upright, turned to the camera.
class BonusEndMultiplierBillboardLabel : public Component {
 public:
  Ref<Renderer> coloredLabel, labelOld;  // the configuration shows one of them

  void SetText(const std::string& text);

 protected:
  void OnLateFrame() override;
  int LateOrder() const override { return LateMove::AfterCamera; }
};

}  // namespace game
