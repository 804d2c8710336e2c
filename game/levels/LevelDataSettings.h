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

// Everything that levels made from data need: the data by level, what rings are built from, and how they are checked.
// Authored once, lives as long as the game.
struct LevelDataSettings {
  struct SegmentPrefab {
    SegmentType type = SegmentType::Safe;
    std::string style;
    Template prefab;
  };

  Template ringTemplate;  // with a GamePlatformView and no segments
  Vec3 segmentScale = {1, 1, 1};
  Template gapMarker;  // with a PlatformGap; may be null
  std::vector<SegmentPrefab> segmentPrefabs;
  std::vector<const LevelDataAsset*> levels;
  const LevelDataGeneratorSettings* generator = nullptr;
  const DifficultyEstimatorSettings* estimator = nullptr;
  const PlatformMeshRegistry* meshRegistry = nullptr;       // null: assumes a mesh for every segment
  std::vector<PlatformMeshRegistry::MeshData> leverMeshes;  // for authoring; the game does not read them

  // Of a level that is made easier: it does not lose all that is deadly in it, and no gap lets the ball fall onto more
  // of that than before. In one that is made harder, a gap that leads onto danger, too, keeps the way beside it.
  bool keepsLastDanger = false, opensNoDanger = false;

  const LevelData* TryGetLevel(const LevelScriptableObject& source) const;  // null if there is none
  const LevelDataGeneratorSettings& Generator() const;                      // default settings if none are set
  DifficultyEstimator CreateEstimator() const;
  Template GetSegmentPrefab(SegmentType type, const std::string& style = "") const;  // null if there is none
  // true if the mesh is made before the first level
  bool HasMesh(SegmentType type, const std::string& style, float arc) const;

 private:
  mutable std::map<const PlatformShape*, std::set<float>> meshAngles_;  // made on first use
  // the registry that meshAngles_ belongs to; a copy may get another one
  mutable const PlatformMeshRegistry* anglesOf_ = nullptr;
};

}  // namespace game
