// The part of LevelAssist that finds a fair place for another deadly piece.
#include <algorithm>

#include "game/levels/LevelDataSettings.h"
#include "game/levels/difficulty/LevelAssist.h"
#include "game/levels/difficulty/RingEdits.h"
#include "game/levels/making/LevelDataGeneratorSettings.h"
#include "game/levels/making/RingGaps.h"

namespace game {

namespace {
// step and MinSafe are in degrees. MinSafe is the least safe arc that SliceOffsets leaves of a
// piece, and MaxRedShare is measured against the solid arc, not the full circle.
constexpr float step = 15, MinSafe = 30, MaxRedShare = 0.35f;

bool IsAfterGap(const SegmentData& piece, const std::vector<Arc>& gaps) {
  return std::any_of(gaps.begin(), gaps.end(), [&](const Arc& gap) { return Touch(piece.start, gap.to); });
}
bool IsBeforeGap(const SegmentData& piece, const std::vector<Arc>& gaps) {
  return std::any_of(gaps.begin(), gaps.end(), [&](const Arc& gap) { return Touch(EndOf(piece), gap.from); });
}

SegmentData RedLike(const SegmentData& piece, float start, float arc) {
  return {WrapAngle(start), arc, SegmentType::Fail, SafeStyle(piece)};
}
bool HasRedMesh(const SegmentData& piece, float arc, const LevelDataSettings& settings) {
  return settings.HasMesh(SegmentType::Fail, SafeStyle(piece), arc);
}

// Cuts the deadly piece out of a single safe piece.
LevelAssist::Edit CutOne(const RingData& ring, const std::vector<Arc>& gaps, const std::vector<Arc>& exits,
                         const LevelDataSettings& settings, bool atEdge) {
  for (std::size_t i = 0; i < ring.segments.size(); ++i) {
    const SegmentData& piece = ring.segments[i];
    if (piece.type != SegmentType::Safe) continue;
    // An arc of 0 means that no safe piece is left on that side, as with a cut at the edge of a
    // gap, so it needs no mesh.
    const auto hasMesh = [&](float arc) { return arc <= 0 || settings.HasMesh(piece.type, piece.style, arc); };
    for (const float size : {30.0f, 45.0f}) {
      if (!HasRedMesh(piece, size, settings)) continue;
      for (const float offset : LevelAssist::SliceOffsets(piece, size, gaps, atEdge)) {
        if (!hasMesh(offset) || !hasMesh(piece.arc - offset - size)) continue;
        // Cut changes the ring, so each try begins with a fresh copy.
        RingData copy = ring;
        // Fits takes both the ring and the reference that Cut returns into that same ring. The
        // first fit wins, so earlier pieces and the smaller size have priority.
        if (LevelAssist::Fits(copy, LevelAssist::Cut(copy, i, offset, size), exits)) return copy;
      }
    }
  }
  return {};
}

// Cuts two neighbouring safe pieces again, with the deadly piece between the new pieces.
LevelAssist::Edit CutPair(const RingData& ring, const std::vector<Arc>& gaps, const std::vector<Arc>& exits,
                          const LevelDataSettings& settings, bool atEdge) {
  for (const SegmentData& first : ring.segments) {
    if (first.type != SegmentType::Safe) continue;
    // The second piece must begin where the first ends. It may still stand earlier in the list,
    // when the pair lies across the point where angles start again at 0.
    const auto second = std::find_if(ring.segments.begin(), ring.segments.end(), [&](const SegmentData& piece) {
      return &piece != &first && piece.type == SegmentType::Safe && piece.style == first.style &&
             Touch(EndOf(first), piece.start);
    });
    if (second == ring.segments.end()) continue;
    // The braces matter: this form of std::minmax returns values, while the one with two arguments
    // would return references to temporaries that are gone after this line.
    const auto [lower, higher] = std::minmax({&first - ring.segments.data(), second - ring.segments.begin()});
    for (const float size : {45.0f, 30.0f}) {
      if (!HasRedMesh(first, size, settings)) continue;
      // The arcs lie in ring order from the start of `first`, and redIndex tells which of them is
      // the deadly one.
      for (const auto& [arcs, redIndex] : LevelAssist::SpanSplits(first, *second, size, gaps, atEdge, settings)) {
        std::vector<SegmentData> pieces;
        float start = first.start;
        for (const float arc : arcs) {
          pieces.push_back({WrapAngle(start), arc, first.type, first.style});
          start += arc;
        }
        // The loop made all pieces safe, so the deadly one is replaced here, at the start already
        // worked out for it.
        pieces[redIndex] = RedLike(first, pieces[redIndex].start, size);
        RingData copy = ring;
        // The higher index goes first, since erasing the lower one would shift it. The new pieces
        // then go in at `lower`, so with lower 2 and redIndex 1 the deadly piece is at 3.
        copy.segments.erase(copy.segments.begin() + higher);
        copy.segments.erase(copy.segments.begin() + lower);
        copy.segments.insert(copy.segments.begin() + lower, pieces.begin(), pieces.end());
        if (LevelAssist::Fits(copy, copy.segments[static_cast<std::size_t>(lower) + redIndex], exits)) return copy;
      }
    }
  }
  return {};
}
}  // namespace

LevelAssist::Edit LevelAssist::Slice(const RingData& ring, const RingData& above, float halfBall,
                                     const LevelDataSettings& settings, bool atEdge) {
  // No place is looked for under a ready-made ring.
  if (above.prefab) return {};
  const std::vector<Arc> exits = Exits(above, halfBall), gaps = ring.GetGaps();
  // Cutting a single piece comes first; two pieces are cut again only if that finds no place.
  if (Edit edit = CutOne(ring, gaps, exits, settings, atEdge)) return edit;
  return CutPair(ring, gaps, exits, settings, atEdge);
}

std::vector<float> LevelAssist::SliceOffsets(const SegmentData& piece, float size, const std::vector<Arc>& gaps,
                                             bool atEdge) {
  std::vector<float> offsets;
  // At least MinSafe must be left over: for a size of 30 the piece needs 60 degrees or more.
  if (piece.arc - size < MinSafe) return offsets;
  if (atEdge) {
    if (IsAfterGap(piece, gaps)) offsets.push_back(0);
    if (IsBeforeGap(piece, gaps)) offsets.push_back(piece.arc - size);
    return offsets;
  }
  // Both sides keep at least MinSafe, and the 0.01 makes up for rounding. A piece of 120 and a
  // size of 30 give the offsets 30, 45 and 60.
  for (float offset = MinSafe; offset <= piece.arc - size - MinSafe + 0.01f; offset += step) {
    offsets.push_back(offset);
  }
  const auto fromCentre = [&](float offset) { return std::abs(size / 2 + offset - piece.arc / 2); };
  // The most central cut is tried first. In the example above that is 45, then 30 and 60, which
  // are equally far and keep their order.
  SortStable(offsets, [&](float a, float b) { return fromCentre(a) < fromCentre(b); });
  return offsets;
}

std::vector<LevelAssist::Split> LevelAssist::SpanSplits(const SegmentData& first, const SegmentData& second, float size,
                                                        const std::vector<Arc>& gaps, bool atEdge,
                                                        const LevelDataSettings& settings) {
  const float rest = first.arc + second.arc - size;
  std::vector<float> safe = EvenSplit(rest, first.style, settings);
  // Away from the edge the deadly piece lies between two safe ones, so a rest that can't be split
  // gives nothing. Arcs of 60 and 60 with a size of 30 leave 90, and if 45 has a mesh the result
  // is 45, 30, 45.
  if (!atEdge) return safe.empty() ? std::vector<Split>() : std::vector<Split>{{{safe[0], size, safe[1]}, 1}};
  // At the edge the safe rest lies on one side, so it may also stay in one piece.
  if (safe.empty() && IsPieceArc(rest) && settings.HasMesh(SegmentType::Safe, first.style, rest)) safe = {rest};
  std::vector<Split> splits;
  if (safe.empty()) return splits;
  if (IsAfterGap(first, gaps)) {
    splits.push_back({safe, 0});
    splits.back().arcs.insert(splits.back().arcs.begin(), size);
  }
  if (IsBeforeGap(second, gaps)) {
    // The index is the number of safe pieces, because the deadly one is added after them.
    splits.push_back({safe, safe.size()});
    splits.back().arcs.push_back(size);
  }
  return splits;
}

std::vector<float> LevelAssist::EvenSplit(float total, const std::string& style, const LevelDataSettings& settings) {
  const float half = static_cast<float>(RoundToInt(total)) / 2;
  const auto fits = [&](float arc) { return IsPieceArc(arc) && settings.HasMesh(SegmentType::Safe, style, arc); };
  // Moves away from equal halves by half a degree at a time, up to step. For a total of 75, half
  // is 37.5, and if nothing nearer has meshes, a shift of 7.5 finds 30 and 45.
  for (float shift = 0; shift <= step; shift += 0.5f) {
    for (const float arc : {half - shift, half + shift}) {
      // The second arc comes from the total before rounding, so the two still add up to it.
      if (fits(arc) && fits(total - arc)) return {arc, total - arc};
    }
  }
  return {};
}

const SegmentData& LevelAssist::Cut(RingData& ring, std::size_t index, float offset, float size) {
  // Has to be a copy, because the piece is erased from the ring below and its values are needed
  // until then.
  const SegmentData piece = ring.segments[index];
  const float rest = piece.arc - offset - size;
  std::vector<SegmentData> cut;
  if (offset > 0) cut.push_back({piece.start, offset, piece.type, piece.style});
  // Equals index if the cut begins at the start of the piece, otherwise index + 1, after the safe
  // piece in front.
  const std::size_t red = index + cut.size();
  cut.push_back(RedLike(piece, piece.start + offset, size));
  if (rest > 0) cut.push_back({WrapAngle(piece.start + offset + size), rest, piece.type, piece.style});
  const auto after = ring.segments.erase(ring.segments.begin() + static_cast<std::ptrdiff_t>(index));
  ring.segments.insert(after, cut.begin(), cut.end());
  // The reference holds only until the segments of this ring change again.
  return ring.segments[red];
}

bool LevelAssist::Fits(const RingData& copy, const SegmentData& red, const std::vector<Arc>& exits) {
  const auto touchesRed = [&](const SegmentData& piece) {
    // Tells the new piece from the others by its address, so `red` must be an element of
    // copy.segments and not a copy of one.
    return piece.type == SegmentType::Fail && &piece != &red &&
           (Touch(EndOf(piece), red.start) || Touch(EndOf(red), piece.start));
  };
  // The exits are world angles, so the rotation of the ring is added before they are compared.
  const Arc place = {red.start + copy.rotation, EndOf(red) + copy.rotation};
  return std::none_of(copy.segments.begin(), copy.segments.end(), touchesRed) &&
         std::none_of(exits.begin(), exits.end(), [&](const Arc& exit) { return Overlaps(place, exit); }) &&
         RedShare(copy) <= MaxRedShare;
}

std::vector<Arc> LevelAssist::Exits(const RingData& above, float halfBall) {
  std::vector<Arc> exits = WorldGaps(above);
  // Wider by half a ball on each side: a gap from 90 to 120 and a half ball of 10 give 80 to 130.
  for (Arc& exit : exits) exit = {exit.from - halfBall, exit.to + halfBall};
  return exits;
}

float LevelAssist::RedShare(const RingData& ring) {
  float all = 0, red = 0;
  for (const SegmentData& piece : ring.segments) {
    all += piece.arc;
    if (piece.type == SegmentType::Fail) red += piece.arc;
  }
  // A ring without segments has a share of 0, which avoids dividing by zero.
  return all > 0 ? red / all : 0;
}

bool LevelAssist::CanSlice(const LevelData& level, const LevelDataSettings& settings) {
  const std::vector<bool> inFeverRun = FeverRuns(level.rings);
  const float halfBall = settings.Generator().ballWidth * 0.5f;
  // Leaves out the first ring, which has none above it, and the last. Writing i + 1 < size also
  // keeps an empty level out of the loop, where size - 1 would wrap to a huge number.
  for (std::size_t i = 1; i + 1 < level.rings.size(); ++i) {
    if (inFeverRun[i] || level.rings[i].prefab) continue;
    for (const bool atEdge : {false, true}) {
      if (Slice(level.rings[i], level.rings[i - 1], halfBall, settings, atEdge)) return true;
    }
  }
  return false;
}

}  // namespace game
