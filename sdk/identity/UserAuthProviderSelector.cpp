#include "sdk/identity/UserAuthProviderSelector.h"

#include "sdk/identity/IdentityLogger.h"
#include "sdk/identity/NullUserAuthProvider.h"
#include "sdk/identity/UserAuthProviderFactory.h"

namespace game {
using server::AuthProviderType;

static sdk::LogCategory& Log() { return IdentityLogger::Auth(); }

std::vector<AuthProviderType> UserAuthProviderSelector::GetDefaultPlatformProviders() {
  return {AuthProviderType::Google, AuthProviderType::GoogleSignIn};
}

UserAuthProviderSelector::UserAuthProviderSelector(const std::vector<AuthProviderType>& types,
                                                   const std::vector<Provider>& custom) {
  for (const AuthProviderType type : types) {
    if (!UserAuthProviderFactory::IsAvailable(type)) {
      Log().Info("Auth provider {0} is not available on the current platform, skipping.", base::NameOf(type));
      continue;
    }
    Log().Info("Creating auth provider '{0}'.", base::NameOf(type));
    RegisterProvider(UserAuthProviderFactory::Create(type));
  }
  for (const Provider& provider : custom) {
    Log().Info("Registering custom auth provider '{}'.", provider->ProviderId());
    RegisterProvider(provider);
  }
  if (primary_) return;
  Log().Error("No auth providers were created. Authentication will not be available.");
  primary_ = std::make_shared<NullUserAuthProvider>();
}

void UserAuthProviderSelector::RegisterProvider(Provider provider) {
  if (GetProvider(provider->ProviderId())) {
    Log().Warn("Auth provider '{}' is already registered. Skipping duplicate.", provider->ProviderId());
    return;
  }
  if (!primary_) primary_ = provider;
  providers_.push_back(std::move(provider));
}

UserAuthProviderSelector::Provider UserAuthProviderSelector::GetProvider(const std::string& id) const {
  const auto found = std::ranges::find_if(providers_, [&](const Provider& one) { return one->ProviderId() == id; });
  return found == providers_.end() ? nullptr : *found;
}

std::vector<std::string> UserAuthProviderSelector::GetAvailableProviderIds() const {
  std::vector<std::string> ids;
  for (const Provider& provider : providers_) ids.push_back(provider->ProviderId());
  return ids;
}

std::vector<AuthProviderType> UserAuthProviderSelector::GetAvailableProviderTypes() const {
  std::vector<AuthProviderType> types;
  for (const std::string& id : GetAvailableProviderIds()) {
    AuthProviderType type = AuthProviderType::None;
    base::FromJsonValue(base::JsonOf(id), type);
    if (type != AuthProviderType::None) types.push_back(type);
  }
  return types;
}

}  // namespace game
