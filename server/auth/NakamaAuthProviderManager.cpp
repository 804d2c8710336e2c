#include "server/auth/NakamaAuthProviderManager.h"

#include <algorithm>

#include "server/auth/EmailAuthenticators.h"
#include "server/auth/GoogleAuthenticators.h"
#include "server/core/NakamaLogger.h"

namespace server {
using Type = NakamaLoginType;

NakamaAuthProviderManager::NakamaAuthProviderManager(const std::shared_ptr<IIdentityService>& identityService,
                                                     const Authenticators& customAuthenticators) {
  using Email = EmailNakamaAuthenticator;
  using Google = GoogleNakamaAuthenticator;
  authenticators_[Type::GoogleSignIn] = std::make_shared<Google>(Google::Provider::SignIn, identityService);
  authenticators_[Type::EmailPassword] = std::make_shared<Email>(Email::Proof::Password);
  authenticators_[Type::EmailCode] = std::make_shared<Email>(Email::Proof::Code);
  for (const auto& custom : customAuthenticators) {
    if (!custom) continue;
    const std::string id = custom->AuthenticatorId();
    const auto replaced =
        std::ranges::find_if(authenticators_, [&](const auto& known) { return known.second->AuthenticatorId() == id; });
    if (replaced != authenticators_.end()) {
      NakamaLogger::Auth().Warn("An authenticator with id '{}' is already registered. The custom one will override it.",
                                id);
      replaced->second = custom;
    } else if (const auto type = NakamaLoginTypeNames::TryParse(id); type && type != Type::Device) {
      authenticators_[*type] = custom;
    } else {
      NakamaLogger::Auth().Warn("The custom authenticator '{}' serves no login type, skipping.", id);
    }
  }
}

std::shared_ptr<INakamaAuthenticator> NakamaAuthProviderManager::GetAuthenticator(NakamaLoginType loginType) const {
  const auto found = authenticators_.find(loginType);
  return found == authenticators_.end() ? nullptr : found->second;
}

AuthProviderType NakamaAuthProviderMapping::ToAuthProviderType(NakamaLoginType loginType) {
  switch (loginType) {
    case Type::Apple:
      return AuthProviderType::Apple;
    case Type::GooglePlayGames:
      return AuthProviderType::Google;
    case Type::Mock:
      return AuthProviderType::Mock;
    case Type::GameCenter:
      return AuthProviderType::AppleGameCenter;
    case Type::GoogleSignIn:
      return AuthProviderType::GoogleSignIn;
    default:
      return AuthProviderType::None;
  }
}

std::optional<AuthIdentityGroup> NakamaAuthProviderMapping::ToIdentityGroup(NakamaLoginType loginType) {
  switch (loginType) {
    case Type::Apple:
      return AuthIdentityGroup::Apple;
    case Type::GooglePlayGames:
    case Type::GoogleSignIn:
      return AuthIdentityGroup::Google;
    case Type::GameCenter:
      return AuthIdentityGroup::GameCenter;
    case Type::EmailPassword:
    case Type::EmailCode:
      return AuthIdentityGroup::Email;
    default:
      return std::nullopt;
  }
}

bool NakamaAuthProviderMapping::IsGroupLinkedOnServer(AuthIdentityGroup group, const Account& account) {
  if (!account.User) return false;
  switch (group) {
    case AuthIdentityGroup::Google:
      return !account.User->GoogleId.empty();
    case AuthIdentityGroup::Apple:
      return !account.User->AppleId.empty();
    case AuthIdentityGroup::GameCenter:
      return !account.User->GameCenterId.empty();
    case AuthIdentityGroup::Email:
      return !account.Email.empty();
  }
  return false;
}

}  // namespace server
