#pragma once
#include <filesystem>
#include <set>
#include <string>

#include "engine/platform/Files.h"
#include "sdk/analytics/MorvikAnalyticsManager.h"

namespace game {

// Reads the events that analytics writes while this object exists.
class AnalyticsEvents {
 public:
  AnalyticsEvents() {
    std::filesystem::remove_all(Folder());
    sdk::MorvikAnalyticsManager::Init({}, {});
  }
  ~AnalyticsEvents() { sdk::MorvikAnalyticsManager::Close(); }

  std::string SoFar() const {
    const std::filesystem::directory_iterator files(Folder());
    const std::set<std::filesystem::path> inOrder(begin(files), end(files));  // file names begin with the time
    std::string all;
    for (const auto& file : inOrder) all += engine::Files::Read(file);
    return all;
  }
  // Returns the last event with this name, or an empty text.
  std::string Last(const std::string& name) const {
    const std::string all = SoFar();
    const std::size_t start = all.rfind("\"name\":\"" + name + '"');
    return start == all.npos ? "" : all.substr(start, all.find('\n', start) - start);
  }

 private:
  static std::string Folder() { return engine::Files::PlayerFolder() + "/MorvikAnalyticsSDK"; }
};

}  // namespace game
