#include "sdk/analytics/KelEventBasicParameters.h"

#include "base/Letters.h"
#include "engine/platform/Device.h"
#include "sdk/analytics/AnalyticsStorageHelper.h"
#include "sdk/analytics/AnalyticsUserIdHelper.h"
#include "sdk/analytics/DeviceUtils.h"
#include "sdk/analytics/KelEvent.h"
#include "sdk/core/PlatformUtils.h"
#include "sdk/facade/StartState.h"

namespace sdk {
using Parameters = MorvikAnalyticsEventParameters;
using engine::Device;

static const AnalyticsStorageHelper& Storage() { return AnalyticsStorageHelper::Instance(); }

// A service that fails does not prevent the event.
void Parameters::Refresh() {
  const Vendors& vendors = StartState::Get().vendors;
  consent_ = vendors.CurrentConsent();
  device_ = StartState::Device();
  if (vendors.attribution) StartState::SendSafely([&] { attribution_ = vendors.attribution->Current(); });
}

std::string Parameters::GetPlatform() const { return PlatformUtils::PlatformString(); }
std::string Parameters::GetScreenResolution() const {
  const base::Vec2 screen = Device::ScreenSize();
  return base::Format("{}x{}", static_cast<int>(screen.x), static_cast<int>(screen.y));
}
std::string Parameters::GetOSVersion() const { return Device::SystemName(); }
std::string Parameters::GetModel() const { return Device::Model(); }
std::string Parameters::GetUserId() const { return AnalyticsUserIdHelper::GetUserId(); }
std::string Parameters::GetLocale() const { return PrivacyUtils::GetLocale(); }
std::string Parameters::GetConnectivity() const { return Device::IsOnline() ? "online" : "offline"; }

int Parameters::GetAppLaunchCount() const { return Storage().GetAppLaunchCount(); }
int Parameters::GetGameCount() const { return Storage().GetGameCount(); }
std::string Parameters::GetCurrentLevel() const { return Storage().GetCurrentLevel(); }
std::string Parameters::GetFirstAppLaunchDate() const {
  const auto first = Storage().GetFirstAppLaunchDate();
  return first ? KelEvent::ToIsoFormat(*first) : "";
}

// Returns "a1b2" for "A1-b2".
std::string Parameters::GetDeveloperDeviceId() const {
  std::string plain = base::ToLower(device_.developerDeviceId);
  std::erase(plain, '-');
  return plain;
}

}  // namespace sdk
