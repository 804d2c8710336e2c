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

  void Add(const std::string& line);  // call it for each level of the list. The order within ten levels does not matter
  // Returns a line for the next level, which is unlike all others. The same `attempt` always gives the same line.
  std::string Compose(int attempt) const;

  // What players remember of a stretch, such as "fire" or "stairs".
  static std::string KindOf(const std::vector<RingData>& rings);

 private:
  struct Known {  // a stretch
    std::string name, kind;
    std::size_t rings = 0;
    bool isSurprise = false;
    int lastUse = -100;  // the number of a ten
  };
  using Parts = std::vector<const Known*>;  // of a level, from the top down
  using Choice = std::function<bool(const Known&)>;

  int Ten() const { return static_cast<int>(levels_.size()) / 10; }  // the number of the ten that is being made
  bool IsThemeOfTen(const std::string& kind) const;
  const Known* Pick(base::Random& random, const Choice& fits) const;
  Parts Choose(base::Random& random) const;
  bool IsNew(const Parts& parts) const;
  bool IsSound(const LevelData& level) const;

  const LevelDataSettings& settings_;
  VTL_DynamicDifficultyConfig help_;
  std::vector<Known> known_;
  std::vector<Parts> levels_;  // the list
};

}  // namespace game
