#pragma once
#include <array>
#include <optional>
#include <vector>

namespace game {

// Cuts runs of a ring into pieces of the lengths that there are. Lengths are cells of 15 degrees, 24 to a ring.
class PieceSet {
 public:
  static constexpr int Units = 24;
  static constexpr int UnitArc = 15;
  static constexpr int MaxSegmentUnits = 6;

  PieceSet(const std::vector<int>& arcs, int longest);  // allowed arcs in degrees, longest piece in cells

  const std::vector<int>& Lengths() const { return units_; }
  bool Fits(int length) const;
  std::vector<int> Cut(int length) const;     // longest first; what does not fit gets the longest pieces and a rest
  bool CanSplit(int total, int parts) const;  // into so many lengths that all fit

 private:
  std::vector<int> units_;
  std::array<std::optional<std::vector<int>>, Units + 1> cuts_;
  std::array<std::array<bool, Units + 1>, Units + 1> splits_{};  // by parts, then total
};

}  // namespace game
