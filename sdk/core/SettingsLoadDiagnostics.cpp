#include "sdk/core/SettingsLoadDiagnostics.h"

#include "base/Errors.h"
#include "sdk/core/LogCategory.h"
#include "sdk/core/SettingsAsset.h"

namespace sdk {

SettingsLoadStatus SettingsLoadDiagnostics::TryDiagnoseRuntime(const std::string& settingsType, std::string& message) {
  const std::string assetName = SettingsAsset::AssetNameOf(base::GivenText(settingsType, "settingsType"));
  const std::string json = SettingsAsset::Read(assetName);
  message.clear();
  if (base::IsJsonObject(json)) return SettingsLoadStatus::Ok;
  if (!json.empty()) {
    const std::string slip = base::JsonSlip(json);  // empty if it is valid JSON, such as a list
    message = assetName + " settings are no JSON object" + (slip.empty() ? "" : " " + slip) + ".";
    return SettingsLoadStatus::LoadFailed;
  }
  message = assetName +
            " settings not found in this build (not in Preloaded Assets or Resources). Rebuild the project; settings "
            "are copied from assets/settings.";
  return SettingsLoadStatus::RuntimeNotInBuild;
}

void SettingsLoadDiagnostics::LogLoadFailure(const std::string& settingsType, SettingsLoadStatus status,
                                             const std::string& message) {
  if (message.empty()) return;
  if (status == SettingsLoadStatus::MissingFile) {
    CoreLog().WarnTag(settingsType, message);
  } else {
    CoreLog().ErrorTag(settingsType, message);
  }
}

}  // namespace sdk
