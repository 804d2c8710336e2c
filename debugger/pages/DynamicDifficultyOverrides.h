#pragma once
#include <string>

namespace debugger {

// What a tester changes of the dynamic difficulty and of the levels made from data. It counts until the game ends.
class DynamicDifficultyOverrides {
 public:
  static constexpr auto Key = "VTL_DynamicDifficulty_DebugOverrides";  // where older test builds kept it
  static constexpr auto Difficulty = "VTL_DynamicDifficultyConfig";
  static constexpr auto Data = "VTL_DataDrivenLevelsConfig";

  static std::string Get(const std::string& config, const std::string& field);  // empty when there is no such field
  static bool Set(const std::string& config, const std::string& field, const std::string& value);  // false: no change
  static int Count();
  static void ResetToRemote();  // all as it was delivered
};

}  // namespace debugger
