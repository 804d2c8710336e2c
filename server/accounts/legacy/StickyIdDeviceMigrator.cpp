#include "server/accounts/legacy/StickyIdDeviceMigrator.h"

#include "base/Letters.h"
#include "engine/platform/Preferences.h"
#include "server/accounts/legacy/StickyIdBlockState.h"
#include "server/core/session/NakamaDeviceId.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {
using engine::Preferences;

static constexpr auto migratedTo = "nakama.sticky_id.migrated_to";
static constexpr auto armedFor = "nakama.sticky_id.transition_armed";
static constexpr auto legacyOverride = "nakama.sticky_id.legacy_override";  // set by hand, for support
static constexpr auto unlinkPending = "nakama.sticky_id.unlink_pending";
static constexpr auto unlinkUser = "nakama.sticky_id.unlink_pending_user";
static constexpr auto unlinkAttempts = "nakama.sticky_id.unlink_pending_attempts";
static constexpr auto unlinkAbandoned = "nakama.sticky_id.unlink_abandoned";

static void SetOrDelete(const char* key, const std::string& value) {
  value.empty() ? Preferences::Delete(key) : Preferences::Set(key, value);
}

StickyIdDeviceMigrator::StickyIdDeviceMigrator(std::shared_ptr<sdk::IIdentityService> identityService,
                                               std::shared_ptr<const NakamaSettingsAsset> settings)
    : identity_(std::move(identityService)), settings_(std::move(settings)) {
  if (!identity_) throw base::ArgumentNullError("identityService");
  if (!settings_) throw base::ArgumentNullError("settings");
}

std::string StickyIdDeviceMigrator::CurrentId() const { return NakamaDeviceId::Get(*settings_, *identity_); }

std::string StickyIdDeviceMigrator::ReadOverride() {
  const std::string id = Preferences::GetText(legacyOverride);
  return base::IsBlank(id) ? "" : id;
}

std::string StickyIdDeviceMigrator::FindLegacyId() const {
  if (HasOverride()) return ReadOverride();
  const std::string id = NakamaDeviceId::GetLegacy(*settings_, *identity_);
  return id == CurrentId() ? "" : id;
}

// ---- the migration from one id to the other ----

std::string StickyIdDeviceMigrator::MigratedTo() { return Preferences::GetText(migratedTo); }

bool StickyIdDeviceMigrator::IsMigrationComplete() const {
  const std::string target = MigratedTo();
  return (!target.empty() && target == CurrentId()) || FindLegacyId().empty();
}

void StickyIdDeviceMigrator::SetMigrationComplete(bool complete) {
  if (!complete) {
    Preferences::Delete(migratedTo);
    return StickyIdBlockState::ClearBlock();
  }
  const std::string current = CurrentId();
  if (current.empty()) {
    return NakamaLogger::Auth().Warn(
        "Sticky-id transition: cannot record completion, the current sticky id is not available yet.");
  }
  Preferences::Set(migratedTo, current);
  Preferences::Delete(armedFor);
  StickyIdBlockState::ClearArmedUser();
  StickyIdBlockState::ClearBlock();
}

void StickyIdDeviceMigrator::NoteLaunch(bool hasStoredSession, const std::string& storedUserId) {
  const std::string current = CurrentId(), armed = Preferences::GetText(armedFor);
  if (HasOverride()) return;
  if (current.empty()) {  // a later launch will know the id, but may no longer have a session
    if (hasStoredSession && armed.empty() && MigratedTo().empty()) StickyIdBlockState::NoteArmed(storedUserId);
    return;
  }
  if (IsMigrationComplete()) return;
  if (hasStoredSession) {
    if (armed == current) return;
    Preferences::Set(armedFor, current);
    if (armed.empty()) StickyIdBlockState::NoteArmed(storedUserId);
  } else if (armed == current || (armed.empty() && !StickyIdBlockState::ArmedUser().empty())) {
    Preferences::Set(armedFor, current);
    NakamaLogger::Auth().Info(
        "No stored Nakama session, but the sticky-id transition was armed by an earlier launch that had one; keeping "
        "it pending so the legacy sticky id is still tried.");
  } else {
    SetMigrationComplete(true);
    NakamaLogger::Auth().Info(
        "No stored Nakama session on this install, so there is nothing to recover through the legacy sticky id. "
        "Recording the current sticky id as migrated; the legacy id is never tried.");
  }
}

