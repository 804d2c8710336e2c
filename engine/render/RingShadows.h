#pragma once
#include <array>
#include <cstdint>

#include "engine/render/Mesh.h"
#include "engine/scene/Transform.h"

namespace engine {

// Stores where the tower's rings are solid, and where light passes through to the next ring. Only this folder uses it.
class RingShadows {
 public:
  static constexpr int MaxRings = 16, Steps = 128;

  void Clear() { count_ = 0; }
  void Add(const Matrix& place, const Mesh::Arc& arc);  // ignores pieces that have left their ring
  void Finish();                                        // softens the edges, after the last Add

  int Count() const { return count_; }
  int Above(float height) const;  // the row of the next ring above a ring with its top at `height`; -1: none
  // The height of each ring's top; very low in unused rows.
  const std::array<float, MaxRings>& Heights() const { return heights_; }
  // One value for each direction, from +X toward -Z: 255 is solid. RingShadows.cpp has the exact angles.
  using Row = std::array<std::uint8_t, Steps>;
  const std::array<Row, MaxRings>& Solid() const { return solid_; }

 private:
  int RowAt(float height);

  int count_ = 0;
  std::array<float, MaxRings> heights_{};
  std::array<Row, MaxRings> solid_{};
};

}  // namespace engine
