#pragma once
#include <memory>
#include <string>

#include "sdk/identity/IIdentityService.h"
#include "server/core/session/LegacyMigration.h"
#include "server/core/settings/NakamaSettingsAsset.h"

namespace server {

// The built-in migrator. Earlier releases signed in with another id of the device, the legacy sticky id. This class
// remembers in the preferences how far the migration to the current id has come, anew for each current id. Main thread.
class StickyIdDeviceMigrator : public ILegacyDeviceMigrator {
 public:
  StickyIdDeviceMigrator(std::shared_ptr<sdk::IIdentityService> identityService,
                         std::shared_ptr<const NakamaSettingsAsset> settings);

  bool IsMigrationComplete() const override;  // also true if there is no legacy id
  std::string GetLegacyDeviceId() override { return FindLegacyId(); }
  // Always returns Abort: this migration never merges two accounts, and the signed-in one stays.
  base::SharedTask<LegacyMigrationChoice> ResolveConflictAsync(LegacyAccountConflict conflict,
                                                               base::CancellationToken token) override;
  void OnMigrationFinished(LegacyMigrationResult result) override;
  virtual void SetMigrationComplete(bool complete);  // false: the migration begins again

  // Call it at the start of each sign-in. If neither this launch nor an earlier one had a session, there is no player
  // to migrate.
  void NoteLaunch(bool hasStoredSession, const std::string& storedUserId);
  void NoteLogout();                  // afterwards the old id cannot bring back the account that the player has left
  static std::string MigratedTo();    // the id that was current when the migration was completed; empty if it was not
  static std::string ReadOverride();  // an old id that support has set by hand; empty if there is none

  // Call RecordBlocked if the current id belongs to somebody else's account. `blockedUserId`: the signed-in player,
  // whom the current id cannot sign in. IsBlockedByDeviceIdOwner then returns true, and this device signs in with the
  // old id. RecordBlocked has no effect if another player than `blockedUserId` was signed in when the migration began.
  bool IsBlockedByDeviceIdOwner() const;
  void RecordBlocked(const std::string& blockedUserId) const;

  // ---- the old id that must still be removed from the account; texts are empty if there is none ----
  static std::string PendingUnlink();
  static std::string PendingUnlinkUser();  // the account's user; empty if unknown
  static std::string AbandonedUnlink();    // the id that could not be removed
  static void NotePendingUnlink(const std::string& legacyDeviceId, const std::string& userId);
  static void ClearPendingUnlink();
  static void AbandonPendingUnlink();
  static int UnlinkAttempts();
  static int IncrementUnlinkAttempts();
  // Returns true if an id was pending for this user.
  static bool ClearPendingUnlinkForDeletedAccount(const std::string& deletedUserId);

 private:
  std::string CurrentId() const;
  std::string FindLegacyId() const;
  static bool HasOverride() { return !ReadOverride().empty(); }
  const std::shared_ptr<sdk::IIdentityService> identity_;
  const std::shared_ptr<const NakamaSettingsAsset> settings_;
};

}  // namespace server
