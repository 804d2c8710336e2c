// The changes that LevelAssist can make to a ring.
#include "game/levels/difficulty/RingEdits.h"

#include <algorithm>
#include <array>

#include "engine/scene/Template.h"
#include "game/levels/LevelDataSettings.h"
#include "game/levels/difficulty/LevelAssist.h"
#include "game/levels/making/LevelDataGenerator.h"
#include "game/levels/making/LevelDataGeneratorSettings.h"
#include "game/levels/making/RingGaps.h"

namespace game {

namespace {
// Limits in degrees for a gap after ResizeGap. Both ends are allowed.
constexpr float MinGap = 30, MaxGap = 90;

bool IsDangerous(const FeatureRule& rule) {
  return rule.kind == FeatureKind::InOut || rule.kind == FeatureKind::TurningWall || rule.kind == FeatureKind::Moving ||
         rule.kind == FeatureKind::AutoFlip;
}

// Makes the deadly piece safe. If there is no mesh for a safe piece of this length, merges the piece with the safe
// pieces beside it. Updates `red` when other pieces are removed from the list. Returns false if no mesh fits.
bool Disarm(std::vector<SegmentData>& pieces, std::size_t& red, const LevelDataSettings& settings) {
  // The new style is chosen before anything changes, because both the mesh lookup and the search
  // for neighbours depend on it.
  const std::string style = SafeStyle(pieces[red]);
  if (settings.HasMesh(SegmentType::Safe, style, pieces[red].arc)) {
    pieces[red].type = SegmentType::Safe;
    pieces[red].style = style;
    return true;
  }
  // Only safe pieces of the same style qualify, since the merged piece can have just one style.
  // The iterators stay valid until the first erase.
  const auto find = [&](const auto& isBeside) {
    return std::find_if(pieces.begin(), pieces.end(), [&](const SegmentData& piece) {
      return piece.type == SegmentType::Safe && piece.style == style && isBeside(piece);
    });
  };
  const auto before = find([&](const SegmentData& piece) { return Touch(EndOf(piece), pieces[red].start); });
  const auto after = find([&](const SegmentData& piece) { return Touch(piece.start, EndOf(pieces[red])); });
  const auto merge = [&](bool withBefore, bool withAfter) {
    if ((withBefore && before == pieces.end()) || (withAfter && after == pieces.end())) return false;
    const float arc = pieces[red].arc + (withBefore ? before->arc : 0) + (withAfter ? after->arc : 0);
    if (!settings.HasMesh(SegmentType::Safe, style, arc)) return false;
    // The merged piece covers exactly the old pieces, so no gap changes. A safe piece from 0 to 40
    // and a deadly one from 40 to 60 become a safe piece that starts at 0 and is 60 long.
    pieces[red] = {withBefore ? before->start : pieces[red].start, arc, SegmentType::Safe, style};
    std::vector<std::size_t> merged;
    if (withBefore) merged.push_back(static_cast<std::size_t>(before - pieces.begin()));
    if (withAfter) merged.push_back(static_cast<std::size_t>(after - pieces.begin()));
    // Erases from the highest index down, so that the remaining index still points at the right
    // piece. Each erased piece in front of `red` moves `red` down by one.
    std::sort(merged.rbegin(), merged.rend());
    for (const std::size_t piece : merged) {
      pieces.erase(pieces.begin() + static_cast<std::ptrdiff_t>(piece));
      if (piece < red) --red;
    }
    return true;
  };
  // Tries a single neighbour first and both only as a last resort. A merge that fails changes
  // nothing, so the next attempt starts from the same list.
  return merge(true, false) || merge(false, true) || merge(true, true);
}
}  // namespace

// A piece counts if its end meets the start of a gap or its start meets the end of one, within the
// tolerance of Touch. The indexes are ascending and refer to this ring as it is now, so they are
// stale after an edit that removes pieces.
std::vector<int> LevelAssist::EdgePieces(const RingData& ring, SegmentType type) {
  const std::vector<Arc> gaps = ring.GetGaps();
  std::vector<int> pieces;
  for (std::size_t i = 0; i < ring.segments.size(); ++i) {
    const SegmentData& piece = ring.segments[i];
    const bool isAtGap = std::any_of(gaps.begin(), gaps.end(), [&](const Arc& gap) {
      return Touch(EndOf(piece), gap.from) || Touch(piece.start, gap.to);
    });
    if (piece.type == type && isAtGap) pieces.push_back(static_cast<int>(i));
  }
  return pieces;
}

std::vector<bool> LevelAssist::FeverRuns(const std::vector<RingData>& rings) {
  constexpr std::size_t MinFeverRun = 3;
  std::vector<bool> inRun(rings.size());
  std::size_t start = 0;
  // Runs one step past the last ring, so that a run that reaches the end is closed too. With five
  // rings of which 0 to 2 are aligned, and also 3 and 4, the run closed at i = 3 has three rings
  // and is marked. The run closed at i = 5 has two and is not.
  for (std::size_t i = 1; i <= rings.size(); ++i) {
    if (i < rings.size() && Aligned(rings[i - 1], rings[i])) continue;
    if (i - start >= MinFeverRun)
      std::fill(inRun.begin() + static_cast<std::ptrdiff_t>(start), inRun.begin() + static_cast<std::ptrdiff_t>(i),
                true);
    start = i;
  }
  return inRun;
}

// A ring without a prefab, or with a prefab that has no rule, is no danger.
bool LevelAssist::IsDanger(const RingData& ring, const LevelDataGeneratorSettings& making) {
  const FeatureRule* const rule = ring.prefab ? making.RuleFor(ring.prefab) : nullptr;
  return rule && IsDangerous(*rule);
}

// The result owns nothing: it points at the variants in the feature list of the settings, in the
// order of that list.
std::vector<const FeatureVariant*> LevelAssist::DangerVariants(const LevelDataSettings& settings) {
  std::vector<const FeatureVariant*> variants;
  for (const FeatureRule& rule : settings.Generator().features) {
    if (!IsDangerous(rule)) continue;
    for (const FeatureVariant& variant : rule.variants) {
      if (variant.IsUsable()) variants.push_back(&variant);
    }
  }
  return variants;
}

// Gives nothing if `piece` is not a deadly piece beside a gap. Unlike WithoutRed, this never
// merges pieces: the piece keeps its length, and the edit is impossible if no safe mesh has that
// length.
LevelAssist::Edit LevelAssist::EdgeToSafe(const RingData& ring, int piece, const LevelDataSettings& settings) {
  const std::vector<int> pieces = EdgePieces(ring, SegmentType::Fail);
  if (std::find(pieces.begin(), pieces.end(), piece) == pieces.end()) return {};
  RingData copy = ring;
  SegmentData& changed = copy.segments[static_cast<std::size_t>(piece)];
  changed.type = SegmentType::Safe;
  changed.style = SafeStyle(changed);
  if (!settings.HasMesh(changed.type, changed.style, changed.arc)) return {};
  return copy;
}

LevelAssist::Edit LevelAssist::WithoutRed(const RingData& ring, const LevelDataSettings& settings) {
  RingData copy = ring;
  bool any = false;
  for (std::size_t i = 0; i < copy.segments.size(); ++i) {
    // Disarm may lower `i` when it removes pieces, so the loop goes on right after the merged
    // piece. `|=` calls Disarm for each deadly piece, even after a success. Pieces that cannot be
    // disarmed stay deadly, and one success is enough for an edit.
    if (copy.segments[i].type == SegmentType::Fail) any |= Disarm(copy.segments, i, settings);
  }
  if (!any) return {};
  return copy;
}

// A positive `delta` widens a gap and tries the narrowest first; a negative one narrows a gap and
// tries the widest first. The first change that fits is returned, so at most one gap and one piece
// differ from the source.
LevelAssist::Edit LevelAssist::ResizeGap(const RingData& ring, float delta, const LevelDataSettings& settings,
                                         Result& result) {
  std::vector<Arc> gaps = ring.GetGaps();
  SortStable(gaps,
             [&](const Arc& a, const Arc& b) { return delta > 0 ? a.Width() < b.Width() : a.Width() > b.Width(); });
  for (const Arc& gap : gaps) {
    const float width = gap.Width() + delta;
    if (width < MinGap || width > MaxGap) continue;
    for (std::size_t i = 0; i < ring.segments.size(); ++i) {
      const SegmentData& piece = ring.segments[i];
      // The piece loses what the gap gains, so the neighbours on the far sides stay in place. With
      // a delta of 10, a gap of 40 becomes 50 and a piece of 60 becomes 50.
      const float arc = piece.arc - delta;
      const bool isBefore = Touch(EndOf(piece), gap.from), isAfter = Touch(piece.start, gap.to);
      if (piece.type != SegmentType::Safe || !IsPieceArc(arc) || (!isBefore && !isAfter)) continue;
      if (!settings.HasMesh(SegmentType::Safe, piece.style, arc)) {
        // Counts each piece without a mesh, even if a later piece makes the edit possible.
        ++result.gapSkipped;
        continue;
      }
      RingData copy = ring;
      copy.segments[i].arc = arc;
      // A piece behind the gap must also start later, so that its end stays put: from 140 to 200
      // it becomes 150 to 200. A piece in front of the gap keeps its start and just ends earlier.
      if (!isBefore) copy.segments[i].start = WrapAngle(piece.start + delta);
      return copy;
    }
  }
  return {};
}

LevelAssist::Edit LevelAssist::Obstacle(const std::vector<RingData>& rings, int index,
                                        const std::vector<const FeatureVariant*>& variants) {
  const std::size_t i = static_cast<std::size_t>(index);
  const bool isWithin = index > 0 && i + 1 < rings.size();
  // `isWithin` must be tested before the neighbours are read, since they do not exist for the
  // first and the last ring.
  if (variants.empty() || !isWithin || rings[i - 1].prefab || rings[i + 1].prefab) return {};
  RingData copy = rings[i];
  // The index picks the variant, so repeated trials give the same ring: ring 5 of three variants
  // gets variant 2. The pieces are cleared, as the prefab takes their place.
  copy.prefab = variants[i % variants.size()]->prefab;
  copy.segments.clear();
  return copy;
}

// Generates a ring to stand at `index`, as difficult as the average ring of the level that is not
// ready-made. Without such rings, the difficulty is 0.3. `scorer` must hold scores for the rings
// of this level, since both are read by the same index.
RingData LevelAssist::PlainRing(const LevelDataGenerator& generator, const LevelData& level, int index,
                                const Scorer& scorer) {
  float sum = 0;
  int plain = 0;
  for (std::size_t i = 0; i < level.rings.size(); ++i) {
    if (level.rings[i].prefab) continue;
    sum += scorer.RingScore(static_cast<int>(i));
    ++plain;
  }
  LevelRequest request;
  request.ringCount = static_cast<int>(level.rings.size());
  request.difficulty = plain > 0 ? sum / static_cast<float>(plain) : 0.3f;
  // The index is part of the seed, so that rings of one level get different seeds. In a level of
  // 40 rings, ring 4 gets 40 + 7919 * 5 = 39635.
  request.seed = request.ringCount + 7919 * (index + 1);  // gives the same ring each time
  Random random(request.seed);
  RingData ring = generator.RegenerateRing(level, index, request, random);
  const RingData& old = level.rings[static_cast<std::size_t>(index)];
  // The new ring takes the place of the old one, so it keeps the old spacing and origin.
  ring.spacing = old.spacing;
  ring.sourceId = old.sourceId;
  ring.legacyPlatformType = old.legacyPlatformType;
  return ring;
}

}  // namespace game
