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

  // Returns a name longer than `minimum` and, unless `maximum` is -1, shorter than `maximum`. Returns "" and logs a
  // warning if there is none.
  std::string GetRandomString(int minimum, int maximum) const;

  static const base::Record& Fields();
};

// Draws names from one or several pools. The functions are static; the component is only for scenes that contain one.
class RandomizePseudo : public Component {
 public:
  static Ref<RandomizePseudo> Instance() { return instance_; }  // the first one

  // Lengths as in PseudoPool. Returns "" if there is no name.
  static std::string GetRandomPseudo(const PseudoPool* pool, int minimum, int maximum);
  static std::string GetRandomPseudo(const std::vector<const PseudoPool*>& pools, int minimum, int maximum);

  // With `different`, all names differ if the pool is large enough. Ignores their length.
  static std::vector<std::string> GetRandomPseudos(const PseudoPool* pool, int count, bool duplicatesAllowed,
                                                   int minimum = 1, int maximum = -1);
  // From all names of these pools with such a length; empty names if there are none.
  static std::vector<std::string> GetRandomPseudos(const std::vector<const PseudoPool*>& pools, int count,
                                                   bool duplicatesAllowed, int minimum, int maximum);

 private:
  void OnCreated() override;

  inline static Ref<RandomizePseudo> instance_;
};

}  // namespace game
