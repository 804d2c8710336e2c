#pragma once
#include <array>
#include <optional>
#include <vector>

namespace game {

// Cuts stretches of a ring into pieces of the available lengths. Lengths are in cells of 15 degrees, 24 to a ring.
class PieceSet {
 public:
  static constexpr int Units = 24;
  static constexpr int UnitArc = 15;
  static constexpr int MaxSegmentUnits = 6;

  PieceSet(const std::vector<int>& arcs, int longest);  // allowed arcs in degrees, longest piece in cells

  const std::vector<int>& Lengths() const { return units_; }
  bool Fits(int length) const;
  // Longest first; a length that cannot be made exactly gets the longest pieces and a rest.
  std::vector<int> Cut(int length) const;
  bool CanSplit(int total, int parts) const;  // true if `total` can be cut into so many available lengths

 private:
  std::vector<int> units_;
  std::array<std::optional<std::vector<int>>, Units + 1> cuts_;
  std::array<std::array<bool, Units + 1>, Units + 1> splits_{};  // by number of parts, then total
};

}  // namespace game
