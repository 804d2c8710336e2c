// How LevelAssist finds a fair place for one more deadly piece.
#include <algorithm>

#include "game/levels/LevelAssist.h"
#include "game/levels/LevelDataGeneratorSettings.h"
#include "game/levels/LevelDataSettings.h"
#include "game/levels/RingEdits.h"
#include "game/levels/RingGaps.h"

namespace game {

namespace {
// `step` and MinSafe are in degrees. MaxRedShare is a share of the solid pieces, not of the full
// circle.
constexpr float step = 15, MinSafe = 30, MaxRedShare = 0.35f;

// Tries cuts in a fixed order and returns the first one that passes all checks. Each attempt works
// on a copy, so the given ring stays unchanged. The ring and the settings are held by reference
// and must outlive the slicer.
class Slicer {
 public:
  Slicer(const RingData& sliced, const RingData& above, const LevelDataSettings& registry, bool isAtEdge)
      : ring_(sliced), settings_(registry), atEdge_(isAtEdge), gaps_(sliced.GetGaps()), exits_(WorldGaps(above)) {
    const float halfBall = settings_.generator->ballWidth * 0.5f;
    // The exits are widened by half a ball on both sides, because the ball has width: with a ball
    // of 20 degrees, a gap from 90 to 150 counts as 80 to 160.
    for (Arc& exit : exits_) exit = {exit.from - halfBall, exit.to + halfBall};
  }

  LevelAssist::Edit Slice() const {
    // A cut within one piece leaves its neighbours alone, so pairs are tried only when no single
    // piece will do.
    for (std::size_t i = 0; i < ring_.segments.size(); ++i) {
      if (LevelAssist::Edit edit = CutOne(i)) return edit;
    }
    for (std::size_t i = 0; i < ring_.segments.size(); ++i) {
      if (LevelAssist::Edit edit = CutPair(i)) return edit;
    }
    return {};
  }

 private:
  using Arcs = std::vector<float>;
  struct Split {
    Arcs arcs;
    // Index in `arcs` of the piece that becomes deadly; the others stay safe.
    std::size_t red;
  };

  // Gaps and pieces are both in the ring's own angles here, so its rotation does not matter.
  bool IsAfterGap(const SegmentData& piece) const {
    return std::any_of(gaps_.begin(), gaps_.end(), [&](const Arc& gap) { return Touch(piece.start, gap.to); });
  }
  bool IsBeforeGap(const SegmentData& piece) const {
    return std::any_of(gaps_.begin(), gaps_.end(), [&](const Arc& gap) { return Touch(EndOf(piece), gap.from); });
  }
  bool HasMesh(const SegmentData& piece) const { return settings_.HasMesh(piece.type, piece.style, piece.arc); }

  // ---- within one safe piece ----

  LevelAssist::Edit CutOne(std::size_t index) const {
    const SegmentData& piece = ring_.segments[index];
    if (piece.type != SegmentType::Safe) return {};
    // The smaller deadly piece is tried first; CutPair starts with the larger one.
    for (const float size : {30.0f, 45.0f}) {
      for (const float offset : SliceOffsets(piece, size)) {
        Arcs arcs;
        if (offset > 0) arcs.push_back(offset);
        // This is 0 if the deadly piece comes first, otherwise 1. A piece of 90 with offset 30 and
        // size 30 becomes 30, 30, 30 with the middle one deadly.
        const std::size_t red = arcs.size();
        arcs.push_back(size);
        const float rest = piece.arc - offset - size;
        if (rest > 0) arcs.push_back(rest);
        if (LevelAssist::Edit edit = Replace({index}, piece, {arcs, red})) return edit;
      }
    }
    return {};
  }

  Arcs SliceOffsets(const SegmentData& piece, float size) const {
    Arcs offsets;
    // Whatever is left of the piece must be at least MinSafe long: 45 cannot give up 30, as only
    // 15 would remain.
    if (piece.arc - size < MinSafe) return offsets;
    // At an edge the deadly piece lies directly against a gap, and the rest stays in one safe
    // piece.
    if (atEdge_) {
      if (IsAfterGap(piece)) offsets.push_back(0);
      if (IsBeforeGap(piece)) offsets.push_back(piece.arc - size);
      return offsets;
    }
    // Away from the edges both sides keep at least MinSafe. The 0.01 keeps the last offset from
    // being lost to float rounding.
    for (float offset = MinSafe; offset <= piece.arc - size - MinSafe + 0.01f; offset += step) {
      offsets.push_back(offset);
    }
    const auto fromCentre = [&](float offset) { return std::abs(size / 2 + offset - piece.arc / 2); };
    // The most central cut comes first. A piece of 120 with size 30 has the offsets 30, 45 and 60,
    // tried as 45, 30, 60; the stable sort settles the tie.
    SortStable(offsets, [&](float a, float b) { return fromCentre(a) < fromCentre(b); });
    return offsets;
  }

  // ---- across two safe pieces, which are cut anew ----

  LevelAssist::Edit CutPair(std::size_t index) const {
    const SegmentData& first = ring_.segments[index];
    if (first.type != SegmentType::Safe) return {};
    // The second piece is found by its angle, not by its place in the list, so it may stand before
    // the first one there.
    const auto second = std::find_if(ring_.segments.begin(), ring_.segments.end(), [&](const SegmentData& piece) {
      return &piece != &first && piece.type == SegmentType::Safe && piece.style == first.style &&
             Touch(EndOf(first), piece.start);
    });
    if (second == ring_.segments.end()) return {};
    const std::size_t other = static_cast<std::size_t>(second - ring_.segments.begin());
    for (const float size : {45.0f, 30.0f}) {
      for (const Split& split : SpanSplits(first, *second, size)) {
        // Replace needs the indexes in ascending order.
        if (LevelAssist::Edit edit = Replace({std::min(index, other), std::max(index, other)}, first, split)) {
          return edit;
        }
      }
    }
    return {};
  }

