#include "game/save/SaveVisits.h"

#include <algorithm>
#include <filesystem>

#include "base/Log.h"
#include "base/ParseNumber.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"

namespace game {
using engine::Files;
using engine::Preferences;

static constexpr const char* countKey = "SaveVisits";

static std::string PathIn(const std::string& folder) { return folder + "/visits"; }

// Returns 0 if the file is missing or damaged: the preferences then count as usual.
static int CountOfFiles(const std::string& folder) {
  std::error_code none;
  if (!std::filesystem::exists(PathIn(folder), none)) return 0;
  try {
    return static_cast<int>(base::ParseWhole(Files::Read(PathIn(folder))).value_or(0));
  } catch (...) {
    base::LogException("[SaveVisits]");
    return 0;
  }
}

bool SaveVisits::ArePreferencesOlder(const std::string& folder) {
  return Preferences::Has(countKey) && CountOfFiles(folder) > Preferences::GetInt(countKey);
}

void SaveVisits::Count(const std::string& folder) {
  const int count = std::max(Preferences::GetInt(countKey), CountOfFiles(folder)) + 1;
  Preferences::Set(countKey, count);
  if (!Preferences::Save()) return;
  try {
    std::filesystem::create_directories(folder);
    Files::Write(PathIn(folder), std::to_string(count));
  } catch (...) {
    base::LogException("[SaveVisits]");
  }
}

void SaveVisits::DeleteFile(const std::string& folder) {
  std::error_code error;
  std::filesystem::remove(PathIn(folder), error);
  if (error) base::LogWarning("[SaveVisits] Could not delete {}: {}", PathIn(folder), error.message());
}

}  // namespace game
