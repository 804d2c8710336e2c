#pragma once
#include <string>

#include "game/Game.h"
#include "game/kits/Orders.h"

namespace game {
class PlatformMesh;

// "5x" in thick letters, lying on a platform of the bonus end.
class BonusEndMultiplierPlatformLabel : public Component {
 public:
  Ref<Renderer> label;
  Ref<PlatformMesh> platform;  // a child of it is this one

  void SetText(const std::string& text);

  // ---- for callers outside this game ----
  void AdjustPosition();  // into the middle of the platform's arc, just above it
};

// The same, upright, turned to the camera. Goes with its platform, if it has one.
class BonusEndMultiplierBillboardLabel : public Component {
 public:
  Ref<Renderer> coloredLabel, labelOld;  // the configuration shows one of them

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
