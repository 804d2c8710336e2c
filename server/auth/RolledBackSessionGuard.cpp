#include "server/auth/RolledBackSessionGuard.h"

#include <algorithm>

#include "server/accounts/legacy/StickyIdDeviceMigrator.h"
#include "server/auth/NakamaAuthProviderManager.h"
#include "server/core/NakamaDeviceId.h"
#include "server/core/NakamaLogger.h"
#include "server/core/TimeLimit.h"

namespace server {
using sdk::NetworkState;

std::string RolledBackSessionGuard::TakePendingDiscardedUserId(bool hasStoredTokens) {
  SessionOwnerRecord& owner = needs_.tokenStore.Owner();
  const std::string discarded = owner.DiscardedUserId();
  if (discarded.empty() || !hasStoredTokens) return discarded;
  owner.ClearDiscarded();
  return "";
}

RolledBackSessionGuard::Eligibility RolledBackSessionGuard::Evaluate(const std::string& storedUserId) {
  const bool isPossible = needs_.settings->useStickyId && !StickyIdDeviceMigrator::MigratedTo().empty() &&
                          !needs_.isLegacyMigrationPending() &&
                          needs_.tokenStore.Owner().WasOverwrittenByOlderBuild(storedUserId);
  if (!isPossible) return Eligibility::NotApplicable;
  const std::string former = NakamaDeviceId::GetLegacy(*needs_.settings, *needs_.identityService),
                    current = NakamaDeviceId::Get(*needs_.settings, *needs_.identityService);
  if (former.empty() || current.empty()) return Eligibility::Undecidable;
  return former == current || StickyIdDeviceMigrator::MigratedTo() != current ? Eligibility::NotApplicable
                                                                              : Eligibility::Candidate;
}

bool RolledBackSessionGuard::CouldBeRolledBackMint(const std::string& storedUserId) {
  return Evaluate(storedUserId) != Eligibility::NotApplicable;
}

// An account that only the device's former id leads to. With any other login the player has made it his own.
static bool IsLegacyMint(const Account& account, const std::string& formerId) {
  const auto& user = account.User;
  const bool hasLogin = !account.Email.empty() ||
                        (user && !(user->GoogleId + user->AppleId + user->GameCenterId + user->FacebookId).empty());
  return !hasLogin && std::ranges::find(account.Devices, formerId, &Device::Id) != account.Devices.end();
}

static base::SharedTask<SessionRef> ReachAccountIfMintAsync(RolledBackSessionGuard::Calls calls, SessionRef restored,
                                                            std::string formerId, base::CancellationToken token) {
  const Account account = co_await calls.readAccount(restored->Token, token);
  if (IsLegacyMint(account, formerId)) co_return co_await calls.authenticateDevice(token);
  NakamaLogger::Auth().Info(
      "Stored session for user {} was written by an older SDK build for an account with a login or without the legacy "
      "sticky id: a real account change, kept.",
      restored->UserId);
  co_return nullptr;
}

base::SharedTask<SessionRef> RolledBackSessionGuard::TryReplaceAsync(SessionRef restored, std::string storedUserId,
                                                                     Calls calls, base::CancellationToken token) {
  const Eligibility eligibility = Evaluate(storedUserId);
  if (eligibility == Eligibility::NotApplicable) co_return nullptr;
  if (eligibility == Eligibility::Undecidable) {
    Postpone(*restored, "the device ids are not readable yet");
    co_return nullptr;
  }
  const auto& connectivity = needs_.connectivityService;
  if (connectivity && connectivity->CurrentState() != NetworkState::Connected) {
    Postpone(*restored, "connectivity reports " + base::NameOf(connectivity->CurrentState()));
    co_return nullptr;
  }
  const std::int64_t budgetMs = std::max(needs_.settings->ResolveInitTimeoutMs() / 2, 1);
  const std::string formerId = NakamaDeviceId::GetLegacy(*needs_.settings, *needs_.identityService);
  const auto reach = [calls, restored, formerId](base::CancellationToken limit) {
    return ReachAccountIfMintAsync(calls, restored, formerId, std::move(limit));
  };
  const base::SharedTask<SessionRef> reaching = WithinTimeAsync<SessionRef>(budgetMs, reach, token);
  co_await base::Settled(reaching);
  token.ThrowIfCancelled();
  if (const std::exception_ptr error = reaching.Failure()) {
    Postpone(*restored, base::Format("the account that this device reaches could not be found out ({}: {})",
                                     base::TypeNameOf(error), base::MessageOf(error)));
    co_return nullptr;
  }
  const SessionRef reached = reaching.Result();
  co_return reached&& Replace(*restored, *reached) ? reached : nullptr;
}

bool RolledBackSessionGuard::Replace(const Session& mint, const Session& reached) {
  SessionOwnerRecord& owner = needs_.tokenStore.Owner();
  const std::string expected = owner.Owner();
  if (reached.UserId != expected) {
    NakamaLogger::Auth().Warn(
        "Stored session for user {} comes from a rolled-back build, but the sticky id reaches {}, not the last saved "
        "user {}. Keeping it.",
        mint.UserId, reached.UserId, expected);
    return false;
  }
  owner.MarkDiscarded(mint.UserId);
  needs_.tokenStore.DiscardTokensKeepOwner();
  NakamaLogger::Auth().Warn(
      "Stored session for user {} was minted by a rolled-back build through the unlinked legacy sticky id. Signing in "
      "to {}, the account the sticky id reaches.",
      mint.UserId, expected);
  needs_.trackerRegistry->NotifyRolledBackSessionDiscarded(NakamaAuthProviderManager::PlatformLoginType, mint.UserId,
                                                           expected);
  return true;
}

// The record of owners stays as it is, so that the next launch looks again.
void RolledBackSessionGuard::Postpone(const Session& restored, const std::string& reason) {
  needs_.tokenStore.Owner().Hold(restored.UserId);
  NakamaLogger::Auth().Warn(
      "Stored session for user {} may have been minted by a rolled-back build, but {}. Keeping it for this launch; "
      "checking again next launch.",
      restored.UserId, reason);
}

}  // namespace server
