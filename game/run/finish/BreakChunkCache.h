#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "game/common/Game.h"

namespace game {

// Cuts pieces of rings into wedges around the axis of their tower, so that they can fly apart. Keeps the result for
// each mesh, axis and number of slices until ResetStatics.
class BreakChunkCache {
 public:
  struct Chunk {
    Ref<Mesh> mesh;      // its origin is the middle of the wedge
    Vec3 localCentroid;  // position of this origin in the uncut mesh
  };
  struct Entry {
    std::vector<Chunk> chunks;        // empty if the mesh cannot be cut
    std::vector<Vec3> surfacePoints;  // some random points on the surface
    std::optional<Routine> builder;   // set while the mesh is being cut
    bool Ready() const { return !builder; }
  };

  // The axis is given in the coordinates of the mesh. If the mesh is not completely cut yet, cuts the rest before
  // returning.
  static const Entry& Get(Ref<Mesh> mesh, Vec3 axisPoint, Vec3 axisDirection, int slices);
  static Routine Precut(Ref<Mesh> mesh, Vec3 axisPoint, Vec3 axisDirection, int slices);  // cuts one wedge in each step
  static void ResetStatics();  // call when the game starts; invalidates all entries that Get has returned
};

}  // namespace game
