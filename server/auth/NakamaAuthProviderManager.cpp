#include "server/auth/NakamaAuthProviderManager.h"

#include "server/auth/EmailAuthenticators.h"
#include "server/auth/GoogleAuthenticators.h"
#include "server/core/NakamaLogger.h"

namespace server {
using Type = NakamaLoginType;

NakamaAuthProviderManager::NakamaAuthProviderManager(const std::shared_ptr<IIdentityService>& identityService,
                                                     const Authenticators& customAuthenticators) {
  using Email = EmailNakamaAuthenticator;
  using Google = GoogleNakamaAuthenticator;
  const Authenticators builtIn = {std::make_shared<Google>(Google::Provider::SignIn, identityService),
                                  std::make_shared<Email>(Email::Proof::Password),
                                  std::make_shared<Email>(Email::Proof::Code)};
  const sdk::LogCategory& log = NakamaLogger::Auth();
  for (const auto& one : builtIn) {
    authenticators_[one->AuthenticatorId()] = one;
    log.Info("Registered authenticator for {}", one->AuthenticatorId());
  }
  for (const auto& custom : customAuthenticators) {
    if (!custom) continue;
    const INakamaAuthenticator& one = *custom;
    const std::string id = one.AuthenticatorId(), type = base::TypeName(typeid(one));
    if (id.empty()) {
      log.Warn("Custom authenticator {} has a null or empty AuthenticatorId, skipping.", type);
      continue;
    }
    if (authenticators_.contains(id)) {
      log.Warn("An authenticator with id '{}' is already registered. The custom authenticator {} will override it.", id,
               type);
    }
    authenticators_[id] = custom;
    log.Info("Registered custom authenticator '{}' ({})", id, type);
  }
}

std::shared_ptr<INakamaAuthenticator> NakamaAuthProviderManager::GetAuthenticator(NakamaLoginType loginType) const {
  return loginType == Type::Device ? nullptr : GetAuthenticator(NakamaLoginTypeNames::ToName(loginType));
}
std::shared_ptr<INakamaAuthenticator> NakamaAuthProviderManager::GetAuthenticator(const std::string& id) const {
  const auto found = authenticators_.find(id);
  return found == authenticators_.end() ? nullptr : found->second;
}

void NakamaAuthProviderManager::InvalidateLinkedCaches() const {
  for (const auto& [id, authenticator] : authenticators_) {
    try {
      authenticator->InvalidateLinkedCache();
    } catch (...) {
      NakamaLogger::Auth().Exception(
          std::current_exception(),
          base::Format("InvalidateLinkedCache threw for authenticator '{}'; continuing session reset.", id));
    }
  }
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
