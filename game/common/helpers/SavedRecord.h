#pragma once
#include <string>

#include "base/Record.h"
#include "engine/platform/Preferences.h"

namespace game {

// A record that is stored as JSON text in one preference.
class SavedRecord {
 public:
  // Sets the fields that the stored text contains. Returns false if nothing is stored, or if the text is damaged. A
  // damaged text is also kept under another key, since the next Write replaces it.
  template <class T>
  static bool Read(const std::string& key, T& record) {
    const std::string text = engine::Preferences::GetText(key);
    if (text.empty()) return false;
    if (base::FromJson(text, record)) return true;
    KeepDamaged(key, text);
    return false;
  }
  template <class T>
  static void Write(const std::string& key, const T& record) {
    engine::Preferences::Set(key, base::ToJson(record));
  }

 private:
  static void KeepDamaged(const std::string& key, const std::string& text);
};

}  // namespace game
