#include "server/auth/LoginProviders.h"

#include "server/core/session/NakamaDeviceId.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {

std::shared_ptr<const NakamaAuthProviderManager> LoginProviders::TryGetProviderManager() {
  const std::lock_guard lock(mutex_);
  if (manager_) return manager_;
  if (settings_->useStickyId && !identityService_->IsStickyIdReady()) {
    WarnOnce("the device id store is not readable");
    return nullptr;
  }
  if (NakamaDeviceId::Get(*settings_, *identityService_).empty()) {
    WarnOnce("the device id is not available yet");
    return nullptr;
  }
  try {
    manager_ = std::make_shared<NakamaAuthProviderManager>(settings_, identityService_, customAuthenticators_);
    hasWarned_ = false;
  } catch (const MissingDeviceIdException& error) {
    WarnOnce(error.what());
  }
  return manager_;
}

std::shared_ptr<INakamaAuthenticator> LoginProviders::GetAuthenticator(NakamaLoginType loginType) {
  const auto manager = TryGetProviderManager();
  return manager ? manager->GetAuthenticator(loginType) : nullptr;
}
std::shared_ptr<INakamaAuthenticator> LoginProviders::GetPlatformAuthenticator() {
  const auto manager = TryGetProviderManager();
  return manager ? manager->GetPlatformAuthenticator() : nullptr;
}
bool LoginProviders::IsLoginTypeSupported(NakamaLoginType loginType) {
  const auto manager = TryGetProviderManager();
  return manager ? manager->IsSupported(loginType)
                 : NakamaAuthProviderManager::IsLoginTypeSupportedForPlatform(loginType);
}

void LoginProviders::Drop() {
  const std::lock_guard lock(mutex_);
  manager_ = nullptr;
}

void LoginProviders::WarnOnce(const std::string& reason) {
  if (std::exchange(hasWarned_, true)) return;
  NakamaLogger::Auth().Warn(
      "Authenticators not available yet: {}. Login-UI queries answer 'not supported' until it clears.", reason);
}

}  // namespace server
