#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "game/Game.h"

namespace game {

// Cuts pieces of rings into wedges round the axis of their tower, so that they can fly apart. Each mesh is cut once and
// then remembered for as long as the game runs.
class BreakChunkCache {
 public:
  struct Chunk {
    Ref<Mesh> mesh;      // round its own middle
    Vec3 localCentroid;  // which is here in the mesh that was cut
  };
  struct Entry {
    std::vector<Chunk> chunks;        // none when there was nothing to cut
    std::vector<Vec3> surfacePoints;  // some random ones
    std::optional<Routine> builder;   // while it is being cut
    bool Ready() const { return !builder; }
  };

  // Axis point and direction as seen from the mesh. Finishes at once what is not cut yet.
  static const Entry& Get(Ref<Mesh> mesh, Vec3 axisPoint, Vec3 axisDirection, int slices);
  static Routine Precut(Ref<Mesh> mesh, Vec3 axisPoint, Vec3 axisDirection, int slices);  // one wedge in a step
  static void ResetStatics();  // when the game starts: forgets all entries, also those that Get has returned
};

}  // namespace game
