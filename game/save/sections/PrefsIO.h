#pragma once
#include <algorithm>
#include <cstdint>
#include <limits>
#include <string>
#include <vector>

namespace game {

// Copies values between sections of the save and the preferences that they mirror. The Set functions never create a
// preference only to store its default. The Pull functions take the value of an existing preference, and return true if
// it differed. A preference of another type counts as damaged and changes nothing; only PullLong reads it as 0.
class PrefsIO {
 public:
  static void SetInt(const std::string& key, int value, int whenAbsent = 0);
  static void SetBool(const std::string& key, bool value) { SetInt(key, value); }
  static void SetString(const std::string& key, const std::string& value);
  static void SetFloat(const std::string& key, float value);
  static void SetLong(const std::string& key, std::int64_t value);

  static bool HasLong(const std::string& key);
  static std::int64_t GetLong(const std::string& key);

  static bool Pull(const std::string& key, int& field);
  static bool Pull(const std::string& key, bool& field);  // 1 becomes true, any other number false
  static bool Pull(const std::string& key, std::string& field);
  static bool Pull(const std::string& key, float& field);
  static bool PullLong(const std::string& key, std::int64_t& field);

  // Stores the value. Returns true if it is a new one.
  template <class T>
  static bool Take(const T& value, T& field) {
    if (field == value) return false;
    field = value;
    return true;
  }

  // A number that a section mirrors without special rules. Many sections have a table of these.
  template <class Section>
  struct Mirrored {
    const char* key;
    int Section::* field;
    int least = std::numeric_limits<int>::min(), most = std::numeric_limits<int>::max();
    int whenAbsent = 0;
  };
  template <class Section, std::size_t count>
  static void Import(const Mirrored<Section> (&numbers)[count], Section& section) {
    for (const auto& number : numbers) section.*number.field = GetInt(number.key, number.whenAbsent);
  }
  template <class Section, std::size_t count>
  static bool BringIntoRange(const Mirrored<Section> (&numbers)[count], Section& section) {
    bool changed = false;
    for (const auto& number : numbers) {
      int& value = section.*number.field;
      changed |= Take(std::clamp(value, number.least, number.most), value);
    }
    return changed;
  }
  template <class Section, std::size_t count>
  static bool Pull(const Mirrored<Section> (&numbers)[count], Section& section) {
    bool changed = false;
    for (const auto& number : numbers) changed |= Pull(number.key, section.*number.field);
    return changed;
  }
  template <class Section, std::size_t count>
  static void AddKeys(const Mirrored<Section> (&numbers)[count], std::vector<std::string>& keys) {
    for (const auto& number : numbers) keys.push_back(number.key);
  }
  template <class Section, std::size_t count>
  static void Write(const Mirrored<Section> (&numbers)[count], const Section& section) {
    for (const auto& number : numbers) SetInt(number.key, section.*number.field, number.whenAbsent);
  }

 private:
  static int GetInt(const char* key, int whenAbsent);
};

}  // namespace game
