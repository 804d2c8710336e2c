#include "game/parts/islanddata/SavedRecord.h"

#include "base/Log.h"
#include "game/common/helpers/PlayerPrefsKeys.h"

namespace game {

void SavedRecord::KeepDamaged(const std::string& key, const std::string& text) {
  base::LogError("The stored {} cannot be read and was reset; the damaged text is kept as {}_DAMAGED", key, key);
  engine::Preferences::Set(key + PlayerPrefsKeys::MASTER_DAMAGED_SUFFIX, text);
}

}  // namespace game
