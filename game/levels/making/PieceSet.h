#pragma once
#include <array>
#include <optional>
#include <vector>

namespace game {

// Cuts parts of a ring into pieces of the allowed lengths. Lengths are in cells of 15 degrees; a ring has 24 cells.
class PieceSet {
 public:
  static constexpr int Units = 24;
  static constexpr int UnitArc = 15;
  static constexpr int MaxSegmentUnits = 6;

  // `arcs`: allowed lengths in degrees; `longest`: longest piece in cells.
  PieceSet(const std::vector<int>& arcs, int longest);

  const std::vector<int>& Lengths() const { return units_; }
  bool Fits(int length) const;  // true if allowed lengths add up to `length`
  // Returns the lengths of the pieces, longest first. If `length` does not fit, returns pieces of MaxSegmentUnits and a
  // rest, even if these are not allowed.
  std::vector<int> Cut(int length) const;
  bool CanSplit(int total, int parts) const;  // true if this many lengths that fit add up to `total`

 private:
  std::vector<int> units_;
  std::array<std::optional<std::vector<int>>, Units + 1> cuts_;
  std::array<std::array<bool, Units + 1>, Units + 1> splits_{};  // indexes: number of parts, total length
};

}  // namespace game
