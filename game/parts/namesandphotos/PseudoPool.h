#pragma once
#include <string>
#include <vector>

#include "base/Record.h"
#include "game/common/Game.h"

namespace game {

// Invented names of simulated players.
struct PseudoPool {
  std::string name;  // name of the pool, for the log
  std::vector<std::string> _strings;

  // Returns a random name with more than `minimum` and fewer than `maximum` characters; -1 means no maximum. Returns ""
  // and logs a warning if there is none.
  std::string GetRandomString(int minimum, int maximum) const;

  static const base::Record& Fields();
};

// Draws names from one or several pools. Call the static functions: they need no component.
class RandomizePseudo : public Component {
 public:
  static Ref<RandomizePseudo> Instance() { return instance_; }  // the first component

  // Draws `count` names, or none if the pool is null or empty. If duplicates are not allowed, all names differ as long
  // as the pool is large enough. `minimum` and `maximum` have no effect.
  static std::vector<std::string> GetRandomPseudos(const PseudoPool* pool, int count, bool duplicatesAllowed,
                                                   int minimum = 1, int maximum = -1);
  // Draws from the names of all these pools. `minimum` and `maximum` limit their length as in PseudoPool. If no name
  // fits, returns empty names.
  static std::vector<std::string> GetRandomPseudos(const std::vector<const PseudoPool*>& pools, int count,
                                                   bool duplicatesAllowed, int minimum, int maximum);

  // ---- for callers outside this game ----
  // `minimum` and `maximum` mean the same as in PseudoPool. With several pools, first draws one of them, and then a
  // name of this pool. Returns "" if the pool has no such name.
  static std::string GetRandomPseudo(const PseudoPool* pool, int minimum, int maximum);
  static std::string GetRandomPseudo(const std::vector<const PseudoPool*>& pools, int minimum, int maximum);

 private:
  void OnCreated() override;

  inline static Ref<RandomizePseudo> instance_;
};

}  // namespace game
