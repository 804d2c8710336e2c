#pragma once
#include <memory>
#include <string>

#include "sdk/identity/IIdentityService.h"
#include "server/core/session/LegacyMigration.h"
#include "server/core/settings/NakamaSettingsAsset.h"

namespace server {

// Earlier releases signed in with another id of the device, the legacy sticky id. This remembers how far the way from
// there to today's id has been gone, in the preferences, for each of today's ids anew. Main thread.
class StickyIdDeviceMigrator : public ILegacyDeviceMigrator {
 public:
  StickyIdDeviceMigrator(std::shared_ptr<IIdentityService> identityService,
                         std::shared_ptr<const NakamaSettingsAsset> settings);

  bool IsMigrationComplete() const override;  // also when there is no such id
  std::string GetLegacyDeviceId() override { return FindLegacyId(); }
  // Two accounts are never joined on this way: the one that is signed in stays.
  base::SharedTask<LegacyMigrationChoice> ResolveConflictAsync(LegacyAccountConflict conflict,
                                                               base::CancellationToken token) override;
  void OnMigrationFinished(LegacyMigrationResult result) override;
  virtual void SetMigrationComplete(bool complete);  // false: the way is to be gone again

  // At the start of each sign-in. Without a session, of this launch or an earlier one, there is nobody to lead over.
  void NoteLaunch(bool hasStoredSession, const std::string& storedUserId);
  void NoteLogout();                  // the old id must not bring back the account that the player has left
  static std::string MigratedTo();    // which of today's ids the way has led to; empty for none
  static std::string ReadOverride();  // an old id that support has set by hand; empty for none

  // Today's id leads to another account: then this device signs in with the old one.
  bool IsBlockedByDeviceIdOwner() const;
  void RecordBlocked(const std::string& blockedUserId) const;

  // ---- the old id that is still to be taken off the account; empty texts for none ----
  static std::string PendingUnlink();
  static std::string PendingUnlinkUser();  // whose account it is; empty when nobody knows
  static std::string AbandonedUnlink();    // the one that could not be taken off
  static void NotePendingUnlink(const std::string& legacyDeviceId, const std::string& userId);
  static void ClearPendingUnlink();
  static void AbandonPendingUnlink();
  static int IncrementUnlinkAttempts();
  static bool ClearPendingUnlinkForDeletedAccount(const std::string& deletedUserId);  // whether it was his

 private:
  std::string CurrentId() const;
  std::string FindLegacyId() const;
  static bool HasOverride() { return !ReadOverride().empty(); }
  const std::shared_ptr<IIdentityService> identity_;
  const std::shared_ptr<const NakamaSettingsAsset> settings_;
};

}  // namespace server
