#include "game/common/helpers/PlayerPrefsAccessor.h"

namespace game {
using engine::Preferences;

int PlayerPrefsIntAccessor::Load(const std::string& key, const int& otherwise) const {
  return Preferences::GetInt(key, otherwise);
}
void PlayerPrefsIntAccessor::Save(const std::string& key, const int& value) const { Preferences::Set(key, value); }

bool PlayerPrefsBoolAccessor::Load(const std::string& key, const bool& otherwise) const {
  return Preferences::GetInt(key, otherwise) == 1;
}
void PlayerPrefsBoolAccessor::Save(const std::string& key, const bool& value) const {
  Preferences::Set(key, value ? 1 : 0);
}

}  // namespace game
