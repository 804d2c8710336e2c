#pragma once
#include <filesystem>
#include <string>

#include "engine/platform/Files.h"
#include "sdk/analytics/MorvikAnalyticsManager.h"

namespace game {

// What analytics writes while this lives.
class AnalyticsEvents {
 public:
  AnalyticsEvents() {
    std::filesystem::remove_all(Folder());
    sdk::MorvikAnalyticsManager::Init({}, {});
  }
  ~AnalyticsEvents() { sdk::MorvikAnalyticsManager::Close(); }

  std::string SoFar() const {
    std::string all;
    for (const auto& file : std::filesystem::directory_iterator(Folder())) all += engine::Files::Read(file.path());
    return all;
  }
  // The last one of this name; empty when there is none.
  std::string Last(const std::string& name) const {
    const std::string all = SoFar();
    const std::size_t start = all.rfind("\"name\":\"" + name + '"');
    return start == all.npos ? "" : all.substr(start, all.find('\n', start) - start);
  }

 private:
  static std::string Folder() { return engine::Files::PlayerFolder() + "/MorvikAnalyticsSDK"; }
};

}  // namespace game
