/*
 * Works out once, in the constructor, how each length up to a full ring can be cut into allowed
 * pieces and into how many fitting parts it can be split. The queries then only read these two
 * tables; Cut alone has a fallback for lengths that do not fit.
 */
#include "game/levels/making/PieceSet.h"

#include <algorithm>
#include <functional>

#include "base/Maths.h"

namespace game {

PieceSet::PieceSet(const std::vector<int>& arcs, int longest) {
  for (const int arc : arcs) {
    const int length = base::RoundToInt(static_cast<double>(arc) / UnitArc);
    if (length >= 1 && length <= longest) units_.push_back(length);
  }
  std::sort(units_.begin(), units_.end());
  units_.erase(std::unique(units_.begin(), units_.end()), units_.end());

  // Prefers the fewest pieces. Among equal numbers, prefers the cut whose smallest piece is largest.
  cuts_[0].emplace();
  // Goes upwards because each length extends the finished cut of a shorter one. An empty entry
  // means that the length cannot be made.
  for (int length = 1; length <= Units; ++length) {
    std::optional<std::vector<int>>& best = cuts_[static_cast<std::size_t>(length)];
    for (const int piece : units_) {
      if (piece > length || !cuts_[static_cast<std::size_t>(length - piece)]) continue;
      std::vector<int> cut = *cuts_[static_cast<std::size_t>(length - piece)];
      cut.push_back(piece);
      // Longest first, so back() is the smallest piece in the comparison. With pieces 2, 3 and 4,
      // length 6 becomes 3 + 3 rather than 4 + 2.
      std::sort(cut.begin(), cut.end(), std::greater());
      const bool better =
          !best || cut.size() < best->size() || (cut.size() == best->size() && cut.back() > best->back());
      if (better) best = std::move(cut);
    }
  }

  // Zero parts make only total 0. Parts are at least one cell long, and each may itself consist of
  // several pieces. With pieces 2 and 3, total 5 splits into two parts, but total 3 does not, as
  // no piece fits 1.
  splits_[0][0] = true;
  for (std::size_t parts = 1; parts <= Units; ++parts) {
    for (std::size_t total = 1; total <= Units; ++total) {
      for (std::size_t part = 1; part <= total; ++part) {
        if (cuts_[part] && splits_[parts - 1][total - part]) splits_[parts][total] = true;
      }
    }
  }
}

bool PieceSet::Fits(int length) const {
  return length >= 0 && length <= Units && cuts_[static_cast<std::size_t>(length)].has_value();
}

std::vector<int> PieceSet::Cut(int length) const {
  if (Fits(length)) return *cuts_[static_cast<std::size_t>(length)];
  // For example, 8 cells become 6 and 2.
  std::vector<int> pieces(static_cast<std::size_t>(length / MaxSegmentUnits), MaxSegmentUnits);
  if (length % MaxSegmentUnits != 0) pieces.push_back(length % MaxSegmentUnits);
  return pieces;
}

bool PieceSet::CanSplit(int total, int parts) const {
  return total >= 0 && parts >= 0 && total <= Units && parts <= Units &&
         splits_[static_cast<std::size_t>(parts)][static_cast<std::size_t>(total)];
}

}  // namespace game
