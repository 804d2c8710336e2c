#pragma once
#include <functional>
#include <string>
#include <vector>

#include "game/common/config/LevelConfigs.h"
#include "game/levels/LevelData.h"

namespace base {
class Random;
}

namespace game {
struct LevelDataSettings;

// Puts levels together from stretches, for `./levels towers`. A level has a theme, which comes twice, mostly an answer
// of another kind, and a surprise at its end. The ten levels from 101 to 110, from 111 to 120, and so on, have ten
// different kinds of themes.
class TowerComposer {
 public:
  // `stretches` are the names of all that may be used. `help` makes levels easier for players who lose; no level may
  // get a trap by that.
  TowerComposer(const std::vector<std::string>& stretches, const LevelDataSettings& settings,
                const VTL_DynamicDifficultyConfig& help);

  // Call it for each level of the list, in any order. `ten` is 0 for the first ten levels, 1 for the next, and so on.
  void Add(int ten, const std::string& line);
  // Returns a line for a level of this ten, which is unlike all others. The same `attempt` gives the same line, until a
  // level is added.
  std::string Compose(int ten, int attempt) const;

  // What players remember of a stretch, such as "fire" or "stairs".
  static std::string KindOf(const std::vector<RingData>& rings);

 private:
  struct Known {  // a stretch
    std::string name, kind;
    std::size_t rings = 0;
    bool isSurprise = false;
    std::vector<int> tens = {};  // in which levels use it
  };
  using Parts = std::vector<const Known*>;  // of a level, from the top down
  struct Level {
    int ten = 0;
    Parts parts;
  };
  using Choice = std::function<bool(const Known&)>;

  bool IsThemeOfTen(int ten, const std::string& kind) const;
  const Known* Pick(int ten, base::Random& random, const Choice& fits) const;
  Parts Choose(int ten, base::Random& random) const;
  bool IsNew(int ten, const Parts& parts) const;
  bool IsSound(const LevelData& level) const;

  const LevelDataSettings& settings_;
  VTL_DynamicDifficultyConfig help_;
  std::vector<Known> known_;
  std::vector<Level> levels_;
};

}  // namespace game
