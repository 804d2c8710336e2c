#pragma once
#include <memory>
#include <mutex>
#include <string>

#include "server/auth/NakamaAuthProviderManager.h"

namespace server {

// The ways to sign in. They are available once the id of this device can be read. Thread-safe.
class LoginProviders {
 public:
  using Authenticators = NakamaAuthProviderManager::Authenticators;
  LoginProviders(std::shared_ptr<const NakamaSettingsAsset> settings,
                 std::shared_ptr<sdk::IIdentityService> identityService, Authenticators customAuthenticators)
      : settings_(std::move(settings)),
        identityService_(std::move(identityService)),
        customAuthenticators_(std::move(customAuthenticators)) {}

  // Returns null until the device id can be read, and logs this once.
  std::shared_ptr<const NakamaAuthProviderManager> TryGetProviderManager();
  std::shared_ptr<INakamaAuthenticator> GetAuthenticator(NakamaLoginType loginType);
  std::shared_ptr<INakamaAuthenticator> GetPlatformAuthenticator();
  bool IsLoginTypeSupported(NakamaLoginType loginType);  // also works before the device id can be read
  void Drop();  // call it when this device has got another id; the next use creates new providers

 private:
  void WarnOnce(const std::string& reason);

  const std::shared_ptr<const NakamaSettingsAsset> settings_;
  const std::shared_ptr<sdk::IIdentityService> identityService_;
  const Authenticators customAuthenticators_;
  std::recursive_mutex mutex_;  // guards the rest; recursive: a log subscriber may call this
  std::shared_ptr<const NakamaAuthProviderManager> manager_;
  bool hasWarned_ = false;
};

}  // namespace server
