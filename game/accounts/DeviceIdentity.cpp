#include "game/accounts/DeviceIdentity.h"

#include <mutex>

#include "engine/platform/Preferences.h"
#include "sdk/analytics/AnalyticsUserIdHelper.h"
#include "sdk/core/IKeychainService.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "sdk/core/Uuid.h"

namespace game {
using engine::Preferences;

static constexpr const char* stickyKey = "identity.sticky_id";
static constexpr const char* nonStickyKey = "identity.non_sticky_id";
static constexpr const char* installationKey = "identity.installation_id";

static std::shared_ptr<sdk::IKeychainService> Keychain() {
  return sdk::MorvikTevlaServices::TryGet<sdk::IKeychainService>();
}

static std::string GetOrMake(const char* key) {
  static std::mutex& mutex = *new std::mutex;  // the storage asks on its own threads
  const std::lock_guard lock(mutex);
  std::string id = Preferences::GetText(key);
  if (id.empty()) Preferences::Set(key, id = sdk::NewUuid());
  return id;
}

bool DeviceIdentity::IsStickyIdReady() {
  const auto keychain = Keychain();
  return keychain && keychain->IsReady();
}

std::string DeviceIdentity::GetStickyId() {
  if (!IsStickyIdReady()) return "";
  const auto keychain = Keychain();
  std::string id = keychain->GetString(stickyKey);
  if (id.empty() && !keychain->SetString(stickyKey, id = sdk::NewUuid())) return "";
  return id;
}

base::SharedTask<std::string> DeviceIdentity::GetStickyIdAsync(int timeoutSeconds, base::CancellationToken token) {
  if (const auto keychain = Keychain()) co_await keychain->WaitForReady(timeoutSeconds, token);
  co_return GetStickyId();
}

void DeviceIdentity::ResetStickyId() {
  if (const auto keychain = Keychain()) keychain->DeleteKey(stickyKey);
}

std::string DeviceIdentity::GetNonStickyId() { return GetOrMake(nonStickyKey); }
std::string DeviceIdentity::GetMorvikId() { return sdk::AnalyticsUserIdHelper::GetUserId(); }
std::string DeviceIdentity::GetInstallationId() { return GetOrMake(installationKey); }
void DeviceIdentity::ClearInstallationId() { Preferences::Delete(installationKey); }

base::SharedTask<server::UserAuthInfoResult> DeviceIdentity::GetUserAuthInfoAsync(base::CancellationToken token) {
  return provider_->AuthenticateAsync(std::move(token));
}
base::SharedTask<server::UserAuthInfoResult> DeviceIdentity::TryRestoreSessionAsync(base::CancellationToken token) {
  return provider_->TryRestoreSessionAsync(std::move(token));
}
std::shared_ptr<server::IUserAuthProvider> DeviceIdentity::GetUserAuthProvider(const std::string& id) {
  return id == provider_->ProviderId() ? provider_ : nullptr;
}
base::SharedTask<std::string> DeviceIdentity::GetUserIdOrStickyIdAsync() { co_return GetStickyId(); }

}  // namespace game
