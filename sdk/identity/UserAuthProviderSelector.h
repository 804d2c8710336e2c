#pragma once
#include "sdk/identity/IUserAuthProvider.h"

namespace game {

// All ways to sign in; the first is the primary one. Main thread only.
class UserAuthProviderSelector {
 public:
  using Provider = std::shared_ptr<server::IUserAuthProvider>;
  // Adds the platform's providers, then the build's own, then the custom ones. Unsupported providers are omitted.
  explicit UserAuthProviderSelector(const std::vector<Provider>& custom = {});
  explicit UserAuthProviderSelector(const std::vector<server::AuthProviderType>& types,
                                    const std::vector<Provider>& custom = {});
  static std::vector<server::AuthProviderType> GetDefaultPlatformProviders();
  static std::vector<Provider> LoadGeneratedProviders();

  void RegisterProvider(Provider provider);                 // ignores a second provider with the same id
  Provider GetPrimaryProvider() const { return primary_; }  // never null, but may be a provider that always fails
  const std::vector<Provider>& GetAllProviders() const { return providers_; }
  Provider GetProvider(const std::string& id) const;  // null if there is none
  Provider GetProvider(server::AuthProviderType type) const { return GetProvider(base::NameOf(type)); }
  std::vector<std::string> GetAvailableProviderIds() const;
  std::vector<server::AuthProviderType> GetAvailableProviderTypes() const;

 private:
  void AddPlatformProvider(server::AuthProviderType type);
  std::vector<Provider> providers_;
  Provider primary_;
};

}  // namespace game
