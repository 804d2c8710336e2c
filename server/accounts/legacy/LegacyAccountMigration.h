#pragma once
#include "server/accounts/legacy/LegacyAccountResolver.h"
#include "server/accounts/legacy/LegacyLinkVerifier.h"
#include "server/accounts/legacy/LegacyStickyIdUnlinker.h"
#include "server/accounts/legacy/StickyIdPreviousDeviceDecider.h"

namespace server {

// Moves players of earlier releases, who signed in with another id of their device, to the current id. The account is
// found by the old id, gets the current id, and loses the old one. The authentication handler calls this in each
// sign-in:
//
//   1. NoteLaunch
//   2. only if IsPending returns true: ChooseLoginAsync, if there is no session; then ResolveAsync; then FinishAsync,
//      if the result of ResolveAsync has ShouldFinish
//   3. EnsureLegacyStickyIdUnlinkedAsync
//
// Main thread, one sign-in at a time. Steps that fail are tried again at the next sign-in.
class LegacyAccountMigration : public std::enable_shared_from_this<LegacyAccountMigration> {
 public:
  using Token = base::CancellationToken;
  explicit LegacyAccountMigration(LegacyMigrationContext context);

  bool IsPending();  // an old id may still lead to the player's account
  std::shared_ptr<const LegacyMigrationDiagnostics> LastAttempt() const { return record_.LastAttempt(); }
  void NoteLaunch(bool hasStoredSession, const std::string& storedUserId);
  void NoteLogout() { builtIn_->NoteLogout(); }
  void ResetServerSupport() { decider_.ResetServerSupport(); }

  // Returns the ids for the sign-in of a device without a session, while the migration is pending.
  base::SharedTask<INakamaApiClient::DeviceLogin> ChooseLoginAsync(std::shared_ptr<INakamaApiClient> client,
                                                                   Token token);
  // Call ResolveAsync, FinishAsync and EnsureLegacyStickyIdUnlinkedAsync when the session is the current one. They fail
  // only if they are cancelled. ResolveAsync also fails with LegacyDeviceAuthenticationTimeoutException.
  base::SharedTask<LegacyMigrationDecision> ResolveAsync(SessionRef session, Token token);
  base::SharedTask<LegacyMigrationResult> FinishAsync(Token token);
  base::SharedTask<> EnsureLegacyStickyIdUnlinkedAsync(Token token);
  static bool IsLegacyStickyIdUnlinkPending() { return LegacyStickyIdUnlinker::IsPending(); }

 private:
  const LegacyMigrationContext context_;
  const std::shared_ptr<StickyIdDeviceMigrator> builtIn_;
  LegacyMigratorSelection selection_;
  StickyIdPreviousDeviceDecider decider_;
  LegacyMigrationRecord record_;
  LegacyAccountResolver resolver_;
  LegacyLinkVerifier verifier_;
  LegacyStickyIdUnlinker unlinker_;
};

}  // namespace server
