#include "game/common/helpers/PlayerPrefsLong.h"

#include <algorithm>
#include <limits>

#include "base/ParseNumber.h"
#include "engine/platform/Preferences.h"

namespace game {
using engine::Preferences;

static int Nearest(std::int64_t value) {
  using Int = std::numeric_limits<int>;
  return static_cast<int>(std::clamp<std::int64_t>(value, Int::min(), Int::max()));
}

std::int64_t PlayerPrefsLong::Get(const std::string& key, std::int64_t otherwise) {
  if (const auto value = base::ParseWhole(Preferences::GetText(key + Suffix))) return *value;
  return Preferences::Has(key) ? Preferences::GetInt(key, Nearest(otherwise)) : otherwise;
}

void PlayerPrefsLong::Set(const std::string& key, std::int64_t value) {
  Preferences::Set(key + Suffix, std::to_string(value));
  Preferences::Set(key, Nearest(value));
}

}  // namespace game
