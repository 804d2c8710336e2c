#pragma once
#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/scene/Template.h"
#include "game/common/Game.h"
#include "game/levels/LevelData.h"
#include "game/levels/difficulty/DifficultyEstimator.h"
#include "game/parts/meshes/PlatformMeshRegistry.h"

namespace game {
struct LevelDataAsset;
struct LevelDataGeneratorSettings;
struct LevelScriptableObject;
struct PlatformShape;

// Everything that is needed to build levels from level files: the data of each level, the parts of rings, and the rules
// to check them. Created once, lives as long as the game.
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

  // Rules for LevelAssist.
  // keepsLastDanger: a level that is made easier keeps at least one danger.
  // opensNoDanger: a level that is made easier never has more deadly pieces below its gaps than before. In a level that
  // is made harder, a gap above both safe and deadly pieces keeps its whole part above the safe ones.
  bool keepsLastDanger = false, opensNoDanger = false;

  // Null if there is none. The rings of a level that consists of stretches are put together here: the data of such a
  // level is valid until the next call for another one.
  const LevelData* TryGetLevel(const LevelScriptableObject& source) const;
  const LevelDataGeneratorSettings& Generator() const;  // default settings if none are set
  DifficultyEstimator CreateEstimator() const;
  Template GetSegmentPrefab(SegmentType type, const std::string& style = "") const;  // null if there is none
  // True if the mesh is created before the first level.
  bool HasMesh(SegmentType type, const std::string& style, float arc) const;

 private:
  mutable std::map<const PlatformShape*, std::set<float>> meshAngles_;  // made on first use
  // The registry for which `meshAngles_` was created. A copy of the settings may have another registry.
  mutable const PlatformMeshRegistry* anglesOf_ = nullptr;
  struct Joined {
    std::string stretches;
    LevelData level;
  };
  mutable Joined joined_;  // the last level that was put together
};

}  // namespace game
