/*
 * Signs the player out through the server client and turns every handled ending into an outcome.
 * It also keeps whether the last attempt was refused because the player is only a guest, so that a
 * caller who got Failed can ask WasRefusedToGuest for the reason.
 */
#include "game/accounts/linkanddelete/AccountSignOut.h"

#include "base/Errors.h"
#include "base/Log.h"
#include "game/accounts/linkanddelete/AccountDeleter.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/facade/MorvikTevla.h"
#include "server/core/INakamaApiService.h"

namespace game {
using server::INakamaApiService;
using server::LogoutResult;

static bool wasRefusedToGuest = false;

bool AccountSignOut::WasRefusedToGuest() { return wasRefusedToGuest; }
bool AccountSignOut::CanSignOut() { return INakamaApiService::OfSignedInPlayer() != nullptr; }

base::SharedTask<AccountSignOutOutcome> AccountSignOut::SignOutAsync(base::CancellationToken token) {
  // Reset before the first return, or a later attempt that ends early would still report the old
  // refusal.
  wasRefusedToGuest = false;
  const auto api = INakamaApiService::OfSignedInPlayer();
  if (!api) co_return AccountSignOutOutcome::NotAvailable;
  AccountDeleter::ForgetRequest();
  // Settled hands back a failed task instead of throwing, so the failure can be logged and
  // returned as Failed.
  const auto leaving = co_await base::Settled(
      sdk::InvokeAsync([=] { return api->TryLogoutAsync({.ResetDeviceIdentity = true}, token); }));
  if (leaving.HasFailed()) {
    base::LogError("Accounts: sign-out failed: {}", base::Describe(leaving.Failure()));
    co_return AccountSignOutOutcome::Failed;
  }
  const LogoutResult result = leaving.Result();
  wasRefusedToGuest = result.Status == server::LogoutStatus::RefusedGuestOnly;
  if (!result.IsLoggedOut()) {
    base::LogWarning("Accounts: sign-out refused ({})", base::NameOf(result.Status));
    co_return AccountSignOutOutcome::Failed;
  }
  sdk::MorvikTevla::SetGamingId("");  // there is no gaming id before the next sign-in
  if (result.UnsyncedDataDiscarded) base::LogWarning("Accounts: sign-out discarded unsynced SDK data");
  co_return AccountSignOutOutcome::SignedOut;
}

}  // namespace game
