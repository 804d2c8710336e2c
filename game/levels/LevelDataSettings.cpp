#include "game/levels/LevelDataSettings.h"

#include <algorithm>
#include <utility>

#include "engine/scene/GameObject.h"
#include "game/levels/LevelDataAsset.h"
#include "game/levels/LevelScriptableObject.h"
#include "game/levels/Stretch.h"
#include "game/levels/making/LevelDataGeneratorSettings.h"
#include "game/parts/meshes/PlatformMesh.h"
#include "game/parts/meshes/PlatformMeshRegistry.h"

namespace game {

static float InHundredths(float arc) { return static_cast<float>(RoundToInt(arc * 100)) / 100; }

const LevelData* LevelDataSettings::TryGetLevel(const LevelScriptableObject& source) const {
  if (!source.stretches.empty()) {
    if (joined_.stretches != source.stretches) {
      joined_ = {source.stretches, {}};
      for (const Stretch& stretch : Stretch::Read(source.stretches)) stretch.AddTo(joined_.level);
    }
    return &joined_.level;
  }
  const auto found = std::find_if(levels.begin(), levels.end(),
                                  [&](const LevelDataAsset* asset) { return asset && asset->source == &source; });
  return found == levels.end() ? nullptr : &(*found)->level;
}

const LevelDataGeneratorSettings& LevelDataSettings::Generator() const {
  static const LevelDataGeneratorSettings usual;
  return generator ? *generator : usual;
}

DifficultyEstimator LevelDataSettings::CreateEstimator() const {
  return DifficultyEstimator(estimator ? *estimator : DifficultyEstimatorSettings(), generator);
}

Template LevelDataSettings::GetSegmentPrefab(SegmentType type, const std::string& style) const {
  const auto found = std::find_if(segmentPrefabs.begin(), segmentPrefabs.end(), [&](const SegmentPrefab& entry) {
    return entry.type == type && entry.style == style;
  });
  return found == segmentPrefabs.end() ? Template() : found->prefab;
}

bool LevelDataSettings::HasMesh(SegmentType type, const std::string& style, float arc) const {
  if (!meshRegistry) return true;
  const Template piece = GetSegmentPrefab(type, style);
  const Ref<PlatformMesh> mesh = piece ? piece.Prototype().Get<PlatformMesh>() : nullptr;
  if (!mesh || !mesh->shape) return false;
  if (std::exchange(anglesOf_, meshRegistry) != meshRegistry) {
    meshAngles_.clear();
    for (const auto& entry : meshRegistry->PlatformMeshes) {
      if (entry.shape) meshAngles_[entry.shape].insert(InHundredths(entry.angle));
    }
  }
  const auto known = meshAngles_.find(mesh->shape);
  return known != meshAngles_.end() && known->second.contains(InHundredths(arc));
}

}  // namespace game
