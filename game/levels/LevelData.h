#pragma once
#include <string>
#include <vector>

#include "base/Record.h"
#include "engine/scene/Template.h"
#include "game/common/Game.h"
#include "game/levels/BoostData.h"
#include "game/levels/rings/PlatformType.h"

// A level as data: rings of arc segments around the tower, from the top down. Angles are in degrees.
namespace game {

enum class SegmentType { Safe = 0, Fail = 1 };
const base::EnumNames& NamesOf(SegmentType);

struct SegmentData {
  float start = 0;
  float arc = 0;
  SegmentType type = SegmentType::Safe;
  std::string style;  // a variant of the piece, such as "slim"; scenes/run/Segments.cpp lists all variants
  static const base::Record& Fields();
};

// An opening of a ring. Its angles may exceed 360.
struct Arc {
  float from = 0;
  float to = 0;
  float Width() const { return to - from; }
  float Center() const { return (from + to) / 2; }
};

struct RingData {
  static constexpr float MinGapArc = 0.5f;  // narrower openings do not count as gaps

  float rotation = 0;  // rotation of the whole ring
  float spacing = 15;  // distance to the next ring below
  std::vector<SegmentData> segments;
  Template prefab;       // if set, this is a ready-made ring: a copy of the template, and the segments are ignored
  std::string sourceId;  // names the ring for analytics
  PlatformType legacyPlatformType = PlatformType::Generated;
  bool fever = false;  // part of a row of aligned rings; a ball that falls through all of them gets into fever
  bool indestructible = false;

  std::vector<Arc> GetGaps() const;   // ordered by `from`; empty if there are no segments
  float GetDrop(float factor) const;  // `spacing`, times `factor` if `spacing` is between 10 and 30
  static const base::Record& Fields();
};

struct LevelData {
  std::vector<RingData> rings;
  std::vector<BoostData> boosts;
  static const base::Record& Fields();
};

// WrapAngle returns an angle from 0 to 360. AngleBetween returns a difference above -180 and at most 180.
float WrapAngle(float angle);
float AngleBetween(float difference);

}  // namespace game
