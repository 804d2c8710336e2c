#include "server/auth/NakamaAuthProviderManager.h"

#include <algorithm>

#include "base/Errors.h"
#include "base/Letters.h"
#include "server/auth/NakamaAuthenticatorBase.h"
#include "server/auth/NakamaAuthenticatorBuilder.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {
using Type = NakamaLoginType;

static constexpr Type builtIn[] = {Type::GoogleSignIn, Type::EmailPassword, Type::EmailCode};

NakamaAuthProviderManager::NakamaAuthProviderManager(std::shared_ptr<const NakamaSettingsAsset> settings,
                                                     std::shared_ptr<sdk::IIdentityService> identityService,
                                                     const Authenticators& customAuthenticators) {
  Build(base::Given(std::move(settings), "settings"), base::Given(std::move(identityService), "identityService"));
  for (const auto& custom : customAuthenticators) {
    if (custom) Merge(custom);
  }
}

void NakamaAuthProviderManager::Build(const std::shared_ptr<const NakamaSettingsAsset>& settings,
                                      const std::shared_ptr<sdk::IIdentityService>& identityService) {
  const sdk::LogCategory& log = NakamaLogger::Auth();
  const auto emailLinkCache = std::make_shared<EmailLinkCache>();  // an address has one link, however it was verified
  for (const Type loginType : builtIn) {
    const std::string name = NakamaLoginTypeNames::ToName(loginType);
    log.Debug("Building authenticator for {}", name);
    if (!NakamaAuthenticatorBuilder::IsAvailable(loginType)) {
      log.Warn("Login type {} is not available on this platform, skipping.", name);
      continue;
    }
    const auto one = NakamaAuthenticatorBuilder::Create(loginType, settings, identityService, emailLinkCache);
    if (!one) continue;
    authenticators_[loginType] = authenticatorsByStringId_[one->AuthenticatorId()] = one;
    log.Info("Registered authenticator for {}", name);
  }
  if (authenticators_.empty()) log.Error("No authenticators were registered. Authentication will fail.");
}

// An authenticator of the game may not know the device id yet; built-in ones do.
static void TellDeviceId(INakamaAuthenticator& custom) {
  auto* ours = dynamic_cast<NakamaAuthenticatorBase*>(&custom);
  if (!ours) return;
  try {
    ours->TellDeviceId();
  } catch (const std::exception&) {  // the authenticator reports the missing id when it has to sign the device in
  }
}

void NakamaAuthProviderManager::Merge(const std::shared_ptr<INakamaAuthenticator>& custom) {
  const sdk::LogCategory& log = NakamaLogger::Auth();
  const INakamaAuthenticator& one = *custom;
  const std::string id = one.AuthenticatorId(), type = base::TypeName(typeid(one));
  if (id.empty()) {
    log.Warn("Custom authenticator {} has a null or empty AuthenticatorId, skipping.", type);
    return;
  }
  if (authenticatorsByStringId_.contains(id)) {
    log.Warn("An authenticator with id '{}' is already registered. The custom authenticator {} will override it.", id,
             type);
  }
  authenticatorsByStringId_[id] = custom;
  const auto replaced =
      std::ranges::find_if(authenticators_, [&](const auto& entry) { return entry.second->AuthenticatorId() == id; });
  if (replaced != authenticators_.end()) replaced->second = custom;
  TellDeviceId(*custom);
  log.Info("Registered custom authenticator '{}' ({})", id, type);
}

std::shared_ptr<INakamaAuthenticator> NakamaAuthProviderManager::GetAuthenticator(Type loginType) const {
  const auto found = authenticators_.find(loginType);
  return found == authenticators_.end() ? nullptr : found->second;
}
std::shared_ptr<INakamaAuthenticator> NakamaAuthProviderManager::GetAuthenticator(const std::string& id) const {
  const auto found = authenticatorsByStringId_.find(id);
  return found == authenticatorsByStringId_.end() ? nullptr : found->second;
}
std::shared_ptr<INakamaAuthenticator> NakamaAuthProviderManager::GetPlatformAuthenticator() const {
  return GetAuthenticator(NakamaAuthenticatorBuilder::GetPlatformLoginType());
}

bool NakamaAuthProviderManager::IsSupported(Type loginType) const {
  return loginType != Type::Device && authenticators_.contains(loginType);
}
bool NakamaAuthProviderManager::IsLoginTypeSupportedForPlatform(Type loginType) {
  return std::ranges::find(builtIn, loginType) != std::end(builtIn) &&
         NakamaAuthenticatorBuilder::IsAvailable(loginType);
}

void NakamaAuthProviderManager::InvalidateLinkedCaches() const {
  for (const auto& [id, authenticator] : authenticatorsByStringId_) {
    try {
      authenticator->InvalidateLinkedCache();
    } catch (...) {
      NakamaLogger::Auth().Exception(
          std::current_exception(),
          base::Format("InvalidateLinkedCache threw for authenticator '{}'; continuing session reset.", id));
    }
  }
}

sdk::AuthProviderType NakamaAuthProviderMapping::ToAuthProviderType(NakamaLoginType loginType) {
  switch (loginType) {
    case Type::Apple:
      return sdk::AuthProviderType::Apple;
    case Type::GooglePlayGames:
      return sdk::AuthProviderType::Google;
    case Type::Mock:
      return sdk::AuthProviderType::Mock;
    case Type::GameCenter:
      return sdk::AuthProviderType::AppleGameCenter;
    case Type::GoogleSignIn:
      return sdk::AuthProviderType::GoogleSignIn;
    default:
      return sdk::AuthProviderType::None;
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

bool NakamaAuthProviderMapping::IsUserCancelled(const std::string& error) {
  return base::HasInAnyCase(error, "cancel");
}

}  // namespace server
