#pragma once
#include <map>
#include <string>
#include <vector>

namespace game {

// Returns the texts of the game in the language of the device. They are in assets/texts/Localization.csv.
class LocalizationManager {
 public:
  // Makes words between "<<" and ">>" white. Returns "String not found!" if the table has no such key.
  static std::string GetString(const std::string& key);
  static std::string GetStringOr(const std::string& key, const std::string& otherwise);
  // Replaces XXX and YYY by these values. Some texts write them as {0} and {1}.
  static std::string GetString(const std::string& key, const std::string& xxx);
  static std::string GetString(const std::string& key, const std::string& xxx, const std::string& yyy);
  static std::string Fill(std::string text, const std::string& xxx);
  static std::string Capitals(std::string text);  // changes Latin and Cyrillic letters, but not tags

  // Returns the languages that the first line of the table names, such as "en" and "de". `table` is the content of the
  // file. To add a language, add a column.
  static std::vector<std::string> Languages(const std::string& table);

  using Table = std::map<std::string, std::string>;
  static Table Read(const std::string& table, int language);  // stops at a line that cannot be read, and logs an error

  // ---- for callers outside this game ----
  static int GetCurrentLanguage();  // the column of the table; 0 is English
};

}  // namespace game
