/*
 * Checks the context once, builds the parts of the migration around it, and hands each step of a
 * sign-in to the part that does it. The parts share the context, the selected migrator and the
 * record, so what one step notes is seen by the next.
 */
#include "server/accounts/legacy/LegacyAccountMigration.h"

namespace server {

static LegacyMigrationContext Checked(LegacyMigrationContext context) {
  base::Given(context.server.get(), "server");
  base::Given(context.settings.get(), "settings");
  base::Given(context.identityService.get(), "identityService");
  base::Given(context.deviceAuth.get(), "deviceAuthExecutor");
  return context;
}

// The members are initialised in the order of their declaration, and the parts keep references to
// `context_`, `selection_` and `record_`. These must therefore stay declared before the parts that
// use them, and `builtIn_` before the selection and the verifier.
LegacyAccountMigration::LegacyAccountMigration(LegacyMigrationContext context)
    : context_(Checked(std::move(context))),
      builtIn_(std::make_shared<StickyIdDeviceMigrator>(context_.identityService, context_.settings)),
      selection_(context_.settings, builtIn_),
      decider_(context_.settings),
      record_(context_, selection_),
      resolver_(context_, selection_, record_),
      verifier_(context_, selection_, *builtIn_, record_),
      unlinker_(context_) {}

bool LegacyAccountMigration::IsPending() {
  return !record_.IsVerified() && !selection_.IsMigrationComplete() && !selection_.LegacyDeviceId().empty();
}

void LegacyAccountMigration::NoteLaunch(bool hasStoredSession, const std::string& storedUserId) {
  decider_.StartAttempt();
  builtIn_->NoteLaunch(hasStoredSession, storedUserId);
}

base::SharedTask<INakamaApiClient::DeviceLogin> LegacyAccountMigration::ChooseLoginAsync(
    std::shared_ptr<INakamaApiClient> client, Token token) {
  const std::string legacyId = selection_.LegacyDeviceId(), deviceId = context_.DeviceId(),
                    morvikId = context_.identityService->GetMorvikId();
  const bool isBuiltIn = selection_.IsBuiltInActive();
  // Only the built-in migrator fails without a current id.
  if (isBuiltIn && deviceId.empty()) throw MissingDeviceIdException(context_.settings->useStickyId, "settings");
  const bool isEligible = isBuiltIn && !builtIn_->IsBlockedByDeviceIdOwner();
  // With the old id "a" and the current id "b", true gives a login with "b" that names "a" as the
  // previous id. False gives a login with "a" alone, and "b" is left to be linked by FinishAsync.
  if (co_await decider_.DecideAsync(client, isEligible, token)) {
    co_return {.deviceId = deviceId, .morvikId = morvikId, .previousDeviceId = legacyId};
  }
  co_return {.deviceId = legacyId, .morvikId = morvikId};
}

// Coroutines, so that this object and its parts live until the call has ended.

base::SharedTask<LegacyMigrationDecision> LegacyAccountMigration::ResolveAsync(SessionRef session, Token token) {
  // Asked again, since the answer may have changed since the caller's check. In this case the
  // resolver is not called, and no new attempt begins in the record.
  if (!IsPending()) co_return LegacyMigrationDecision::Done(LegacyMigrationResult::NotNeeded);
  co_return co_await resolver_.ResolveAsync(session, decider_.ConsumeServerResolved(), token);
}
base::SharedTask<LegacyMigrationResult> LegacyAccountMigration::FinishAsync(Token token) {
  co_return co_await verifier_.FinishAsync(token);
}
base::SharedTask<> LegacyAccountMigration::EnsureLegacyStickyIdUnlinkedAsync(Token token) {
  co_await unlinker_.EnsureUnlinkedAsync(token);
}

}  // namespace server
