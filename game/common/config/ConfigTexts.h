#pragma once
#include <string>
#include <vector>

namespace game {

// Reads and writes the current configuration as texts, for debug screens. Records have the names of their classes.
// Members have their names or paths, such as "Prices.2.Cost". For unknown names, the functions return an empty text or
// false.
class ConfigTexts {
 public:
  static std::vector<std::string> Classes();
  static std::vector<std::string> Members(const std::string& className);

  static std::string Read(const std::string& className, const std::string& member);
  // True if the member is a bool. Read cannot tell: it also returns "true" for a string with this content.
  static bool IsFlag(const std::string& className, const std::string& member);
  // Converts `value` to the type of the member: fractions may have a comma, lists are JSON. Returns false if that is
  // impossible.
  static bool Write(const std::string& className, const std::string& member, const std::string& value);

  static std::string Save(const std::string& className);  // returns the whole record; Restore sets it again
  static void Restore(const std::string& className, const std::string& saved);
};

}  // namespace game
