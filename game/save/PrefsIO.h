#pragma once
#include <cstdint>
#include <string>
#include <vector>

namespace game {

// The small rules between sections of the save and the preferences they mirror. Writing never makes a preference only
// to store its default; pulling takes a value over when the preference exists and differs, and says whether it did.
class PrefsIO {
 public:
  static void SetInt(const std::string& key, int value, int whenAbsent = 0);
  static void SetBool(const std::string& key, bool value) { SetInt(key, value); }
  static void SetString(const std::string& key, const std::string& value);
  static void SetFloat(const std::string& key, float value);
  static void SetLong(const std::string& key, std::int64_t value);

  static bool HasLong(const std::string& key);

  static bool Pull(const std::string& key, int& field);
  static bool Pull(const std::string& key, bool& field);  // true when the preference is 1
  static bool Pull(const std::string& key, std::string& field);
  static bool Pull(const std::string& key, float& field);
  static bool PullLong(const std::string& key, std::int64_t& field);

  // Stores the value, and says whether it is a new one.
  template <class T>
  static bool Take(const T& value, T& field) {
    if (field == value) return false;
    field = value;
    return true;
  }

  // Most sections have a row of numbers with nothing special about them.
  template <class Section>
  struct Mirrored {
    const char* key;
    int Section::* field;
  };
  template <class Section, std::size_t count>
  static void Import(const Mirrored<Section> (&numbers)[count], Section& section) {
    for (const auto& [key, field] : numbers) section.*field = GetInt(key);
  }
  template <class Section, std::size_t count>
  static bool Pull(const Mirrored<Section> (&numbers)[count], Section& section) {
    bool changed = false;
    for (const auto& [key, field] : numbers) changed |= Pull(key, section.*field);
    return changed;
  }
  template <class Section, std::size_t count>
  static void AddKeys(const Mirrored<Section> (&numbers)[count], std::vector<std::string>& keys) {
    for (const auto& [key, field] : numbers) keys.push_back(key);
  }
  template <class Section, std::size_t count>
  static void Write(const Mirrored<Section> (&numbers)[count], const Section& section) {
    for (const auto& [key, field] : numbers) SetInt(key, section.*field);
  }

 private:
  static int GetInt(const char* key);
};

}  // namespace game
