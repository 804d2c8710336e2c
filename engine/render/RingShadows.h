#pragma once
#include <array>
#include <cstdint>

#include "engine/render/Mesh.h"
#include "engine/scene/Transform.h"

namespace engine {

// Where the rings of the tower are solid, and where light falls through them onto the next. Only this folder uses it.
class RingShadows {
 public:
  static constexpr int MaxRings = 16, Steps = 128;

  void Clear() { count_ = 0; }
  void Add(const Matrix& place, const Mesh::Arc& arc);  // pieces that have left their ring are passed over
  void Finish();                                        // makes the edges soft

  int Count() const { return count_; }
  int Above(float height) const;  // the row of the next ring above one whose top is there; -1: none
  const std::array<float, MaxRings>& Heights() const { return heights_; }  // of their tops; far below for the rest
  using Row = std::array<std::uint8_t, Steps>;                             // from +X toward -Z; 255: solid; see Places
  const std::array<Row, MaxRings>& Solid() const { return solid_; }

 private:
  int RowAt(float height);

  int count_ = 0;
  std::array<float, MaxRings> heights_{};
  std::array<Row, MaxRings> solid_{};
};

}  // namespace engine
