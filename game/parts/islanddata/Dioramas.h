#pragma once
#include <string>
#include <vector>

#include "base/Maths.h"
#include "base/Record.h"

namespace game {

// A building of an island. Its pictures have 520 x 560 pixels. The building's foot is at 200, 490, counted from the
// upper left corner.
struct DioramaElement {
  std::string name;
  std::vector<std::string> items;       // pictures from level 1 on, in "sprites/moulded/"
  std::vector<std::string> thumbnails;  // small pictures from level 0 on, in "sprites/thumbs/"
  std::vector<float> heights;           // of the building in each of `items`, in pixels above the foot
  std::vector<float> foot;  // its x and y in pixels from the upper left corner of `ground`, and the building's scale
  static const base::Record& Fields();
};

// An island of the second mode: its buildings, and the colours of its tower. The list of islands uses a small picture
// in "sprites/islands/" with the same name as `ground`.
struct DioramaInfo {
  std::string dioramaName;
  std::string theme;                     // the land of levels that gives sky, tower and ball their colours
  std::string ground;                    // picture in "sprites/moulded/", 1080 x 660
  std::vector<DioramaElement> segments;  // always five; their costs are in the economy's table
  std::vector<std::string> backToFront;  // names of the buildings in drawing order
  std::string diskMaterial;              // of the tower's disks; empty: the common material in the theme's colour
  std::string mainObstacleColor, midObstacleColor, specObstacleColor;  // of deadly pieces: shadow, light, highlight
  std::string mainBrokenColor, midBrokenColor, specBrokenColor;        // of smashed disks
  static const base::Record& Fields();

  std::string TitleKey() const;  // key of the name in the texts
  std::string Name() const;      // in the player's language
};

// All islands, from "tables/island/islands.json". PlayerInfo::currentTowerLevel is the player's island.
class Dioramas {
 public:
  static const Dioramas& Instance();

  std::vector<DioramaInfo> dioramas;
  const DioramaInfo& At(int level) const;  // the last island if `level` is too large

  static const base::Record& Fields();
};

}  // namespace game
