#include "debugger/AccessProcess.h"

#include <algorithm>
#include <sstream>

#include "engine/platform/Device.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "sdk/analytics/AnalyticsUserIdHelper.h"
#include "sdk/core/PlatformUtils.h"
#include "sdk/core/SettingsAsset.h"
#include "sdk/facade/MorvikSettings.h"
#include "sdk/facade/RemoteTuning.h"

namespace debugger {
using engine::Preferences;

RECORD_FIELDS(DebuggerAccess, testDevices, publishedVersion)

namespace {
constexpr const char *TRUSTED_USER_KEY = "trustedUser", *ACCESS_BUTTON_KEY = "accessButton";

// "1.10.2" is newer than "1.9", and "1.9.0" equals it.
std::vector<int> Numbers(const std::string& version) {
  std::vector<int> numbers;
  std::istringstream parts(version);
  for (std::string part; std::getline(parts, part, '.');) numbers.push_back(std::atoi(part.c_str()));
  while (!numbers.empty() && numbers.back() == 0) numbers.pop_back();
  return numbers;
}
}  // namespace

bool AccessProcess::IsTrusted() { return Preferences::GetInt(TRUSTED_USER_KEY) == 1; }
bool AccessProcess::HasAccess() { return Preferences::GetInt(ACCESS_BUTTON_KEY) == 1; }

void AccessProcess::SetTrustedUser(bool trusted) {
  Preferences::Set(TRUSTED_USER_KEY, trusted ? 1 : 0);
  SetAccess(trusted);
}
void AccessProcess::SetAccess(bool access) {
  Preferences::Set(ACCESS_BUTTON_KEY, access ? 1 : 0);
  Changed.Raise();
}

AccessProcess::Answer AccessProcess::Ask(const Facts& facts) {
  if (facts.installMode != "Store" || !facts.isTuned || facts.isTestDevice) return Answer::Open;
  if (facts.publishedVersion.empty()) return facts.isOnline ? Answer::Unregistered : Answer::Offline;
  return Numbers(facts.version) > Numbers(facts.publishedVersion) ? Answer::Open : Answer::Unregistered;
}

AccessProcess::Facts AccessProcess::Present() {
  const auto access = sdk::RemoteTuning::Item<DebuggerAccess>();
  return {.installMode = sdk::PlatformUtils::InstallMode(),
          .version = sdk::PlatformUtils::Version(),
          .isTuned = !engine::Files::TuningFile().empty() &&
                     sdk::SettingsAsset::LoadOrDefault<sdk::MorvikSettings>().enableRemoteConfig,
          .isTestDevice = std::ranges::count(access.testDevices, sdk::AnalyticsUserIdHelper::GetUserId()) > 0,
          .isOnline = engine::Device::IsOnline(),
          .publishedVersion = access.publishedVersion};
}

}  // namespace debugger
