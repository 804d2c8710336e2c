/*
 * Decides whether a restored session came from an older build that used the former device id, and
 * if so replaces it. TryReplaceAsync first judges by local data, then by connectivity, then reads
 * the account and signs the device in, and finally compares the player reached with the recorded
 * owner. When the session stays, the owner record carries the decision: it is either released,
 * which settles the matter, or held, so that the next launch asks again.
 */
#include "server/auth/RolledBackSessionGuard.h"

#include <algorithm>

#include "base/Time.h"
#include "server/accounts/legacy/StickyIdDeviceMigrator.h"
#include "server/auth/NakamaAuthenticatorBuilder.h"
#include "server/core/calls/TimeLimit.h"
#include "server/core/session/NakamaDeviceId.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {
using sdk::NetworkState;

RolledBackSessionGuard::RolledBackSessionGuard(Needs needs) : needs_(std::move(needs)) {
  // The checks read the member, because the parameter has been moved from. The connectivity
  // service and the tracker registry are not checked here, since their users test them for null.
  base::Given(needs_.settings.get(), "settings");
  base::Given(needs_.identityService.get(), "identityService");
  base::Given(needs_.isLegacyMigrationPending, "isLegacyMigrationPending");
}

// Returning the id does not clear it. Without stored tokens, a second call gives the same id
// again.
std::string RolledBackSessionGuard::TakePendingDiscardedUserId(bool hasStoredTokens) {
  SessionOwnerRecord& owner = needs_.tokenStore.Owner();
  const std::string discarded = owner.DiscardedUserId();
  if (discarded.empty() || !hasStoredTokens) return discarded;
  owner.ClearDiscarded();
  return "";
}

RolledBackSessionGuard::Eligibility RolledBackSessionGuard::Evaluate(const std::string& storedUserId) {
  const std::string current = NakamaDeviceId::Get(*needs_.settings, *needs_.identityService);
  // Without the current id, the move from the former id always looks unfinished.
  const bool isOnTheWay = !current.empty() && needs_.isLegacyMigrationPending();
  const bool isPossible = needs_.settings->useStickyId && !NakamaDeviceId::UsesDeviceBoundStickyId &&
                          !StickyIdDeviceMigrator::MigratedTo().empty() && !isOnTheWay &&
                          needs_.tokenStore.Owner().WasOverwrittenByOlderBuild(storedUserId);
  // This comes before the test for unreadable ids, so a missing id postpones the decision only for
  // a session that is already suspicious.
  if (!isPossible) return Eligibility::NotApplicable;
  const std::string former = NakamaDeviceId::GetLegacy(*needs_.settings, *needs_.identityService);
  if (former.empty() || current.empty()) return Eligibility::Undecidable;
  // With former id A, current id B and a finished move to B, the session is a candidate. If the
  // move went to C, or A equals B, it is not: with equal ids, the older build would have signed in
  // with the same id as this one.
  return former == current || StickyIdDeviceMigrator::MigratedTo() != current ? Eligibility::NotApplicable
                                                                              : Eligibility::Candidate;
}

bool RolledBackSessionGuard::CouldBeRolledBackMint(const std::string& storedUserId) {
  // Undecidable counts as possible here, so unreadable ids give true.
  return Evaluate(storedUserId) != Eligibility::NotApplicable;
}

// Returns true if only the device's former id leads to the account. With any other login, the player uses the account
// on purpose.
static bool IsLegacyMint(const Account& account, const std::string& formerId) {
  // The user part may be missing; then the email and the devices decide. The four ids are joined
  // so that one test shows whether any of them is set.
  const auto& user = account.User;
  const bool hasLogin = !account.Email.empty() ||
                        (user && !(user->GoogleId + user->AppleId + user->GameCenterId + user->FacebookId).empty());
  return !hasLogin && std::ranges::find(account.Devices, formerId, &Device::Id) != account.Devices.end();
}

