#pragma once
#include <string>

#include "game/common/Game.h"
#include "game/common/helpers/Orders.h"

namespace game {
class PlatformMesh;

// Shows a multiplier such as "5x" in thick letters that lie on a platform of the bonus end.
class BonusEndMultiplierPlatformLabel : public Component {
 public:
  Ref<Renderer> label;
  Ref<PlatformMesh> platform;  // the label is a child of this platform

  void SetText(const std::string& text);

  // ---- for callers outside this game ----
  void AdjustPosition();  // moves the label into the middle of the platform's arc, just above its surface
};

// Shows the multiplier upright and turned to the camera. Disappears together with its platform, if it has one.
class BonusEndMultiplierBillboardLabel : public Component {
 public:
  Ref<Renderer> coloredLabel, labelOld;  // the configuration chooses which of the two is shown

  void SetText(const std::string& text);

 protected:
  void OnStart() override;
  void OnLateFrame() override;
  int LateOrder() const override { return LateMove::AfterCamera; }

 private:
  Ref<Renderer> ShowOne();

  bool isOnPlatform_ = false;
};

}  // namespace game
