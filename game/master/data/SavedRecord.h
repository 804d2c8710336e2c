#pragma once
#include <string>

#include "base/Record.h"
#include "engine/platform/Preferences.h"

namespace game {

// A record as one JSON text in the preferences.
class SavedRecord {
 public:
  // False when there is none, or one that is no JSON; that one is kept beside it for whoever wants to mend it.
  template <class T>
  static bool Read(const std::string& key, T& record) {
    const std::string text = engine::Preferences::GetText(key);
    if (text.empty()) return false;
    if (base::FromJson(text, record)) return true;
    KeepDamaged(key, text);
    return false;
  }

 private:
  static void KeepDamaged(const std::string& key, const std::string& text);
};

}  // namespace game
