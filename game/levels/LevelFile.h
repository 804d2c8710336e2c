#pragma once
#include <string>
#include <vector>

#include "base/Record.h"
#include "game/levels/LevelDataAsset.h"
#include "game/levels/LevelScriptableObject.h"

namespace game {

// A ring in a level file, drawn with one letter for each 15 degrees.
//   .  gap      #  safe        x  deadly
//               =  slim        i  slim and deadly
//               %  unbreakable X  deadly, with the look of boss levels
// Slim pieces are only half as wide from the inner to the outer edge.
// To add a kind of piece, add its letter in LevelFile.cpp, and its shape in scenes/run/Segments.cpp.
struct RingFile {
  std::string pieces;
  // Pieces in addition to the letters: at other angles, or of a style without a letter.
  std::vector<SegmentData> segments;
  float rotation = 0;
  float spacing = 15;    // distance to the next ring below
  Template prefab;       // a ready-made ring instead of pieces
  std::string sourceId;  // names the ring for analytics; if empty, the name of the level and the number of the ring
  PlatformType legacyPlatformType = PlatformType::Generated;
  bool fever = false;
  bool indestructible = false;  // Read also sets it for rings with unbreakable pieces
  static const base::Record& Fields();

  static RingFile Draw(const RingData& ring);
  RingData Read() const;
};

// One authored level: a file of assets/levels. `rings` become the rings of its LevelData; `platforms` are classic
// rings, see PlatformData.
struct LevelFile {
  std::string idea;  // describes in a few words what is special about the level
  LevelType type = LevelType::NORMAL;
  bool isBonus = false;
  const ColorTheme* theme = nullptr;
  std::vector<PlatformData> platforms;
  std::vector<BoostData> boosts;
  std::vector<RingFile> rings;
  LevelRequest request;          // the request that the rings were generated from, if any
  std::vector<int> lockedRings;  // rings that stay when the others are generated again
  static const base::Record& Fields();

  LevelScriptableObject Level(const std::string& name) const;
  LevelDataAsset Data(const LevelScriptableObject& source) const;
};

}  // namespace game
