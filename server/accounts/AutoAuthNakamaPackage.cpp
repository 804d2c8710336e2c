#include "server/accounts/AutoAuthNakamaPackage.h"

#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "server/accounts/NakamaApiService.h"
#include "server/auth/NakamaAutoAuthSuppress.h"
#include "server/core/NakamaLogger.h"

namespace server {

void AutoAuthNakamaPackage::SignIn() {
  const auto api = sdk::MorvikTevlaServices::TryGet<INakamaApiService>();
  if (!api) return;
  if (!NakamaAutoAuthSuppress::IsSuppressed()) return sdk::Forget(api->InitializeAsync());
  NakamaLogger::Auth().Info(
      "Auto Auth skipped: suppressed until an explicit InitializeAsync / StartAuthentificationForDevice / SignInAsync "
      "(TryLogoutAsync with SuppressAutoAuthUntilExplicitLogin). Boot reports SignedOut.");
  if (const auto service = std::dynamic_pointer_cast<NakamaApiService>(api)) service->ReportAutoAuthSuppressedAtBoot();
}

}  // namespace server
