#include "sdk/core/SettingsAsset.h"

#include "engine/platform/Files.h"
#include "sdk/core/LogCategory.h"
#include "sdk/core/SettingsLoadDiagnostics.h"

namespace sdk {

std::string SettingsAsset::AssetNameOf(std::string className) {
  if (className.ends_with("Asset")) className.resize(className.size() - 5);
  return className;
}

std::string SettingsAsset::Read(const std::string& assetName) try {
  return engine::Files::ReadAsset("settings/" + assetName + ".json");
} catch (const std::exception&) {
  return "";  // SettingsLoadDiagnostics reports it
}

void SettingsAsset::LogLoading(const std::string& assetName) { CoreLog().Info("Loading settings from {}", assetName); }

void SettingsAsset::Diagnose(const std::string& className) {
  std::string message;
  const SettingsLoadStatus status = SettingsLoadDiagnostics::TryDiagnoseRuntime(className, message);
  SettingsLoadDiagnostics::LogLoadFailure(className, status, message);
}

}  // namespace sdk