// Reads the account and signs the device in, both within the time that the start can spare. Returns null if the
// restored session stays.
base::SharedTask<SessionRef> RolledBackSessionGuard::ReachStickyIdAccountIfMintAsync(SessionRef restored,
                                                                                     std::string legacyStickyId,
                                                                                     Calls calls,
                                                                                     base::CancellationToken token) {
  // Both calls share one deadline at half of the start's time limit. With a limit of 10000 ms they
  // have 5 s together: if the read takes 3 s, 2 s remain for the sign-in.
  const double end = base::Uptime() + std::max(needs_.settings->ResolveInitTimeoutMs() / 2, 1) / 1000.0;
  const auto leftMs = [end] {
    // Stays at 1 ms or more, even when the deadline has already passed.
    return std::max(static_cast<std::int64_t>((end - base::Uptime()) * 1000), std::int64_t{1});
  };
  const auto read = [calls, restored](base::CancellationToken limit) {
    return calls.readAccount(restored->Token, std::move(limit));
  };
  const auto reading = co_await base::Settled(WithinTimeAsync<Account>(leftMs(), read, token));
  // Must come before the look at the failure. Otherwise a cancelled start would be treated as an
  // unreadable account and would postpone the decision.
  token.ThrowIfCancelled();
  if (reading.Failure()) {
    Postpone(*restored, "its account could not be read", reading.Failure());
    co_return nullptr;
  }
  if (!IsLegacyMint(reading.Result(), legacyStickyId)) {
    NakamaLogger::Auth().Info(
        "Stored session for user {} was written by an older SDK build for an account with a login or without the "
        "legacy sticky id: a real account change, kept.",
        restored->UserId);
    // The server has given a clear answer, so there is nothing to check at the next launch. A
    // failed read leaves the question open and is postponed instead.
    KeepForGood();
    co_return nullptr;
  }
  const auto signingIn = co_await base::Settled(WithinTimeAsync<SessionRef>(leftMs(), calls.authenticateDevice, token));
  token.ThrowIfCancelled();
  // This session is not in use yet. Replace first compares its player with the recorded owner.
  if (!signingIn.Failure()) co_return signingIn.Result();
  Postpone(*restored, "the sticky id could not be authenticated", signingIn.Failure());
  co_return nullptr;
}

base::SharedTask<SessionRef> RolledBackSessionGuard::TryReplaceAsync(SessionRef restored, std::string storedUserId,
                                                                     Calls calls, base::CancellationToken token) {
  base::Given(calls.readAccount, "readAccount");
  base::Given(calls.authenticateDevice, "authenticateDevice");
  const Eligibility eligibility = Evaluate(storedUserId);
  if (eligibility == Eligibility::NotApplicable) {
    KeepForGood();
    co_return nullptr;
  }
  if (eligibility == Eligibility::Undecidable) {
    Postpone(*restored, "the device ids are not readable yet");
    co_return nullptr;
  }
  const auto& connectivity = needs_.connectivityService;
  // Without a connectivity service, the server is simply asked. Any state other than Connected
  // postpones at once, without spending the time limit.
  if (connectivity && connectivity->CurrentState() != NetworkState::Connected) {
    Postpone(*restored, "connectivity reports " + base::NameOf(connectivity->CurrentState()));
    co_return nullptr;
  }
  const std::string legacyStickyId = NakamaDeviceId::GetLegacy(*needs_.settings, *needs_.identityService);
  const SessionRef reached = co_await ReachStickyIdAccountIfMintAsync(restored, legacyStickyId, calls, token);
  // If nothing was reached, the session stays and Replace must not run, since it would dereference
  // null.
  co_return reached&& Replace(*restored, *reached) ? reached : nullptr;
}

bool RolledBackSessionGuard::Replace(const Session& mint, const Session& reached) {
  SessionOwnerRecord& owner = needs_.tokenStore.Owner();
  const std::string expected = owner.Owner();
  // The stored tokens are given up only if the sign-in leads to the player who was last recorded
  // as owner. Any other account might be the wrong one too.
  if (reached.UserId != expected) {
    NakamaLogger::Auth().Warn(
        "Stored session for user {} comes from a rolled-back build, but the sticky id reaches {}, not the last saved "
        "user {}. Keeping it.",
        mint.UserId, reached.UserId, expected);
    KeepForGood();
    return false;
  }
  // The mark is written before the tokens are deleted. If the app stops in between, the next
  // launch still has tokens, and TakePendingDiscardedUserId drops the mark. In the reverse order,
  // the discarded id could be lost.
  owner.MarkDiscarded(mint.UserId);
  needs_.tokenStore.DiscardTokensKeepOwner();
  NakamaLogger::Auth().Warn(
      "Stored session for user {} was minted by a rolled-back build through the unlinked legacy sticky id. Signing in "
      "to {}, the account the sticky id reaches.",
      mint.UserId, expected);
  // The replacement is already done here, so it counts even if nobody can be notified.
  if (!needs_.trackerRegistry) return true;
  needs_.trackerRegistry->NotifyRolledBackSessionDiscarded(NakamaAuthenticatorBuilder::GetPlatformLoginType(),
                                                           mint.UserId, expected);
  return true;
}

// The next save records this player as the owner, even if an earlier recovery has held the record for this decision.
void RolledBackSessionGuard::KeepForGood() { needs_.tokenStore.Owner().Hold(""); }

// Leaves the record of the owner unchanged, so that the next launch checks again.
void RolledBackSessionGuard::Postpone(const Session& restored, const std::string& reason,
                                      const std::exception_ptr& failure) {
  const std::string detail =
      failure ? base::Format(" ({}: {})", base::TypeNameOf(failure), base::Describe(failure)) : "";
  // Without this hold, the next save for this player would make them the recorded owner, and the
  // disagreement that Evaluate looks for would be gone.
  needs_.tokenStore.Owner().Hold(restored.UserId);
  NakamaLogger::Auth().Warn(
      "Stored session for user {} may have been minted by a rolled-back build, but {}{}. Keeping it for this launch; "
      "checking again next launch.",
      restored.UserId, reason, detail);
}

}  // namespace server
