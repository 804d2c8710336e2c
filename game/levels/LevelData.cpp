#include "game/levels/LevelData.h"

#include <algorithm>

namespace game {
ENUM_NAMES(SegmentType, Safe, Fail)
RECORD_FIELDS(SegmentData, start, arc, type, style)
RECORD_FIELDS(RingData, rotation, spacing, segments, prefab, sourceId, legacyPlatformType, fever, indestructible)
RECORD_FIELDS(LevelData, rings, boosts)

float WrapAngle(float angle) { return std::clamp(angle - std::floor(angle / 360) * 360, 0.0f, 360.0f); }

float AngleBetween(float difference) {
  const float wrapped = WrapAngle(difference);
  return wrapped > 180 ? wrapped - 360 : wrapped;
}

std::vector<Arc> RingData::GetGaps() const {
  std::vector<Arc> gaps;
  if (segments.empty()) return gaps;

  std::vector<Arc> solid;
  for (const SegmentData& segment : segments) {
    const float start = WrapAngle(segment.start);
    solid.push_back({start, start + segment.arc});
  }
  std::sort(solid.begin(), solid.end(), [](const Arc& a, const Arc& b) { return a.from < b.from; });

  const float first = solid.front().from;
  float covered = first;  // all angles up to here are covered
  for (const Arc& arc : solid) covered = std::max(covered, arc.to - 360);
  for (const Arc& arc : solid) {
    if (arc.from - covered > MinGapArc) gaps.push_back({covered, arc.from});
    covered = std::max(covered, arc.to);
  }
  if (first + 360 - covered > MinGapArc) gaps.push_back({covered, first + 360});
  return gaps;
}

float RingData::GetDrop(float factor) const { return spacing > 10 && spacing < 30 ? spacing * factor : spacing; }

}  // namespace game
