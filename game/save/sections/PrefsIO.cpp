#include "game/save/sections/PrefsIO.h"

#include "engine/platform/Preferences.h"
#include "game/common/helpers/PlayerPrefsLong.h"

namespace game {
using engine::Preferences;

template <class T>
static void SetUnlessAbsent(const std::string& key, const T& value, const T& whenAbsent) {
  if (value != whenAbsent || Preferences::Has(key)) Preferences::Set(key, value);
}

void PrefsIO::SetInt(const std::string& key, int value, int whenAbsent) { SetUnlessAbsent(key, value, whenAbsent); }
void PrefsIO::SetString(const std::string& key, const std::string& value) { SetUnlessAbsent(key, value, {}); }
void PrefsIO::SetFloat(const std::string& key, float value) { SetUnlessAbsent(key, value, 0.0f); }
void PrefsIO::SetLong(const std::string& key, std::int64_t value) {
  if (value != 0 || HasLong(key)) PlayerPrefsLong::Set(key, value);
}

bool PrefsIO::HasLong(const std::string& key) {
  return Preferences::Has(key) || Preferences::Has(key + PlayerPrefsLong::Suffix);
}
std::int64_t PrefsIO::GetLong(const std::string& key) { return PlayerPrefsLong::Get(key); }
int PrefsIO::GetInt(const char* key, int whenAbsent) { return Preferences::GetInt(key, whenAbsent); }

bool PrefsIO::Pull(const std::string& key, int& field) {
  return Preferences::Has(key) && Take(Preferences::GetInt(key, field), field);
}
bool PrefsIO::Pull(const std::string& key, bool& field) {
  return Preferences::Has(key) && Take(Preferences::GetInt(key, field) == 1, field);
}
bool PrefsIO::Pull(const std::string& key, std::string& field) {
  return Preferences::Has(key) && Take(Preferences::GetText(key, field), field);
}
bool PrefsIO::Pull(const std::string& key, float& field) {
  return Preferences::Has(key) && Take(Preferences::GetFloat(key, field), field);
}
bool PrefsIO::PullLong(const std::string& key, std::int64_t& field) {
  return HasLong(key) && Take(GetLong(key), field);
}

}  // namespace game
