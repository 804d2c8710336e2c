#pragma once
#include <string>
#include <vector>

#include "base/Record.h"

namespace game {

// Made-up names of players.
struct PseudoPool {
  std::string name;  // of the pool, for the log
  std::vector<std::string> _strings;

  // One that is longer than `minimum` and, unless `maximum` is -1, shorter than `maximum`. Empty, with a warning, when
  // there is none.
  std::string GetRandomString(int minimum, int maximum) const;

  static const base::Record& Fields();
};

// Draws several names at once.
class RandomizePseudo {
 public:
  // All different, when that is asked for and the pool is large enough.
  static std::vector<std::string> GetRandomPseudos(const PseudoPool& pool, int count, bool duplicatesAllowed);
};

}  // namespace game
