#pragma once
#include <string>

#include "base/Record.h"
#include "engine/platform/Preferences.h"

namespace game {

// Reads a record from a JSON text in the preferences.
class SavedRecord {
 public:
  // Returns false if there is no text, or it is no valid JSON. A damaged text is kept under another key.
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
