#pragma once
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "game/common/config/LevelConfigs.h"
#include "game/levels/LevelData.h"

namespace base {
class Random;
}

namespace game {
struct LevelDataSettings;

// Puts levels together from stretches, for `./levels towers`. A level has a theme, which comes twice, an answer of
// another kind, and a surprise near its end. Each ten levels have the same shape, see `places` in TowerComposer.cpp.
class TowerComposer {
 public:
  // Returns a level that consists of one stretch. Empty if the stretch is only fair in the level from which it was cut.
  static std::string Alone(const std::string& stretch);
  // `lossRates` has the stretches that may be used, and how often players lose a level that Alone returns. `help` makes
  // levels easier for players who lose; no level may get a trap by that.
  TowerComposer(const std::map<std::string, float>& lossRates, const LevelDataSettings& settings,
                const VTL_DynamicDifficultyConfig& help);

  void Add(const std::string& line);  // call it for each level of the list, in their order
  // Returns a line for the next level: one that is unlike all others, and should be as hard as its place asks.
  // The same `attempt` always gives the same line.
  std::string Compose(int attempt) const;

  static float WantedLossRate(int number);  // how often players should lose the level with this number
  // What players remember of a stretch, such as "fire" or "stairs".
  static std::string KindOf(const std::vector<RingData>& rings);

 private:
  struct Known {  // a stretch
    std::string name, kind;
    std::size_t rings = 0;
    float lossRate = 0;
    bool isSurprise = false;
    int lastUse = -1000;  // the number of a level
  };
  using Parts = std::vector<const Known*>;  // of a level, from the top down
  using Choice = std::function<bool(const Known&)>;

  const Known* Pick(base::Random& random, const Choice& fits) const;
  Parts Choose(base::Random& random, bool anyTheme) const;
  bool IsNew(const Parts& parts) const;
  bool IsHelpFair(const LevelData& level) const;

  const LevelDataSettings& settings_;
  VTL_DynamicDifficultyConfig help_;
  std::vector<Known> known_;
  std::vector<Parts> levels_;  // the list
};

}  // namespace game
