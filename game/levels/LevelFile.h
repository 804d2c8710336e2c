#pragma once
#include <string>
#include <vector>

#include "base/Record.h"
#include "game/levels/LevelDataAsset.h"
#include "game/levels/LevelScriptableObject.h"

namespace game {

// A ring as authors draw it: a letter for each 15 degrees.
//   .  gap      #  safe        x  deadly
//               =  slim        i  slim and deadly
//               %  unbreakable X  deadly, of a boss
// A new kind of piece has a letter in the .cpp, and its shape in scenes/gameplay/Segments.cpp.
struct RingFile {
  std::string pieces;
  std::vector<SegmentData> segments;  // beside the letters: what stands at other angles or has a style without a letter
  float rotation = 0;
  float spacing = 15;
  Template prefab;       // a ready-made ring in place of pieces
  std::string sourceId;  // names the ring for analytics; else its level and place do
  PlatformType legacyPlatformType = PlatformType::Generated;
  bool fever = false;
  bool indestructible = false;  // unbreakable pieces say so, too
  static const base::Record& Fields();

  static RingFile Draw(const RingData& ring);
  RingData Read() const;
};

// A file of assets/levels: what an author made of one level. Rings are level data, platforms are of the older kind.
struct LevelFile {
  std::string idea;  // what is special about it, in a few words
  LevelType type = LevelType::NORMAL;
  bool isBonus = false;
  const ColorTheme* theme = nullptr;
  std::vector<PlatformData> platforms;
  std::vector<BoostData> boosts;
  std::vector<RingFile> rings;
  LevelRequest request;          // what the rings were made from, when a generator has made them
  std::vector<int> lockedRings;  // that stay when they are made again
  static const base::Record& Fields();

  LevelScriptableObject Level(const std::string& name) const;
  LevelDataAsset Data(const LevelScriptableObject& source) const;
};

}  // namespace game
