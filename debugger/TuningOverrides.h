#pragma once
#include <map>
#include <string>

namespace debugger {
class Screen;

// Changes the game's tuning on this device, field by field, until the game ends or the changes are taken back. Records
// go by the names of their classes.
class TuningOverrides {
 public:
  static void Hook();  // once, before the tuning is loaded

  static bool Set(const std::string& record, const std::string& field, const std::string& value);  // see ConfigTexts
  static int Count(const std::string& record);  // of the fields that are not as they were delivered
  static void Reset(const std::string& record);

  // Lines of a page that show and change one field, or all of them. The warning is for what does not fit.
  static void AddField(Screen& screen, const std::string& record, const std::string& field, const std::string& label,
                       const char* warning = "[Tuning] '{}' is not a valid value for {}");
  static void AddFields(Screen& screen, const std::string& record);

 private:
  inline static std::map<std::string, std::string> delivered;  // those that were changed, as they were
};

}  // namespace debugger
