/*
 * Compares the gaps of neighbouring rings, to tell how far the ball's way down turns and how much
 * deadly area lies under an opening. Gaps are stored relative to their ring, so the functions add
 * the ring's rotation before they compare. Ready-made rings count as having no known gaps.
 */
#include "game/levels/making/RingGaps.h"

#include <algorithm>

namespace game {

namespace {
constexpr float AlignTolerance = 1;
constexpr float StraightTurn = 1;

bool HasGaps(const RingData& ring) { return !ring.prefab && !ring.GetGaps().empty(); }
}  // namespace

std::vector<Arc> WorldGaps(const RingData& ring) {
  std::vector<Arc> gaps = ring.GetGaps();
  // The sums are not wrapped and may leave the range of one turn; comparisons have to wrap the
  // differences.
  for (Arc& gap : gaps) gap = {gap.from + ring.rotation, gap.to + ring.rotation};
  return gaps;
}

std::vector<Arc> RingGaps(const RingData* ring) {
  return ring && !ring->prefab ? WorldGaps(*ring) : std::vector<Arc>();
}

float MainGapCenter(const RingData& ring) {
  const std::vector<Arc> gaps = ring.GetGaps();  // not WorldGaps: rounding would make equal gaps slightly different
  // The first of equally wide gaps wins. Without gaps the result is just the rotation, so Aligned
  // and FeverStep check HasGaps first.
  const auto widest =
      std::max_element(gaps.begin(), gaps.end(), [](const Arc& a, const Arc& b) { return a.Width() < b.Width(); });
  return ring.rotation + (widest == gaps.end() ? 0 : widest->Center());
}

float RedBelow(const RingData& upper, const RingData& lower) {
  float open = 0;
  if (lower.prefab) return open;
  for (const Arc& gap : RingGaps(&upper)) {
    for (const SegmentData& piece : lower.segments) {
      if (piece.type != SegmentType::Fail) continue;
      const float from = WrapAngle(piece.start + lower.rotation - gap.from);
      // `from` is the distance from the gap's start to the piece's start. For a gap of 60, a piece
      // of 30 at 40 overlaps by 20 through the first term. At 350 it passes the full circle, and
      // the second term counts the 20 degrees that reach into the gap.
      open += std::clamp(gap.Width() - from, 0.0f, piece.arc) + std::clamp(from + piece.arc - 360, 0.0f, gap.Width());
    }
  }
  return open;
}

bool Aligned(const RingData& upper, const RingData& lower) {
  return HasGaps(upper) && HasGaps(lower) &&
         std::abs(AngleBetween(MainGapCenter(lower) - MainGapCenter(upper))) <= AlignTolerance;
}

int FeverStep(const RingData& upper, const RingData& lower) {
  // Rings without usable gaps also give 0, so this result alone does not prove a straight fall.
  if (!HasGaps(upper) || !HasGaps(lower)) return 0;
  const float turn = AngleBetween(MainGapCenter(lower) - MainGapCenter(upper));
  return std::abs(turn) < 0.5f ? 0 : turn > 0 ? 1 : -1;
}

CentreTurnResult CentreTurn(const std::vector<Arc>& localGaps, float rotation, const std::vector<Arc>& above) {
  // 361 is larger than any turn and marks that no pair was compared. That case returns distance 0
  // and direction 0, just like a gap straight below.
  float nearest = 361;
  for (const Arc& gap : localGaps) {
    for (const Arc& upper : above) {
      // Only this ring's gaps get the rotation; `above` must already be in world angles.
      const float turn = AngleBetween(gap.Center() + rotation - upper.Center());
      if (std::abs(turn) < std::abs(nearest)) nearest = turn;
    }
  }
  if (nearest == 361) return {};
  const float distance = std::abs(nearest);
  // A turn below StraightTurn has no direction but keeps its distance: 0.6 gives {0.6, 0}.
  return {distance, distance < StraightTurn ? 0 : nearest > 0 ? 1 : -1};
}

}  // namespace game
