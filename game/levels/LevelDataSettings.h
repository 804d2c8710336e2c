#pragma once
#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/scene/Template.h"
#include "game/Game.h"
#include "game/levels/DifficultyEstimator.h"
#include "game/levels/LevelData.h"
#include "game/tower/mesh/PlatformMeshRegistry.h"

namespace game {
struct LevelDataAsset;
struct LevelDataGeneratorSettings;
struct LevelScriptableObject;
struct PlatformShape;

// Everything that levels made from data need: the data by level, and what rings are built from and judged by. Authored
// once, lives as long as the game.
struct LevelDataSettings {
  struct SegmentPrefab {
    SegmentType type = SegmentType::Safe;
    std::string style;
    Template prefab;
  };

  Template ringTemplate;  // with a GamePlatformView and no segments
  Vec3 segmentScale = {1, 1, 1};
  Template gapMarker;  // with a PlatformGap; may be none
  std::vector<SegmentPrefab> segmentPrefabs;
  std::vector<const LevelDataAsset*> levels;
  const LevelDataGeneratorSettings* generator = nullptr;
  const DifficultyEstimatorSettings* estimator = nullptr;
  const PlatformMeshRegistry* meshRegistry = nullptr;       // null: every segment has a mesh
  std::vector<PlatformMeshRegistry::MeshData> leverMeshes;  // for authors; the game does not read them

  // Of a level that is made easier: it does not lose all that is deadly in it, and no gap lets the ball fall onto more
  // of that than before. In one that is made harder, a gap that leads onto danger, too, keeps the way beside it.
  bool keepsLastDanger = false, opensNoDanger = false;

  const LevelData* TryGetLevel(const LevelScriptableObject& source) const;  // null when there is none
  const LevelDataGeneratorSettings& Generator() const;                      // the usual ones when there are none
  DifficultyEstimator CreateEstimator() const;
  Template GetSegmentPrefab(SegmentType type, const std::string& style = "") const;  // none when there is none
  bool HasMesh(SegmentType type, const std::string& style, float arc) const;         // made before the first level

 private:
  mutable std::map<const PlatformShape*, std::set<float>> meshAngles_;  // made when first asked for
  mutable const PlatformMeshRegistry* anglesOf_ = nullptr;              // a copy may get another one
};

}  // namespace game
