#include "sdk/identity/IdentityPackage.h"

#include "base/Errors.h"
#include "engine/platform/Preferences.h"
#include "sdk/core/CorePackage.h"
#include "sdk/core/IKeychainService.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "sdk/core/SettingsAsset.h"
#include "sdk/identity/IdentityService.h"
#include "sdk/identity/IdentitySettingsAsset.h"
#include "sdk/identity/stickyid/LocalIdentityPlugin.h"

namespace game {
using engine::Preferences;
using server::GoogleSignInAuthConfig;
using Services = sdk::MorvikTevlaServices;

void IdentityPackage::RegisterPackage() {
  sdk::CorePackage::Bootstrap();
  const auto registry = Services::TryGet<sdk::PackageRegistry>();
  if (registry && !registry->TryGetPackage<IdentityPackage>()) {
    registry->AddPackage(std::make_shared<IdentityPackage>());
  }
}

void IdentityPackage::RegisterAuthProvider(UserAuthProviderSelector::Provider provider) {
  if (!provider) throw base::ArgumentNullError("provider");
  customProviders.push_back(std::move(provider));
}

// An id under its former name.
static void Rename(const char* former, const char* key) {
  const std::string id = Preferences::GetText(former);
  if (!id.empty() && !Preferences::Has(key)) Preferences::Set(key, id);
  Preferences::Delete(former);
}

// The sticky id lay in the keychain once. Gives it while it cannot be kept anywhere else.
static std::string AdoptStickyId(const std::shared_ptr<IdentityPlugin>& plugin, sdk::IKeychainService& keychain) {
  constexpr const char* formerKey = "identity.sticky_id";
  const std::string id = keychain.GetString(formerKey);
  if (id.empty() || !StickyIdService(plugin, id).GetOrCreate().isPersisted) return id;
  keychain.DeleteKey(formerKey);
  return "";
}

void IdentityPackage::Initialize() {
  if (const auto settings = sdk::SettingsAsset::Load<IdentitySettingsAsset>()) {
    GoogleSignInAuthConfig::WebClientId = settings->googleSignInWebClientId;
    GoogleSignInAuthConfig::TokenMode = settings->googleSignInTokenMode;
  }
  Rename("identity.non_sticky_id", "identity.nonstickyid");
  Rename("identity.installation_id", "identity.installationid");
  const auto plugin = std::make_shared<LocalIdentityPlugin>();
  const std::string former = AdoptStickyId(plugin, *Services::Get<sdk::IKeychainService>());
  const auto service = std::make_shared<IdentityService>(
      UserAuthProviderSelector(UserAuthProviderSelector::GetDefaultPlatformProviders(), customProviders), plugin,
      former);
  Services::Add<server::IIdentityService>(service);
}

}  // namespace game
