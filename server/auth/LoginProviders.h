#pragma once
#include <memory>
#include <mutex>
#include <string>

#include "server/auth/NakamaAuthProviderManager.h"

namespace server {

// The ways to sign in, from the moment on at which the id of this device can be read. From any thread.
class LoginProviders {
 public:
  using Authenticators = NakamaAuthProviderManager::Authenticators;
  LoginProviders(std::shared_ptr<const NakamaSettingsAsset> settings, std::shared_ptr<IIdentityService> identityService,
                 Authenticators customAuthenticators)
      : settings_(std::move(settings)),
        identityService_(std::move(identityService)),
        customAuthenticators_(std::move(customAuthenticators)) {}

  // None until then, with one line in the log.
  std::shared_ptr<const NakamaAuthProviderManager> TryGetProviderManager();
  std::shared_ptr<INakamaAuthenticator> GetAuthenticator(NakamaLoginType loginType);
  std::shared_ptr<INakamaAuthenticator> GetPlatformAuthenticator();
  bool IsLoginTypeSupported(NakamaLoginType loginType);  // also known before
  void Drop();                                           // this device has another id: whoever asks next gets new ones

 private:
  void WarnOnce(const std::string& reason);

  const std::shared_ptr<const NakamaSettingsAsset> settings_;
  const std::shared_ptr<IIdentityService> identityService_;
  const Authenticators customAuthenticators_;
  std::recursive_mutex mutex_;  // guards what follows; whoever hears a log line may ask, too
  std::shared_ptr<const NakamaAuthProviderManager> manager_;
  bool hasWarned_ = false;
};

}  // namespace server
