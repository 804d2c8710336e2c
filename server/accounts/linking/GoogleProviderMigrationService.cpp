#include "server/accounts/linking/GoogleProviderMigrationService.h"

#include "base/Errors.h"
#include "sdk/core/AsyncExtensions.h"
#include "server/accounts/linking/NakamaPlatformLinkInfoFetcher.h"
#include "server/core/calls/ReadyClient.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {
using base::SharedTask;
using Group = AuthIdentityGroup;
using Trigger = GoogleMigrationTrigger;
using Type = NakamaLoginType;

namespace {
constexpr auto tag = "GoogleProviderMigrationService";
const sdk::LogCategory& Log() { return NakamaLogger::Linking(); }
std::string Name(Type loginType) { return NakamaLoginTypeNames::ToName(loginType); }
}  // namespace

SharedTask<GoogleMigrationResult> GoogleProviderMigrationService::MigrateGoogleProviderAsync(
    Type target, Token token, Trigger trigger, std::string expectedUserId) {
  if (NakamaAuthProviderMapping::ToIdentityGroup(target) != Group::Google) {
    Log().WarnTag(tag, "MigrateGoogleProviderAsync called with non-Google provider {}; ignoring.", Name(target));
    co_return Result::NotNeeded(target, target);
  }
  const Result failed = Result::Failed({}, target);
  const auto entering = co_await base::Settled(oneAtATime_.Enter(token));
  if (entering.Failure()) co_return failed;
  const auto migrating = co_await base::Settled(MigrateInTurnAsync(target, token, trigger, expectedUserId));
  oneAtATime_.Leave();
  if (migrating.HasSucceeded()) co_return migrating.Result();
  if (migrating.HasFailed()) {
    Log().ErrorTag(tag, "Google provider migration failed unexpectedly: {}", base::MessageOf(migrating.Failure()));
  }
  co_return failed;
}

SharedTask<GoogleMigrationResult> GoogleProviderMigrationService::MigrateInTurnAsync(Type target, Token token,
                                                                                     Trigger trigger,
                                                                                     std::string expectedUserId) {
  if (trigger == Trigger::Manual) {
    const auto call = [self = shared_from_this(), target](Token until) {
      return self->MigrateAsync(target, std::move(until), Trigger::Manual);
    };
    co_return co_await GuardAsync({}, target, call, token);
  }
  if (expectedUserId.empty() || needs_.handler->UserId() == expectedUserId) {
    co_return co_await MigrateAsync(target, token, trigger);
  }
  Log().InfoTag(tag, "Automatic Google migration skipped: user {} is no longer signed in.", expectedUserId);
  co_return Result::Failed({}, target);
}

SharedTask<GoogleMigrationResult> GoogleProviderMigrationService::GuardAsync(
    From from, Type target, std::function<SharedTask<Result>(Token)> call, Token token) {
  return accountCalls_->RunAsync<Result>("MigrateGoogleProviderAsync", std::move(call),
                                         Result::RefusedPlatformAccountSwitch(from, target),
                                         Result::Failed(from, target), std::move(token));
}

SharedTask<GoogleMigrationResult> GoogleProviderMigrationService::MigrateAsync(Type target, Token token,
                                                                               Trigger trigger) {
  const std::string userId = needs_.handler->UserId();
  const LinkedProvidersSnapshot linked = (co_await linkedProviders_->ReconcileCoreAsync(token)).Linked;
  if (!linked.IsGroupLinked(Group::Google)) co_return Result::NotNeeded({}, target);
  if (linked.IsLinked(target)) co_return Result::NotNeeded(target, target);
  const From from = LinkedProvidersService::FindLinkedGoogleProvider(linked, target);
  if (!from) {
    if (needs_.handler->UserId() != userId) {
      Log().WarnTag(tag,
                    "Migration aborted: the signed-in player changed during the reconcile (a logout or another "
                    "sign-in); nothing was recorded.");
      co_return Result::Failed({}, target);
    }
    Log().InfoTag(tag, "Google is linked with no recorded provider; adopting {} locally without re-linking.",
                  Name(target));
    co_await linkedProviders_->AdoptLinkedProviderAsync(target);
    co_return Result::NotNeeded({}, target);
  }
  if (trigger == Trigger::Automatic && target == Type::GoogleSignIn) {
    Log().InfoTag(tag,
                  "Deferring Google Sign-In migration from {} to explicit MigrateGoogleProviderAsync() — Sign-In token "
                  "fetch may require user interaction.",
                  Name(*from));
    co_return Result::Deferred(*from, target);
  }
  const Result failed = Result::Failed(from, target);
  const auto authenticator = needs_.GetAuthenticator(tag, target);
  if (!authenticator) {
    Log().ErrorTag(tag, "Cannot migrate Google link: authenticator for {} not available.", Name(target));
    co_return failed;
  }
  Log().WarnTag(tag,
                "Migrating Google link from {0} to {1} (unlink + relink); the backend google_id will follow the {1} "
                "account.",
                Name(*from), Name(target));
  const auto fetched = co_await NakamaPlatformLinkInfoFetcher::FetchAsync(needs_.identityService, target, token);
  if (!fetched.Info || fetched.Info->Token.empty()) {
    Log().WarnTag(tag, "Could not acquire {} token for migration ({}); keeping the existing Google link.", Name(target),
                  fetched.EarlyResult ? base::NameOf(*fetched.EarlyResult) : "");
    co_return failed;
  }
  const auto relink = [self = shared_from_this(), authenticator, info = *fetched.Info, old = *from,
                       userId](Token until) {
    return self->UnlinkAndRelinkAsync(authenticator, info, old, userId, std::move(until));
  };
  if (trigger == Trigger::Manual) co_return co_await relink(token);  // a manual call is guarded already
  co_return co_await GuardAsync(*from, target, relink, token);
}

