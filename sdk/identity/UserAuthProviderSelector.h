#pragma once
#include "sdk/identity/IUserAuthProvider.h"

namespace game {

// All ways to sign in, of which the first one is the game's own choice. Main thread.
class UserAuthProviderSelector {
 public:
  using Provider = std::shared_ptr<server::IUserAuthProvider>;
  // What the platform does not have is left out.
  explicit UserAuthProviderSelector(const std::vector<server::AuthProviderType>& types,
                                    const std::vector<Provider>& custom = {});
  static std::vector<server::AuthProviderType> GetDefaultPlatformProviders();

  void RegisterProvider(Provider provider);                 // a second one of the same id is left out
  Provider GetPrimaryProvider() const { return primary_; }  // never none; it may be one that always fails
  const std::vector<Provider>& GetAllProviders() const { return providers_; }
  Provider GetProvider(const std::string& id) const;  // none when there is none
  std::vector<std::string> GetAvailableProviderIds() const;
  std::vector<server::AuthProviderType> GetAvailableProviderTypes() const;

 private:
  std::vector<Provider> providers_;
  Provider primary_;
};

}  // namespace game
