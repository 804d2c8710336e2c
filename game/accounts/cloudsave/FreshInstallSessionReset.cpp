#include "game/accounts/cloudsave/FreshInstallSessionReset.h"

#include <algorithm>

#include "base/Errors.h"
#include "base/Log.h"
#include "engine/platform/Preferences.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "sdk/core/IKeychainService.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "sdk/identity/IIdentityService.h"

namespace game {
using engine::Preferences;
using Services = sdk::MorvikTevlaServices;

static constexpr const char* DoneKey = "vtl.nakama.install_session_reset_done";
static constexpr double KeychainTimeoutSeconds = 10;
static constexpr const char* SessionKeys[] = {
    "nakama.token",         "nakama.refresh_token",      "nakama.token_created_at",
    "nakama.session_owner", "nakama.session_owner_next", "nakama.rolled_back_from"};

static base::SharedTask<bool> ForgetSession(std::shared_ptr<server::INakamaApiService> api) {
  const auto keychain = Services::TryGet<sdk::IKeychainService>();
  if (api->IsUserAuthenticated() || !keychain) co_return false;
  co_await keychain->WaitForReady(KeychainTimeoutSeconds);
  if (!keychain->IsReady() || api->IsUserAuthenticated()) co_return false;
  for (const char* key : SessionKeys) keychain->DeleteKey(key);
  if (std::ranges::any_of(SessionKeys, [&](const char* key) { return keychain->HasKey(key); })) co_return false;
  // Creates and stores a new id for this device.
  if (const auto identity = Services::TryGet<sdk::IIdentityService>()) identity->GetNonStickyId();
  Preferences::Set(DoneKey, 1);
  Preferences::Save();
  base::LogInfo("[Nakama] Fresh install: stored session cleared");
  co_return true;
}

void FreshInstallSessionReset::NoteStart() {
  if (Preferences::Has(DoneKey)) return;
  const bool isUpdate = Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL) > 0;
  Preferences::Set(DoneKey, isUpdate ? 1 : 0);
}

base::SharedTask<bool> FreshInstallSessionReset::PrepareAsync(std::shared_ptr<server::INakamaApiService> api) {
  if (Preferences::GetInt(DoneKey) == 1) co_return true;
  const auto forgetting = co_await base::Settled(ForgetSession(std::move(api)));
  if (!forgetting.Failure()) co_return forgetting.Result();
  base::LogWarning("[Nakama] Fresh install session reset failed: {}", base::Describe(forgetting.Failure()));
  co_return false;
}

}  // namespace game
