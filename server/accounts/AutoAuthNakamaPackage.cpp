#include "server/accounts/AutoAuthNakamaPackage.h"

#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "server/accounts/NakamaApiService.h"
#include "server/auth/NakamaAutoAuthSuppress.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {
using Services = sdk::MorvikTevlaServices;

void AutoAuthNakamaPackage::SignIn() {
  if (!NakamaAutoAuthSuppress::IsSuppressed()) {
    return sdk::Forget(Services::Get<INakamaApiService>()->InitializeAsync());
  }
  NakamaLogger::Auth().Info(
      "Auto Auth skipped: suppressed until an explicit InitializeAsync / StartAuthentificationForDevice / SignInAsync "
      "(TryLogoutAsync with SuppressAutoAuthUntilExplicitLogin). Boot reports SignedOut.");
  if (const auto service = TryGetSdkService()) return service->ReportAutoAuthSuppressedAtBoot();
  NakamaLogger::Auth().Warn(
      "Auto Auth suppressed but the SignedOut boot result cannot be reported: the registered INakamaApiService does "
      "not wrap the SDK's service. LastInitResult stays null until the game signs in.");
}

// The game may have registered a wrapper in place of the SDK's service.
std::shared_ptr<NakamaApiService> AutoAuthNakamaPackage::TryGetSdkService() {
  if (auto service = std::dynamic_pointer_cast<NakamaApiService>(Services::TryGet<INakamaApiService>())) return service;
  return std::dynamic_pointer_cast<NakamaApiService>(Services::TryGet<ISessionRecovery>());
}

}  // namespace server
