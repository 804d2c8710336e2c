#pragma once
#include <string>
#include <vector>

#include "base/Record.h"
#include "game/Game.h"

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

// Draws names out of one pool or several. Nothing needs the component itself: it is for scenes that bring one.
class RandomizePseudo : public Component {
 public:
  inline static Ref<RandomizePseudo> instance;  // the first one

  // Of a length as in PseudoPool. Empty when there is no name.
  static std::string GetRandomPseudo(const PseudoPool* pool, int minimum, int maximum);
  static std::string GetRandomPseudo(const std::vector<const PseudoPool*>& pools, int minimum, int maximum);

  // All different, when that is asked for and the pool is large enough. Their length does not count here.
  static std::vector<std::string> GetRandomPseudos(const PseudoPool* pool, int count, bool duplicatesAllowed,
                                                   int minimum = 1, int maximum = -1);
  // Out of all names of these pools that have such a length; empty names when none has.
  static std::vector<std::string> GetRandomPseudos(const std::vector<const PseudoPool*>& pools, int count,
                                                   bool duplicatesAllowed, int minimum, int maximum);

 protected:
  void OnCreated() override;
};

}  // namespace game
