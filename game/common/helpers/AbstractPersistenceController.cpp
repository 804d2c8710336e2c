/*
 * Stores typed values in the engine's Preferences, which take int, float and text here. A bool
 * travels as an int and a 64-bit number as decimal text, so each key must be read with the type
 * that wrote it. No setter calls Save, so a caller that needs the values on the disk must do that
 * itself.
 */
#include "game/common/helpers/AbstractPersistenceController.h"

#include <stdexcept>

#include "base/ParseNumber.h"
#include "engine/platform/Preferences.h"

namespace game {
using engine::Preferences;

// Prefix and key are simply joined, so "A" with "B_C" and "A_B" with "C" both give "Morvik_A_B_C"
// and would share one entry.
std::string AbstractPersistenceController::FullKey(const std::string& key) const {
  return "Morvik_" + KeyPrefix() + "_" + key;
}

// Only 1 counts as true: a stored 2 reads as false, even if `otherwise` is true.
bool AbstractPersistenceController::GetBool(const std::string& key, bool otherwise) const {
  return GetInt(key, otherwise) == 1;
}
int AbstractPersistenceController::GetInt(const std::string& key, int otherwise) const {
  return Preferences::GetInt(FullKey(key), otherwise);
}
std::int64_t AbstractPersistenceController::GetLong(const std::string& key, std::int64_t otherwise) const {
  // For a missing key, the default itself comes back as text and is parsed like a stored value.
  // Unreadable text throws and does not fall back to the default.
  const std::string text = GetString(key, std::to_string(otherwise));
  if (const auto value = base::ParseWhole(text)) return *value;
  throw std::invalid_argument(FullKey(key) + " holds no number but '" + text + "'");
}
float AbstractPersistenceController::GetFloat(const std::string& key, float otherwise) const {
  return Preferences::GetFloat(FullKey(key), otherwise);
}
std::string AbstractPersistenceController::GetString(const std::string& key, const std::string& otherwise) const {
  return Preferences::GetText(FullKey(key), otherwise);
}

void AbstractPersistenceController::SetBool(const std::string& key, bool value) const { SetInt(key, value ? 1 : 0); }
void AbstractPersistenceController::SetInt(const std::string& key, int value) const {
  Preferences::Set(FullKey(key), value);
}
void AbstractPersistenceController::SetLong(const std::string& key, std::int64_t value) const {
  SetString(key, std::to_string(value));
}
void AbstractPersistenceController::SetFloat(const std::string& key, float value) const {
  Preferences::Set(FullKey(key), value);
}
void AbstractPersistenceController::SetString(const std::string& key, const std::string& value) const {
  Preferences::Set(FullKey(key), value);
}

bool AbstractPersistenceController::HasKey(const std::string& key) const { return Preferences::Has(FullKey(key)); }
void AbstractPersistenceController::DeleteKey(const std::string& key) const { Preferences::Delete(FullKey(key)); }
void AbstractPersistenceController::Save() const { Preferences::Save(); }

}  // namespace game
