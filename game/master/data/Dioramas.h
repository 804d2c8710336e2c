#pragma once
#include <string>
#include <vector>

#include "base/Maths.h"
#include "base/Record.h"

namespace game {

// A building of an island. Its pictures are 520 x 560, with its foot at 200, 490.
struct DioramaElement {
  std::string name;
  std::vector<std::string> items;       // its pictures from level 1 on, in "sprites/moulded/"
  std::vector<std::string> thumbnails;  // the same from level 0 on, small, in "sprites/thumbs/"
  std::vector<float> heights;           // of these pictures, above the foot
  std::vector<float> foot;              // where it stands on the ground's picture, and its size
  static const base::Record& Fields();
};

// An island of the second mode: what can be built there, and the colours of its tower. The list of all islands has a
// small picture of the whole, "sprites/islands/", named like that of the ground.
struct DioramaInfo {
  std::string dioramaName;
  std::string theme;                     // the level theme that sky, trunk and ball are coloured by
  std::string ground;                    // picture in "sprites/moulded/", 1080 x 660
  std::vector<DioramaElement> segments;  // five, as everywhere; what each level costs is in the economy's table
  std::vector<std::string> backToFront;  // names of the buildings, in drawing order
  std::string diskMaterial;              // of its tower's disks; empty: that of all towers, in the theme's colour
  std::string mainObstacleColor, midObstacleColor, specObstacleColor;  // of what kills: shadow, light, highlight
  std::string mainBrokenColor, midBrokenColor, specBrokenColor;        // of disks that the ball smashes
  static const base::Record& Fields();

  std::string TitleKey() const;  // the text with its name
  std::string Name() const;      // in the player's language
};

// All islands, from "tables/islands.json". The player's one is his PlayerInfo's currentTowerLevel.
class Dioramas {
 public:
  static const Dioramas& Instance();

  std::vector<DioramaInfo> dioramas;
  const DioramaInfo& At(int level) const;  // past the end: the last one

  static const base::Record& Fields();
};

}  // namespace game
