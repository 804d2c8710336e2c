#include "game/master/data/SavedRecord.h"

#include "base/Log.h"

namespace game {

void SavedRecord::KeepDamaged(const std::string& key, const std::string& text) {
  base::LogError("{} cannot be read; it stays as {}_DAMAGED", key, key);
  engine::Preferences::Set(key + "_DAMAGED", text);
}

}  // namespace game
