#pragma once
#include "sdk/identity/IUserAuthProvider.h"

namespace game {

// All ways to sign in, of which the first one is the game's own choice. Main thread.
class UserAuthProviderSelector {
 public:
  using Provider = std::shared_ptr<server::IUserAuthProvider>;
  // Those of the platform, then the build's own, then the custom ones. What the platform does not have is left out.
  explicit UserAuthProviderSelector(const std::vector<Provider>& custom = {});
  explicit UserAuthProviderSelector(const std::vector<server::AuthProviderType>& types,
                                    const std::vector<Provider>& custom = {});
  static std::vector<server::AuthProviderType> GetDefaultPlatformProviders();
  static std::vector<Provider> LoadGeneratedProviders();

  void RegisterProvider(Provider provider);                 // a second one of the same id is left out
  Provider GetPrimaryProvider() const { return primary_; }  // never none; it may be one that always fails
  const std::vector<Provider>& GetAllProviders() const { return providers_; }
  Provider GetProvider(const std::string& id) const;  // none when there is none
  Provider GetProvider(server::AuthProviderType type) const { return GetProvider(base::NameOf(type)); }
  std::vector<std::string> GetAvailableProviderIds() const;
  std::vector<server::AuthProviderType> GetAvailableProviderTypes() const;

 private:
  void AddPlatformProvider(server::AuthProviderType type);
  std::vector<Provider> providers_;
  Provider primary_;
};

}  // namespace game
