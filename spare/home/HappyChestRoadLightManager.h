#pragma once
#include "engine/render/Light.h"
#include "game/common/Game.h"

namespace game {

// Brightens the scene while its object is active.
class HappyChestRoadLightManager : public Component {
 public:
  Ref<Light> directionallight;
  float intensity = 1.8f;
  float originalIntensity = 1;  // of the light, at the start

 private:
  void OnCreated() override {
    if (directionallight) originalIntensity = directionallight->Intensity();
  }
  void OnEnabled() override { Shine(intensity); }
  void OnDisabled() override { Shine(originalIntensity); }
  void Shine(float strength) {
    if (directionallight) directionallight->SetIntensity(strength);
  }
};

}  // namespace game
