#pragma once
#include <string>
#include <vector>

#include "base/Record.h"
#include "engine/scene/Template.h"
#include "game/Game.h"
#include "game/levels/BoostData.h"
#include "game/levels/rings/PlatformType.h"

// A level as data: rings of arc segments round the tower, from the top down. Angles are degrees.
namespace game {

enum class SegmentType { Safe = 0, Fail = 1 };
const base::EnumNames& NamesOf(SegmentType);

struct SegmentData {
  float start = 0;
  float arc = 0;
  SegmentType type = SegmentType::Safe;
  std::string style;  // a variant of the piece, as "slim"; scenes/gameplay/Segments.cpp has them all
  static const base::Record& Fields();
};

// An opening of a ring; `to` may exceed 360.
struct Arc {
  float from = 0;
  float to = 0;
  float Width() const { return to - from; }
  float Center() const { return (from + to) / 2; }
};

struct RingData {
  static constexpr float MinGapArc = 0.5f;  // what is not wider is no gap

  float rotation = 0;  // of the whole ring
  float spacing = 15;  // down to the next ring
  std::vector<SegmentData> segments;
  Template prefab;       // when set, the ring is a copy of it and its segments do not count
  std::string sourceId;  // names the ring for analytics
  PlatformType legacyPlatformType = PlatformType::Generated;
  bool fever = false;  // one of some rings in line, through which the ball falls into fever
  bool indestructible = false;

  std::vector<Arc> GetGaps() const;   // once round from the first segment; none without segments
  float GetDrop(float factor) const;  // the spacing, which the factor scales within the usual range
  static const base::Record& Fields();
};

struct LevelData {
  std::vector<RingData> rings;
  std::vector<BoostData> boosts;
  static const base::Record& Fields();
};

// An angle brought to 0 to 360, and a difference of angles to more than -180 and at most 180.
float WrapAngle(float angle);
float AngleBetween(float difference);

}  // namespace game
