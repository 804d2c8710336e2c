#include "sdk/facade/RemoteTuning.h"

#include <map>

#include "base/Log.h"
#include "engine/platform/Files.h"

namespace sdk {
namespace {
std::map<std::string, std::string> items;
}  // namespace

void RemoteTuning::Load() {
  items.clear();
  const std::string file = engine::Files::TuningFile();
  if (file.empty()) return;
  try {
    for (auto& [name, json] : base::JsonMembers(engine::Files::Read(file))) items[name] = json;
    if (items.empty()) base::LogError("{}: no tuning items in it", file);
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
