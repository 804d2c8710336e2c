#pragma once
#include <string>
#include <vector>

namespace game {
struct LevelData;

// Some rings in a row that were cut from a hand-made level. The levels after the end of the path are put together from
// stretches. A line of text describes such a level, from the top down:
//
//   020-16@210 020-16~95 072-0@187
//
// Each word is a stretch. "020-16" is its file in assets/levels/stretches; it was cut from level 20, at ring 16. @
// takes the stretch as it is, ~ mirrors it. The number is its turn in degrees.
struct Stretch {
  std::string name;
  bool isMirrored = false;
  int turn = 0;

  std::string Word() const;
  void AddTo(LevelData& level) const;  // below the last ring; the first call for a name reads its file
  static std::vector<Stretch> Read(const std::string& line);  // logs words that are no stretch, and leaves them out
};

}  // namespace game