void StickyIdDeviceMigrator::NoteLogout() {
  if (HasOverride()) return;
  Preferences::Delete(armedFor);  // also if the ids cannot be read now
  StickyIdBlockState::ClearArmedUser();
  if (IsMigrationComplete()) return;
  SetMigrationComplete(true);
  NakamaLogger::Auth().Info(
      "Logout while the sticky-id transition was pending: recording the current sticky id as migrated so the legacy "
      "sticky id cannot recover the account the player just left.");
}

base::SharedTask<LegacyMigrationChoice> StickyIdDeviceMigrator::ResolveConflictAsync(LegacyAccountConflict,
                                                                                     base::CancellationToken) {
  co_return LegacyMigrationChoice::Abort;
}

void StickyIdDeviceMigrator::OnMigrationFinished(LegacyMigrationResult result) {
  using enum LegacyMigrationResult;
  if (result == Aborted) {
    NakamaLogger::Auth().Info(
        "Sticky-id transition declined: the account this launch ended on does not carry the legacy sticky id. "
        "Recording the current sticky id as migrated; nothing was merged and the legacy account was not touched "
        "(support can look it up by the legacy id).");
  }
  if (result == Migrated || result == AlreadyMigrated || result == Aborted) SetMigrationComplete(true);
}

// ---- a current id that leads to another account ----

bool StickyIdDeviceMigrator::IsBlockedByDeviceIdOwner() const { return StickyIdBlockState::IsPinned(CurrentId()); }
void StickyIdDeviceMigrator::RecordBlocked(const std::string& blockedUserId) const {
  StickyIdBlockState::Record(CurrentId(), blockedUserId);
}

// ---- the old id that is still on the account ----

std::string StickyIdDeviceMigrator::PendingUnlink() { return Preferences::GetText(unlinkPending); }
std::string StickyIdDeviceMigrator::PendingUnlinkUser() { return Preferences::GetText(unlinkUser); }
std::string StickyIdDeviceMigrator::AbandonedUnlink() { return Preferences::GetText(unlinkAbandoned); }

void StickyIdDeviceMigrator::NotePendingUnlink(const std::string& legacyDeviceId, const std::string& userId) {
  if (legacyDeviceId.empty()) return;
  Preferences::Set(unlinkPending, legacyDeviceId);
  SetOrDelete(unlinkUser, userId);
  Preferences::Delete(unlinkAttempts);
  Preferences::Delete(unlinkAbandoned);
}

void StickyIdDeviceMigrator::ClearPendingUnlink() {
  for (const char* key : {unlinkPending, unlinkUser, unlinkAttempts}) Preferences::Delete(key);
}

void StickyIdDeviceMigrator::AbandonPendingUnlink() {
  const std::string id = PendingUnlink();
  ClearPendingUnlink();
  if (!id.empty()) Preferences::Set(unlinkAbandoned, id);
}

int StickyIdDeviceMigrator::UnlinkAttempts() { return Preferences::GetInt(unlinkAttempts); }
int StickyIdDeviceMigrator::IncrementUnlinkAttempts() {
  const int attempts = UnlinkAttempts() + 1;
  Preferences::Set(unlinkAttempts, attempts);
  return attempts;
}

bool StickyIdDeviceMigrator::ClearPendingUnlinkForDeletedAccount(const std::string& deletedUserId) {
  if (PendingUnlink().empty() || deletedUserId.empty() || PendingUnlinkUser() != deletedUserId) return false;
  ClearPendingUnlink();
  return true;
}

}  // namespace server
