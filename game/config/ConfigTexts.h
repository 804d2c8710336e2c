#pragma once
#include <string>
#include <vector>

namespace game {

// The live configuration for who has only texts, as debug screens do: records by the names of their classes, members by
// their names or paths, such as "Prices.2.Cost". What there is not gives an empty text, or false.
class ConfigTexts {
 public:
  static std::vector<std::string> Classes();
  static std::vector<std::string> Members(const std::string& className);

  static std::string Read(const std::string& className, const std::string& member);
  static bool IsFlag(const std::string& className, const std::string& member);  // on or off; not a text that says so
  // The text becomes what the member is: fractions may have a comma, lists are JSON. False when that is impossible.
  static bool Write(const std::string& className, const std::string& member, const std::string& value);

  static std::string Save(const std::string& className);  // the whole record, to be brought back by the next one
  static void Restore(const std::string& className, const std::string& saved);
};

}  // namespace game
