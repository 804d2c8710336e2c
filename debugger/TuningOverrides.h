#pragma once
#include <map>
#include <string>

namespace debugger {
class Screen;

// Changes the game's tuning on this device, field by field. The changes last until Reset, or until the tuning is loaded
// again, as at each start. `record` is the name of a record's class.
class TuningOverrides {
 public:
  static void Hook();  // call it once at the start: forgets the changes whenever the tuning is loaded

  static bool Set(const std::string& record, const std::string& field, const std::string& value);  // see ConfigTexts
  static int Count(const std::string& record);  // number of changed fields
  static void Reset(const std::string& record);

  // Add lines to a page that show and change one field or all. `warning` is logged for an invalid value.
  static void AddField(Screen& screen, const std::string& record, const std::string& field, const std::string& label,
                       const char* warning = "[Tuning] '{}' is not a valid value for {}");
  static void AddFields(Screen& screen, const std::string& record);

 private:
  inline static std::map<std::string, std::string> delivered;  // the original values of changed records
};

}  // namespace debugger
