#include "game/levels/LevelFile.h"

#include <algorithm>
#include <cmath>

#include "base/Log.h"
#include "game/levels/making/LevelDataGeneratorSettings.h"
#include "game/levels/making/PieceSet.h"

namespace game {
RECORD_FIELDS(RingFile, pieces, segments, rotation, spacing, prefab, sourceId, legacyPlatformType, fever,
              indestructible)
RECORD_FIELDS(LevelFile, idea, type, isBonus, theme, platforms, boosts, rings, request, lockedRings)

namespace {
constexpr char gap = '.';

struct Letter {
  char letter;
  SegmentType type;
  const char* style;
};
constexpr Letter letters[] = {
    {'#', SegmentType::Safe, ""}, {'=', SegmentType::Safe, "slim"}, {'%', SegmentType::Safe, "unbreakable"},
    {'x', SegmentType::Fail, ""}, {'i', SegmentType::Fail, "slim"}, {'X', SegmentType::Fail, "boss"},
};

// Returns the lengths of the pieces for a row of equal letters.
std::vector<int> CutRun(SegmentType type, int length) {
  static const LevelDataGeneratorSettings usual;
  static const PieceSet normal(usual.AllowedArcs(PieceKind::Normal), PieceSet::MaxSegmentUnits);
  static const PieceSet spikes(usual.AllowedArcs(PieceKind::Spike), PieceSet::MaxSegmentUnits);
  return (type == SegmentType::Safe ? normal : spikes).Cut(length);
}

void ReadLetters(const std::string& pieces, std::vector<SegmentData>& segments) {
  if (pieces.size() != PieceSet::Units) {
    LogError("[LevelFile] A ring has {} letters instead of {}: \"{}\"", pieces.size(), PieceSet::Units, pieces);
  }
  for (std::size_t from = 0; from < pieces.size();) {
    const std::size_t end = std::min(pieces.find_first_not_of(pieces[from], from), pieces.size());
    const auto letter =
        std::find_if(std::begin(letters), std::end(letters), [&](const Letter& l) { return l.letter == pieces[from]; });
    if (letter == std::end(letters)) {
      if (pieces[from] != gap) LogError("[LevelFile] A ring has an unknown letter: \"{}\"", pieces);
      from = end;
      continue;
    }
    for (const int length : CutRun(letter->type, static_cast<int>(end - from))) {
      segments.push_back({.start = static_cast<float>(from) * PieceSet::UnitArc,
                          .arc = static_cast<float>(length) * PieceSet::UnitArc,
                          .type = letter->type,
                          .style = letter->style});
      from += static_cast<std::size_t>(length);
    }
  }
}

bool IsWhole(float count) { return std::abs(count - std::round(count)) < 0.001f; }
}  // namespace

RingFile RingFile::Draw(const RingData& ring) {
  RingFile file{.pieces = std::string(ring.prefab ? 0 : PieceSet::Units, gap),
                .segments = {},
                .rotation = ring.rotation,
                .spacing = ring.spacing,
                .prefab = ring.prefab,
                .sourceId = ring.sourceId,
                .legacyPlatformType = ring.legacyPlatformType,
                .fever = ring.fever,
                .indestructible = ring.indestructible};
  if (ring.prefab) return file;
  for (const SegmentData& segment : ring.segments) {
    const auto drawn = std::find_if(std::begin(letters), std::end(letters), [&](const Letter& letter) {
      return letter.type == segment.type && letter.style == segment.style;
    });
    const float from = WrapAngle(segment.start) / PieceSet::UnitArc, length = segment.arc / PieceSet::UnitArc;
    if (drawn == std::end(letters) || !IsWhole(from) || !IsWhole(length)) {
      file.segments.push_back(segment);
      continue;
    }
    const int first = RoundToInt(from), count = RoundToInt(length);
    for (int i = first; i < first + count; ++i) {
      file.pieces[static_cast<std::size_t>(i % PieceSet::Units)] = drawn->letter;
    }
  }
  return file;
}

RingData RingFile::Read() const {
  RingData ring;
  ring.rotation = rotation;
  ring.spacing = spacing;
  ring.prefab = prefab;
  ring.sourceId = sourceId;
  ring.legacyPlatformType = legacyPlatformType;
  ring.fever = fever;
  ring.indestructible = indestructible;
  if (prefab) return ring;
  ring.segments = segments;
  if (!pieces.empty() || segments.empty()) ReadLetters(pieces, ring.segments);
  for (const SegmentData& segment : ring.segments) ring.indestructible |= segment.style == "unbreakable";
  return ring;
}

LevelScriptableObject LevelFile::Level(const std::string& name) const {
  LevelScriptableObject level;
  level.name = name;
  level.isBonus = isBonus;
  level.customColorTheme = theme;
  level.LevelType = type;
  for (const PlatformData& platform : platforms) level.AddPlatform(platform);
  for (const BoostData& boost : boosts) level.AddBoost(boost);
  return level;
}

LevelDataAsset LevelFile::Data(const LevelScriptableObject& source) const {
  LevelDataAsset data{.source = &source, .request = request, .level = {}, .lockedRings = lockedRings};
  for (const RingFile& file : rings) {
    RingData& ring = data.level.rings.emplace_back(file.Read());
    if (ring.sourceId.empty()) ring.sourceId = Format("{}_{}", source.name, data.level.rings.size() - 1);
  }
  data.level.boosts = boosts;
  return data;
}

}  // namespace game
