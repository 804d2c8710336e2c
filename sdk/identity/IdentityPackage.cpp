#include "sdk/identity/IdentityPackage.h"

#include "base/Errors.h"
#include "engine/platform/Preferences.h"
#include "sdk/core/CorePackage.h"
#include "sdk/core/IKeychainService.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "sdk/core/SettingsAsset.h"
#include "sdk/identity/IdentityLogger.h"
#include "sdk/identity/IdentityService.h"
#include "sdk/identity/IdentitySettingsAsset.h"
#include "sdk/identity/stickyid/LocalIdentityPlugin.h"

namespace sdk {
using engine::Preferences;
using Services = MorvikTevlaServices;

void IdentityPackage::OnSubsystemRegistration() {
  ResetStaticState();
  CorePackage::Bootstrap();
  RegisterPackage();
}

void IdentityPackage::ResetStaticState() {
  customProviders.clear();
  identityService.reset();
}

std::shared_ptr<IIdentityService> IdentityPackage::IdentityService() {
  if (!identityService) identityService = Services::Get<IIdentityService>();
  return identityService;
}
void IdentityPackage::SetIdentityService(std::shared_ptr<IIdentityService> service) {
  identityService = std::move(service);
}

void IdentityPackage::RegisterPackage() {
  const auto registry = Services::TryGet<PackageRegistry>();
  if (registry && !registry->TryGetPackage<IdentityPackage>()) {
    registry->AddPackage(std::make_shared<IdentityPackage>());
  }
}

void IdentityPackage::RegisterAuthProvider(UserAuthProviderSelector::Provider provider) {
  if (!provider) throw base::ArgumentNullError("provider");
  customProviders.push_back(std::move(provider));
}

// Moves an id to its new name.
static void Rename(const char* former, const char* key) {
  const std::string id = Preferences::GetText(former);
  if (!id.empty() && !Preferences::Has(key)) Preferences::Set(key, id);
  Preferences::Delete(former);
}

// Moves the sticky id of earlier releases out of the keychain. Returns the id if it cannot be moved, otherwise an empty
// text.
static std::string AdoptStickyId(const std::shared_ptr<IdentityPlugin>& plugin, IKeychainService& keychain) {
  constexpr const char* formerKey = "identity.sticky_id";
  const std::string id = keychain.GetString(formerKey);
  if (id.empty() || !StickyIdServiceFactory::Create(plugin, id).current->GetOrCreate().isPersisted) return id;
  keychain.DeleteKey(formerKey);
  return "";
}

// Replaces an installation id that was copied from another phone by a backup or a move. With the same id, the server
// would take both phones for one, and they would not see each other's progress.
static void ForgetOtherPhone(IdentityPlugin& plugin, IIdentityService& identity) {
  constexpr const char* phoneKey = "identity.phone";
  try {
    const std::string phone = plugin.GetAndroidId(), known = Preferences::GetText(phoneKey);
    if (phone.empty() || phone == known) return;
    if (!known.empty()) {
      Preferences::Set(IdentityPackage::CopiedFromKey, identity.GetInstallationId());
      identity.ClearInstallationId();
    }
    Preferences::Set(phoneKey, phone);
  } catch (const std::exception& error) {
    IdentityLogger::StickyId().Warn("Cannot check whether the installation id was copied from another phone: {}",
                                    error.what());
  }
}

void IdentityPackage::Initialize() {
  if (const auto settings = SettingsAsset::Load<IdentitySettingsAsset>()) {
    GoogleSignInAuthConfig::WebClientId = settings->googleSignInWebClientId;
    GoogleSignInAuthConfig::TokenMode = settings->googleSignInTokenMode;
  }
  Rename("identity.non_sticky_id", "identity.nonstickyid");
  Rename("identity.installation_id", "identity.installationid");
  const auto plugin = std::make_shared<LocalIdentityPlugin>();
  const auto keychain = Services::Get<IKeychainService>();
  const std::string former = AdoptStickyId(plugin, *keychain);
  const auto service = std::make_shared<sdk::IdentityService>(
      std::make_shared<UserAuthProviderSelector>(customProviders), keychain,
      std::make_shared<StickyIdWrapper>(StickyIdServiceFactory::Create(plugin, former)));
  ForgetOtherPhone(*plugin, *service);
  SetIdentityService(service);
  Services::Add<IIdentityService>(service);
}

}  // namespace sdk
