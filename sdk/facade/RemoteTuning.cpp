#include "sdk/facade/RemoteTuning.h"

#include <map>

#include "base/Log.h"
#include "engine/platform/Files.h"

namespace sdk {
namespace {
std::string asset = "tuning/live.json";
std::map<std::string, std::string> items;
}  // namespace

void RemoteTuning::SetAsset(const std::string& name) { asset = name; }

void RemoteTuning::Load() {
  items.clear();
  if (asset.empty()) return;
  try {
    for (auto& [name, json] : base::JsonMembers(engine::Files::ReadAsset(asset))) items[name] = json;
    if (items.empty()) base::LogError("{}: no tuning items in it", asset);
  } catch (const std::exception& error) {
    base::LogError("the game plays without tuning: {}", error.what());
  }
}

bool RemoteTuning::Has(const std::string& className) { return items.contains(className); }

std::string RemoteTuning::JsonOf(const std::string& className) {
  const auto found = items.find(className);
  return found == items.end() ? "" : found->second;
}

}  // namespace sdk