// Asks the server, since a call may be carried out although its answer was lost. Empty if the server does not answer.
SharedTask<std::optional<bool>> GoogleProviderMigrationService::HasGoogleLinkAsync() const {
  constexpr std::int64_t readMs = 5000;
  const auto reading = co_await base::Settled(needs_.ReadAccountAsync(readMs));
  if (reading.Failure()) co_return std::nullopt;
  co_return NakamaAuthProviderMapping::IsGroupLinkedOnServer(Group::Google, reading.Result());
}

static void LogUnlinked(const SharedTask<LinkResult>& linking) {
  if (linking.WasCancelled()) {
    Log().ErrorTag(tag,
                   "Migration re-link cancelled after unlink; the Google identity is temporarily unlinked (device "
                   "session unaffected).");
  } else if (linking.Failure()) {
    Log().ErrorTag(tag,
                   "Migration re-link threw after unlink: {}. The Google identity is temporarily unlinked (device "
                   "session unaffected).",
                   base::MessageOf(linking.Failure()));
  } else {
    Log().ErrorTag(tag,
                   "Migration re-link failed ({}) after unlink. The Google identity is temporarily unlinked (device "
                   "session unaffected).",
                   base::NameOf(linking.Result()));
  }
}

SharedTask<GoogleMigrationResult> GoogleProviderMigrationService::UnlinkAndRelinkAsync(
    std::shared_ptr<INakamaAuthenticator> authenticator, NakamaAuthenticatorInfo info, Type from, std::string userId,
    Token token) {
  const Type target = info.LoginType;
  const auto isStillThere = [&] { return needs_.handler->UserId() == userId; };
  if (!isStillThere()) {
    Log().ErrorTag(
        tag,
        "Migration aborted: the signed-in player changed during the migration (a logout or another sign-in); "
        "nothing was sent.");
    co_return Result::Failed(from, target);
  }
  const auto client = GetReadyClient<IAccountClient>(*needs_.server);
  const auto unlinking =
      co_await base::Settled(sdk::InvokeAsync([=] { return authenticator->UnlinkAsync(client, std::nullopt, token); }));
  const bool isUnlinked = unlinking.HasSucceeded() && unlinking.Result();
  if (!isUnlinked && (!isStillThere() || co_await HasGoogleLinkAsync() != false)) {
    if (unlinking.WasCancelled()) co_return Result::Failed(from, target);
    if (unlinking.Failure()) std::rethrow_exception(unlinking.Failure());
    Log().ErrorTag(tag, "Migration aborted: failed to unlink the existing Google identity.");
    co_return Result::Failed(from, target);
  }
  if (!isStillThere()) {
    Log().ErrorTag(tag,
                   "Migration re-link skipped: the signed-in player changed after the unlink (a logout or another "
                   "sign-in). The Google identity is unlinked.");
    co_return Result::FailedAfterUnlink(from, target);
  }
  const auto account = needs_.handler->TryGetAnnouncedAccount();
  // Ends with the session: another player must not get the link.
  const base::CancellationSource until({token, account ? account->Scope : Token()});
  const auto linking = co_await base::Settled(
      sdk::InvokeAsync([=, token = until.Token()] { return authenticator->LinkAsync(client, info, token); }));
  const bool isLinked = linking.HasSucceeded() && linking.Result() == LinkResult::Success;
  const bool mayBeLinked = linking.Failure() || linking.Result() == LinkResult::Cancel;
  if (!isLinked && !(mayBeLinked && isStillThere() && co_await HasGoogleLinkAsync() == true)) {
    LogUnlinked(linking);
    if (isStillThere()) co_await linkedProviders_->RemoveLinkedGroupAsync(from);
    co_return Result::FailedAfterUnlink(from, target);
  }
  const bool hasOther = isStillThere() && co_await linkedProviders_->FinalizeGoogleMigrationAsync(target, token);
  Log().InfoTag(tag, "Migrated Google link from {} to {} (accountChanged={}).", Name(from), Name(target),
                hasOther ? "True" : "False");
  co_return Result::Migrated(from, target, hasOther);
}

}  // namespace server
