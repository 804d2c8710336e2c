#include "game/run/tower/GameBackgroundABHandler.h"

#include "engine/render/Particles.h"
#include "engine/scene/GameObject.h"
#include "game/common/config/LookConfigs.h"
#include "game/common/config/ModeConfigs.h"
#include "game/run/tower/EndlessGenerator.h"

namespace game {

void GameBackgroundABHandler::OnCreated() {
  const int chosen = Config<GameBackgroundConfig>().Index;
  for (std::size_t i = 0; i < backgrounds.size(); ++i) {
    if (backgrounds[i]) backgrounds[i]->SetActive(static_cast<int>(i) == chosen);
  }
}

void GameBackgroundABHandler::OnEnabled() {
  if (Config<EndlessModeConfig>().IsEnabled) {
    EndlessGenerator::OnStateChanged.Add(this, &GameBackgroundABHandler::SwapParticles);
  }
}
void GameBackgroundABHandler::OnDisabled() {
  EndlessGenerator::OnStateChanged.Remove(this, &GameBackgroundABHandler::SwapParticles);
}

void GameBackgroundABHandler::SwapParticles() {
  const bool stars = Config<EndlessModeConfig>().IsEnabled && EndlessGenerator::IsSelected();
  const auto show = [](const Ref<Particles>& particles, bool shown) {
    if (!particles) return;
    particles->Object().SetActive(shown);
    if (shown) particles->Play();
  };
  show(snowParticles, !stars);
  show(starsParticles, stars);
}

}  // namespace game
