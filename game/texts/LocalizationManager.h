#pragma once
#include <map>
#include <string>
#include <vector>

namespace game {

// The texts of the game in the language of the device, from assets/texts/Localization.csv.
class LocalizationManager {
 public:
  // "<<" and ">>" around a word make it white. "String not found!" when there is no such key.
  static std::string GetString(const std::string& key);
  static std::string GetStringOr(const std::string& key, const std::string& otherwise);
  // Puts values in place of XXX and YYY, which some texts write as {0} and {1}.
  static std::string GetString(const std::string& key, const std::string& xxx);
  static std::string GetString(const std::string& key, const std::string& xxx, const std::string& yyy);
  static std::string Fill(std::string text, const std::string& xxx);
  static std::string Capitals(std::string text);  // of Latin and Cyrillic letters, but not in tags

  // Those that the first line of the table names: "en", "de". A new one is a column, and nothing else.
  static std::vector<std::string> Languages(const std::string& table);

  using Table = std::map<std::string, std::string>;
  static Table Read(const std::string& table, int language);  // a line that cannot be read ends it, with an error

  // ---- for callers outside this game ----
  static int GetCurrentLanguage();  // 0 is English; the column of the table
};

}  // namespace game
