/*
 * Draws random names from lists, with limits on their length. Fitting applies the limits and Draw
 * chooses between a draw without repetition and independent draws. The overload for several pools
 * first joins them into a temporary pool, so the given pools stay unchanged.
 */
#include "game/parts/namesandphotos/PseudoPool.h"

#include "base/Letters.h"
#include "base/Log.h"
#include "game/common/helpers/Collections.h"
#include "game/common/helpers/KeepFirst.h"

namespace game {
RECORD_FIELDS(PseudoPool, name, _strings)

static int Length(const std::string& text) {  // counts characters, not bytes
  // Counts the bytes that begin a character, so "é" counts once although it has two bytes in
  // UTF-8.
  return static_cast<int>(std::ranges::count_if(text, base::BeginsLetter));
}

static std::vector<std::string> Fitting(const std::vector<std::string>& names, int minimum, int maximum) {
  std::vector<std::string> fitting;
  std::ranges::copy_if(names, std::back_inserter(fitting), [&](const std::string& name) {
    // Both limits are exclusive: 2 and 6 allow lengths from 3 to 5.
    return Length(name) > minimum && (maximum == -1 || Length(name) < maximum);
  });
  return fitting;
}

std::string PseudoPool::GetRandomString(int minimum, int maximum) const {
  if (maximum != -1 && maximum < minimum) {
    base::LogWarning("Error string size asked with min:{} max:{} return empty", minimum, maximum);
    return "";
  }
  const std::vector<std::string> fitting = Fitting(_strings, minimum, maximum);
  if (fitting.empty()) {
    base::LogWarning("No string selection found with min:{} max:{} return empty", minimum, maximum);
  }
  return GetRandomValue(fitting);
}

void RandomizePseudo::OnCreated() {
  if (KeepFirst(instance_, *this)) Object().KeepBetweenScenes();
}

std::string RandomizePseudo::GetRandomPseudo(const PseudoPool* pool, int minimum, int maximum) {
  return pool && !pool->_strings.empty() ? pool->GetRandomString(minimum, maximum) : "";
}
std::string RandomizePseudo::GetRandomPseudo(const std::vector<const PseudoPool*>& pools, int minimum, int maximum) {
  // The pool is drawn before its content is looked at, so a null or empty entry in `pools` can be
  // drawn too and gives "".
  const PseudoPool* const pool = GetRandomValue(pools);
  return pool ? pool->GetRandomString(minimum, maximum) : "";
}

static std::vector<std::string> Draw(const PseudoPool& pool, int count, bool duplicatesAllowed, int minimum,
                                     int maximum) {
  if (count < 1) return {};
  const auto wanted = static_cast<std::size_t>(count);
  // Ten names and three wanted: takes the first three of the randomized list. Entries are not
  // compared, so they differ only if the pool lists each name once. The limits are not applied
  // here; the overload for several pools filters before it calls Draw.
  if (!duplicatesAllowed && pool._strings.size() >= wanted) {
    std::vector<std::string> names = GetRandoms(pool._strings);
    names.resize(wanted);
    return names;
  }
  // With three names and five wanted, repetitions cannot be avoided, so five independent draws
  // follow.
  if (!duplicatesAllowed) base::LogInfo("Not enough element in {} to have no duplicate", pool.name);
  std::vector<std::string> names(wanted);
  for (std::string& name : names) name = pool.GetRandomString(minimum, maximum);
  return names;
}

std::vector<std::string> RandomizePseudo::GetRandomPseudos(const PseudoPool* pool, int count, bool duplicatesAllowed,
                                                           int /*minimum*/, int /*maximum*/) {
  if (!pool || pool->_strings.empty()) return {};
  return Draw(*pool, count, duplicatesAllowed, 1, -1);
}

std::vector<std::string> RandomizePseudo::GetRandomPseudos(const std::vector<const PseudoPool*>& pools, int count,
                                                           bool duplicatesAllowed, int minimum, int maximum) {
  if (maximum != -1 && maximum < minimum) {
    base::LogWarning("Error string size asked with min:{} max:{} set _maxCharacterCount to -1 (infini)", minimum,
                     maximum);
    // Limits of 5 and 3 thus become 5 and no maximum, which allows names from 6 characters on.
    maximum = -1;
  }
  if (minimum == -1) {
    base::LogWarning("Error _minCharacterCount can't be equal to -1 (infiny) set to 1");
    minimum = 1;
  }
  PseudoPool all{.name = "_lists", ._strings = {}};
  for (const PseudoPool* pool : pools) {
    // A name in two pools is added twice, which doubles its chance and lets it appear twice even
    // without duplicates allowed.
    if (pool) std::ranges::copy(pool->_strings, std::back_inserter(all._strings));
  }
  // Checked before the filter: pools without names give an empty list, while names that all fail
  // the limits give `count` empty strings.
  if (all._strings.empty()) return {};
  all._strings = Fitting(all._strings, minimum, maximum);
  return Draw(all, count, duplicatesAllowed, minimum, maximum);
}

}  // namespace game
