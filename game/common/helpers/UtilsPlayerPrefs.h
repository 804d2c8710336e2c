#pragma once
#include <string>

#include "engine/platform/Preferences.h"

namespace game {

// Preferences for which a missing key is 0 or false.
class UtilsPlayerPrefs {
 public:
  static bool GetBool(const std::string& key) { return GetInteger(key) == 1; }
  static int GetInteger(const std::string& key) { return engine::Preferences::GetInt(key); }

  // ---- for callers outside this game ----
  static void SetInteger(const std::string& key, int value) { engine::Preferences::Set(key, value); }
};

}  // namespace game
