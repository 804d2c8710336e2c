/*
 * Keeps the tuning as raw JSON text by class name; a record is parsed only when Item asks for it.
 * Each Load replaces all the text and raises loads_, which tells Item that its cached record is
 * out of date.
 */
#include "sdk/facade/RemoteTuning.h"

#include <map>

#include "base/Log.h"
#include "engine/platform/Files.h"
#include "sdk/core/SettingsAsset.h"
#include "sdk/facade/MorvikSettings.h"

namespace sdk {
namespace {
std::map<std::string, std::string> items;
}  // namespace

void RemoteTuning::Load() {
  // Raised before any return, so that Item drops its old record even if this load finds nothing,
  // and LoadOnce does not try again.
  ++loads_;
  items.clear();
  const std::string file = engine::Files::TuningFile();
  if (file.empty() || !SettingsAsset::LoadOrDefault<MorvikSettings>().enableRemoteConfig) return;
  try {
    const std::string text = engine::Files::Read(file);
    for (auto& [name, json] : base::JsonMembers(text)) {
      // A null member counts as missing, so Item returns the defaults.
      if (json != "null") items[name] = json;
    }
    if (!items.empty()) return;
    const std::string slip = base::JsonSlip(text);
    slip.empty()
        ? base::LogError("{} contains no tuning; the game uses its built-in values", file)
        : base::LogError("the game uses its built-in values, since the tuning has invalid JSON: {}:{}", file, slip);
  } catch (const std::exception& error) {
    base::LogError("the game uses its built-in values, since the tuning cannot be read: {}", error.what());
  }
}

bool RemoteTuning::Has(const std::string& className) { return items.contains(className); }

std::string RemoteTuning::JsonOf(const std::string& className) {
  const auto found = items.find(className);
  return found == items.end() ? "" : found->second;
}

}  // namespace sdk
