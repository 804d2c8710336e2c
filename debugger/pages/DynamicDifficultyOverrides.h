#pragma once
#include <string>

namespace debugger {

// A tester's changes to two tuning records: `Difficulty`, the dynamic difficulty, and `Data`, which decides whether
// levels are built from their level files. The changes last until the next start of the game.
class DynamicDifficultyOverrides {
 public:
  // A preference in which older test builds stored the changes. It is no longer read, and ResetToRemote deletes it.
  static constexpr auto Key = "VTL_DynamicDifficulty_DebugOverrides";
  static constexpr auto Difficulty = "VTL_DynamicDifficultyConfig";
  static constexpr auto Data = "VTL_DataDrivenLevelsConfig";

  static std::string Get(const std::string& config, const std::string& field);  // empty if there is no such field
  // Returns false if there is no such field or the value is invalid.
  static bool Set(const std::string& config, const std::string& field, const std::string& value);
  static int Count();
  static void ResetToRemote();  // restores all original values
};

}  // namespace debugger
