#include "game/home/settings/AutoQualitySettingsManager.h"

#include <algorithm>
#include <array>
#include <limits>

#include "engine/render/Graphics.h"
#include "game/common/config/LookConfigs.h"

namespace game {

void AutoQualitySettingsManager::OnStart() {
  const KWZAutoQualitySettingsConfig& config = Config<KWZAutoQualitySettingsConfig>();
  if (config.AutoQualitySettings || config.QualityLevel == 0) SetQuality(config.QualityLevel);
}

void AutoQualitySettingsManager::SetQuality(int qualityLevel) {
  constexpr std::array distances{0.0f, 25.0f, 50.0f, 80.0f, 120.0f, std::numeric_limits<float>::max()};
  const int level = std::clamp(qualityLevel, 0, 5);
  Graphics::SetShadows(level > 0);
  Graphics::SetShadowDistance(distances.at(static_cast<std::size_t>(level)));
}

}  // namespace game
