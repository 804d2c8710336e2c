#pragma once
#include <array>
#include <optional>
#include <vector>

namespace game {

// Cuts parts of a ring into pieces of the available lengths. Lengths are in cells of 15 degrees; a ring has 24 cells.
class PieceSet {
 public:
  static constexpr int Units = 24;
  static constexpr int UnitArc = 15;
  static constexpr int MaxSegmentUnits = 6;

  // `arcs`: allowed lengths in degrees; `longest`: longest piece in cells.
  PieceSet(const std::vector<int>& arcs, int longest);

  const std::vector<int>& Lengths() const { return units_; }
  bool Fits(int length) const;
  // Returns the lengths of the pieces, longest first. If the length cannot be cut exactly, returns the longest pieces
  // and a rest.
  std::vector<int> Cut(int length) const;
  bool CanSplit(int total, int parts) const;  // true if `total` can be cut into this number of pieces

 private:
  std::vector<int> units_;
  std::array<std::optional<std::vector<int>>, Units + 1> cuts_;
  std::array<std::array<bool, Units + 1>, Units + 1> splits_{};  // indexes: number of parts, total length
};

}  // namespace game
