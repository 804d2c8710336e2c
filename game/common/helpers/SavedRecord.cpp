#include "game/common/helpers/SavedRecord.h"

#include "base/Log.h"

namespace game {

void SavedRecord::KeepDamaged(const std::string& key, const std::string& text) {
  const std::string aside = key + "_DAMAGED";
  if (engine::Preferences::GetText(aside) == text) return;
  base::LogError("The stored {} cannot be read and was reset; the damaged text is kept as {}", key, aside);
  engine::Preferences::Set(aside, text);
}

}  // namespace game
