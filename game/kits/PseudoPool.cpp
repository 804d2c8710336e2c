#include "game/kits/PseudoPool.h"

#include "base/Log.h"
#include "game/kits/collections/Collections.h"

namespace game {
RECORD_FIELDS(PseudoPool, name, _strings)

static int Length(const std::string& text) {  // in characters, not in bytes
  return static_cast<int>(std::ranges::count_if(text, [](char byte) { return (byte & 0xC0) != 0x80; }));
}

std::string PseudoPool::GetRandomString(int minimum, int maximum) const {
  if (maximum != -1 && maximum < minimum) {
    base::LogWarning("Error string size asked with min:{} max:{} return empty", minimum, maximum);
    return "";
  }
  std::vector<std::string> fitting;
  std::ranges::copy_if(_strings, std::back_inserter(fitting), [&](const std::string& text) {
    return Length(text) > minimum && (maximum == -1 || Length(text) < maximum);
  });
  if (fitting.empty()) {
    base::LogWarning("No string selection found with min:{} max:{} return empty", minimum, maximum);
  }
  return GetRandomValue(fitting);
}

std::vector<std::string> RandomizePseudo::GetRandomPseudos(const PseudoPool& pool, int count, bool duplicatesAllowed) {
  if (count < 1 || pool._strings.empty()) return {};
  const auto wanted = static_cast<std::size_t>(count);
  if (!duplicatesAllowed && pool._strings.size() >= wanted) {
    std::vector<std::string> names = GetRandoms(pool._strings);
    names.resize(wanted);
    return names;
  }
  if (!duplicatesAllowed) base::LogWarning("Not enough element in {} to have no duplicate", pool.name);
  std::vector<std::string> names(wanted);
  for (std::string& name : names) name = pool.GetRandomString(1, -1);
  return names;
}

}  // namespace game