  std::vector<Split> SpanSplits(const SegmentData& first, const SegmentData& second, float size) const {
    // What stays safe of the two pieces together: two of 60 with size 45 leave 75.
    const float rest = first.arc + second.arc - size;
    Arcs safe = EvenSplit(rest, first.style);
    if (!atEdge_) return safe.empty() ? std::vector<Split>() : std::vector<Split>{{{safe[0], size, safe[1]}, 1}};
    // At an edge one safe piece is enough, because the deadly one has a safe neighbour on one side
    // only. Elsewhere there must be two, one for each side.
    if (safe.empty() && IsPieceArc(rest) && settings_.HasMesh(SegmentType::Safe, first.style, rest)) safe = {rest};
    std::vector<Split> splits;
    if (safe.empty()) return splits;
    if (IsAfterGap(first)) {
      splits.push_back({safe, 0});
      splits.back().arcs.insert(splits.back().arcs.begin(), size);
    }
    if (IsBeforeGap(second)) {
      // The index is taken before the deadly piece is appended, so it points to that last place,
      // after one or two safe pieces.
      splits.push_back({safe, safe.size()});
      splits.back().arcs.push_back(size);
    }
    return splits;
  }

  // Two arcs that there are meshes for, as equal as can be.
  Arcs EvenSplit(float total, const std::string& style) const {
    const float half = static_cast<float>(RoundToInt(total)) / 2;
    const auto fits = [&](float arc) { return IsPieceArc(arc) && settings_.HasMesh(SegmentType::Safe, style, arc); };
    // Moves away from the middle in half degrees. For 75 it starts at 37.5; if the first fit is at
    // a shift of 7.5, the result is 30 and 45.
    for (float shift = 0; shift <= step; shift += 0.5f) {
      for (const float arc : {half - shift, half + shift}) {
        if (fits(arc) && fits(total - arc)) return {arc, total - arc};
      }
    }
    return {};
  }

  // ---- the new ring, when it is sound and fair ----

  LevelAssist::Edit Replace(const std::vector<std::size_t>& removed, const SegmentData& like,
                            const Split& split) const {
    std::vector<SegmentData> pieces;
    float start = like.start;
    for (std::size_t i = 0; i < split.arcs.size(); ++i) {
      SegmentData piece = {WrapAngle(start), split.arcs[i], like.type, like.style};
      if (i == split.red) {
        piece.type = SegmentType::Fail;
        piece.style = SafeStyle(like);
      }
      // Checked after the type and style are set, so the deadly piece needs a mesh of its own.
      if (!HasMesh(piece)) return {};
      start += piece.arc;
      pieces.push_back(piece);
    }
    RingData copy = ring_;
    std::vector<SegmentData>& all = copy.segments;
    // Erases from the back so that the smaller indexes stay valid. The new pieces then go in at
    // the smallest one, which is why the deadly piece is at `removed.front() + split.red`.
    for (auto index = removed.rbegin(); index != removed.rend(); ++index) {
      all.erase(all.begin() + static_cast<std::ptrdiff_t>(*index));
    }
    all.insert(all.begin() + static_cast<std::ptrdiff_t>(removed.front()), pieces.begin(), pieces.end());
    if (!Fits(copy, removed.front() + split.red)) return {};
    return copy;
  }

  bool Fits(const RingData& copy, std::size_t redIndex) const {
    const SegmentData& red = copy.segments[redIndex];
    float all = 0, deadly = 0;
    for (const SegmentData& piece : copy.segments) {
      all += piece.arc;
      if (piece.type != SegmentType::Fail) continue;
      deadly += piece.arc;
      // Two deadly pieces must not touch, as they would form a longer one. The new piece is not
      // compared with itself.
      if (&piece != &red && (Touch(EndOf(piece), red.start) || Touch(EndOf(red), piece.start))) return false;
    }
    // The exits are in world angles, so the ring's rotation is added before comparing.
    const Arc place = {red.start + copy.rotation, EndOf(red) + copy.rotation};
    const bool isBelowExit =
        std::any_of(exits_.begin(), exits_.end(), [&](const Arc& exit) { return Overlaps(place, exit); });
    // Gaps do not count in `all`: with 300 degrees of solid pieces, 90 deadly ones pass and 120 do
    // not.
    return !isBelowExit && deadly <= MaxRedShare * all;
  }

  const RingData& ring_;
  const LevelDataSettings& settings_;
  bool atEdge_;
  std::vector<Arc> gaps_;
  std::vector<Arc> exits_;  // where the ball may come down from the ring above
};
}  // namespace

LevelAssist::Edit LevelAssist::Slice(const RingData& ring, const RingData& above, const LevelDataSettings& settings,
                                     bool atEdge) {
  // The place where the ball leaves a ready-made ring is not known from its gaps, so Fits could
  // not judge the cut.
  if (above.prefab) return {};
  return Slicer(ring, above, settings, atEdge).Slice();
}

// Finds out by really slicing and dropping the result, so the answer follows the same rules as
// Slice.
bool LevelAssist::CanSlice(const LevelData& level, const LevelDataSettings& settings) {
  const std::vector<bool> inFeverRun = FeverRuns(level.rings);
  // The first ring has none above it, and the last is left out as well. Levels with fewer than
  // three rings therefore give false.
  for (std::size_t i = 1; i + 1 < level.rings.size(); ++i) {
    if (inFeverRun[i] || level.rings[i].prefab) continue;
    for (const bool atEdge : {false, true}) {
      if (Slice(level.rings[i], level.rings[i - 1], settings, atEdge)) return true;
    }
  }
  return false;
}

}  // namespace game
